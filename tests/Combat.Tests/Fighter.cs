/*
 * Gives tests an actor whose overrides keep what they are told in properties that a test can read,
 * and which dies when Die is called.
 */
using QV.GameActors;

namespace QV.Tests;

/// <summary>The plainest actor: it has health, remembers what hurt it and whether it is stunned.</summary>
public class Fighter : GameActorBase
{
    public override CombatUnit? CombatUnit { get; protected set; } = new();
    public override bool IsDead { get; protected set; }
    public override GameActorBase? RuntimeOwner => Master;

    public GameActorBase? Master { get; set; }
    public int Health { get; set; } = 1000;
    public bool IsStunned { get; private set; }
    public List<int> Wounds { get; } = [];

    public static Fighter New(string name = "Fighter") => new SceneObject(name).Add(new Fighter());

    public void Die() => IsDead = true;

    /// <summary>
    /// The old unit is replaced by a fresh one, and the level is not used.
    /// </summary>
    public override void Initialize(int level) => CombatUnit = new CombatUnit();
    public override int GetMaxHealth() => Health;
    public override void SetToStun() => IsStunned = true;
    public override void ClearStun() => IsStunned = false;

    /// <summary>
    /// Damage is noted but not taken off Health, so repeated hits do not wear the fighter down.
    /// </summary>
    public override void ApplyEffectDamage(int amount, GameActorBase? sourceActor, object effect) => Wounds.Add(amount);
}
