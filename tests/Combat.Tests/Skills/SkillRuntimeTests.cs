/*
 * Checks the bare bookkeeping of charges, cooldown and cast time in SkillRuntime, without a game
 * host or an owner. The tests set its state directly, consume charges and advance the timers by
 * hand, so the results follow from plain arithmetic. The options decide how time left over in a
 * long frame is used and when the timer starts.
 */
using QV.Skills;

namespace QV.Tests.Skills;

public class SkillRuntimeTests
{
    /// <summary>
    /// The frame lasts 5 seconds and the timer has 0.5 left. Without carrying, one charge comes and
    /// the timer starts over at 2. RefillAll with carrying keeps the overshoot, 0.5 - 5 = -4.5, and
    /// TimerOnly gives no charge.
    /// </summary>
    [Theory]
    [InlineData(true, SkillRechargeMode.OneAtATime, 3, 0f)] // at 0.5, 2.5 and 4.5
    [InlineData(false, SkillRechargeMode.OneAtATime, 1, 2f)]
    [InlineData(true, SkillRechargeMode.RefillAll, 3, -4.5f)]
    [InlineData(false, SkillRechargeMode.TimerOnly, 0, 0f)]
    public void A_long_frame_gives_what_its_timer_allows(bool carries, SkillRechargeMode mode, int charges, float remaining)
    {
        // ChargesInitialized makes the zero charges count as they are. Left unset, as in the plain
        // cooldown test below, the skill starts out full.
        var skill = new SkillRuntime
        {
            MaxCharges = 3,
            Cooldown = 2f,
            RechargeMode = mode,
            CarryRechargeOvershoot = carries,
            ChargesInitialized = true,
            CooldownRemaining = 0.5f,
        };
        Assert.True(skill.AdvanceRecharge(5f));
        Assert.Equal((charges, remaining), (skill.Charges, skill.CooldownRemaining));
    }

    /// <summary>The way in which the game's heroes use it.</summary>
    [Fact]
    public void A_missing_charge_always_has_a_timer_running()
    {
        var skill = HeroSkill();
        Assert.False(skill.AdvanceRecharge(1f)); // nothing missing
        skill.ConsumeCharge(requireAvailable: false);
        skill.AdvanceRecharge(0.5f);
        skill.ConsumeCharge(requireAvailable: false);
        Assert.Equal((0, 1.5f), (skill.Charges, skill.CooldownRemaining)); // the running timer goes on

        var kept = skill.Capture();
        var anew = HeroSkill();
        // The saved timer is 0 although charges are missing, so Restore starts a full one of 2
        // seconds. The cast is dropped because restoreCasting is false.
        anew.Restore(kept with { IsCasting = true, CastRemaining = 1f, CooldownRemaining = 0f }, restoreCasting: false);
        Assert.Equal((0, 2f, false), (anew.Charges, anew.CooldownRemaining, anew.IsCasting));

        anew.MaxCharges = 1;
        // Seven charges are cut to the maximum of 1. Nothing is missing then, so the saved 1.5
        // seconds are cleared.
        anew.Restore(kept with { Charges = 7 }, restoreCasting: false);
        Assert.Equal((1, 0f), (anew.Charges, anew.CooldownRemaining));
    }

    [Fact]
    public void The_last_charge_starts_a_plain_cooldown_and_none_left_refuses()
    {
        var skill = new SkillRuntime { MaxCharges = 2, Cooldown = 3f, RechargeMode = SkillRechargeMode.RefillAll };
        // One charge is left after this, so no cooldown starts yet; it waits for the last.
        Assert.True(skill.ConsumeCharge(requireAvailable: true));
        Assert.Equal(0f, skill.CooldownRemaining);
        Assert.True(skill.ConsumeCharge(requireAvailable: true));
        Assert.Equal(3f, skill.CooldownRemaining);
        Assert.False(skill.ConsumeCharge(requireAvailable: true));
        skill.AdvanceRecharge(3f);
        Assert.Equal(2, skill.Charges);
    }

    [Fact]
    public void A_cast_is_over_one_step_after_its_time()
    {
        var skill = new SkillRuntime { IsCasting = true, CastRemaining = 1f };
        // This brings the remaining time to exactly 0, which does not count as over until the next
        // step. A cast without a set time does not run out.
        Assert.False(skill.AdvanceCast(1f, hasTimedCast: true));
        Assert.False(skill.AdvanceCast(1f, hasTimedCast: false));
        Assert.True(skill.AdvanceCast(0.1f, hasTimedCast: true));
        // AdvanceCast reports the end but leaves the flag set, so clearing it is up to the caller.
        Assert.True(skill.IsCasting);
    }

    /// <summary>
    /// Gives a new, full skill on each call, so that one can be saved and another restored.
    /// </summary>
    private static SkillRuntime HeroSkill() => new()
    {
        MaxCharges = 2,
        Cooldown = 2f,
        RechargeMode = SkillRechargeMode.OneAtATime,
        RechargeDuringCast = true,
        CarryRechargeOvershoot = true,
        RequireMissingChargeToTick = true,
        RestartMissingChargeTimer = true,
        ChargesInitialized = true,
        Charges = 2,
    };
}
