using Velmoor.Engine.Scenes;
using Velmoor.Engine.Sound;
using Velmoor.Engine.Tweens;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.CoreRunes.Views;

/// <summary>How a part of a screen answers the player. It also moves while the game is paused.</summary>
public static class CoreRuneUIFeedback
{
    private const float ResponseDuration = 0.34f;

    public static void PlaySelection(Component target, HapticType haptic = HapticType.None) => Respond(target, new Vector3(0.085f, 0.085f, 0f), haptic);

    public static void PlaySuccess(Component target, HapticType haptic) => Respond(target, new Vector3(0.06f, 0.12f, 0f), haptic);

    public static void PlayWarning(Component target, HapticType haptic) => Respond(target, new Vector3(-0.06f, -0.06f, 0f), haptic);

    public static void PlayError(Component target)
    {
        Audio.Play("interface/Refused");
        Respond(target, new Vector3(0.06f, 0f, 0f), HapticType.Light);
    }

    private static void Respond(Component target, Vector3 punch, HapticType haptic)
    {
        HapticManager.Play(haptic);
        if (target is TapButton || !target.Exists()) // a button has its own motion
            return;

        Tween.CompleteAll(target.Transform);
        target.Transform.PunchScale(punch, ResponseDuration, swings: 7, elasticity: 0.55f).Unscaled();
    }
}
