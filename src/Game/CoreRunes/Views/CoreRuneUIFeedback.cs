/*
 * Plays short answers to the player as tweens, with haptics and, for an error, a sound. PlayPress
 * comes first in PlaySelection and PlayResponse: it finishes the motion that still runs and plays
 * the haptic, and only then do the punches, flashes and glows start. Success, warning and error go
 * through PlayResponse with their own colour and push. Each tween is started by Run, which ties it
 * to the target's transform, and CompletePreviousFeedback uses that same transform to end it.
 */
using Velmoor.Engine.Sound;
using Velmoor.Engine.Tweens;
using Velmoor.Engine.Ui;
using Velmoor.Game.Startup.Settings;
using Velmoor.Game.Ui;

namespace Velmoor.Game.CoreRunes.Views;

/// <summary>How a part of a screen answers the player. It also moves while the game is paused.</summary>
public static class CoreRuneUIFeedback
{
    public const float ResponseDuration = 0.34f;

    public static readonly Color SelectionColor = Color.Hex(0xFFC733);
    public static readonly Color SuccessColor = Color.Hex(0x73FF9E);
    public static readonly Color WarningColor = Color.Hex(0xFF9429);
    public static readonly Color ErrorColor = Color.Hex(0xFF4033);

    private const int MostGlows = 3;
    private const float LeastGlowAlpha = 0.82f;

    public static bool CanAnimate(Component target) => target.Exists() && target.Object.ActiveInHierarchy;

    /// <summary>
    /// The object's name is the whole test, in any case of letters. Renaming a glow can take it out
    /// of the pulse.
    /// </summary>
    public static bool IsGlowGraphic(string name) =>
        name.Contains("glow", StringComparison.OrdinalIgnoreCase) || name.Contains("uieffect", StringComparison.OrdinalIgnoreCase);

    /// <summary>
    /// Completes the tweens instead of just dropping them, so that scale, colour and position have
    /// settled before the next motion reads them as its resting values.
    /// </summary>
    public static void CompletePreviousFeedback(Component target) => Tween.CompleteAll(target.Transform);

    public static void PlayHaptic(HapticType haptic) => HapticManager.Play(haptic);

    public static void PlayPress(Component target, HapticType haptic)
    {
        if (!CanAnimate(target))
            return;

        if (target is not Touchable) // a button is in the middle of its own motion
            CompletePreviousFeedback(target);
        PlayHaptic(haptic);
    }

    public static void PlaySelection(Component target, HapticType haptic = HapticType.None)
    {
        PlayPress(target, haptic);
        // PlayPress doesn't say whether it went through, so the target is asked again. A Touchable
        // gets the haptic and no more, as it moves by itself.
        if (!CanAnimate(target) || target is Touchable)
            return;

        PunchScale(target, strength: 0.085f, elasticity: 0.55f);
        PulseExistingGlows(target, SelectionColor);
    }

    public static void PlaySuccess(Component target, HapticType haptic) => PlayResponse(target, SuccessColor, new Vector2(0f, 5f), haptic);

    public static void PlayWarning(Component target, HapticType haptic) => PlayResponse(target, WarningColor, new Vector2(8f, 0f), haptic);

    public static void PlayError(Component target)
    {
        // The sound comes before the checks on the target, so a refusal is heard even when its
        // target is hidden and can't move.
        Audio.Play("interface/Refused");
        PlayResponse(target, ErrorColor, new Vector2(18f, 0f), HapticType.Light);
    }

    public static void PlayResponse(Component target, Color color, Vector2 punch, HapticType haptic)
    {
        PlayPress(target, haptic);
        if (!CanAnimate(target) || target is Touchable)
            return;

        PunchPosition(target, punch);
        // The flash keeps the graphic's own alpha, so a half transparent graphic changes its hue
        // and not its strength.
        if (target.Find<Graphic>() is { } graphic)
            Flash(graphic, color with { A = graphic.Color.A }, secondsThere: 0.08f, secondsBack: 0.24f);
        PunchScale(target, strength: 0.06f, elasticity: 0.5f);
        PulseExistingGlows(target, color);
    }

    public static void PlayValueChange(Label text, bool increased)
    {
        if (!CanAnimate(text))
            return;

        CompletePreviousFeedback(text);
        Flash(text, (increased ? SuccessColor : WarningColor) with { A = text.Color.A }, secondsThere: 0.08f, secondsBack: 0.2f);
        Swell(text, increased ? 1.16f : 0.9f, secondsThere: 0.1f, secondsBack: 0.2f, Ease.OutBack);
    }

    public static void PulseExistingGlows(Component root, Color color)
    {
        foreach (var glow in root.Object.FindAllInChildren<Image>().Where(static image => IsGlowGraphic(image.Object.Name)).Take(MostGlows))
        {
            CompletePreviousFeedback(glow);
            // The colour holds alpha as 0 to 255, and WithAlpha gets a share. A faint glow with 51
            // has 0.2 and is lifted to 0.82 for the flash; one with 255 stays at 1.
            Flash(glow, color.WithAlpha(MathF.Max(glow.Color.A / 255f, LeastGlowAlpha)), secondsThere: 0.1f, secondsBack: 0.24f);
            Swell(glow, 1.16f, secondsThere: 0.14f, secondsBack: 0.24f, Ease.OutQuad);
        }
    }

    /// <summary>A refresh of the screen may set another colour meanwhile; the flash then ends in that one.</summary>
    private static void Flash(Graphic graphic, Color color, float secondsThere, float secondsBack)
    {
        // rest is the colour to return to, and shown is the last one this flash wrote.
        var (rest, shown) = (graphic.Color, graphic.Color);
        Run(graphic, new Sequence().Append(Tween.Value(0f, 1f, secondsThere, Mix)).Append(Tween.Value(1f, 0f, secondsBack, Mix)));

        void Mix(float share)
        {
            // A colour that differs from shown was set by someone else and becomes the new rest.
            // If a white label is set to grey halfway, the next step takes grey as rest, and the
            // last step, with share 0, writes plain grey.
            if (graphic.Color != shown)
                rest = graphic.Color;
            graphic.Color = shown = Color.Lerp(rest, color, share);
        }
    }

    private static void Swell(Component target, float factor, float secondsThere, float secondsBack, Ease easeBack)
    {
        // The scale is read once, when the swell begins. Started in the middle of another swell,
        // at 1.1, it would settle at 1.1, so callers complete earlier motion first.
        var rest = target.Transform.LocalScale;
        Run(target, new Sequence()
            .Append(target.Transform.ScaleTo(rest * new Vector3(factor, factor, 1f), secondsThere).With(Ease.OutQuad))
            .Append(target.Transform.ScaleTo(rest, secondsBack).With(easeBack)));
    }

    private static void PunchScale(Component target, float strength, float elasticity) =>
        Run(target, target.Transform.PunchScale(target.Transform.LocalScale * strength, ResponseDuration, swings: 7, elasticity));

    private static void PunchPosition(Component target, Vector2 punch)
    {
        var box = target.Get<Box>();
        var (rest, shown) = (box.AnchoredPosition, box.AnchoredPosition);
        // The punch swings around zero, so Shift gets a bare offset and can add it to a resting
        // place that moves.
        Run(target, Tween.Punch(static () => Vector3.Zero, Shift, new Vector3(punch, 0f), ResponseDuration, swings: 8, elasticity: 0.55f));

        void Shift(Vector3 offset)
        {
            // With rest at 100 and an offset of 18, shown is 118. If the layout then sets 200,
            // rest becomes 200, and the punch runs out there and not at 100.
            if (box.AnchoredPosition != shown) // its layout has placed it anew
                rest = box.AnchoredPosition;
            box.AnchoredPosition = shown = rest + new Vector2(offset.X, offset.Y);
        }
    }

    private static void Run(Component target, Tween tween) => tween.Unscaled().On(target.Transform).EndsWithPlay(completes: true);
}
