/*
 * Shows what a merge-all plan would give and, once confirmed, runs the storing action that its
 * caller handed over. Bind comes first: it fills the labels and cards from the plan and keeps the
 * action, without which Confirm does nothing. Confirm starts ConfirmAsync, which locks the popup
 * through SetBusy and awaits the action. Success closes the popup and shows the new pieces; a
 * failure unlocks it and shows a message. _isProcessing and _isStale together decide whether the
 * player may confirm, and _isProcessing alone whether he may leave.
 */
using Velmoor.Engine.Sound;
using Velmoor.Engine.Ui;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Items;
using Velmoor.Game.Items.RewardViews;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Gear.Merging;

/// <summary>Shows what merging everything would give, and stays until that is stored.</summary>
public sealed class EquipmentMergeAllConfirmationView : PopUpView, IUIBackNavigationGuard
{
    private const string Term = "EquipmentMergeAll_";
    private const int Columns = 5;
    private const float RowHeight = 192f;

    private Func<Task<IReadOnlyList<UniqueEquipmentSaveData>>>? _confirmAction;
    private bool _isProcessing;
    /// <summary>
    /// Set when the account no longer matches the plan. It then stays set, as Confirm starts no
    /// further attempt.
    /// </summary>
    private bool _isStale;

    public required Label SummaryText { get; init; }
    public required Box ResultHollow { get; init; }
    public required SceneObject ResultContainer { get; init; }
    public required Label StatusText { get; init; }
    public required KitButton ConfirmButton { get; init; }

    public bool CanCloseWithBackNavigation() => !_isProcessing;

    public override void CloseView()
    {
        if (!_isProcessing)
            base.CloseView();
    }

    /// <param name="confirmAction">Stores the merge and gives back the new pieces.</param>
    public void Bind(EquipmentMergeAllPlan plan, Func<Task<IReadOnlyList<UniqueEquipmentSaveData>>> confirmAction)
    {
        _confirmAction = confirmAction;
        SummaryText.Text = Translate.T(Term + "Summary", plan.Inputs.Count, plan.ResultCount);
        StatusText.Object.Active = false;
        // The integer division rounds the rows up: 7 results give (7 + 4) / 5 = 2 rows and a
        // height of 432. From 16 results on, the 3.5 is the smaller number and the height stays at
        // 720.
        ResultHollow.PreferredHeight = 48f + RowHeight * MathF.Min(3.5f, (plan.Results.Count + Columns - 1) / Columns);
        foreach (var result in plan.Results)
        {
            var card = GetItemCard.Add(ResultContainer, side: 138f, isOnPaper: true);
            // A record made for the card alone, with the count of equal results as its amount. It
            // is not put into the save here.
            card.Bind(new UniqueEquipmentSaveData { ID = result.ID, Tier = result.Tier, amount = result.Count });
            card.ShowAmountInNamePosition();
        }
    }

    private void Confirm()
    {
        if (!_isProcessing && !_isStale && _confirmAction is not null)
            ConfirmAsync(_confirmAction).Forget();
    }

    private async Task ConfirmAsync(Func<Task<IReadOnlyList<UniqueEquipmentSaveData>>> confirmAction)
    {
        // Comes before the await, so that a second tap meanwhile finds _isProcessing set and
        // starts nothing.
        SetBusy(true);
        IReadOnlyList<UniqueEquipmentSaveData> results;
        try
        {
            results = await confirmAction();
        }
        catch (Exception failure)
        {
            // Must be set before ShowFailure, which picks its message by it. After any other
            // failure the same action may be tried again.
            _isStale = failure is EquipmentMergeAllInventoryChangedException;
            if (!_isStale)
                Log.Warning("[EquipmentMergeAll] " + failure);
            if (this.Exists())
                ShowFailure();
            return;
        }

        // The popup may have gone during the await. The action has succeeded by then, so just the
        // display is skipped.
        if (!this.Exists())
            return;
        // Lifts the block on back navigation while the view that asked for it still exists.
        SetBusy(false);
        UIController.CloseUIImmediately(Object);
        Audio.Play("interface/Merge");
        GetItemHandler.ShowItemsInView(results, GetItemHandler.QuickView);
    }

    private void ShowFailure()
    {
        SetBusy(false);
        Audio.Play("interface/Refused");
        StatusText.Text = Translate.T(Term + (_isStale ? "Changed" : "Failed"));
        StatusText.Object.Active = true;
    }

    private void SetBusy(bool busy)
    {
        _isProcessing = busy;
        UIController.SetBackNavigationBlocked(this, busy);
        // After a failure through staleness the button stays off although nothing is running any
        // more.
        ConfirmButton.Interactable = !busy && !_isStale;
        CloseButtons.ForEach(button => button.Interactable = !busy);
        LocalizedText.Write(ConfirmButton.Caption!, Term + (busy ? "Saving" : "Confirm"));
    }

    [Template(nameof(EquipmentMergeAllConfirmationView))]
    private static void Build(SceneObject root)
    {
        var window = Kit.Window(root, Term + "Title");
        var summary = window.Text("", "Summary", Letters.Centered with { Size = 40f, Weight = 900 });
        var results = window.Scroll("Results");
        window.Text(Term + "ConfirmRules", "Rules", Letters.Centered with { Size = 28f }, Palette.FadedInk);
        var status = window.Text("", "Status", Letters.Centered, TextColors.Missing.GetColorFromHex());
        var buttons = window.Row("Buttons");
        var cancel = buttons.Button("Cancel", Term + "Cancel", Meaning.Plain);
        var view = window.AsPopup(new EquipmentMergeAllConfirmationView
        {
            SummaryText = summary,
            ResultHollow = results.View.Box,
            ResultContainer = results.Grid("Cards", Columns).Object,
            StatusText = status,
            ConfirmButton = buttons.Button("Confirm", Term + "Confirm", Meaning.Magic),
        });
        // Makes cancel one of the buttons that SetBusy turns off while the merge is being stored.
        view.CloseButtons.Add(cancel);
        view.ConfirmButton.OnClick.Wire(view.Confirm);
    }
}
