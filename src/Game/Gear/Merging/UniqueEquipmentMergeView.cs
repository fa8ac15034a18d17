/*
 * Runs the merge screen around one MergeSelection: taps change the selection, and RefreshView then
 * redraws slots, grid and merge button from it. Activation and each finished merge go through
 * ClearAllStagedCards, which reads the account anew. A merge by hand is done at once by
 * MergeSelection.Merge. Merging all takes a plan to the confirmation popup, which calls back into
 * ConfirmMergeAll to store it through EquipmentMergeAllService. The grid knows its cards by index,
 * so _shown must stay the list that it was last filled from.
 */
using Velmoor.Engine.Sound;
using Velmoor.Game.Gear.Cards;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Items;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Gear.Merging;

/// <summary>The merge screen: the player picks a piece and those that feed it, or has all spare pieces merged at once.</summary>
public sealed class UniqueEquipmentMergeView : PopUpView
{
    public const string TemplateName = "MergeView";

    private List<UniqueEquipmentSaveData> _shown = [];
    private int _heroID;

    /// <summary>Once for each merge, also for each of a merge-all.</summary>
    [field: ThreadStatic]
    public static event Action? OnItemMerged;

    /// <summary>Carries whether all is staged for a merge.</summary>
    [field: ThreadStatic]
    public static event Action<bool>? OnCardSelectionChanged;

    /// <summary>
    /// Raised whenever the view is deactivated. Like the two events above it is kept per thread: a
    /// handler added on one thread is not called when another thread raises it.
    /// </summary>
    [field: ThreadStatic]
    public static event Action? OnMergeViewClosed;

    public required MergeSlots Slots { get; init; }
    public required CardGrid Cards { get; init; }
    public required KitButton MergeButton { get; init; }
    public required KitButton MergeAllButton { get; init; }

    public MergeSelection Selection { get; } = new();

    protected override void OnActivated()
    {
        base.OnActivated();
        ClearAllStagedCards();
    }

    protected override void OnDeactivated()
    {
        base.OnDeactivated();
        OnMergeViewClosed?.Invoke();
    }

    /// <summary>
    /// Also serves as the reload after the account has changed. The plan is built anew here, so the
    /// merge-all button follows what is spare now.
    /// </summary>
    public void ClearAllStagedCards()
    {
        Selection.Clear();
        MergeAllButton.Interactable = !EquipmentMergeAllService.IsProcessing && !EquipmentMergeAllService.BuildCurrentPlan().IsEmpty;
        RefreshView();
    }

    /// <summary>Stages a piece, or takes it back when it is staged.</summary>
    public void Pick(UniqueEquipmentSaveData piece)
    {
        // Unstaging takes the later picks along: a tap on the staged target empties all slots,
        // while one on the second food frees just that.
        if (Selection.IsStaged(piece))
            Selection.Unstage(piece);
        else if (Selection.Stage(piece) is { } refusal)
            HintViewManager.PlayMessage(refusal, MergeSlots.DescribeFood(piece, Selection.CountFoods(piece))); // not every hint has room for it
        RefreshView();
    }

    public void PreviewMergeAll()
    {
        if (EquipmentMergeAllService.IsProcessing || UIController.IsShowing(nameof(EquipmentMergeAllConfirmationView)))
            return;
        // Built afresh instead of relying on the button, whose state dates from the last reload.
        if (EquipmentMergeAllService.BuildCurrentPlan() is not { IsEmpty: false } plan)
            return;

        // A merge-all may eat pieces that are staged by hand, so the selection is emptied before
        // the popup opens.
        ClearAllStagedCards();
        // The callback holds on to this one plan. A second try after a failure thus finds the
        // results already prepared in it and stores the same pieces.
        UIController.PopupOver(Object, Template.Named(nameof(EquipmentMergeAllConfirmationView)), UILayers.Prompts)
            ?.Get<EquipmentMergeAllConfirmationView>().Bind(plan, () => ConfirmMergeAll(plan));
    }

    private void RefreshView()
    {
        // Hero and list are set before Cards.Fill, because BindCard reads both.
        _heroID = PartySaveData.LeaderID;
        _shown = Selection.ListForDisplay();
        Slots.Show(Selection, _heroID);
        Cards.Fill(_shown.Count, BindCard);
        MergeButton.Interactable = Selection.State == SelectState.AllSelected;
        OnCardSelectionChanged?.Invoke(MergeButton.Interactable);
    }

    private void BindCard(Card card, int index)
    {
        var piece = _shown[index];
        // Present on every card of the grid because SetUpCard adds it when the card is made.
        var mergeCard = card.Get<UniqueEquipmentCard_MergeCard>();
        mergeCard.Bind(CardFace.Of(piece), _heroID);
        mergeCard.SetState(Selection.IsSelectable(piece), Selection.IsStaged(piece));
    }

    private void SetUpCard(Card card) => card.Object.Add(new UniqueEquipmentCard_MergeCard(card));

    private void EmptyCard(Card card) => card.Get<UniqueEquipmentCard_MergeCard>().ShowEmpty();

    private void PickAt(int index) => Pick(_shown[index]);

    private void Merge()
    {
        if (Selection.State != SelectState.AllSelected)
        {
            Log.Info("Not enough cards to merge");
            return;
        }

        // Stage judges foods one at a time. Whether they would together take a hero's last weapon
        // shows only here, with all of them picked.
        if (Selection.FindRefusal() is { } refusal)
        {
            HintViewManager.PlayMessage(refusal);
            ClearAllStagedCards();
            return;
        }

        var result = Selection.Merge();
        // Selection.Merge has already emptied the selection; this brings the screen and the
        // merge-all button up to date before the result is shown.
        ClearAllStagedCards();
        Audio.Play("interface/Merge");
        Announce(() => UIController.SpawnItemView("GetItemView_Merge").Bind([result]));
        OnItemMerged?.Invoke();
    }

    private async Task<IReadOnlyList<UniqueEquipmentSaveData>> ConfirmMergeAll(EquipmentMergeAllPlan plan)
    {
        // If this throws, nothing below runs, and the exception reaches the confirmation popup,
        // which shows the failure.
        var results = await EquipmentMergeAllService.CommitAsync(plan);
        Announce(() => ItemSystem.NotifyEquipmentMergeCompleted(results, plan.MergeCount));
        // Counts the merges on the way too: nine equal pieces of tier 0 become three of tier 1 and
        // then one of tier 2, which makes 3 + 1 = 4 calls for a single result. Each call is
        // guarded for itself, so one that throws doesn't stop the next.
        for (var i = 0; i < plan.MergeCount; i++)
            Announce(static () => OnItemMerged?.Invoke());
        // The screen may have gone during the await. The commit has ended by now, so IsProcessing
        // no longer holds the merge-all button back.
        if (this.Exists())
            Announce(ClearAllStagedCards);
        return results;
    }

    /// <summary>The merge stands, whatever goes wrong while it is told.</summary>
    private static void Announce(Action step)
    {
        try
        {
            step();
        }
        catch (Exception exception)
        {
            Log.Exception(exception);
        }
    }

    /// <summary>
    /// The guide already holds translated text, so it is shown raw and not looked up as a term.
    /// </summary>
    private void TellWhatIsMissing() => HintViewManager.PlayRawMessage(Slots.Guide.Text);

    private void TellNothingIsSpare() => HintViewManager.PlayMessage("NothingToMergeAll");

    [Template(TemplateName)]
    private static void Build(SceneObject root)
    {
        var window = Kit.Window(root, "EquipmentView_Merge", isFull: true, isBroad: true);
        var (first, second) = window.Halves();
        var slots = MergeSlots.Add(first);
        var cards = second.Fill().Cards("Pieces");
        var buttons = window.Row("Buttons");
        var view = window.AsPopup(new UniqueEquipmentMergeView
        {
            Slots = slots,
            Cards = cards,
            MergeAllButton = buttons.Button("MergeAll", "EquipmentMerge/All", Meaning.Go),
            MergeButton = buttons.Button("Merge", "EquipmentView_Merge", Meaning.Magic, "Merge"),
        });
        // A tap on any of the lower slots empties the whole selection, unlike a tap in the grid,
        // which takes back a piece and those picked after it.
        slots.OnTapped.Wire(view.ClearAllStagedCards);
        cards.OnCardMade.Wire(view.SetUpCard);
        cards.OnCardEmptied.Wire(view.EmptyCard);
        cards.OnTapped.Wire(view.PickAt);
        view.MergeButton.OnClick.Wire(view.Merge);
        view.MergeButton.OnRefused.Wire(view.TellWhatIsMissing);
        view.MergeAllButton.OnClick.Wire(view.PreviewMergeAll);
        view.MergeAllButton.OnRefused.Wire(view.TellNothingIsSpare);
    }
}
