/*
 * Each method wraps a getter and a setter of the transform in a Tween, so the starting value is
 * read when the tween begins, after any delay, not when the method is called. On stores the
 * transform's Object as the target, so KillAll finds the tween by either.
 */
using Velmoor.Engine.Scenes;

namespace Velmoor.Engine.Tweens;

/// <summary>The usual changes of a placement. All find their target by its transform.</summary>
public static class TransformTweens
{
    public static Tween MoveTo(this Transform transform, Vector3 position, float seconds) =>
        Tween.To(() => transform.Position, value => transform.Position = value, position, seconds).On(transform);

    /// <summary>
    /// X and Z are read anew at every step, so something else may move them meanwhile.
    /// </summary>
    public static Tween RiseTo(this Transform transform, float localHeight, float seconds) => Tween.To(
        () => transform.LocalPosition.Y,
        value => transform.LocalPosition = transform.LocalPosition with { Y = value },
        localHeight,
        seconds).On(transform);

    public static Tween ScaleTo(this Transform transform, Vector3 scale, float seconds) =>
        Tween.To(() => transform.LocalScale, value => transform.LocalScale = value, scale, seconds).On(transform);

    /// <summary>
    /// The strength is added to the scale, not multiplied: 0.2 on a scale of 2 stays below 2.2.
    /// </summary>
    public static Tween PunchScale(this Transform transform, Vector3 strength, float seconds, int swings = 10, float elasticity = 1f) =>
        Tween.Punch(() => transform.LocalScale, value => transform.LocalScale = value, strength, seconds, swings, elasticity).On(transform);

    public static Tween ShakeScale(this Transform transform, Vector3 strength, float seconds, int swings = 10, bool fadesOut = true) =>
        Tween.Shake(() => transform.LocalScale, value => transform.LocalScale = value, strength, seconds, swings, fadesOut).On(transform);
}
