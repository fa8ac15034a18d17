/*
 * Pops up an icon for a moment and puts it away again. Add builds the popup switched off; Play
 * sets the sprite, switches the object on and runs one sequence, whose end switches it off.
 */
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Tweens;
using Velmoor.Engine.Ui;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Actors.Bars;

/// <summary>Shows beside the hero which skill he has just cast.</summary>
public sealed class CastSkillPopup : Component
{
    private const float PopSeconds = 0.16f;
    private const float HoldSeconds = 0.45f;
    private const float FadeSeconds = 0.18f;
    private const float StartScale = 0.65f;
    private const float PeakScale = 1.12f;

    private Tween? _playing;

    public required Image Icon { get; init; }
    public required CanvasGroup Group { get; init; }

    /// <summary>
    /// Also clears up when the popup is cut short: it is left transparent, so no half-played icon
    /// is seen when the object becomes active again.
    /// </summary>
    protected override void OnDeactivated()
    {
        _playing?.Kill();
        Group.Alpha = 0f;
    }

    public void Play(Sprite icon)
    {
        // A cast during the last one's popup starts over; two sequences at once would both write
        // the scale and the alpha.
        _playing?.Kill();
        Icon.Sprite = icon;
        Group.Alpha = 0f;
        Object.Active = true;
        // Takes 0.87 seconds: 0.16 to grow, 0.08 to settle, 0.45 at rest and 0.18 to fade. Each
        // Join runs beside the step before it, so the icon is opaque halfway through its growth.
        _playing = new Sequence()
            .Append(Scale(StartScale, PeakScale, PopSeconds).With(Ease.OutBack)).Join(Fade(0f, 1f, 0.08f))
            .Append(Scale(PeakScale, 1f, PopSeconds * 0.5f).With(Ease.OutQuad))
            .Wait(HoldSeconds)
            .Append(Fade(1f, 0f, FadeSeconds)).Join(Scale(1f, 0.9f, FadeSeconds).With(Ease.InQuad))
            .Unscaled().On(this).OnEnd(() => Object.Active = false);
    }

    internal static CastSkillPopup Add(SceneObject bar)
    {
        var chip = bar.AddChild("CastSkill", new Panel { Look = Palette.Chip with { Radius = 22f }, CatchesPointer = false })
            .Sized(72f, 72f).At(Spot.Right, 80f, -22f).Object; // inside the circle on which the guiding arrow goes round him
        chip.Active = false;
        var icon = Kit.Icon(chip, "Icon", null, 56f).At(Spot.Center);
        icon.CatchesPointer = false;
        return chip.Add(new CastSkillPopup { Icon = icon, Group = chip.Add<CanvasGroup>() });
    }

    private Tween Scale(float from, float to, float seconds) => Tween.Value(from, to, seconds, size => Transform.LocalScale = new Vector3(size));

    private Tween Fade(float from, float to, float seconds) => Tween.Value(from, to, seconds, alpha => Group.Alpha = alpha);
}
