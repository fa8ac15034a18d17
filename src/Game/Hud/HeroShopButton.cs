using Velmoor.Engine.Ui;
using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Heroes.Views.Party;
using Velmoor.Game.Items;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Hud;

/// <summary>Shows a hero who is for sale, and leads to the hero screen.</summary>
public sealed class HeroShopButton : Component
{
    public required int HeroID { get; init; }
    public bool HideWhenUnlocked { get; init; } = true;

    public bool IsOffered => !HideWhenUnlocked || HeroSaveData.Find(HeroID) is null;

    internal static HeroShopButton Add(SceneObject parent, int heroID)
    {
        var key = PartyManager.GetHeroSourceKey(heroID);
        var button = MissionLockedMenuButton.Add(parent, "Hire" + heroID, key.Length == 0 ? "" : "CharacterNames/" + key, null, 0xF5A02E);
        if (key.Length > 0) // the template is also built without tables, to be checked
            button.Icon.Sized(120f, 120f).At(Spot.Top, 0f, 9f).Sprite = UIController.GetHeroIcon(heroID);
        var offer = button.Object.Add(new HeroShopButton { HeroID = heroID });
        button.OnClick.Wire(offer.OpenPartyViewForHero);
        return offer;
    }

    private void OpenPartyViewForHero() => PartyView.Open()?.ConfigureInitialPreviewHero(HeroID);
}
