using QV.StylizedAnimation;
using Velmoor.Game.Attacks.Actions;

namespace Velmoor.Game.Gear.Weapons;

/// <summary>Frees a hero whose swing never reaches its end, who would otherwise never attack again.</summary>
internal sealed class StuckAttackWatch(UniqueWeapon weapon)
{
    private const float LeastSeconds = 3f;
    private const float SpareSeconds = 2f;

    private Routine? _routine;

    public static float GetAttackReleaseFailSafeDelay(StylizedAnimationInfo? timing) => timing is null
        ? LeastSeconds
        : MathF.Max(LeastSeconds, timing.TransitionDuration + timing.AnticipationDuration + timing.FollowThroughDuration + SpareSeconds);

    public void Start(StylizedAnimationState_CharacterActorBase swing)
    {
        Stop();
        if (weapon.ActiveAndEnabled)
            _routine = weapon.Start(Watch(swing));
    }

    public void Stop()
    {
        _routine?.Stop();
        _routine = null;
    }

    private IEnumerator<Wait> Watch(StylizedAnimationState_CharacterActorBase swing)
    {
        var delay = GetAttackReleaseFailSafeDelay(swing.AnimationData);
        var elapsed = 0f;
        while (elapsed < delay && swing.ActiveAndEnabled)
        {
            yield return Wait.Frame;
            if (weapon.Hero is not { isAttacking: true })
                yield break;
            if (Time.Delta > 0f) // a swing under a popup is not stuck
                elapsed += Time.UnscaledDelta;
        }

        _routine = null;
        if (swing.ActiveAndEnabled)
        {
            Log.Warning($"UniqueWeapon: forcing attack state release after {delay:0.00}s on '{weapon.Object.Name}'. "
                + $"Animation='{swing.StateName}', stateEntered={swing.StateEntered}, eventActive={swing.ActiveAndEnabled}.");
        }

        weapon.ReleaseAttackState();
    }
}
