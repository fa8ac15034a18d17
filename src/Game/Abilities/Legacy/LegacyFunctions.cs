/*
 * Carries out the function that a row of the older form names, on the actors and the hit that the
 * ability holds at that moment. ExecuteFunction first handles the functions that can do without a
 * target, then hands the rest to TryExecuteOn, and asks ExplainFailure for a trace line when that
 * returns false. Values reach the functions as text and are read by ReadNumber or split at ";".
 * The ability's cachedFormulatedValue is shared state: healing and mana recovery write it, and
 * area damage reads it. The last spawned bullet is remembered so that a later call can take it
 * back.
 */
using Velmoor.Game.Abilities.Calls;
using Velmoor.Game.Abilities.Rows;
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks;
using Velmoor.Game.Attacks.Rows;
using Velmoor.Game.Data;
using Velmoor.Game.Gear;

namespace Velmoor.Game.Abilities.Legacy;

/// <summary>What rows of the older form can do. A function that lacks an actor or can't read its value does nothing, and says so to the trace.</summary>
internal sealed class LegacyFunctions(Ability ability, LegacyStatEffect statEffect)
{
    private const int RevivePercent = 50;
    private const float FleeSpeed = 1.5f;

    /// <summary>
    /// Only the latest bullet is held: each spawn overwrites the lease, so DestroySpawnedBullet
    /// can't reach an earlier one.
    /// </summary>
    private Lease<Bullet>? _spawnedBullet;

    private AbilityData Row => ability.abilityData;
    private GameActor? Giver => ability.abilityGiver;
    private GameActor? Receiver => ability.abilityReceiver;
    private AttackMessage? Hit => ability.cachedAttackMessage;

    /// <summary>
    /// Name and value come from the caller and needn't be the row's own AbilityFunction pair. A
    /// case whose "when" fails isn't skipped silently: it falls to the last case, where
    /// TryExecuteOn doesn't know the function and the failure is traced. EquipmentAction without a
    /// giver takes that way.
    /// </summary>
    public void ExecuteFunction(string name, string value)
    {
        switch (AbilityData.GetDynamicFunctionType(name))
        {
            case AbilityFunction.None:
                // Only an empty name is traced; another text that yields None ends here without a
                // word.
                if (name.Length == 0)
                    ability.Trace?.Invoke($"AbilityFunction is null or empty for ability {Row.ID}");
                break;
            case AbilityFunction.SetStatModifier:
                statEffect.ApplyStatEffect();
                break;
            case AbilityFunction.RemoveStatModifier:
                statEffect.RemoveStatEffect();
                break;
            case AbilityFunction.RemoveAnimationSpeedModifier:
                ability.BuffState.RemoveAnimationEffect();
                break;
            case AbilityFunction.EquipmentAction when Giver is not null:
                DynamicFunctions.DoEquipmentAction(Giver as Equipment);
                break;
            case AbilityFunction.RemoveAbility when Receiver is not null:
                // A blank value means that the ability takes itself off, by the key of its row.
                Receiver.RemoveAbility(string.IsNullOrWhiteSpace(value) ? Row.Key : value);
                break;
            case AbilityFunction.DestroySpawnedBullet:
                if (_spawnedBullet is { } lease && lease.TryGet(out var bullet)) // not one that flies for somebody else by now
                    PoolingSystem.Instance.ReturnObjectToPool(bullet.Object, 0f, childOfPoolingSystem: true);
                break;
            case AbilityFunction.TakeAOEDamageByPercent:
                ApplyAreaDamageByPercent(value);
                break;
            case AbilityFunction.ApplyStatusEffectNearbyTargets:
                ApplyStatusEffectToNearbyTargets(value);
                break;
            case var function:
                // A missing target and a function that couldn't run end in the same trace, so
                // ExplainFailure has to tell them apart.
                if (ability.abilityTarget is not { } target || !TryExecuteOn(target, function, value))
                    ability.Trace?.Invoke(ExplainFailure(function, value));
                break;
        }
    }

    /// <summary>
    /// False means that no case matched, a guard such as a missing giver or an unreadable number
    /// included, or that no bullet template was found. True only means that the call was made:
    /// ReduceCooldown on a target that is no hero returns true and does nothing.
    /// </summary>
    private bool TryExecuteOn(GameActor target, AbilityFunction function, string value)
    {
        switch (function)
        {
            case AbilityFunction.SetAnimSpeed when ReadNumber(value) is { } percent:
                // A target that is no CharacterActor arrives as null, which still removes the
                // effect that was there before.
                ability.BuffState.ApplyAnimationEffect(target as CharacterActor, percent);
                break;
            case AbilityFunction.SpawnBullet when (Receiver ?? Giver) is { } owner:
                return TrySpawnBullet(owner, target, value);
            case AbilityFunction.TakeDamage when Giver is { } giver && Receiver is { } receiver:
                DealDamage(giver, receiver, target, value);
                break;
            case AbilityFunction.Flee when Giver is { } giver && Receiver is CharacterActor runner:
                // The receiver is the one who runs; the direction is the one that leads from the
                // giver to the target.
                runner.MoveAgent((target.Transform.Position - giver.Transform.Position).Normalized(), FleeSpeed, lookForward: true);
                break;
            case AbilityFunction.GiveAbility:
                target.AddAbility(value, Giver, Receiver);
                break;
            case AbilityFunction.Revive:
                target.Revive(RevivePercent);
                break;
            case AbilityFunction.ApplyStatusEffect when Receiver is not null:
                target.ApplyStatusEffect(value, Receiver, target, Hit);
                break;
            case AbilityFunction.RestoreHealthByRatio when target is CharacterActor character && ReadNumber(value) is { } percent:
                EffectCalls.HealByPercent(character, percent);
                break;
            case AbilityFunction.RecoverMana:
                // This must come before the trace, which prints the value that RefreshValue has
                // just stored.
                target.RecoverMana(RefreshValue(target));
                ability.Trace?.Invoke("RECOVERED MANA: " + ability.cachedFormulatedValue);
                break;
            case AbilityFunction.Heal when target is CharacterActor character:
                character.Heal(RefreshValue(target));
                break;
            case AbilityFunction.ReduceCooldown:
                (target as HeroBase)?.ReduceSkillCooldown();
                break;
            case AbilityFunction.KillGameActor when Hit is not null:
                target.KillGameActor(Hit);
                break;
            // Reached only when no hit is cached, since the case above takes the others.
            case AbilityFunction.KillGameActor:
                DynamicFunctions.DoKillGameActor(ability, target); // never without a record: rewards ask it who fell
                break;
            case AbilityFunction.DebugMessage:
                ability.Trace?.Invoke(function + target.Object.Name);
                break;
            case AbilityFunction.RemoveAbilityFromTarget:
                target.RemoveAbility(value);
                break;
            case AbilityFunction.GrantBuff:
                target.GrantBuff(value, Giver ?? Receiver, Row.Key);
                break;
            default:
                return false;
        }

        return true;
    }

    /// <summary>
    /// The order of the arms matters. Functions with a message of their own come first, then the
    /// missing target, and only then the arms that may take a target for granted. What is left is
    /// blamed on the value: RestoreHealthByRatio with "abc" on a character ends in the last arm, as
    /// does SpawnBullet with a template that isn't found.
    /// </summary>
    private string ExplainFailure(AbilityFunction function, string value)
    {
        var (giver, receiver, target) = (Ability.NameOf(Giver), Ability.NameOf(Receiver), Ability.NameOf(ability.abilityTarget));
        return function switch
        {
            AbilityFunction.EquipmentAction => $"abilityGiver is null for EquipmentAction in ability {Row.ID}",
            AbilityFunction.RemoveAbility => $"abilityReceiver is null for RemoveAbility in ability {Row.ID}",
            AbilityFunction.GiveAbility => $"abilityTarget is null for GainAbility in ability {Row.ID}",
            AbilityFunction.TakeDamage => $"Null reference in TakeDamage: abilityGiver={giver}, abilityReceiver={receiver}, abilityTarget={target}",
            AbilityFunction.Flee => $"Null reference in Flee: abilityReceiver={receiver}, abilityTarget={target}, abilityGiver={giver}",
            AbilityFunction.ApplyStatusEffect => $"Null reference in ApplyStatusEffect: abilityTarget={target}, abilityReceiver={receiver}",
            _ when ability.abilityTarget is null => $"abilityTarget is null for {function} in ability {Row.ID}",
            AbilityFunction.SpawnBullet when (Receiver ?? Giver) is null => $"Spawn owner is null for SpawnBullet in ability {Row.ID}",
            AbilityFunction.RestoreHealthByRatio or AbilityFunction.Heal when ability.abilityTarget is not CharacterActor =>
                $"abilityTarget is not CharacterActor for {function} in ability {Row.ID}",
            _ => $"Invalid {function} value '{value}' for ability {Row.ID}",
        };
    }

    /// <summary>The value names the template, and maybe a height.</summary>
    private bool TrySpawnBullet(GameActor owner, GameActor target, string value)
    {
        // "Bolt;1.5" gives the template "Bolt" and the height 1.5.
        var parts = value.Split(';', StringSplitOptions.TrimEntries);
        if (Template.Find(parts[0]) is not { } template)
            return false;

        // The result of the parse is ignored, so a missing or unreadable height doesn't stop the
        // shot.
        QvBuffData.TryParseFloat(parts.ElementAtOrDefault(1), out var height);
        // If Spawn gives nothing, the lease becomes null and a later DestroySpawnedBullet does
        // nothing. The function still counts as done.
        _spawnedBullet = AbilityProjectileEffects.Spawn(owner, target, template, height, Hit)?.Lease();
        return true;
    }

    /// <summary>
    /// Stores the value as well as returning it, so whatever reads cachedFormulatedValue afterwards
    /// sees the number worked out for this target.
    /// </summary>
    private int RefreshValue(GameActor target) => ability.cachedFormulatedValue = AbilityManager.GetAbilityValue(Row, target, ability.AffixSave);

    /// <summary>It is worked out against the receiver, and hurts the target.</summary>
    private void DealDamage(GameActor giver, GameActor receiver, GameActor target, string attackKey)
    {
        // Without a message nobody is hurt, and no trace is written, as the caller counts the
        // function as done.
        if (Attack.CreateAttackMessage(giver, receiver, CombatRows.Find<AttackData>(attackKey), giver.Transform.Position) is not { } message)
            return;

        // The new damage takes over the group, the chain and the text setting of the hit that set
        // it off. Without a hit it keeps its own chain id and shows its text.
        message.combatMessageGroupKey = AbilityAreaEffects.GroupKeyOf(Hit);
        message.combatMessageChainId = Hit?.combatMessageChainId ?? message.combatMessageChainId;
        message.showDamageText = Hit?.showDamageText ?? true;
        // Either key is enough to mark it as damage over time.
        message.isDamageOverTime = AttackMessage.IsDamageOverTimeKey(Row.Key) || AttackMessage.IsDamageOverTimeKey(attackKey);
        target.TakeDamage(message);
    }

    private void ApplyAreaDamageByPercent(string value)
    {
        // A cached value of 1 or more is used as it is; a lower one, such as 0, is worked out
        // afresh but not stored.
        var percent = ability.cachedFormulatedValue >= 1
            ? ability.cachedFormulatedValue
            : AbilityManager.GetAbilityValue(Row, ability.abilityTarget, ability.AffixSave);
        if (Hit is null)
            ability.Trace?.Invoke($"cachedAttackMessage is null for TakeAOEDamageByPercent in ability {Row.ID}");
        else if (!QvBuffData.TryParseFloat(value, out var radius) || radius <= 0f)
            ability.Trace?.Invoke($"Invalid radius for TakeAOEDamageByPercent in ability {Row.ID}: {value}");
        else if (percent < 1)
            ability.Trace?.Invoke($"Invalid splash percent for TakeAOEDamageByPercent in ability {Row.ID}: {percent}");
        else
            AbilityAreaEffects.DamageByPercent(Hit, percent, radius, PlayFx);
    }

    /// <summary>The value names the status and how many get it; the radius is the row's own value.</summary>
    private void ApplyStatusEffectToNearbyTargets(string value)
    {
        // "Poison;3" goes to three targets and "Poison" to one, as a missing count is read as "1".
        // The checks run from the hit to the radius, and only the first that fails is traced.
        var parts = value.Split(';', StringSplitOptions.TrimEntries);
        if (Hit is null)
            ability.Trace?.Invoke($"cachedAttackMessage is null for ApplyStatusEffectNearbyTargets in ability {Row.ID}");
        else if (parts[0].Length == 0)
            ability.Trace?.Invoke($"Invalid status effect payload '{value}' for ability {Row.ID}");
        else if (!AbilityValueResolver.TryParseInt(parts.ElementAtOrDefault(1) ?? "1", out var count))
            ability.Trace?.Invoke($"Invalid target count payload '{value}' for ability {Row.ID}");
        else if (ReadNumber(Row.Value) is not ({ } radius and > 0f))
            ability.Trace?.Invoke($"Invalid radius for ApplyStatusEffectNearbyTargets in ability {Row.ID}: {Row.Value}");
        else
            AbilityAreaEffects.SpreadStatus(Hit, Receiver ?? Giver, parts[0], count, radius, PlayFx);
    }

    private void PlayFx(Vector3 point) => AbilityAreaEffects.PlayFx(Row.AbilityFunctionPrefabPath, point);

    /// <summary>A number or a placeholder, with or without a percent sign.</summary>
    private float? ReadNumber(string text)
    {
        // The percent sign goes first, so that "{Key}%" is still seen as a placeholder. "30%" is
        // read as 30 and not as 0.3.
        text = text.Trim().TrimEnd('%');
        if (text is ['{', .., '}'])
        {
            // The placeholder is looked up on the target if there is one, then on the receiver,
            // then on the giver.
            var actor = ability.abilityTarget ?? Receiver ?? Giver;
            try
            {
                text = GameDataValue.GetAnyDataValue(text, actor?.CombatUnit, actor?.owner?.CombatUnit).Raw;
            }
            catch (ArgumentException fault)
            {
                // The text keeps its braces after this and goes to the parser below like any
                // other.
                ability.Trace?.Invoke($"Failed to resolve ability function value '{text}' for ability {Row.ID}: {fault.Message}");
            }
        }

        return QvBuffData.TryParseFloat(text, out var number) ? number : null;
    }
}
