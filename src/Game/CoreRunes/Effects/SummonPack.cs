/*
 * Tracks the wearer's summons and lends them stat modifiers for as long as they are members.
 * TryRegister hooks a summon's death and its becoming unavailable, then attaches one modifier for
 * each usable support; Release undoes all of it. A death is only reported through onDied: the
 * summon stays a member until OnUnavailable or ReleaseAll, which is why Living filters.
 */
using QV.GameActors;
using Velmoor.Game.Abilities;
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks;
using Velmoor.Game.CoreRunes.Catalog;
using Velmoor.Game.Gear;

namespace Velmoor.Game.CoreRunes.Effects;

/// <summary>Those who fight for the wearer of a rune. Its summon supports raise their stats.</summary>
internal sealed class SummonPack(IReadOnlyList<AffixSave> supports, Action<GameActor, AttackMessage?> onDied)
{
    /// <summary>
    /// Worked out once, so supports that change later need a new pack.
    /// </summary>
    private readonly List<SummonSupportValue> _supportValues = ConfigureSummonSupports(supports);
    private readonly Dictionary<GameActor, Member> _members = [];

    /// <summary>A copy: an effect may kill one.</summary>
    public List<GameActor> Living => [.. _members.Keys.Where(AbilityAreaEffects.IsAlive)];

    /// <returns>False for one that is known.</returns>
    public bool TryRegister(GameActor summon)
    {
        if (_members.ContainsKey(summon))
            return false;

        // The delegate is kept in the member because Release must hand the same one to Remove; a
        // lambda written anew would not be equal to it.
        var member = _members[summon] = new Member([], message => onDied(summon, message));
        summon.OnDeathEvent.Add(member.OnDeath);
        summon.OnUnavailable.Add(Release);
        foreach (var support in _supportValues)
        {
            var modifier = new StatModifier();
            modifier.AttachToCombatUnit(summon.CombatUnit, support.StatTag, support.Value, support.CalculationType);
            member.Modifiers.Add(modifier);
        }

        return true;
    }

    public void ReleaseAll() => _members.Keys.ToList().ForEach(Release);

    /// <summary>
    /// A support without a catalogue entry or a mapped stat drops out. For SummonHealth the value
    /// is looked up under MaxHealth, but the calculation type under SummonHealth.
    /// </summary>
    private static List<SummonSupportValue> ConfigureSummonSupports(IReadOnlyList<AffixSave> supports) =>
    [
        .. from support in supports
           let ownTag = CoreRuneContentCatalog.FindCandidate(support.Key)?.StatTag
           let statTag = GetSummonRuntimeStatTag(ownTag)
           where statTag is not null
           select new SummonSupportValue(
               statTag, CoreRune.GetStatValue(support, statTag), CoreRuneContentCatalog.GetSupportCalculationType(support, ownTag)),
    ];

    private static string? GetSummonRuntimeStatTag(string? supportStat) => supportStat switch
    {
        "SummonDamage" => "Damage",
        "SummonAttackSpeed" => "AttackSpeed",
        "SummonHealth" => "MaxHealth",
        "SummonCriticalChance" => "CriticalChance",
        "SummonCooldownRecovery" => "CooldownRecoveryRate",
        "SummonDamageReduction" => "DamageReduction",
        _ => null,
    };

    /// <summary>
    /// Reached from OnUnavailable and from ReleaseAll. Removing the member first makes a second
    /// call for the same summon do nothing.
    /// </summary>
    private void Release(GameActor summon)
    {
        if (!_members.Remove(summon, out var member))
            return;

        summon.OnDeathEvent.Remove(member.OnDeath);
        summon.OnUnavailable.Remove(Release);
        member.Modifiers.ForEach(static modifier => modifier.RemoveFromCombatUnit());
    }

    private readonly record struct SummonSupportValue(string StatTag, int Value, CalculationType CalculationType);

    private sealed record Member(List<StatModifier> Modifiers, Action<AttackMessage?> OnDeath);
}
