using Velmoor.Engine.Sprites;
using Velmoor.Engine.Text;
using Velmoor.Engine.Ui;
using Velmoor.Game.EndlessDungeon.Leaderboards;
using Velmoor.Game.EndlessDungeon.Loadouts;
using Velmoor.Game.Gear.Cards;
using Velmoor.Game.Gear.Details;
using Velmoor.Game.Gear.Inventory;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Heroes.Rows;
using Velmoor.Game.Heroes.Views.Skills;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.EndlessDungeon.Views;

/// <summary>The hero of an entry as he was at the end of his run, with his gear and his skills. It asks nothing of the own account.</summary>
public sealed class LeaderboardPlayerDetailsView : PopUpView
{
    private const string PrefabResourcePath = nameof(LeaderboardPlayerDetailsView);
    private const int SkillsPerRow = 4;

    private List<UniqueEquipmentSaveData> _worn = [];

    public required Label PlayerNameText { get; init; }
    public required Label PlayerLevelText { get; init; }
    public required Image GloryBadgeIcon { get; init; }
    public required WornPanel Worn { get; init; }
    public required List<SkillCardBase> SkillCards { get; init; }

    public static void Show(LeaderboardEntry entry)
    {
        if (entry.LoadoutSnapshot is not { HasDisplayableContent: true } snapshot || UIController.IsShowing(PrefabResourcePath))
            return;

        var popup = UIController.PopupUI(Template.Named(PrefabResourcePath), UILayers.Notices, fadeOtherUIs: true);
        popup?.Get<LeaderboardPlayerDetailsView>().Bind(entry, snapshot);
    }

    public static string BuildLevelText(LeaderboardCombatSnapshot combat) => (combat.PlayerLevel, combat.HeroLevel) switch
    {
        ( > 0, > 0) => $"Lv.{combat.PlayerLevel}  |  Hero Lv.{combat.HeroLevel}",
        ( <= 0, <= 0) => "",
        var (player, hero) => $"Lv.{Math.Max(player, hero)}",
    };

    protected override void OnStarted()
    {
        base.OnStarted();
        foreach (var slot in Worn.EquipmentSlots)
            slot.Card.OnCardPressed.Add(OpenSnapshotPreview);
    }

    private void Bind(LeaderboardEntry entry, LeaderboardLoadoutSnapshot snapshot)
    {
        PlayerNameText.Text = entry.DisplayName;
        PlayerLevelText.Text = BuildLevelText(snapshot.CombatSnapshot);
        GloryBadgeIcon.Sprite = snapshot.ResolveBadgeSprite() ?? Sprite.None;
        _worn = snapshot.BuildWornPieces();
        Worn.Show(snapshot.ShownHeroId, _worn);
        if (StarterHeroABTest.IsStarterHeroExperimentHero(snapshot.ShownHeroId))
            Worn.HeroNameText.Text = entry.DisplayName.EscapeRichText(); // a player's first hero bears the player's name
        foreach (var slot in Worn.EquipmentSlots)
            slot.Card.UpgradeNotification.Active = false; // it goes by the own wallet

        foreach (var skill in snapshot.Skills)
        {
            if (skill.ResolveSkillData() is { } row)
                SkillCards[Math.Clamp(skill.SlotIndex, 0, SkillCards.Count - 1)].BindForDisplay(row, Math.Clamp(skill.Level, 0, SkillData.MaxLevel));
        }
    }

    private void OpenSnapshotPreview(UniqueEquipmentCardBase card) =>
        UniqueEquipmentCard_DetailView.Open(Object)?.BindSnapshotPreview(card.UniqueEquipmentSaveData!, card.HeroID, _worn);

    private static SkillCardBase AddSkillCard(Pane row, int slot)
    {
        var card = row.Card($"Skill{slot}", 138f);
        card.Enabled = false;
        card.ShowEmpty();
        return card.Object.Add(new SkillCardBase { Card = card });
    }

    [Template(PrefabResourcePath)]
    private static void Build(SceneObject root)
    {
        var window = Kit.Window(root, "");
        window.Title.Style = window.Title.Style with { RichText = false, Overflow = TextOverflow.Ellipsis }; // others wrote it
        var level = window.Text("", "PlayerLevel", Letters.Caption);
        var worn = WornPanel.Add(window);
        var skills = window.Panel("Skills", Palette.Hollow);
        skills.Text("Leaderboard/Details_Skills", "Heading", Letters.Caption with { Size = 36f });
        var cards = new List<SkillCardBase>();
        foreach (var slots in Enumerable.Range(0, SkillSlots.MaxSkillSlotCount).Chunk(SkillsPerRow))
        {
            var row = skills.Row(spacing: 24f);
            cards.AddRange(slots.Select(slot => AddSkillCard(row, slot)));
        }

        window.AsPopup(new LeaderboardPlayerDetailsView
        {
            PausesGame = false,
            PlayerNameText = window.Title,
            PlayerLevelText = level,
            GloryBadgeIcon = Kit.Icon(worn.Frame, "GloryBadgeIcon", null, 120f).At(Spot.TopRight, -18f, -18f),
            Worn = worn,
            SkillCards = cards,
        });
    }
}
