using Velmoor.Engine.Text;
using Velmoor.Engine.Ui;
using Velmoor.Game.Actors.Rows;
using Velmoor.Game.Data;
using Velmoor.Game.EndlessDungeon.Leaderboards;
using Velmoor.Game.EndlessDungeon.Loadouts;
using Velmoor.Game.Gear;
using Velmoor.Game.Gear.Details;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Items.Cards;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.EndlessDungeon.Views;

/// <summary>The hero of an entry as a list, which also names what this game has no card for.</summary>
public sealed class LeaderboardLoadoutView : PopUpView
{
    private const string TemplateName = nameof(LeaderboardLoadoutView);
    private const string Separator = "  |  ";

    public required Label TitleText { get; init; }
    public required Label HeroText { get; init; }
    public required Label StatusText { get; init; }
    public required SceneObject ContentRoot { get; init; }

    public static void Show(LeaderboardEntry entry)
    {
        if (entry.LoadoutSnapshot is not { HasDisplayableContent: true } snapshot)
            return;

        var popup = UIController.PopupUI(Template.Named(TemplateName), UILayers.Notices, fadeOtherUIs: true);
        popup?.Get<LeaderboardLoadoutView>().Bind(entry, snapshot);
    }

    private static string BuildStatusText(LeaderboardEntry entry, LeaderboardCombatSnapshot combat) =>
        $"Floor Lv.{entry.ClearedRunLevel}"
        + (entry.RunDurationSeconds > 0 ? $"{Separator}Run {entry.RunDurationSeconds}s" : "")
        + (combat.EstimatedDps > 0f ? $"{Separator}Est. DPS {combat.EstimatedDps:F0}" : "");

    private static string ResolveHeroLabel(LeaderboardLoadoutSnapshot snapshot) =>
        GameDataManager.Instance.GetGameDataWithID<CharacterData>(snapshot.HeroId) is { } hero ? Terms.Find("CharacterNames/" + hero.Key) ?? hero.Key
        : snapshot.HeroId > 0 ? $"Hero #{snapshot.HeroId}"
        : "Recorded Equipment";

    private static void CreateSkillRow(Pane list, LeaderboardSkillSnapshot skill)
    {
        var look = skill.ResolveSkillData() is { } row ? ItemLook.Of(row) : DescribeUnknown(skill.SkillKey, $"Skill {skill.SkillId}");
        list.ListRow($"Skill_{skill.SlotIndex}", look.Icon, "", $"Slot {skill.SlotIndex + 1}").Title.Text = ResolveSkillLabel(skill, look);
    }

    private static string ResolveSkillLabel(LeaderboardSkillSnapshot skill, ItemLook look) => $"{look.Name}  Lv.{skill.Level + 1}";

    private static string BuildEquipmentLabel(LeaderboardEquipmentSnapshot item, ItemLook look) => $"{look.Name}  Lv.{item.Level + 1}  T{item.Tier}";

    private static ItemLook DescribeUnknown(string key, string fallback) =>
        new("Help", string.IsNullOrWhiteSpace(key) ? fallback : key.EscapeRichText(), 0);

    private void Bind(LeaderboardEntry entry, LeaderboardLoadoutSnapshot snapshot)
    {
        var (list, combat) = (Kit.In(ContentRoot), snapshot.CombatSnapshot);
        TitleText.Text = string.IsNullOrWhiteSpace(entry.PlayerName) ? "Recorded Loadout" : entry.DisplayName + " Loadout";
        HeroText.Text = ResolveHeroLabel(snapshot);
        StatusText.Text = BuildStatusText(entry, combat);
        var heroLevel = combat.HeroLevel > 0 ? $"{Separator}Hero Lv.{combat.HeroLevel}" : "";
        if (combat.PlayerLevel > 0)
            list.Text($"Player Lv.{combat.PlayerLevel}{heroLevel}", "PlayerLevelText", Letters.Centered);

        if (snapshot.HasSkills)
            list.Heading("Equipped Skills", "SkillsHeader");
        foreach (var skill in snapshot.Skills.Take(SkillSlots.MaxSkillSlotCount))
            CreateSkillRow(list, skill);

        if (snapshot.HasEquipment)
            list.Heading("Equipped Equipment", "EquipmentHeader");
        foreach (var item in snapshot.Equipment.Take(Enum.GetValues<EquipmentPosition>().Length))
            CreateEquipmentButton(list, item, snapshot);

        if (!snapshot.HasSkills && !snapshot.HasEquipment)
            list.Text("No recorded equipment or skills.", "EmptyText", Letters.Centered);
    }

    private void CreateEquipmentButton(Pane list, LeaderboardEquipmentSnapshot item, LeaderboardLoadoutSnapshot snapshot)
    {
        var look = item.ResolveEquipmentData() is { } data
            ? ItemLook.Of(data, item.Tier)
            : DescribeUnknown(item.EquipmentKey, $"Equipment {item.EquipmentId}");
        var row = list.ListRow($"Equipment_{item.EquipmentPosition}", look.Icon, "", $"{item.EquipmentPosition}");
        row.Title.Text = BuildEquipmentLabel(item, look);
        row.AsButton().OnClick.Add(() => OpenSnapshotPreview(item, snapshot));
    }

    private void OpenSnapshotPreview(LeaderboardEquipmentSnapshot item, LeaderboardLoadoutSnapshot snapshot)
    {
        if (item.ResolveEquipmentData() is null)
        {
            Log.Warning($"Failed to open leaderboard snapshot preview for equipment ID '{item.EquipmentId}'.");
            return;
        }

        var details = UniqueEquipmentCard_DetailView.Open(Object);
        details?.BindSnapshotPreview(item.BuildPreviewSaveData(), snapshot.ShownHeroId, snapshot.BuildWornPieces());
    }

    [Template(TemplateName)]
    private static void Build(SceneObject root)
    {
        var window = Kit.Window(root, "", isFull: true);
        window.Title.Style = window.Title.Style with { RichText = false, Overflow = TextOverflow.Ellipsis }; // others wrote it
        window.AsPopup(new LeaderboardLoadoutView
        {
            PausesGame = false,
            TitleText = window.Title,
            HeroText = window.Text("", "HeroText", Letters.Caption),
            StatusText = window.Text("", "StatusText", Letters.Centered),
            ContentRoot = window.Scroll("Viewport").Object,
        });
    }
}
