/*
 * Builds the equipment screen and redraws it whole from the save records. Build lays out the parts
 * and wires their buttons; activation subscribes RefreshView to the records' events, so an action
 * here changes a record and the event brings the redraw. A tap on a filled slot or a bag card
 * opens the details, while a tap on an empty slot narrows the bag to what fits there. That asked
 * slot and the mark for the lesson's piece are the only state held between redraws, besides the
 * hero in view, whom the base class keeps.
 */
using Velmoor.Engine.Sound;
using Velmoor.Engine.Ui;
using Velmoor.Game.CoreRunes.Records;
using Velmoor.Game.Gear.Cards;
using Velmoor.Game.Gear.Details;
using Velmoor.Game.Gear.Merging;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Gear.Stats;
using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Heroes.Views.Party;
using Velmoor.Game.Hud.Badges;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Purchases;
using Velmoor.Game.Items.Records;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Missions.Tutorial;
using Velmoor.Game.Save;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Gear.Inventory;

/// <summary>The equipment screen: what a hero wears, and the bag that all heroes share. It keeps nothing, and follows the records.</summary>
public sealed class InventoryController_Unique : InventoryControllerBase
{
    public const string TemplateName = "EquipmentView";

    /// <summary>
    /// Set by each RefreshView and read later by the lesson's callback, which must not point at the
    /// first card when another piece lies there.
    /// </summary>
    private bool _hasLessonPiece;
    private EquipmentSlot? _askedSlot; // is empty and lit, and the bag shows only what fits there

    /// <summary>
    /// The field behind the event is separate for each thread, so a listener hears only what is
    /// raised on the thread where it subscribed. The same goes for the two events below.
    /// </summary>
    [field: ThreadStatic]
    public static event Action? ViewOpen;

    [field: ThreadStatic]
    public static event Action? ViewClose;

    /// <summary>Comes in place of one event for each piece.</summary>
    [field: ThreadStatic]
    public static event Action? OnUnEquipAll;

    public required WornPanel Worn { get; init; }
    public required CoreRuneSlot CoreRuneSlot { get; init; }
    public required HeroStats Stats { get; init; }
    public required SortButtons Sort { get; init; }
    public required BagGrid Bag { get; init; }
    public required Button CycleHeroButton { get; init; }
    public required EquipLesson Lesson { get; init; }

    /// <summary>
    /// Looked up anew at each read, and empty when the hero has no record.
    /// </summary>
    private List<UniqueEquipmentSaveData> WornPieces => HeroSaveData.Find(CurrentViewHero)?.GetWornUniques() ?? [];

    protected override void OnActivated()
    {
        // The base goes first because it sets CurrentViewHero, which RefreshView reads as soon as
        // one of the events below is raised.
        base.OnActivated();
        TutorialSaveData.TryRecordEquipmentInventoryOpened();
        ViewOpen?.Invoke();
        // These events are static and outlive the screen. Each line here needs its counterpart in
        // OnDeactivated, or a closed screen would be kept alive and go on redrawing.
        UniqueEquipmentSaveData.OnEquipPositionChanged += RefreshView;
        UniqueEquipmentSaveData.OnSaveDataChanged += RefreshView;
        UniqueEquipmentSaveData.OnSalvaged += RefreshView;
        ItemSystem.OnEquipmentCollectionChanged += RefreshView;
        CoreRuneSaveData.OnEquipChanged += RefreshView;
        CoreRuneSaveData.OnSaveDataChanged += RefreshView;
        TutorialSaveData.EquipmentEquipTutorialProgressChanged += RefreshView; // or its piece would leave the first place under the next tap
        CurrencySaveData.OnAmountChanged += RefreshUpgradeNotifications;
        Lesson.StartEquipmentEquipTutorialReadinessWait(() => _hasLessonPiece ? Bag.FirstCard : null);
    }

    protected override void OnDeactivated()
    {
        // Listening ends before the records below are written, so that nothing they raise redraws
        // a screen that is closing.
        base.OnDeactivated();
        UniqueEquipmentSaveData.OnEquipPositionChanged -= RefreshView;
        UniqueEquipmentSaveData.OnSaveDataChanged -= RefreshView;
        UniqueEquipmentSaveData.OnSalvaged -= RefreshView;
        ItemSystem.OnEquipmentCollectionChanged -= RefreshView;
        CoreRuneSaveData.OnEquipChanged -= RefreshView;
        CoreRuneSaveData.OnSaveDataChanged -= RefreshView;
        TutorialSaveData.EquipmentEquipTutorialProgressChanged -= RefreshView;
        CurrencySaveData.OnAmountChanged -= RefreshUpgradeNotifications;
        ClearNewEquipmentNotifications();
        TutorialSaveData.TryRecordEquipmentInventoryClosed();
        ViewClose?.Invoke();
    }

    public static InventoryController_Unique? Open() =>
        UIController.PopupUI(Template.Named(TemplateName), UILayers.Screens)?.Get<InventoryController_Unique>();

    public static bool HasEquipableEquipmentForEmptySlot(int heroId) => EmptySlots.FindFillable(heroId).Count > 0;

    /// <summary>Without an event: the hero need not dress anew for it.</summary>
    public static void ClearNewEquipmentNotifications()
    {
        foreach (var piece in SaveHandler.GetAll<UniqueEquipmentSaveData>().Where(piece => piece.isNew))
        {
            piece.isNew = false;
            SaveHandler.Set(piece);
        }
    }

    public void ShowDetailView(UniqueEquipmentCardBase card)
    {
        // An empty card has no details to show.
        if (card.UniqueEquipmentSaveData is not { } piece)
            return;

        // Opening any piece ends the lesson, not just the one it points at.
        Lesson.StopEquipmentEquipTutorial();
        UniqueEquipmentCard_DetailView.Open(Object)?.Bind(piece, card.HeroID);
        piece.SetToNotNew();
    }

    public void OpenMergeView() => UIController.PopupOver(Object, Template.Named(UniqueEquipmentMergeView.TemplateName), UILayers.Details);

    public void OpenPartyView() => PartyView.Open(UILayers.Details);

    public void OpenPresets() => EquipmentPresetPanel.Open(Object, CurrentViewHero);

    protected override void RefreshView()
    {
        var heroID = CurrentViewHero;
        ResetInventorySlots();
        Worn.Show(heroID, WornPieces);
        // Has to follow Worn.Show, which writes the name from the hero's row into the same label.
        Worn.HeroNameText.Text = PartyManager.GetHeroName(heroID);
        var fillable = EmptySlots.FindFillable(heroID);
        foreach (var slot in Worn.EquipmentSlots)
        {
            slot.SetEquipHintNotification(fillable.Contains(slot.EquipmentPosition));
            slot.Card.Card.Enabled = true; // an empty one tells what fits
        }

        CoreRuneSlot.RefreshCoreRuneSlot(heroID);
        CycleHeroButton.Object.Active = OwnedHeroes.Count > 1;
        Stats.Show(heroID);

        // Needs the cards that Worn.Show has just bound. Once the asked slot is filled, the
        // question is dropped before the bag is filtered, so the whole bag returns in this same
        // redraw. After a change of hero the question stays if his slot is empty too, and the bag
        // then shows what fits him.
        if (_askedSlot is { Card.UniqueEquipmentSaveData: not null })
            AskSlot(null);
        var spare = SaveHandler.GetAll<UniqueEquipmentSaveData>().Where(piece => !piece.IsWorn && FitsAskedSlot(piece));
        var bag = BagOrder.SortEquipmentList(spare, Sort.Type, Sort.Direction);
        // Comes after the sorting, since the lesson's piece goes first whatever order the player
        // chose. With no lesson pending the sorted list is left alone.
        _hasLessonPiece = EquipmentEquipTutorialGate.IsPending() && BagOrder.TryPutLessonPieceFirst(bag, heroID);
        Bag.RefreshBagCards(bag, heroID, emptyTerm: _askedSlot is null ? "EquipmentView_EmptyBag" : "EquipmentView_NothingFits");
    }

    private void PressSlot(UniqueEquipmentCardBase card)
    {
        if (card.UniqueEquipmentSaveData is not null)
        {
            ShowDetailView(card);
            return;
        }

        // Cards reach this method only from the slots of this panel, so the slot is found.
        var group = Worn.EquipmentSlots.Find(slot => slot.Card == card)!.EquipmentPosition.GetEquipmentGroupForSlot();
        // If two slots share a group and both are empty, a tap on the second asks for the first;
        // if the first is filled, it asks for the second. The tapped slot itself meets the test,
        // so there is a match.
        ShowWhatFits(Worn.EquipmentSlots.Find(slot => // of two empty ones the first, for that is filled first
            slot.Card.UniqueEquipmentSaveData is null && slot.EquipmentPosition.GetEquipmentGroupForSlot() == group)!);
    }

    /// <summary>Until the slot is filled or tapped again.</summary>
    private void ShowWhatFits(EquipmentSlot slot)
    {
        // The lit ring reports its own slot here, so a second tap finds it already asked and
        // clears the question.
        AskSlot(slot == _askedSlot ? null : slot);
        RefreshView();
        Bag.ScrollToTop();
    }

    /// <summary>
    /// Does not redraw, because RefreshView calls it midway. The old slot is released first, which
    /// removes its listener and hides its ring.
    /// </summary>
    private void AskSlot(EquipmentSlot? slot)
    {
        _askedSlot?.UnSubscribe();
        _askedSlot = slot;
        slot?.Subscribe(ShowWhatFits);
    }

    private bool FitsAskedSlot(UniqueEquipmentSaveData piece) =>
        _askedSlot is null || EmptySlots.Fits(piece, _askedSlot.EquipmentPosition, CurrentViewHero);

    /// <summary>
    /// Money changes no piece, so only the marks on the cards, worn and in the bag, are worked out
    /// again and the bag is not rebuilt.
    /// </summary>
    private void RefreshUpgradeNotifications() =>
        FindAllInChildren<UniqueEquipmentCard_Inventory>().ForEach(card => card.RefreshUpgradeNotification());

    private void AskToUnEquipAll() => PurchaseConfirmationView.Open(over: Object)
        ?.SetConfirmation("EquipmentView_UnEquipAllQuestion", Translate.T("EquipmentView_UnEquipAll"), UnEquipAll, Meaning.Danger);

    private void UnEquipAll()
    {
        // Each piece comes off silently, so a full set does not cause one redraw per piece.
        // RefreshView is therefore called by hand below.
        foreach (var piece in WornPieces)
            piece.SetToUnEquip(CurrentViewHero, invoke: false);
        Audio.Play("interface/Back");
        OnUnEquipAll?.Invoke();
        RefreshView();
    }

    [Template(TemplateName)]
    private static void Build(SceneObject root)
    {
        var window = Kit.Window(root, "EquipmentView_Title", isFull: true, isBroad: true);
        var (first, second) = window.Halves();
        var worn = WornPanel.Add(first);
        var stats = HeroStats.Add(first, worn.Frame);
        var tools = second.Fill().Row("Tools", spacing: 12f);
        var view = window.AsPopup(new InventoryController_Unique
        {
            Worn = worn,
            CoreRuneSlot = CoreRuneSlot.Add(worn.Frame).At(Spot.BottomRight, -21f, 21f),
            CycleHeroButton = Kit.Button(worn.Frame, "NextHero", "", Meaning.Plain, "ArrowRight")
                .Sized(96f, 96f).At(Spot.TopRight, -21f, -21f),
            Stats = stats,
            Sort = SortButtons.Add(tools),
            Bag = BagGrid.Add(second),
            Lesson = root.Add(new EquipLesson { IsPending = EquipmentEquipTutorialGate.IsPending }),
        });
        // The sort buttons are already in the row, so this stretching gap pushes the presets
        // button to the far end.
        tools.Column("Gap").Box.FlexibleWidth = 1f;
        var presets = tools.Button("EquipmentPresetsButton", "EquipmentPresets/Launcher", Meaning.Plain, "Star").Sized(300f, 96f);
        presets.OnClick.Wire(view.OpenPresets);

        var buttons = window.Row("Buttons");
        buttons.Button("UnEquipAll", "EquipmentView_UnEquipAll", Meaning.Plain).OnClick.Wire(view.AskToUnEquipAll);
        var merge = buttons.Button("Merge", "EquipmentView_Merge", Meaning.Magic, "Merge");
        merge.Object.Add(new Notification_HaveMergeables { NotificationDot = Badge.Add(merge.Object) });
        merge.OnClick.Wire(view.OpenMergeView);
        buttons.Button("Party", "EquipmentView_Party", Meaning.Go).OnClick.Wire(view.OpenPartyView);

        view.CycleHeroButton.OnClick.Wire(view.CycleHeroView);
        view.Sort.OnChanged.Wire(view.RefreshView);
        // Bag cards go straight to the details. Worn cards go through PressSlot instead, because
        // they may be empty.
        view.Bag.OnCardPressed.Wire(view.ShowDetailView);
        foreach (var slot in worn.EquipmentSlots)
            slot.Card.OnCardPressed.Wire(view.PressSlot);
    }
}
