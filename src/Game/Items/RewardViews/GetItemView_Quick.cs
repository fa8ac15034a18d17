/*
 * Shows a grant as one grid of cards and closes by tap or timer. Build makes the object and wires
 * the click of the ground to Close; each Bind then refills the same grid and starts the timer
 * anew, so the view can be bound again.
 */
using Velmoor.Engine.Sound;
using Velmoor.Engine.Tweens;
using Velmoor.Engine.Ui;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Items.RewardViews;

/// <summary>Shows a whole reward at once, until a tap. One of these serves all grants.</summary>
public sealed class GetItemView_Quick : GetItemView
{
    private const float OpenSeconds = 99f;

    private Tween? _timeout;

    public required RewardGrid Cards { get; set; }
    public required Box AnimationTarget { get; set; }

    protected override void OnActivated()
    {
        base.OnActivated();
        AnimationTarget.Transform.LocalScale = new Vector3(1.5f);
        AnimationTarget.Transform.ScaleTo(Vector3.One, 0.25f).With(Ease.OutBack).Unscaled();
    }

    public override void Bind(IReadOnlyList<GameItem> items)
    {
        // Pieces that are alike share a card.
        var groups = items.GroupBy(static item =>
            item is UniqueEquipmentSaveData piece ? (piece.ID, piece.Tier, piece.Level) : (object)item).ToList();
        // The grid picks its columns and cell size from this count, so it has to come before the
        // first AddCard.
        Cards.Prepare(groups.Count);
        foreach (var group in groups)
        {
            var card = Cards.AddCard(group.First());
            // A piece counts as at least 1: two alike with an amount of 0 show 2. Other things add
            // up their amounts as they are.
            card.SetAmountText(group.Sum(static item => item is UniqueEquipmentSaveData ? Math.Max(1, item.amount) : item.amount));
            card.TurnIn(0.2f, Ease.OutBack);
        }

        Audio.Play("interface/Reward");
        // A timer left from an earlier Bind would close the view too early for the newer reward.
        _timeout?.Kill();
        _timeout = Tween.Call(OpenSeconds, Close).Unscaled().On(this);
    }

    public void Close() => Object.Active = false;

    protected override void CloseAtOnce() => Close();

    [Template("GetItemView_Quick")]
    private static void Build(SceneObject root)
    {
        root.Add(new Canvas { Order = TopSortingOrder });
        var ground = AddGround(root);
        // Taps on the cards have to get through to the ground, whose click closes the view.
        var content = root.AddChild("Content", new CanvasGroup { BlocksPointer = false });
        var cards = RewardGrid.Add(content.Object);
        AddCaption(root, "TapHint", "GetItemView_TapToClose", Letters.Centered).Sized(900f, 60f).At(Spot.Bottom, 0f, 210f);
        var view = root.Add(new GetItemView_Quick { NextButton = ground, Cards = cards, AnimationTarget = content.Box });
        ground.OnClick.Wire(view.Close);
    }
}
