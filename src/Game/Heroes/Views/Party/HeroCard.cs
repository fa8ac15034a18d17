using Velmoor.Engine.Text;
using Velmoor.Engine.Ui;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Items;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Heroes.Views.Party;

/// <summary>A hero to choose. One who is not owned stands in shadow behind a padlock.</summary>
public sealed class HeroCard : Component
{
    private static readonly Color HeroCardLockColor = Color.Hex(0x313131);

    public required Card Card { get; init; }
    public required SceneObject LeaderMarker { get; init; }
    public required SceneObject LockPanel { get; init; }

    public int SelectedHeroID { get; private set; }

    public void Initialize(int heroID, bool isShown)
    {
        SelectedHeroID = heroID;
        var isOwned = HeroSaveData.Find(heroID) is not null;
        var isLeader = heroID == PartySaveData.LeaderID;
        Card.Show(UIController.GetHeroIcon(heroID), rarity: isLeader ? 4 : isOwned ? 2 : 0, PartyManager.GetHeroName(heroID));
        Card.Icon.Color = isOwned ? Color.White : HeroCardLockColor;
        (Card.IsChosen, LockPanel.Active, LeaderMarker.Active) = (isShown, !isOwned, isLeader);
    }

    internal static HeroCard Add(SceneObject parent, string name)
    {
        var card = Card.Add(parent, name, 240f);
        card.Foot.Between(0f, 0.02f, 1f, 0.26f, new Margins(9f, 0f)).Style = card.Foot.Style with { Size = 40f, Overflow = TextOverflow.Ellipsis };
        var crown = Kit.Icon(card.Object, "Leader", "Crown", 78f).At(Spot.TopLeft, -15f, 24f);
        crown.Color = Color.Hex(0xE08F22);
        return card.Object.Add(new HeroCard
        {
            Card = card,
            LeaderMarker = crown.Object,
            LockPanel = Kit.Icon(card.Object, "Lock", "Lock", 78f).At(Spot.Center, 0f, 12f).Object,
        });
    }
}
