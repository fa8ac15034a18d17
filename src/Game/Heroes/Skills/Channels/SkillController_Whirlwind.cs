using Velmoor.Game.Attacks;

namespace Velmoor.Game.Heroes.Skills.Channels;

/// <summary>A spin that goes on after its cast: it hits all around at each tick of its attack row, for the row's cast duration.</summary>
public sealed class SkillController_Whirlwind : SkillController_ChannelingAttack, ISwallowsInput
{
    private const float DefaultDamageTickInterval = 1f;
    private const float ShortestTickInterval = 0.05f;

    private float _damageEndTime;
    private float _nextDamageTime;
    private float _interval;

    public required AttackAOE whirlwindAttack { get; init; }

    /// <summary>Shown while it spins.</summary>
    public required SceneObject whirlwindVFX { get; init; }

    /// <summary>For an attack row without a tick rate.</summary>
    public float damageTickInterval { get; set; } = DefaultDamageTickInterval;

    protected override void OnFrameUpdate()
    {
        base.OnFrameUpdate();
        if (_damageEndTime <= 0f)
            return;

        var isFrozen = characterActor is { IsFrozen: true };
        whirlwindVFX.Active = !isFrozen;
        if (isFrozen) // the spin goes on when the ice has melted
            (_damageEndTime, _nextDamageTime) = (_damageEndTime + Time.Delta, _nextDamageTime + Time.Delta);
        else if (Time.Now >= _damageEndTime || characterActor is { IsHeld: true })
            CompleteWhirlwindEffect();
        else if (Time.Now >= _nextDamageTime)
            ApplyWhirlwindDamage();
    }

    protected override void OnDeactivated()
    {
        CompleteWhirlwindEffect();
        base.OnDeactivated();
    }

    public static float ResolveDamageTickInterval(float attackDataTickInterval, float fallbackInterval) =>
        attackDataTickInterval > 0f ? attackDataTickInterval : MathF.Max(fallbackInterval, ShortestTickInterval);

    public override bool ShouldCancelOnMove() => false;

    public override void DoActionPointEvents()
    {
        base.DoActionPointEvents();
        if (!isCasting)
            return;

        var (chainId, seconds) = (ActiveCombatMessageChainId, GetAutomaticEndDelay(0f));
        _interval = ResolveDamageTickInterval(whirlwindAttack.AttackData?.GetTickRate() ?? 0f, damageTickInterval);
        whirlwindVFX.Active = true;
        (_damageEndTime, _nextDamageTime) = (Time.Now + seconds, Time.Now);
        ApplyWhirlwindDamage();

        EndSkill();
        whirlwindAttack.SetCombatMessageChainId(chainId); // the end has cleared it, but the ticks belong to this cast
    }

    public void Dragging(Vector3 direction) => characterActor?.MoveInDirection(direction.Normalized(), 1f, lookForward: false);

    protected override void OnBeforeSkillStart() => CompleteWhirlwindEffect();

    protected override void OnSkillUnequipping() => CompleteWhirlwindEffect();

    private void ApplyWhirlwindDamage()
    {
        _nextDamageTime += _interval;
        whirlwindAttack.InitAttack();
    }

    private void CompleteWhirlwindEffect()
    {
        _damageEndTime = 0f;
        whirlwindAttack.SetCombatMessageChainId(0);
        whirlwindVFX.OrNull()?.Active = false;
    }
}
