namespace QV.Skills;

/// <summary>
/// The cast time, cooldown and charges of one skill. Its owner feeds it time, in whatever unit it likes, and asks it
/// for charges; it knows neither scenes nor frames.
/// </summary>
public sealed class SkillRuntime
{
    /// <summary>The owner sets and clears it.</summary>
    public bool IsCasting { get; set; }

    public float CastRemaining { get; set; }

    /// <summary>The recharge timer. 0 or less: it does not run.</summary>
    public float CooldownRemaining { get; set; }

    public int Charges { get; set; }

    /// <summary>The charges have been filled once.</summary>
    public bool ChargesInitialized { get; set; }

    /// <summary>0 or less: the skill has no charges and can always be used.</summary>
    public int MaxCharges { get; set; }

    public float Cooldown { get; set; }
    public SkillRechargeMode RechargeMode { get; set; }
    public bool RechargeDuringCast { get; set; }

    /// <summary>Time beyond the end of a timer counts toward the next, so one long frame can give several charges.</summary>
    public bool CarryRechargeOvershoot { get; set; }

    /// <summary>The timer stands at 0 while no charge is missing.</summary>
    public bool RequireMissingChargeToTick { get; set; }

    /// <summary>A timer that stands starts by itself while a charge is missing.</summary>
    public bool RestartMissingChargeTimer { get; set; }

    /// <summary>Any charge that is spent starts the timer, not only the last.</summary>
    public bool RechargeAfterEachCharge { get; set; }

    /// <summary>Fills the charges, the first time only.</summary>
    public void EnsureCharges()
    {
        if (!ChargesInitialized)
            ResetCharges();
    }

    public void ResetCharges()
    {
        Charges = Math.Max(0, MaxCharges);
        ChargesInitialized = true;
    }

    /// <summary>Spends a charge. Without any left it refuses, or counts as the last one if none is required.</summary>
    public bool ConsumeCharge(bool requireAvailable)
    {
        EnsureCharges();
        if (MaxCharges <= 0)
            return true;
        if (Charges <= 0 && requireAvailable)
            return false;

        if (Charges > 0)
            Charges--;
        if (RechargeAfterEachCharge || RestartMissingChargeTimer)
        {
            if (CooldownRemaining <= 0f)
                CooldownRemaining = Cooldown;
        }
        else if (Charges <= 0)
        {
            CooldownRemaining = MathF.Max(CooldownRemaining, Cooldown);
        }

        return true;
    }

    /// <summary>Gives back charges as the recharge mode says.</summary>
    public void CompleteCooldown()
    {
        EnsureCharges();
        if (MaxCharges <= 0)
            return;

        switch (RechargeMode)
        {
            case SkillRechargeMode.RefillAll:
                ResetCharges();
                break;
            case SkillRechargeMode.OneAtATime:
                if (Charges < MaxCharges)
                    Charges++;
                if (Charges < MaxCharges)
                    CooldownRemaining = MathF.Max(CooldownRemaining, Cooldown);
                break;
        }
    }

    /// <summary>Advances the recharge timer; false when it is not running.</summary>
    public bool AdvanceRecharge(float delta)
    {
        if (!(delta > 0f) || (IsCasting && !RechargeDuringCast))
            return false;
        if (RequireMissingChargeToTick && Charges >= MaxCharges)
        {
            CooldownRemaining = 0f;
            return false;
        }

        if (CooldownRemaining <= 0f)
        {
            if (!RestartMissingChargeTimer || Charges >= MaxCharges)
                return false;
            CooldownRemaining = Cooldown;
        }

        CooldownRemaining -= delta;
        if (!CarryRechargeOvershoot)
            CooldownRemaining = MathF.Max(CooldownRemaining, 0f);
        if (CooldownRemaining > 0f)
            return true;

        if (CarryRechargeOvershoot && RechargeMode == SkillRechargeMode.OneAtATime && MaxCharges >= 1)
            RechargeWithOvershoot();
        else
            CompleteCooldown();
        return true;
    }

    /// <summary>True once the cast time is over; ending the cast is up to the owner.</summary>
    public bool AdvanceCast(float delta, bool hasTimedCast)
    {
        if (!IsCasting || !hasTimedCast)
            return false;
        if (CastRemaining <= 0f)
            return true;
        CastRemaining = MathF.Max(0f, CastRemaining - delta);
        return false;
    }

    public SkillRuntimeSnapshot Capture() => new(IsCasting, CastRemaining, CooldownRemaining, Charges, ChargesInitialized);

    /// <summary>Puts a state back, within the bounds of the present configuration.</summary>
    public void Restore(SkillRuntimeSnapshot snapshot, bool restoreCasting)
    {
        IsCasting = restoreCasting && snapshot.IsCasting;
        CastRemaining = IsCasting ? MathF.Max(0f, snapshot.CastRemaining) : 0f;
        Charges = Math.Clamp(snapshot.Charges, 0, Math.Max(0, MaxCharges));
        ChargesInitialized = snapshot.ChargesInitialized;
        CooldownRemaining = MathF.Max(0f, snapshot.CooldownRemaining);
        if (!RequireMissingChargeToTick)
            return;
        if (Charges >= MaxCharges)
            CooldownRemaining = 0f;
        else if (CooldownRemaining <= 0f)
            CooldownRemaining = Cooldown;
    }

    private void RechargeWithOvershoot()
    {
        while (Charges < MaxCharges && CooldownRemaining <= 0f)
        {
            Charges++;
            CooldownRemaining = Charges < MaxCharges ? CooldownRemaining + Cooldown : 0f;
        }
    }
}
