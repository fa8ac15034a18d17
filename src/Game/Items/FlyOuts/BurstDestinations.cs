/*
 * Keeps the boxes registered for each counter id, and the scale each box has at rest. Find picks
 * the box that icons fly to, and Punch bounces it from the remembered scale, so that quick
 * arrivals do not make it grow. While a box is in _punches its scale must stay in _restScales,
 * which is why Forget rests it before dropping the scale.
 */
using Velmoor.Engine.Tweens;
using Velmoor.Engine.Ui;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Following;

namespace Velmoor.Game.Items.FlyOuts;

/// <summary>Knows which counter takes which rewards, and lets it bounce when one arrives.</summary>
internal sealed class BurstDestinations
{
    public const float PunchSeconds = 0.28f;

    private readonly List<(CoinBurstDestinationId Id, Box Target)> _targets = []; // the newest is last
    private readonly Dictionary<Box, Vector3> _restScales = [];
    private readonly Dictionary<Box, Tween> _punches = [];

    public void Register(CoinBurstDestinationId id, Box target)
    {
        // Taken out first, so registering again makes no duplicate but moves the box to the end,
        // where Find looks first.
        _targets.Remove((id, target));
        _targets.Add((id, target));
        Remember(target);
    }

    /// <summary>Its size before anything lets it bounce: a finger, too, makes a button smaller for a moment.</summary>
    public void Remember(Box target) => _restScales.TryAdd(target, target.Transform.LocalScale);

    public void Forget(Box target)
    {
        Rest(target);
        _restScales.Remove(target);
    }

    public void Unregister(CoinBurstDestinationId id, Box target)
    {
        _targets.Remove((id, target));
        // One box may serve several ids; its scale is kept until the last of them is gone.
        if (!_targets.Exists(entry => entry.Target == target))
            Forget(target);
    }

    /// <summary>The newest that is seen, else the newest, else a corner of the window.</summary>
    public Box? Find(CoinBurstDestinationId id)
    {
        _targets.RemoveAll(static entry => !entry.Target.Exists());
        // The corners are indexed by the number of the id. CoinBurstController.Add appends 0 to 4,
        // so UpgradeMaterials (5) borrows Gold's; Keys (6) lies past those five and gets null
        // unless a counter is registered.
        var fallback = (int)(id == CoinBurstDestinationId.UpgradeMaterials ? CoinBurstDestinationId.Gold : id);
        return _targets.FindLast(entry => entry.Id == id && CanBounce(entry.Target)).Target
            ?? _targets.FindLast(entry => entry.Id == id).Target
            ?? ScreenSpaceUIReferences.Instance?.FlyDestinations.ElementAtOrDefault(fallback);
    }

    public static bool CanBounce(Box target) =>
        target.ActiveAndEnabled
        && target.FindInParents<Canvas>() is { ActiveAndEnabled: true }
        && !IsFadedOut(target.Object)
        && !UIController.IsCoveredByOpenPopup(target.Object);

    public void Punch(Box target)
    {
        Rest(target);
        Remember(target);
        target.Transform.LocalScale = _restScales[target];
        _punches[target] = target.Transform.PunchScale(0.18f * _restScales[target], PunchSeconds, swings: 5, elasticity: 0.5f)
            .Unscaled().OnEnd(() => Rest(target));
    }

    public void Rest(Box target)
    {
        // Removed before the kill, so a further Rest for the same box, as from the tween's OnEnd,
        // returns here.
        if (!_punches.Remove(target, out var punch))
            return;

        punch.Kill();
        target.OrNull()?.Transform.LocalScale = _restScales[target];
    }

    public void RestAll() => _punches.Keys.ToList().ForEach(Rest);

    /// <summary>
    /// Climbs to the root: one faded group above a box is enough to hide it.
    /// </summary>
    private static bool IsFadedOut(SceneObject? thing) =>
        thing is not null && (thing.Find<CanvasGroup>() is { Enabled: true, Alpha: <= 0.01f } || IsFadedOut(thing.Parent));
}
