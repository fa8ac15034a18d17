using QV.Abilities;

namespace Velmoor.Game.Abilities;

/// <summary>What the rows of abilities may say.</summary>
public static class KivAbility
{
    private static readonly string[] Triggers =
    [
        "OnAbilityInit", "OnUpdate", "OnBeforeAttackMessageCreated", "OnHit", "OnAttackBeforeHit", "OnBeingHit", "OnKill", "OnEliteKilled",
        "OnHealthReachesZero", "OnDeath", "OnDodged", "OnBlock", "OnStartMoving", "OnStartStanding", "OnGoldPickUp", "OnHealExcludeLifeLeech",
    ];

    private static readonly string[] Conditions =
    [
        "None", "WhileBuffActive", "AttackHasTag", "AttackWasCritical", "OwnerHasBuff", "OwnerHasStatus", "TargetHasAnyStatus", "TargetIsElite",
        "RollChance", "RollStatusChance", "OwnerIsMoving", "OwnerHealthRatioAbove", "OwnerHealthRatioBelow", "OwnerHealthRatioAtMost",
        "AttackerHealthRatioAbove", "AttackerHealthRatioBelow", "Never", "Cooldown", "DistanceTraveled",
    ];

    private static readonly string[] Effects =
    [
        "Spellweaver", "ApplyStatus", "ReduceCooldown", "AOEDamageByPercent", "SpreadStatus", "SpawnBullet", "GrantBuff", "GrantBuffOnEnter",
        "GrantBuffForAttack", "RemoveBuff", "EndBuff", "EndAbility", "AddBuffStack", "ConsumeBuffHit", "ApplyBuffWhile", "Heal", "Revive",
        "RestoreHealthByRatio",
    ];

    /// <summary>Throws for a call that nobody understands.</summary>
    public static void ValidateDefinition(QvAbilityData row)
    {
        Check(row.GetTriggerCalls(), Triggers, QvAbilityData.NormalizeTriggerName);
        Check(row.GetConditionCalls(), Conditions, QvAbilityData.NormalizeConditionName);
        Check(row.GetEffectCalls(), Effects, QvAbilityData.NormalizeEffectName);

        void Check(IReadOnlyList<AbilityCall> calls, string[] known, Func<string, string> normalize)
        {
            if (calls.FirstOrDefault(call => !known.Contains(normalize(call.Name))) is { Name: { } unknown })
                throw new InvalidOperationException($"Unsupported canonical ability call {unknown} in {row.Key}");
        }
    }

    /// <summary>Throws unless the row can say how a buff lives and ends.</summary>
    public static void ValidateBuffAbilityDefinition(QvAbilityData row)
    {
        var effects = row.GetEffectCalls();
        Require(Rows.KivAbilityData.BuffScopeKey(row) is not null, "Buff lifetime rule requires WhileBuffActive.");
        Require(effects.Count > 0, "Bound Buff ability requires an effect.");
        for (var i = 0; i < effects.Count; i++)
        {
            var name = effects[i].Name;
            Require(name is "EndBuff" or "AddBuffStack" or "ConsumeBuffHit" or "ApplyStatus", "Unsupported bound Buff effect: " + name);
            Require(name is not ("EndBuff" or "ConsumeBuffHit") || i == effects.Count - 1, "A terminating Buff effect must be last.");
        }

        Require(row.GetTriggerCalls().Count > 0, "Buff end ability requires a trigger.");
        Require(
            row.GetTriggerCalls().All(call => QvAbilityData.NormalizeTriggerName(call.Name) != "OnAbilityInit"),
            "Buff end ability cannot run before its Buff is registered.");

        static void Require(bool condition, string fault)
        {
            if (!condition)
                throw new ArgumentException(fault);
        }
    }
}
