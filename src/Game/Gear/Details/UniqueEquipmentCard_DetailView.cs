using Velmoor.Engine.Sound;
using Velmoor.Engine.Text;
using Velmoor.Engine.Tweens;
using Velmoor.Engine.Ui;
using Velmoor.Game.Data;
using Velmoor.Game.Gear.Cards;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Gear.Rows;
using Velmoor.Game.Items.Purchases;
using Velmoor.Game.Items.Records;
using Velmoor.Game.Missions.Tutorial;
using Velmoor.Game.Missions.Tutorial.Highlight;
using Velmoor.Game.Save;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Gear.Details;

/// <summary>The details of a piece, with the buttons that level, wear, salvage and reset it. A preview has none of them.</summary>
public sealed class UniqueEquipmentCard_DetailView : EquipmentCard_DetailViewBase
{
    public const string TemplateName = "UniqueEquipmentDetailView";

    private const int UniqueRarity = 4;

    [field: ThreadStatic]
    public static event Action? OnUniqueEquipmentDetailViewClosed;

    public required KitButton BalanceResetButton { get; init; }
    public required SceneObject CostPanel { get; init; }
    public required Label CostText { get; init; }

    /// <summary>What the next level is worth.</summary>
    public required Label GainText { get; init; }

    /// <summary>Says that rarity raises none of it, and near the last level what comes then.</summary>
    public required Label LevelNote { get; init; }
    public required SceneObject Buttons { get; init; }
    public required KitButton DeleteButton { get; init; }
    public required KitButton LevelUpButton { get; init; }
    public required KitButton EquipButton { get; init; }
    public required KitButton UnEquipButton { get; init; }
    public required EquipLesson Lesson { get; init; }

    /// <summary>The piece, as long as the account holds it. A preview or a salvaged piece must never be stored.</summary>
    private UniqueEquipmentSaveData? Owned =>
        !IsPreview && UniqueEquipmentSaveData is { } piece && SaveHandler.GetWithKey<UniqueEquipmentSaveData>(piece.KEY) == piece
            ? piece
            : null;

    protected override void OnActivated()
    {
        base.OnActivated();
        UniqueEquipmentSaveData.OnSaveDataChanged += RefreshView;
        CurrencySaveData.OnAmountChanged += RefreshView;
    }

    protected override void OnDeactivated()
    {
        base.OnDeactivated();
        UniqueEquipmentSaveData.OnSaveDataChanged -= RefreshView;
        CurrencySaveData.OnAmountChanged -= RefreshView;
        OnUniqueEquipmentDetailViewClosed?.Invoke();
    }

    /// <summary>Opens it empty, above whatever asks for it. Bind it at once.</summary>
    public static UniqueEquipmentCard_DetailView? Open(SceneObject? opener) =>
        UIController.PopupOver(opener, Template.Named(TemplateName), UILayers.Details)?.Get<UniqueEquipmentCard_DetailView>();

    /// <summary>Shows an owned piece for a hero.</summary>
    public void Bind(UniqueEquipmentSaveData save, int heroID)
    {
        if (save.Rarity != UniqueRarity)
        {
            save.Rarity = UniqueRarity;
            SaveHandler.Set(save);
        }

        Show(save, heroID, isPreview: false);
        if (EquipmentActions.CanWear(save, heroID)) // else the lesson could never end
            Lesson.StartEquipmentEquipTutorialReadinessWait(() => EquipButton);
    }

    /// <summary>Shows what a reward or an offer would give.</summary>
    public void BindPreview(EquipmentData data, int heroID, int tier, int level)
    {
        var preview = UniqueEquipmentSaveData.Create(data.ID, tier, isNew: false);
        (preview.KEY, preview.Level, preview.Rarity) = ("Preview", level, UniqueRarity);
        preview.SavedAffixes.ForEach(roll => roll.rolledValue = 1); // the real piece rolls anew, so only the least is promised
        Show(preview, heroID, isPreview: true);
    }

    /// <summary>Shows a piece of another player.</summary>
    /// <param name="piece">A record that is made for this and never stored.</param>
    /// <param name="worn">All that this player wears, by which sets are counted.</param>
    public void BindSnapshotPreview(UniqueEquipmentSaveData piece, int heroID, IReadOnlyList<UniqueEquipmentSaveData> worn) =>
        Show(piece, heroID, isPreview: true, worn);

    protected override void RefreshButtons(in CardFace face)
    {
        var piece = face.Piece;
        var (hasLevels, isAtCap) = (EquipmentLevels.HasLevels(face.Group), EquipmentLevels.IsAtCap(piece));
        BalanceResetButton.Object.Active = !IsPreview;
        BalanceResetButton.Interactable = DeleteButton.Interactable = !piece.Favourited;
        Buttons.Active = !IsPreview && !face.NeedsReset;
        CostPanel.Active = Buttons.Active && hasLevels;
        CostText.Text = isAtCap
            ? Translate.T(piece.Tier < GameValue.MaxUniqueEquipmentTier ? "EquipmentView_MergeToGoOn" : "EquipmentView_MaxLevel")
            : EquipmentTexts.GetCostLine(EquipmentLevels.GetUpgradeNeeds(face.Group, piece.Level + 1));
        GainText.Object.Active = !isAtCap;
        GainText.Text = CostPanel.Active && !isAtCap ? LevelGain.Describe(piece, face.Row!, HeroID) : "";
        LevelNote.Object.Active = piece.Tier < GameValue.MaxUniqueEquipmentTier;
        LevelNote.Text = WayOn.Describe(piece, HeroID) is { Length: > 0 } wayOn ? wayOn : Translate.T("EquipmentView_RarityAddsLines");
        DeleteButton.Object.Active = face.Group is not (EquipmentGroup.Pets or EquipmentGroup.Mounts);
        LevelUpButton.Object.Active = hasLevels && !isAtCap;
        LevelUpButton.Panel.Look = EquipmentLevels.CanUpgradeEquipment(piece, face.Group) && !face.FitsNobody ? Palette.Of(Meaning.Spend) : Palette.Unusable;
        EquipButton.Object.Active = !piece.IsWorn;
        EquipButton.Panel.Look = EquipmentActions.CanWear(piece, HeroID) ? Palette.Of(Meaning.Go) : Palette.Unusable;
        UnEquipButton.Object.Active = piece is { IsWorn: true, IsEquippedWeapon: false }; // a weapon is replaced, never taken off
    }

    /// <summary>It may be for a hero to come.</summary>
    private void AskToLevelUp()
    {
        if (Owned?.Row is { } row && !EquipmentActions.FitsAnyHero(row))
            PurchaseConfirmationView.Open(over: Object)?.SetConfirmation("EquipmentView_FitsNobody", Translate.T("EquipmentView_LevelUp"), LevelUp);
        else
            LevelUp();
    }

    private void LevelUp()
    {
        if (Owned is not { Row: { } row } piece)
            return;

        if (EquipmentLevels.TryLevelUp(piece, row.GetEquipmentGroup()))
        {
            Audio.Play("interface/Upgrade");
            Header.PlayHammerVFX();
            return;
        }

        Audio.Play("interface/Refused");
        Tween.CompleteAll(CostText.Transform);
        CostText.Transform.PunchScale(new Vector3(0.12f, 0.12f, 0f), 0.3f, swings: 6).Unscaled();
    }

    private void Equip()
    {
        if (Owned is { } piece)
            Finish(EquipmentActions.TryEquip(piece, HeroID), "interface/Equip");
    }

    private void UnEquip()
    {
        Owned?.SetToUnEquip(HeroID, invoke: true);
        Finish(isDone: true, "interface/Back");
    }

    /// <summary>Nothing comes back for a piece, and none is to be had for gold alone.</summary>
    private void AskToSalvage()
    {
        if (Owned is { } piece && EquipmentActions.CanSalvage(piece))
        {
            PurchaseConfirmationView.Open(over: Object)
                ?.SetConfirmation("EquipmentView_SalvageQuestion", Translate.T("EquipmentView_Salvage"), Salvage, Meaning.Danger);
        }
        else
        {
            Salvage();
        }
    }

    private void Salvage()
    {
        if (Owned is { } piece)
            Finish(EquipmentActions.TrySalvage(piece), "interface/Stamp");
    }

    private void BalanceResetEquipment()
    {
        if (Owned is { } piece)
            Finish(EquipmentActions.TryBalanceReset(piece), "interface/Reward");
    }

    private void Finish(bool isDone, string sound)
    {
        Audio.Play(isDone ? sound : "interface/Refused");
        if (!isDone)
            return;
        Lesson.StopEquipmentEquipTutorial(); // it blocks the way back
        CloseView();
    }

    private void ToggleFavourite() => Owned?.SetFavourited(!Owned.Favourited);

    private void TellFavourited() => HintViewManager.PlayMessage("ItemFavourited");

    /// <summary>Hidden; for developers who switch the row on.</summary>
    private void AddDebugTierButtons(Pane window)
    {
        var row = window.Row("DebugTiers", spacing: 3f);
        foreach (var tier in Enumerable.Range(0, GameValue.MaxUniqueEquipmentTier + 1))
            row.Button($"Tier{tier}", $"{tier}", Meaning.Plain).OnClick.Add(() => Owned?.SetTier(tier));
        row.Object.Active = false;
    }

    [Template(TemplateName)]
    private static void Build(SceneObject root)
    {
        var window = Kit.Window(root, "");
        var header = EquipmentHeader.Add(window);
        var info = EquipmentInfo.Add(window);
        var outdated = window.Panel("BalanceUpdate");
        outdated.Text("EquipmentView_BalanceUpdated", style: Letters.Centered);
        var cost = window.Panel("Cost", Palette.Slate, padding: 18f);
        var buttons = window.Row("Buttons");
        var view = window.AsPopup(new UniqueEquipmentCard_DetailView
        {
            NameText = window.Title,
            Header = header,
            Info = info,
            BalanceUpdatePanel = outdated.Object,
            BalanceUpdatedReason = outdated.Text("", "Reason", Letters.Centered with { Size = 28f }, Palette.FadedInk),
            BalanceResetButton = outdated.Button("Reset", "EquipmentView_Reset", Meaning.Go, "Refresh"),
            CostPanel = cost.Object,
            GainText = cost.Text("", "Gain", Letters.Centered with { Weight = 900 }, Palette.Cream),
            CostText = cost.Text("", style: Letters.Centered with { Size = 38f, Weight = 900 }, color: Palette.Cream),
            LevelNote = cost.Text("", "LevelNote", Letters.Small with { Align = TextAlign.Center }, Palette.Cream),
            Buttons = buttons.Object,
            DeleteButton = buttons.Button("Salvage", "EquipmentView_Salvage", Meaning.Danger).Sized(216f, 108f),
            LevelUpButton = buttons.Button("LevelUp", "EquipmentView_LevelUp", Meaning.Spend, "Hammer"),
            EquipButton = buttons.Button("Equip", "EquipmentView_Equip", Meaning.Go),
            UnEquipButton = buttons.Button("UnEquip", "EquipmentView_UnEquip", Meaning.Plain),
            Lesson = root.Add(new EquipLesson { IsPending = EquipmentEquipTutorialGate.IsPending, PointerMode = TutorialPointerMode.FromCenter }),
        });
        view.AddDebugTierButtons(window);
        header.FavouriteButton.OnClick.Wire(view.ToggleFavourite);
        header.DetailsToggleButton.OnClick.Wire(view.ToggleShowDetails);
        view.BalanceResetButton.OnClick.Wire(view.BalanceResetEquipment);
        view.BalanceResetButton.OnRefused.Wire(view.TellFavourited);
        view.DeleteButton.OnClick.Wire(view.AskToSalvage);
        view.DeleteButton.OnRefused.Wire(view.TellFavourited);
        view.LevelUpButton.OnClick.Wire(view.AskToLevelUp);
        view.LevelUpButton.TakesDoubleClicks = true; // for many levels in a row
        view.EquipButton.OnClick.Wire(view.Equip);
        view.UnEquipButton.OnClick.Wire(view.UnEquip);
    }
}
