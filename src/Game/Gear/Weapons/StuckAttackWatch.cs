using QV.StylizedAnimation;
using Velmoor.Game.Attacks.Actions;

namespace Velmoor.Game.Gear.Weapons;

/// <summary>Frees a hero whose swing never reaches its end, who would otherwise never attack again.</summary>
internal sealed class StuckAttackWatch(UniqueWeapon weapon)
{
    private const float LeastSeconds = 3f;
    private const float SpareSeconds = 2f;

    private StylizedAnimationState_CharacterActorBase? _swing;
    private float _elapsed;

    private Action Check => field ??= Watch;

    public static float GetAttackReleaseFailSafeDelay(StylizedAnimationInfo? timing) => timing is null
        ? LeastSeconds
        : MathF.Max(LeastSeconds, timing.TransitionDuration + timing.AnticipationDuration + timing.FollowThroughDuration + SpareSeconds);

    public void Start(StylizedAnimationState_CharacterActorBase swing)
    {
        Stop();
        (_swing, _elapsed) = (swing, 0f);
        if (weapon.ActiveAndEnabled)
            weapon.CallAfter(0f, Check);
    }

    public void Stop() => weapon.CancelCall(Check);

    /// <summary>In each frame in which game time runs: a swing under a popup or in ice is not stuck.</summary>
    private void Watch()
    {
        if (!weapon.Object.ActiveInHierarchy || weapon.Hero is not { isAttacking: true } hero || _swing is not { } swing)
            return;

        var delay = GetAttackReleaseFailSafeDelay(swing.AnimationData);
        _elapsed += hero.IsHeld ? 0f : Time.UnscaledDelta;
        if (_elapsed < delay && swing.ActiveAndEnabled)
        {
            weapon.CallAfter(0f, Check);
            return;
        }

        if (swing.ActiveAndEnabled)
        {
            Log.Warning($"UniqueWeapon: forcing attack state release after {delay:0.00}s on '{weapon.Object.Name}'. "
                + $"Animation='{swing.StateName}', stateEntered={swing.StateEntered}, eventActive={swing.ActiveAndEnabled}.");
        }

        weapon.ReleaseAttackState();
    }
}
