using Velmoor.Engine.Sound;
using Velmoor.Engine.Text;
using Velmoor.Engine.Tweens;
using Velmoor.Engine.Ui;
using Velmoor.Game.Analytics;
using Velmoor.Game.Data;
using Velmoor.Game.Gear;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Heroes.Rows;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Cards;
using Velmoor.Game.Items.Purchases;
using Velmoor.Game.Items.Records;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Missions.Tutorial;
using Velmoor.Game.Missions.Tutorial.Highlight;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Heroes.Views.Skills;

/// <summary>One skill in full: what it does and needs. An owned one is levelled, equipped and taken out here.</summary>
public sealed class SkillCard_DetailView : SkillCardBase
{
    /// <summary>The elements' own colours are made for paper, and can't be read on the dark panel.</summary>
    private static readonly IReadOnlyList<(string Own, string Lighter)> ColorsOnDark =
        [(SkillData.PhysicalColor, TextColors.Value), (SkillData.FireColor, "#FF8A4D"), (SkillData.ArcaneColor, "#FF7FE6")];

    private bool _previewOnly;

    public required Label NameText { get; init; }
    public required Label RarityText { get; init; }
    public required Label RechargeText { get; init; }
    public required Label DescText { get; init; }

    /// <summary>What the next level is worth.</summary>
    public required Label GainText { get; init; }
    public required Label NeedsText { get; init; }
    public required SceneObject RequireWeaponsContainer { get; init; }
    public required SceneObject RequireWeaponIcons { get; init; }

    /// <summary>Holds all that only an owner sees.</summary>
    public required SceneObject Buttons { get; init; }
    public required Button EquipButton { get; init; }
    public required Button UnEquipButton { get; init; }
    public required PurchaseButton UpgradeButton { get; init; }
    public required SceneObject MaxLevelText { get; init; }
    public required SceneObject NotFoundText { get; init; }

    /// <summary>Shown when no slot is free: the skills that fill them, one of which can make room.</summary>
    public required SceneObject Exchange { get; init; }
    public required SceneObject ExchangeCards { get; init; }
    public required EquipLesson Lesson { get; init; }

    private SkillSaveData? Owned => _previewOnly ? null : SkillSaveData;

    protected override void OnActivated()
    {
        CurrencySaveData.OnAmountChanged += RefreshView;
        ItemSystem.OnSkillCardCollectionChanged += RefreshView;
    }

    protected override void OnDeactivated()
    {
        CurrencySaveData.OnAmountChanged -= RefreshView;
        ItemSystem.OnSkillCardCollectionChanged -= RefreshView;
    }

    public void BindDetail(SkillData skill, bool isPreview)
    {
        _previewOnly = isPreview;
        NameText.Text = ItemLook.Of(skill).Name;
        RarityText.Text = GameValue.GetRarityTextFromTier(GameValue.GetLowestTier(RarityOf(skill)));
        RarityText.Color = Palette.RarityInk(RarityOf(skill));
        RechargeText.Text = Translate.T("SkillView/Recharge", skill.GetCooldown());
        ShowRequiredWeapons(skill);
        if (!isPreview && skill.ID == Skill102EquipTutorialGate.SkillId)
            Lesson.StartEquipmentEquipTutorialReadinessWait(() => Skill102EquipTutorialGate.CanGuideOn(Object) ? EquipButton : null);
        Bind(skill);
    }

    public override void RefreshView()
    {
        base.RefreshView();
        if (SkillData is null)
            return;

        Card.Icon.Sprite = SkillData.GetFullArtSprite() ?? Card.Icon.Sprite;
        var description = $"{SkillData.GetSkillDescription(SkillData)}\n{HitLine.Describe(SkillData)}".TrimEnd();
        DescText.Text = ColorsOnDark.Aggregate(description, static (text, color) => text.Replace(color.Own, color.Lighter));
        Buttons.Active = CardProgressBar!.Object.Active = Owned is not null;
        GainText.Object.Active = Owned?.Level < SkillData.MaxLevel;
        NotFoundText.Active = Owned is null && !_previewOnly;
        if (Owned is not { } skill)
            return;

        UnEquipButton.Object.Active = SkillInventoryView.IsEquipped(skill.ID);
        EquipButton.Object.Active = !UnEquipButton.Object.Active;
        MaxLevelText.Active = skill.Level >= SkillData.MaxLevel;
        UpgradeButton.Object.Active = !MaxLevelText.Active;
        GainText.Text = MaxLevelText.Active ? "" : SkillGain.Describe(SkillData, skill.Level);
        UpgradeButton.SetCost(CurrencyType.Gold, SkillData.GetLevelUpGoldNeed(skill.Level));
        UpgradeButton.SetAvailabilityColor(skill.FindLevelUpRefusal() is null);
    }

    public void LevelUp()
    {
        if (Owned is not { } skill)
            return;

        var level = skill.Level;
        skill.LevelUp();
        RefreshView();
        Audio.Play(skill.Level > level ? "interface/Upgrade" : "interface/Refused");
        Tween.CompleteAll(Card.Transform);
        if (skill.Level > level)
            Card.Transform.PunchScale(new Vector3(0.15f), 0.35f, swings: 4).Unscaled();
    }

    public void EquipButtonPressed()
    {
        if (Owned is not { } skill)
            return;
        var slot = SkillSlots.GetFreeSlotIndex();
        if (slot < 0)
        {
            HintViewManager.PlayMessage("NotEnoughSkillSlot");
            OfferExchange();
            return;
        }

        Equip(skill, slot);
        CloseView();
    }

    public void UnEquipButtonPressed()
    {
        if (Owned is not { } skill)
            return;
        skill.SetToUnEquip(PartySaveData.LeaderID);
        CloseView();
    }

    public void CloseView()
    {
        Lesson.StopEquipmentEquipTutorial(); // it blocks the way back
        Get<PopUpView>().CloseView();
    }

    private static void Equip(SkillSaveData skill, int slot)
    {
        skill.SetToEquip(PartySaveData.LeaderID, slot);
        Audio.Play("interface/Equip");
        GameAnalyticEventHandler.SendDesignEvent("FirstEquipSkill");
        if (skill.Row is { } row && IsWeaponMissing(row))
            HintViewManager.PlayMessage("SkillNeedsWeapon");
        if (skill.ID == Skill102EquipTutorialGate.SkillId)
            TutorialSaveData.CompleteEquipSkill102Tutorial();
    }

    private static bool IsWeaponMissing(SkillData skill) =>
        PartyManager.Instance?.LeaderHeroPlayer is { } hero && !skill.EquipmentTypeCanCastThisSkill(hero.uniqueWeapon?.EquipmentData);

    private void OfferExchange()
    {
        ExchangeCards.DestroyChildren();
        foreach (var entry in HeroSaveData.Find(PartySaveData.LeaderID)!.EquippedSkills.OrderBy(static entry => entry.SlotIndex))
        {
            if (GameDataManager.Instance.GetGameDataWithID<SkillData>(entry.SkillID) is not { } row || !SkillSlots.IsSkillSlotUnlocked(entry.SlotIndex))
                continue;

            var card = Card.Add(ExchangeCards, row.Key, 126f);
            var face = card.Object.Add(new SkillCardBase { Card = card });
            face.Bind(row);
            face.OnCardPressed.Add(_ => ExchangeFor(entry));
        }

        Exchange.Active = true;
    }

    private void ExchangeFor(EquippedSkillSaveData entry)
    {
        if (Owned is not { } skill)
            return;
        HeroSaveData.Find(PartySaveData.LeaderID)!.UnEquipSkill(entry.SkillID);
        Equip(skill, entry.SlotIndex);
        CloseView();
    }

    /// <summary>In red when the leader holds none of them.</summary>
    private void ShowRequiredWeapons(SkillData skill)
    {
        var types = skill.GetRequiredEquipmentTypes();
        NeedsText.Color = IsWeaponMissing(skill) ? TextColors.Missing.GetColorFromHex() : Palette.FadedInk;
        RequireWeaponsContainer.Active = !types.Contains(EquipmentType.Any);
        RequireWeaponIcons.DestroyChildren();
        if (!RequireWeaponsContainer.Active)
            return;

        foreach (var type in types.DistinctBy(SkillInventoryView.GetWeaponIcon))
        {
            if (SkillInventoryView.GetWeaponIcon(type) is { } icon)
                Kit.Icon(RequireWeaponIcons, "Weapon", icon, 66f, isOnPaper: true).Color = NeedsText.Color;
            else
                Log.Warning($"SkillCard_DetailView: No required weapon icon configured for '{type}'.");
        }
    }

    [Template("SkillDetailCard")]
    private static void Build(SceneObject root)
    {
        var window = Kit.Window(root, "");
        window.AsPopup(new PopUpView());
        var head = window.Row("Head", spacing: 36f, Spot.Left);
        var art = head.Card("Art", 330f);
        art.Enabled = false;
        art.Foot.Between(0f, 0f, 1f, 0.22f).Style = art.Foot.Style with { Size = 46f };
        var facts = head.Column("Facts", spacing: 21f, Spot.Left).Fill();
        var rarity = facts.Text("", "Rarity", Letters.Heading with { Size = 52f });
        var recharge = facts.Text("", "Recharge", color: Palette.FadedInk);
        var needs = facts.Row("Needs", spacing: 12f, Spot.Left);
        var needsText = needs.Text("SkillView/Needs");
        var icons = needs.Row("Weapons", spacing: 6f, Spot.Left);
        var cards = CardProgressBar.Add(facts);
        var exchange = window.Panel("Exchange", Palette.Hollow, padding: 24f); // here no second tap on the buttons can meet it
        exchange.Text("SkillView/Exchange", style: Letters.Centered);
        var rows = new GridLayout { CellSize = new Vector2(126f), Spacing = new Vector2(12f), Alignment = Spot.Top };
        exchange.Object.Active = false;
        var words = window.Panel("Description", Palette.Chip, padding: 33f);
        var description = words.Text("", style: Letters.Text with { Size = 38f }, color: Palette.Cream);
        var notFound = window.Text("SkillView/NotFound", "NotFound", Letters.Centered, Palette.FadedInk);

        var buttons = window.Row("Buttons");
        var upgrade = buttons.PriceButton("LevelUp", "SkillView/LevelUp").Sized(420f, 126f);
        upgrade.Button.TakesDoubleClicks = true; // for many levels in a row
        var max = buttons.Button("Max", "SkillView/MaxLevel", Meaning.Plain, "GoldStar").Sized(420f, 126f);
        var view = root.Add(new SkillCard_DetailView
        {
            Card = art,
            CardProgressBar = cards,
            NameText = window.Title,
            RarityText = rarity,
            RechargeText = recharge,
            DescText = description,
            GainText = words.Text("", "Gain", Letters.Text with { Size = 38f, Weight = 900 }, Palette.Cream),
            NeedsText = needsText,
            RequireWeaponsContainer = needs.Object,
            RequireWeaponIcons = icons.Object,
            Buttons = buttons.Object,
            UpgradeButton = upgrade,
            MaxLevelText = max.Object,
            NotFoundText = notFound.Object,
            Exchange = exchange.Object,
            ExchangeCards = exchange.Object.AddChild("Cards", rows).Object,
            EquipButton = buttons.Button("Equip", "SkillView/Equip", Meaning.Go).Sized(420f, 126f),
            UnEquipButton = buttons.Button("Unequip", "SkillView/Unequip", Meaning.Plain).Sized(420f, 126f),
            Lesson = root.Add(new EquipLesson { IsPending = Skill102EquipTutorialGate.IsPending, PointerMode = TutorialPointerMode.FromCenter }),
        });
        upgrade.OnClick.Wire(view.LevelUp);
        max.OnClick.Wire(view.LevelUp); // is refused, with the reason
        view.EquipButton.OnClick.Wire(view.EquipButtonPressed);
        view.UnEquipButton.OnClick.Wire(view.UnEquipButtonPressed);
    }
}
