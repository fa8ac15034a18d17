using Velmoor.Engine.Tweens;
using Velmoor.Engine.Ui;
using Velmoor.Game.Data;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Heroes.Views.Skills;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Purchases;
using Velmoor.Game.Missions;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Missions.Views;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Heroes.Views.Upgrades;

/// <summary>A card of the upgrade screen: level, bonus, and the price or the player level that it waits for.</summary>
public sealed class UpgradeCard_Currency : UpgradeCardBase
{
    private const string BonusColor = "#4DFF00";

    /// <summary>Buys again and again while it is held.</summary>
    public required RepeatingButton UpgradeButton { get; init; }
    public required PurchaseButton PurchaseButton { get; init; }
    public required Label AddingContentText { get; init; }

    /// <summary>What one more level does, in plain words.</summary>
    public required Label GainText { get; init; }
    public required KitButton UnlockPanel { get; init; }
    public required SceneObject MaxText { get; init; }

    /// <summary>Marks the card that the main mission asks for.</summary>
    public required SceneObject MissionHint { get; init; }

    protected override void OnActivated()
    {
        PartySaveData.OnPartySaveChanged += RefreshView;
        MainMissionSaveData.OnMainMissionProgressChanged += RefreshMissionHint;
    }

    protected override void OnDeactivated()
    {
        PartySaveData.OnPartySaveChanged -= RefreshView;
        MainMissionSaveData.OnMainMissionProgressChanged -= RefreshMissionHint;
    }

    public static bool ShouldShowMissionHint(MissionObjective objective, bool objectiveReached, string? targetUpgradeKey, string cardUpgradeKey) =>
        objective == MissionObjective.UpgradeSpecificStat && !objectiveReached
        && cardUpgradeKey.Equals(targetUpgradeKey, StringComparison.OrdinalIgnoreCase);

    public override void RefreshView()
    {
        RefreshMissionHint();
        var refusal = UpgradeRules.FindRefusal(UpgradeData);
        PurchaseButton.Object.Active = refusal is UpgradeRefusal.None or UpgradeRefusal.NotEnoughGold;
        PurchaseButton.SetCost(CurrencyType.Gold, UpgradeData.GetUpgradeCost(Level));
        PurchaseButton.SetAvailabilityColor(refusal == UpgradeRefusal.None);
        MaxText.Active = refusal == UpgradeRefusal.AtMaxLevel;
        UnlockPanel.Object.Active = refusal is UpgradeRefusal.Locked or UpgradeRefusal.AllowanceUsedUp;

        var isKnown = refusal != UpgradeRefusal.Locked;
        var nextLevel = $"{UpgradeRules.NextBigUnlockLevel(UpgradeData, PartySaveData.PlayerLevel)}".ColorChange(TextColors.Missing);
        UnlockPanel.Caption!.Text = Translate.T("Upgrades/PlayerLevel", isKnown ? nextLevel : UpgradeData.PlayerLevelUnlock);
        NameText.Object.Active = AddingContentText.Object.Parent!.Active = isKnown;
        GainText.Text = GetGainText();
        NameText.Text = GetName(UpgradeData);
        AddingContentText.Text = GetDescText();
        LevelText.Text = isKnown ? $"Lv.{Level}{GetMaxLevelString(UpgradeData)}" : NameText.Text; // pale, as the rest of it is
    }

    public string GetDescText() => ("+" + FormatUpgradeValue(UpgradeData, Level)).ColorChange(BonusColor);

    internal static UpgradeCard_Currency Add(Pane grid, int id)
    {
        var pane = grid.Panel($"Upgrade{id}", padding: 15f);
        var frame = new Panel { Look = Palette.MarkedPanel with { EdgeWidth = 7f }, CatchesPointer = false };
        var hint = pane.Object.AddChild("MissionHint", frame).Filling().Object;
        ReflectionSweep.Add(hint, Palette.MarkedPanel.Radius);
        Kit.Icon(hint, "Mark", "GoldStar", 60f).At(Spot.TopRight, 12f, 15f);

        var head = pane.Row("Head", alignment: Spot.Left);
        var tile = head.Card("Tile", 111f);
        tile.Enabled = false;
        tile.Icon.Filling(15f);
        var lines = head.Column("Lines", spacing: 0f, Spot.Left).Fill();
        var name = lines.Text("", "Name", Letters.Heading with { Wrap = false });
        var figures = lines.Row("Figures", spacing: 12f, Spot.Left);
        var level = figures.Text("", "Level", Letters.Text with { Wrap = false }, Palette.FadedInk).Flexible(width: 1f);
        var pill = figures.Panel("Bonus", Palette.Chip with { Radius = 24f });
        pill.Object.Get<ColumnLayout>().Padding = new Margins(18f, 0f);

        var gain = lines.Text("", "Gain", Letters.Small with { Size = 26f, Wrap = false }, Palette.FadedInk);

        var price = pane.PriceButton("Buy").Sized(height: 96f).Flexible(width: 1f);
        price.Button.TakesDoubleClicks = true; // for many levels in a row
        var locked = pane.Button("Locked", " ", Meaning.Plain, "Lock").Sized(height: 96f).Flexible(width: 1f);
        locked.Caption!.Style = Letters.Caption with { Size = 36f, Wrap = false };
        var max = pane.Button("Max", "MAX", Meaning.Plain, "GoldStar").Sized(height: 96f).Flexible(width: 1f);
        max.Caption!.Color = Palette.RarityInk(4);
        var card = pane.Object.Add(new UpgradeCard_Currency
        {
            SourceID = id,
            Tile = tile,
            NameText = name,
            LevelText = level,
            GainText = gain,
            AddingContentText = pill.Text("", style: Letters.Caption with { Size = 34f, Wrap = false }, color: Color.White),
            PurchaseButton = price,
            UpgradeButton = price.Object.Add<RepeatingButton>(),
            UnlockPanel = locked,
            MaxText = max.Object,
            MissionHint = hint,
        });
        card.UpgradeButton.OnTick.Wire(card.AddPoint);
        card.OnUpgradePurchased.Wire(card.Bounce);
        locked.OnClick.Wire(card.PlayLockHint);
        max.OnClick.Wire(card.PlayLockHint);
        return card;
    }

    protected override void Refuse()
    {
        base.Refuse();
        UpgradeButton.CancelPress();
    }

    /// <summary>The weapon in hand may leave it to the skills, or have no use for it at all.</summary>
    private string GetGainText()
    {
        var stat = UpgradeData.StatTag;
        if (stat is not ("Attack" or "MATK") || PartyManager.Instance?.LeaderHeroPlayer is not { uniqueWeapon.EquipmentData: { } weapon }
            || GameValue.UsesMagicAttack(weapon) == (stat == "MATK"))
            return Translate.T($"Upgrades/UpgradeView_{UpgradeData.Key}_Gain", FormatUpgradeValue(UpgradeData, level: 1));

        var skills = HeroSaveData.Find(PartySaveData.LeaderID)!.GetEquippedSkills()
            .Count(skill => skill.Row is { } row && row.EquipmentTypeCanCastThisSkill(weapon) && HitLine.GetStrength(row) == stat);
        return skills > 0
            ? Translate.T("Upgrades/HelpsSkills", skills)
            : Translate.T(stat == "MATK" ? "Upgrades/Unused" : "Upgrades/NotForThisWeapon").ColorChange(TextColors.Missing);
    }

    private void Bounce()
    {
        Tween.CompleteAll(Tile.Transform);
        Tile.Transform.PunchScale(new Vector3(0.2f), 0.3f, swings: 4).Unscaled();
    }

    private void PlayLockHint() => UpgradeRules.PlayHint(UpgradeData, UpgradeRules.FindRefusal(UpgradeData));

    private void RefreshMissionHint() => MissionHint.Active = MainMissionSaveData.GetSave() is { } save && save.GetMissionData() is { } mission
        && ShouldShowMissionHint(mission.GetMissionObjective(), save.ObjectiveReached, mission.DataID, UpgradeData.Key);
}
