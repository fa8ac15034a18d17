/*
 * Base for cards that show an upgrade and buy its next level. The row and level are both found
 * through SourceID, which its owner sets before Bind. AddPoint lets the rules try the purchase,
 * then either refuses or plays the sound and hint, rebinds the card and raises the events. The
 * SetTo methods are a second way to draw the card, where the caller decides its state.
 */
using QV.GameActors;
using Velmoor.Engine.Sound;
using Velmoor.Engine.Ui;
using Velmoor.Game.Data;
using Velmoor.Game.Gear;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Heroes.Rows;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Heroes.Views.Upgrades;

/// <summary>Shows one gold upgrade and sells its next level. <see cref="UpgradeRules"/> decides whether it may.</summary>
public class UpgradeCardBase : Component
{
    /// <summary>
    /// Handlers are kept for each thread apart, so add them on the thread that calls AddPoint.
    /// </summary>
    [field: ThreadStatic]
    public static event Action<UpgradeData>? OnUpgradeCardPointAllocated;

    /// <summary>Carries the icon, and is grey until the first level is bought.</summary>
    public required Card Tile { get; init; }
    public required Label NameText { get; init; }
    public required Label LevelText { get; init; }
    public EventList OnUpgradePurchased { get; } = new();

    /// <summary>The ID of its row.</summary>
    public int SourceID { get; set; }

    /// <summary>
    /// Looked up on the first read and then kept. Set SourceID before that: a later change would
    /// move Level to the new ID but leave this row.
    /// </summary>
    public UpgradeData UpgradeData => field ??= GameDataManager.Instance.GetGameDataWithID<UpgradeData>(SourceID)!;

    protected int Level => UpgradeSaveData.GetLevel(SourceID);

    /// <summary>
    /// A MaxLevel of 20 gives "/20"; one below 1 means no limit to show and gives an empty text.
    /// </summary>
    public static string GetMaxLevelString(UpgradeData row) => row.MaxLevel < 1 ? "" : $"/{row.MaxLevel}";

    public static string GetName(UpgradeData row) => Translate.T($"Upgrades/UpgradeView_{row.Key}_Name");

    /// <summary>As the stats count it: a chance that is kept in tenths shows in percent.</summary>
    public static string FormatUpgradeValue(UpgradeData row, int level)
    {
        // A value of 25 kept in tenths becomes 2.5, and at most two decimals are written.
        var value = row.GetValuePerLevel(level) / (StringConst.IsInTenths(row.StatTag) ? 10f : 1f);
        // Health and MaxHealth are exempt from the display rule only; with a PercentIncrease
        // calculation they still get the sign.
        var isPercent = row.GetCalculationType() == CalculationType.PercentIncrease
            || (StringConst.ShouldDisplayAsPercent(row.StatTag) && row.StatTag is not ("Health" or "MaxHealth"));
        return PlayerCulture.Write($"{value:0.##}{(isPercent ? "%" : "")}");
    }

    public static void PlayUpgradeHint(UpgradeData row, int previousLevel, int upgradedLevel) => HintViewManager.PlayRawMessage(
        $"{GetName(row)} {FormatUpgradeValue(row, previousLevel)} <sprite name=\"UpgradeArrow\"> "
        + $"{GetName(row)} {FormatUpgradeValue(row, upgradedLevel)}");

    /// <summary>
    /// Call it again whenever the level changes, since the tile's rarity depends on it. The level
    /// text shows only for upgrades with a limit.
    /// </summary>
    public virtual void Bind()
    {
        Tile.Show(UpgradeData.GetIcon(), rarity: Level > 0 ? 4 : 0);
        LevelText.Object.Active = UpgradeData.MaxLevel > 0;
        RefreshView();
    }

    public virtual void RefreshView() { }

    public void AddPoint()
    {
        // Level reads the save each time, so the old value has to be taken before the purchase for
        // the hint to show both.
        var previousLevel = Level;
        if (!UpgradeRules.TryBuy(UpgradeData))
        {
            Refuse();
            return;
        }

        Audio.Play("interface/Upgrade");
        OnUpgradePurchased.Invoke();
        PlayUpgradeHint(UpgradeData, previousLevel, Level);
        // Rebinds before the static event, so its handlers find the card already showing the new
        // level.
        Bind();
        OnUpgradeCardPointAllocated?.Invoke(UpgradeData);
    }

    // The three looks of a card in a tree of skills

    public virtual void SetToOwned(HeroStatSaveData statSave) => ShowLook(rarity: 4, Palette.Ink, statSave.Level, showsLevel: true);

    /// <summary>
    /// Shows "Lv.0" with the limit, or no level text where there is no limit.
    /// </summary>
    public virtual void SetToAvailable() => ShowLook(rarity: 4, Palette.FadedInk, level: 0, showsLevel: UpgradeData.MaxLevel > 0);

    public virtual void SetToUnAvailable() => ShowLook(rarity: 0, Palette.FadedInk, level: 0, showsLevel: false);

    /// <summary>The rules have told the player why.</summary>
    protected virtual void Refuse() => Audio.Play("interface/Refused");

    private void ShowLook(int rarity, Color ink, int level, bool showsLevel)
    {
        Tile.Show(UpgradeData.GetIcon(), rarity);
        NameText.Color = LevelText.Color = ink;
        // Level 3 of 20 gives "Lv. 3/20", and level 0 gives "Lv.0/20". The text is written even
        // when it is hidden below.
        LevelText.Text = (level > 0 ? $"Lv. {level}" : "Lv.0") + GetMaxLevelString(UpgradeData);
        LevelText.Object.Active = showsLevel;
    }
}
