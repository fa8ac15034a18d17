using Velmoor.Engine.Sound;
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Tweens;
using Velmoor.Engine.Ui;
using Velmoor.Game.Actors;
using Velmoor.Game.Items.FlyOuts;
using Velmoor.Game.Ui.Following;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Items.Drops;

/// <summary>What is seen and heard of a drop: a body in the world, or an icon on its label.</summary>
public sealed class DropLook : Component
{
    private const float BounceSeconds = 0.3f;
    private const float BounceHeight = 0.45f;
    private const float EffectSeconds = 2f;

    /// <summary>Its model, which stands still in the air and turns once it lies.</summary>
    public EZRotator? Body { get; set; }
    public bool HasLabel { get; set; } = true;
    public Sprite? IconSprite { get; set; }
    public Color TextColor { get; set; } = Palette.Cream;
    public float IconRectSize { get; set; } = 75f;
    public float YOffset { get; set; } = 33f;
    public string Sound { get; set; } = "";

    /// <summary>Null until something is written, and without <see cref="HasLabel"/>.</summary>
    public DropItemLabel? Label { get => field.OrNull(); private set; }

    protected override void OnDeactivated() => Label?.Object.Destroy();

    /// <param name="amount">Left out unless above 0.</param>
    public void Write(string prefix, int amount)
    {
        if (!HasLabel || ScreenSpaceUIReferences.Instance is null)
            return;

        Label ??= Template.Named("DropItemLabel").Instantiate().Get<DropItemLabel>();
        Label.SetView(Transform, prefix, amount);
        Label.SetIcon(IconSprite, IconRectSize, YOffset);
        Label.SetTextColor(TextColor);
    }

    internal void ShowJump(float progress)
    {
        Body?.Enabled = false;
        Label?.SetLabelVisibility(false);
        Label?.SetDropScaleBounceProgress(progress);
    }

    internal void ShowLanded()
    {
        Label?.SetLabelVisibility(true);
        Label?.SetDropScaleBounceProgress(1f);
        if (Body is not { } body)
            return;

        body.Enabled = true;
        new Tween(BounceSeconds, part => body.Transform.LocalPosition = DropJump.Lift(BounceHeight, part)).With(Ease.Linear).On(body);
    }

    internal void HideLabel() => Label?.SetLabelVisibility(false);

    internal void ShowCollected()
    {
        Audio.Play(Sound);
        PoolingSystem.PlayEffect(Template.Named("PickUpPFX"), Transform.Position + Vector3.UnitY, EffectSeconds);
    }

    /// <summary>Lets its icon fly to the bag.</summary>
    internal void FlyToInventory() => CoinBurstController.Instance?.PlayInventoryPickup(Label?.Icon, IconSprite, Transform.Position);
}
