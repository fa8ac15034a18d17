/*
 * Runs the skill screen: filter buttons, a grid with one card for each available skill, and the
 * leader's slots. While active it listens for save and card changes, and each of them leads to
 * RefreshView, which makes missing cards and updates the others. A press on a card opens the
 * detail popup, which the static preview method also uses for callers elsewhere. On opening it
 * records a signature of the equipped skills, and on closing it compares that with the current one
 * to decide whether to report a change to the fight.
 */
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Text;
using Velmoor.Engine.Ui;
using Velmoor.Game.Analytics;
using Velmoor.Game.Data;
using Velmoor.Game.Gear;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Heroes.Rows;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Purchases;
using Velmoor.Game.Missions.Tutorial;
using Velmoor.Game.Save;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Heroes.Views.Skills;

/// <summary>The leader's slots, and all skills that there are. What changes here reaches the fight when the screen closes.</summary>
public sealed class SkillInventoryView : PopUpView
{
    /// <summary>
    /// Filled by AddCard and keyed by skill ID. Cards are not taken out again; a filter only hides
    /// them.
    /// </summary>
    private readonly Dictionary<int, SkillCard_Inventory> _cards = [];
    private readonly Dictionary<EquipmentType, KitButton> _filters = [];
    /// <summary>
    /// Taken in OnActivated and compared in OnDeactivated, so it covers one opening of the screen.
    /// </summary>
    private string _initialEquippedSkillSignature = "";
    /// <summary>
    /// Null means that no filter is on and each card shows.
    /// </summary>
    private EquipmentType? _activeFilterType;

    /// <summary>
    /// ThreadStatic gives each thread its own list of handlers, so a handler is reached only by an
    /// Invoke on the thread that added it.
    /// </summary>
    [field: ThreadStatic]
    public static event Action? OnSkillInventoryViewClosed;

    /// <summary>It closes with other skills in the slots, or on other levels, than it opened with.</summary>
    [field: ThreadStatic]
    public static event Action? OnSkillInventoryGameplayChanged;

    public required SceneObject InventoryContainer { get; init; }
    public required SceneObject SkillFilterContainer { get; init; }
    public required Button UnequipAllButton { get; init; }
    public required EquipLesson Lesson { get; init; }

    /// <summary>
    /// Looked up afresh on each read, so it follows a change of leader. Without a save for the
    /// leader it is an empty list, not null.
    /// </summary>
    private static List<EquippedSkillSaveData> Equipped => HeroSaveData.Find(PartySaveData.LeaderID)?.EquippedSkills ?? [];

    protected override void OnActivated()
    {
        base.OnActivated();
        GameAnalyticEventHandler.SendDesignEvent("FirstOpenSkillView");
        _initialEquippedSkillSignature = BuildEquippedSkillSignature();
        SkillSaveData.OnSaveDataChanged += RefreshView;
        ItemSystem.OnSkillCardCollectionChanged += RefreshView;
    }

    protected override void OnStarted()
    {
        base.OnStarted();
        CollectFilterTypes(GetPreviewSkillDatas()).ForEach(AddFilter);
        RefreshView();
    }

    protected override void OnDeactivated()
    {
        base.OnDeactivated();
        GameAnalyticEventHandler.SendDesignEvent("FirstCloseSkillView");
        SkillSaveData.OnSaveDataChanged -= RefreshView;
        ItemSystem.OnSkillCardCollectionChanged -= RefreshView;
        // Only the net result counts: a skill taken out and put back into the same slot at the
        // same level raises nothing.
        if (BuildEquippedSkillSignature() != _initialEquippedSkillSignature)
            OnSkillInventoryGameplayChanged?.Invoke();
        // The handlers above are already removed, so saving here cannot make the closing view
        // refresh itself.
        ClearNewSkillNotifications();
        OnSkillInventoryViewClosed?.Invoke();
    }

    /// <summary>Shows a skill without its buttons, as a shop does.</summary>
    /// <param name="over">What asks for it, where that may lie high.</param>
    public static bool ShowPreview(SkillData? skillData, SceneObject? over = null) => OpenDetailView(skillData, previewOnly: true, over);

    /// <summary>
    /// Passes the card's own object along as the thing that the popup has to lie over.
    /// </summary>
    public static bool ShowDetailView(SkillCardBase skillCard) => OpenDetailView(skillCard.SkillData, previewOnly: false, skillCard.Object);

    public static bool IsEquipped(int skillID) => Equipped.Exists(entry => entry.SkillID == skillID);

    /// <summary>All that the player can come by, the owned ones first.</summary>
    public static List<SkillData> GetPreviewSkillDatas() =>
    [
        .. GameDataManager.Instance.GetAllGameData<SkillData>()!.Where(static row => row.Available)
            .OrderBy(static row => SkillSaveData.Find(row.ID) is null).ThenBy(static row => row.ID),
    ];

    /// <summary>
    /// Related types share one icon. A type that is not listed gives null, and AddFilter passes
    /// that on as the button's icon.
    /// </summary>
    public static Sprite? GetWeaponIcon(EquipmentType type) => type switch
    {
        EquipmentType.Bow => "Bow",
        EquipmentType.Sword or EquipmentType.GreatSword => "Sword",
        EquipmentType.Hammer or EquipmentType.Mace => "Hammer",
        EquipmentType.Wand or EquipmentType.Staff => "Staff",
        _ => (Sprite?)null,
    };

    public void RefreshView()
    {
        foreach (var (type, button) in _filters)
            button.Panel.Look = type == _activeFilterType ? SkillFilterLook.Selected : SkillFilterLook.NotSelected;
        // With nothing equipped there is nothing to ask about, so the button is off.
        UnequipAllButton.Interactable = Equipped.Count > 0;
        foreach (var row in GetPreviewSkillDatas())
        {
            // The card is made on first sight of its row and reused at later refreshes, so its
            // press handler is added once.
            var card = _cards.GetValueOrDefault(row.ID) ?? AddCard(row);
            // Done for each row in turn, so that the children follow the current order of the
            // rows. A card made while its skill was unowned thus moves when the skill becomes
            // owned.
            card.Object.MoveToFront();
            card.Object.Active = MatchesActiveFilter(row);
            card.Bind(row);
        }
    }

    /// <summary>A second press takes the filter off.</summary>
    public void ToggleFilter(EquipmentType filterType)
    {
        // With Bow active, a press on Bow gives null and a press on Sword gives Sword, so at most
        // one filter is on.
        _activeFilterType = filterType == _activeFilterType ? null : filterType;
        RefreshView();
    }

    private static bool OpenDetailView(SkillData? skillData, bool previewOnly, SceneObject? over)
    {
        // Returns false both for a missing skill and when no popup could be opened, so callers can
        // tell whether the player saw the details.
        if (skillData is null || UIController.PopupOver(over, Template.Named("SkillDetailCard"), UILayers.Details) is not { } popup)
            return false;
        popup.Get<SkillCard_DetailView>().BindDetail(skillData, previewOnly);
        return true;
    }

    /// <summary>
    /// Joins slot, skill and level, for example "0:102:3|1:7:1", with level 0 for a skill without a
    /// save. The parts are sorted, so the order of the entries in the save does not count as a
    /// change. Only equality matters, so sorting them as text does no harm.
    /// </summary>
    private static string BuildEquippedSkillSignature() => string.Join('|', Equipped
        .Select(static entry => $"{entry.SlotIndex}:{entry.SkillID}:{SkillSaveData.Find(entry.SkillID)?.Level ?? 0}").Order(StringComparer.Ordinal));

    /// <summary>
    /// Except removes duplicates as well as Any, so two skills that need a Bow give one Bow button.
    /// The sort by name keeps the buttons in the same order each time.
    /// </summary>
    private static List<EquipmentType> CollectFilterTypes(IEnumerable<SkillData> skills) =>
        [.. skills.SelectMany(static row => row.GetRequiredEquipmentTypes()).Except([EquipmentType.Any])
            .OrderBy(static type => $"{type}", StringComparer.Ordinal)];

    /// <summary>
    /// Clears the mark on each skill that still has it, also on those the player did not open, and
    /// saves only these.
    /// </summary>
    private static void ClearNewSkillNotifications()
    {
        foreach (var skill in SaveHandler.GetAll<SkillSaveData>().FindAll(static skill => skill.isNew))
        {
            skill.isNew = false;
            SaveHandler.Set(skill);
        }
    }

    /// <summary>
    /// Without a filter the first test is true and the skill is not asked at all.
    /// </summary>
    private bool MatchesActiveFilter(SkillData skill) => _activeFilterType is not { } filter || skill.RequiresEquipmentType(filter);

    private void AddFilter(EquipmentType type)
    {
        _filters[type] = Kit.Button(SkillFilterContainer, $"Filter_{type}", "", Meaning.Go, GetWeaponIcon(type)).Sized(132f, 96f);
        _filters[type].OnClick.Add(() => ToggleFilter(type));
    }

    private SkillCard_Inventory AddCard(SkillData row)
    {
        var card = _cards[row.ID] = SkillCard_Inventory.Add(InventoryContainer, row.Key);
        card.OnCardPressed.Add(SkillCardBaseButtonPressed);
        // Hands the lesson a function instead of the button, so that the gate is asked each time
        // the lesson calls it; null means not to point now. AddCard runs once for each skill, so
        // this wait is started once for each view.
        if (row.ID == Skill102EquipTutorialGate.SkillId)
            Lesson.StartEquipmentEquipTutorialReadinessWait(() => Skill102EquipTutorialGate.CanGuideOn(Object) ? card.BaseButton : null);
        return card;
    }

    private void SkillCardBaseButtonPressed(SkillCardBase skillCard)
    {
        // The mark goes only if the details did open. A skill without a save has no mark to clear.
        if (ShowDetailView(skillCard))
            skillCard.SkillSaveData?.SetToNotNew();
    }

    /// <summary>
    /// Nothing is unequipped until the player confirms. If the question cannot open, the press has
    /// no effect.
    /// </summary>
    private void AskToUnequipAll() => PurchaseConfirmationView.Open(over: Object)
        ?.SetConfirmation("SkillView/UnequipAllQuestion", Translate.T("SkillView/UnequipAll"), UnequipAllButtonPressed, Meaning.Danger);

    private void UnequipAllButtonPressed()
    {
        // Loops over a copy, because a list that loses entries while it is enumerated throws. The
        // lookup inside cannot be null at the start: without a save Equipped is empty and the body
        // does not run.
        foreach (var entry in Equipped.ToList())
            HeroSaveData.Find(PartySaveData.LeaderID)!.UnEquipSkill(entry.SkillID);
        // Comes after the loop, so that listeners read the slots once all entries have been
        // handled.
        SkillSaveData.NotifySaveDataChanged();
    }

    [Template(nameof(SkillInventoryView))]
    private static void Build(SceneObject root)
    {
        var window = Kit.Window(root, "Hud/Title_Skills", isFull: true, isBroad: true);
        var (first, second) = window.Halves(firstWidth: 0.42f); // two columns of slots
        var slots = first.Panel("Equipped", padding: 21f);
        slots.Object.Get<ColumnLayout>().Alignment = Spot.Center;
        slots.Box.FlexibleHeight = 1f;
        slots.Text("SkillView/CastsByHimself", style: Letters.Small with { Align = TextAlign.Center }, color: Palette.FadedInk);
        SkillPanelBase.AddToScreen(slots.Object);

        var tools = second.Fill().Row("Tools");
        var filters = tools.Row("Filters", spacing: 12f, Spot.Left);
        filters.Box.FlexibleWidth = 1f;
        var unequipAll = tools.Button("UnequipAll", "SkillView/UnequipAll", Meaning.Plain).Sized(300f, 96f);
        var grid = new GridLayout { CellSize = new Vector2(159f, 210f), Spacing = new Vector2(21f), Alignment = Spot.Top };
        var view = window.AsPopup(new SkillInventoryView
        {
            InventoryContainer = second.Scroll("Skills").Object.AddChild("Cards", grid).Object,
            SkillFilterContainer = filters.Object,
            UnequipAllButton = unequipAll,
            Lesson = root.Add(new EquipLesson { IsPending = Skill102EquipTutorialGate.IsPending }),
        });
        // Wired last because the handler belongs to the view, which needs the button for its own
        // creation.
        unequipAll.OnClick.Wire(view.AskToUnequipAll);
    }

    private static class SkillFilterLook
    {
        public static readonly PanelLook Selected =
            Palette.Of(Meaning.Go) with { Body = Color.Hex(0x5499D6), Lip = Color.Hex(0x2B5982), Glows = true, Trim = Palette.Cream };
        public static readonly PanelLook NotSelected = Palette.Of(Meaning.Go) with { Body = Color.Hex(0x2B5982), Lip = Color.Hex(0x1B3852) };
    }
}
