/*
 * Checks a skill from cast to cooldown, its costs and its charges, as a controller owned by a
 * fighter. The constructor gives the fighter stamina and mana and makes it the owner; each test
 * then sets the skill data it needs before it uses the skill. Time passes either through the game
 * host or through a direct Tick.
 */
using QV.Skills;

namespace QV.Tests.Skills;

public class SkillControllerTests : IDisposable
{
    private readonly GameHost _game = new();
    private readonly Fighter _fighter = Fighter.New();
    private readonly Shout _shout = new SceneObject("Shout").Add(new Shout());

    public SkillControllerTests()
    {
        // Just enough of each for the edge cases of payment below.
        _fighter.CombatUnit!.AddStat("Stamina", 1f);
        _fighter.CombatUnit.AddStat("Mana", 49f);
        _shout.SetOwner(_fighter);
    }

    public void Dispose() => _game.Dispose();

    [Fact]
    public void A_cast_runs_its_time_and_then_waits_for_its_cooldown()
    {
        // Durations are in milliseconds: half a second of cast, two seconds of cooldown.
        _shout.SetSkillData(new SkillData { Key = "Shout", CastDuration = 500, Cooldown = 2000 });
        Assert.Same(_shout, _fighter.GetSkill("shout"));
        Assert.True(_shout.TryCast());
        Assert.False(_shout.TryCast());
        _game.Run(1f);
        Assert.Equal((false, true, false, true), (_shout.IsCasting, _shout.IsOnCooldown, _shout.CanCastSkill(), _shout.CanCastSkillIgnoringCooldown()));
        // Half of the second went to the cast, so 0.5 of 2 seconds of cooldown have passed.
        Assert.Equal(0.25f, _shout.GetCooldownRatio(), 0.01f); // it stands while the cast runs

        // The 1.5 seconds left now take 0.75, and 0.8 is enough.
        _fighter.CombatUnit!.GetStatByTag("CooldownReduction").SetBaseValue(100f); // twice as fast
        _game.Run(0.8f);
        Assert.True(_shout.TryCast());
    }

    /// <summary>
    /// Stamina needs to be above zero and may go into debt: 1 - 50 = -49. Mana must cover the full
    /// cost, and a refusal takes nothing.
    /// </summary>
    [Theory]
    [InlineData(50, 0, true, -49f, 49f)] // the last bit of stamina is enough
    [InlineData(0, 50, false, 1f, 49f)]
    [InlineData(0, 49, true, 1f, 0f)]
    public void A_cast_is_paid_by_its_owner(int stamina, int mana, bool canPay, float staminaLeft, float manaLeft)
    {
        _shout.SetSkillData(new SkillData { Key = "Shout", StaminaCost = stamina, ManaCost = mana });
        Assert.Equal(canPay, _shout.TryConsumeAttackResources(0));
        Assert.Equal((staminaLeft, manaLeft), (_fighter.CombatUnit!.GetValue("Stamina"), _fighter.CombatUnit.GetValue("Mana")));
        // The armed cast goes through even with stamina at -49 or mana too low.
        _shout.ArmFreeResourceCast();
        Assert.True(_shout.TryConsumeAttackResources(0));
    }

    [Theory]
    [InlineData(false, 1)]
    [InlineData(true, 3)]
    public void Charges_come_back_one_by_one_or_all_at_once(bool toMax, int afterOneCooldown)
    {
        _shout.SetSkillData(new SkillData { CastCount = 3, RechagesCastCountCharges = true, RechargeCountToMax = toMax, Cooldown = 1000 });
        for (var i = 0; i < 3; i++)
            Assert.True(_shout.TryConsumeAttackResources(0));
        Assert.False(_shout.TryConsumeAttackResources(0));
        _shout.Tick(1f);
        Assert.Equal(afterOneCooldown, _shout.CurrentCastCount);
        // Takes 5 seconds off a cooldown of 1 second, yet brings back no more than one charge.
        _shout.ChangeElapsedCooldown(-5f);
        Assert.Equal(Math.Min(afterOneCooldown + 1, 3), _shout.CurrentCastCount);
    }

    [Fact]
    public void Bonus_charges_come_filled_and_never_turn_into_a_loss()
    {
        _shout.SetSkillData(new SkillData { CastCount = 3 });
        Assert.Equal(3, _shout.CurrentCastCount);
        Assert.False(_shout.CancelSkillAndForceCooldown()); // nothing to cancel
        _shout.AddBonusCastCount(2);
        Assert.Equal((5, 5), (_shout.MaxCastCount, _shout.CurrentCastCount));
        // The bonus would be 2 - 4 = -2 and stops at 0; the current charges are cut to the new
        // maximum of 3.
        _shout.AddBonusCastCount(-4);
        Assert.Equal((0, 3, 3), (_shout.BonusCastCount, _shout.MaxCastCount, _shout.CurrentCastCount));
    }

    private sealed class Shout : SkillControllerBase
    {
        public bool TryCast() => TryStartSkillLifecycle();
    }
}
