/*
 * Lets the player lock supports of a rune and pay to roll the others. RerollAll first has the
 * service change the rune and then starts a reel for each unlocked support, so the animation only
 * reveals a result that already stands. While there are reels, OnFrameUpdate moves them and the
 * view can be neither closed nor rolled again. When all are at rest, CompleteRerollAnimation drops
 * them, and Refresh draws the rune as it now is.
 */
using Velmoor.Engine.Sound;
using Velmoor.Engine.Ui;
using Velmoor.Game.CoreRunes.Records;
using Velmoor.Game.CoreRunes.Texts;
using Velmoor.Game.CoreRunes.Transactions;
using Velmoor.Game.Items;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.CoreRunes.Views;

/// <summary>The reforge: the player locks the supports that he likes, and pays to roll the others again.</summary>
public sealed class CoreRuneHandmadeReforgeView : CoreRuneScreen, IUIBackNavigationGuard
{
    public const string TemplateName = "CoreRuneReforgeView";

    private const string Dust = CoreRuneTransactionService.RuneDustKey;
    private const string Stone = CoreRuneTransactionService.LockStoneKey;

    private CoreRuneSaveData _rune = null!;
    /// <summary>
    /// One reel for each line still being revealed. The list doubles as the state of the view: not
    /// empty means that an animation is running.
    /// </summary>
    private List<RerollReel> _reels = [];
    private float _rolledAt;

    public required CoreRuneSheet Sheet { get; init; }
    public required Label LockedCountText { get; init; }
    public required Label LockStoneAmountText { get; init; }
    public required Label DustCostText { get; init; }
    public required KitButton RerollAllButton { get; init; }

    public bool IsRerollAnimating => _reels.Count > 0;

    /// <summary>
    /// Back navigation asks here, while CloseView makes the same test for other ways of closing.
    /// </summary>
    public bool CanCloseWithBackNavigation() => !IsRerollAnimating;

    public void Show(CoreRuneSaveData rune)
    {
        (_rune, _reels) = (rune, []);
        Refresh();
    }

    public override void CloseView()
    {
        if (!IsRerollAnimating)
            base.CloseView();
    }

    protected override void Refresh()
    {
        // The buttons follow the reels, so Refresh has to run again after the list is emptied, or
        // they would stay disabled.
        RerollAllButton.Interactable = !IsRerollAnimating;
        CloseButtons.ForEach(button => button.Interactable = !IsRerollAnimating);
        // Drawing the sheet during the animation would show the new supports at once and break
        // into the rolling lines.
        if (!IsRerollAnimating)
            Sheet.Show(_rune, ToggleLock);

        var (cost, stones) = (Service.GetRerollAllCost(_rune), Owned(Stone));
        DustCostText.Text = CoreRuneHandmadeUI.FormatMaterialCost(Dust, Owned(Dust), cost.RuneDust)
            + (cost.LockStones > 0 ? "  " + CoreRuneHandmadeUI.FormatMaterialCost(Stone, stones, cost.LockStones) : "");
        LockStoneAmountText.Text = $"{Stone.AsSpriteTag()} x{stones}";
        // The last failure, if there is one, takes the place of the count. With two supports
        // locked the default text reads "Locked 2/3".
        LockedCountText.Text = LastFailure?.ColorChange(TextColors.Missing)
            ?? CoreRuneLocalization.Ui("LockedCountFormat", "Locked {0}/3", _rune.CountLockedSupports());
        // Only the look changes when the player cannot pay. The button still hears a tap, so the
        // attempt goes through Execute and its failure can be shown.
        RerollAllButton.Panel.Look = Service.CanAffordRerollAll(_rune) ? Palette.Of(Meaning.Spend) : Palette.Unusable;
        RerollAllButton.Note!.Text = $"{CurrencyItem.GoldTag} {CoreRuneHandmadeUI.FormatNeededCost(cost.Gold, Service.GetGold())}";
    }

    protected override void OnFrameUpdate()
    {
        if (!IsRerollAnimating)
            return;

        // The &= does not short-circuit, so each reel is drawn in each frame even after one has
        // reported that it is still moving.
        var areAtRest = true;
        foreach (var reel in _reels)
            areAtRest &= reel.ShowAt(Time.UnscaledNow - _rolledAt);
        if (areAtRest)
            CompleteRerollAnimation();
    }

    private void CompleteRerollAnimation()
    {
        // The field is emptied before Refresh, which would otherwise take the animation to be
        // running and leave the sheet and the buttons alone. The local list keeps the reels for
        // their celebration, which comes last because a redraw sets the lines back to rest.
        var reels = _reels;
        _reels = [];
        Refresh();
        reels.ForEach(static reel => reel.Celebrate());
        Audio.Play("interface/Merge");
        Sheet.RuneCard.Celebrate(HapticType.Heavy);
    }

    private void ToggleLock(int index)
    {
        if (!Execute(() => Service.ToggleLock(_rune, index), Sheet.Supports[index]))
            return;

        CoreRuneUIFeedback.PlaySelection(Sheet.Supports[index], HapticType.Light);
        // Read after the toggle, so it is the new state: a support just locked counts as an
        // increase.
        CoreRuneUIFeedback.PlayValueChange(LockedCountText, increased: _rune.GetSupportAffixes()[index].isLocked);
    }

    private void RerollAll()
    {
        // The reels are tested here too, so a second tap cannot pay for another roll before the
        // first has been revealed.
        if (IsRerollAnimating || !Execute(() => Service.RerollAllUnlocked(_rune), DustCostText))
            return;

        CoreRuneUIFeedback.PlayHaptic(HapticType.Medium);
        StartRerollAnimation();
    }

    private void StartRerollAnimation()
    {
        // One starting time for all reels; each gets the time elapsed since then and judges for
        // itself when it is at rest.
        _rolledAt = Time.UnscaledNow;
        foreach (var (index, support) in _rune.GetSupportAffixes().Index())
        {
            var slot = Sheet.Supports[index];
            slot.SetControlsInteractable(false);
            // A locked line keeps its lock in sight, though disabled, and a rolling line hides its
            // own. Completing the animation redraws the sheet, which brings the controls back.
            slot.SetLockControlVisible(support.isLocked);
            if (!support.isLocked)
                _reels.Add(new RerollReel(slot, index, _rune.Family, support));
        }
    }

    [Template(TemplateName)]
    private static void Build(SceneObject root)
    {
        var window = Kit.Window(root, "CoreRune/UI/Reforge");
        var sheet = CoreRuneSheet.Add(window);
        var locks = window.Row("Locks");
        var view = window.AsPopup(new CoreRuneHandmadeReforgeView
        {
            Sheet = sheet,
            LockedCountText = locks.Text("", "LockedCount").Flexible(width: 1f),
            LockStoneAmountText = locks.Text("", "LockStones", Letters.Text with { Wrap = false }),
            DustCostText = window.Text("", "Cost", Letters.Caption),
            RerollAllButton = window.Row("Buttons").Button("RerollAll", "CoreRune/UI/Reforge", Meaning.Spend, note: "")
                .Sized(height: 138f).Flexible(width: 1f),
        });
        view.RerollAllButton.OnClick.Wire(view.RerollAll);
    }
}
