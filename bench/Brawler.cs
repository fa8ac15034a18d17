/*
 * A bare actor for measuring combat rules: damage only adds to a running total and touches no
 * health, and nothing here sets IsDead, so the same one can be struck without end.
 */
using QV.GameActors;
using Velmoor.Engine.Scenes;

namespace Velmoor.Bench;

/// <summary>Somebody who fights and never falls.</summary>
public sealed class Brawler : GameActorBase
{
    public override CombatUnit? CombatUnit { get; protected set; } = new();
    public override bool IsDead { get; protected set; }
    public override GameActorBase? RuntimeOwner => null;
    public long DamageTaken { get; private set; }

    public static Brawler New() => new SceneObject("Brawler").Add(new Brawler());

    public override void Initialize(int level) { }
    public override int GetMaxHealth() => 1000;
    public override void SetToStun() { }
    public override void ClearStun() { }
    public override void ApplyEffectDamage(int amount, GameActorBase? sourceActor, object effect) => DamageTaken += amount;
}
