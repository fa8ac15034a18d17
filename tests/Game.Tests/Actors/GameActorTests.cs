using Velmoor.Game.Actors;
using Velmoor.Game.Attacks;
using Velmoor.Game.DevTools;
using Velmoor.Game.Tests.Abilities;
using static Velmoor.Game.Tests.Abilities.Bout;

namespace Velmoor.Game.Tests.Actors;

public class GameActorTests
{
    [Theory]
    [InlineData(false, "zero death(bare) gone hero elite sword killed")]
    [InlineData(true, "zero death(bare) gone killed")]
    public void A_kill_strips_the_victim_first_and_then_credits_those_who_are_still_there(bool isSwordGone, string expected)
    {
        using var bout = new Bout();
        var wolf = Arena.AddFoe("Wolf", new Vector3(0f, 0f, -3f));
        var sword = new SceneObject("Sword").Add<GameActor>();
        sword.SetOwner(bout.Hero);
        wolf.SetEliteStatus(true);
        wolf.GrantBuff("Slow");
        wolf.AddAbility("DoubleSlam", wolf, wolf);
        var heard = new List<string>();
        wolf.OnHealthReachesZero.Add(_ => heard.Add("zero"));
        wolf.OnDeathEvent.Add(_ => heard.Add(wolf.HasStatus("Slow") || wolf.HasAbility("DoubleSlam") ? "death" : "death(bare)"));
        wolf.OnUnavailable.Add(_ => heard.Add("gone"));
        bout.Hero.OnKillTarget.Add(_ => heard.Add("hero"));
        bout.Hero.OnEliteKilled.Add(_ => heard.Add("elite"));
        sword.OnKillTarget.Add(_ => heard.Add("sword"));
        wolf.OnKilledEvent.Add(_ => heard.Add("killed"));
        if (isSwordGone)
            sword.Object.DestroyNow();

        var blow = new AttackMessage { attacker = sword, defender = wolf, damage = 9999, attackData = bout.AttackOf("Default").AttackData };
        wolf.TakeDamage(blow);
        wolf.KillGameActor(blow);
        wolf.Object.Active = false;

        Assert.Equal(expected, string.Join(' ', heard));
        Assert.True(wolf.HadAbilityOnDeath("Slow") && wolf.HadAbilityOnDeath("DoubleSlam"));
    }

    [Fact]
    public void Immunity_is_never_shortened_and_ends_with_a_source_that_is_destroyed()
    {
        using var bout = new Bout();
        var (hero, shield) = (bout.Hero, new SceneObject("Shield"));
        hero.SetDamageImmunity(2f);
        hero.SetDamageImmunity(1f);
        bout.Game.Run(1.5f);
        hero.ApplyEffectDamage(100, bout.Foe, this);

        hero.SetDamageImmunitySource(shield, true);
        bout.Game.Run(1f);
        hero.ApplyEffectDamage(10, bout.Foe, this);
        shield.Destroy();
        hero.ApplyEffectDamage(1, bout.Foe, this);

        Assert.Equal(1, Wounds(hero));
    }

    [Fact]
    public void Exhaustion_begins_below_nothing_and_ends_at_five()
    {
        using var bout = new Bout();
        Set(bout.Foe, "MaxStamina", 10f);
        Set(bout.Foe, "Stamina", 0f);

        var exhausted = ((int[])[0, -1, 5, 1, -5]).Select(change =>
        {
            bout.Foe.SetStamina(change);
            return bout.Foe.IsExhausted;
        });

        Assert.Equal([false, true, true, false, false], exhausted);
    }
}
