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
    private readonly Dictionary<GameActor, Member> _members = [];

    /// <summary>A copy: an effect may kill one.</summary>
    public List<GameActor> Living => [.. _members.Keys.Where(AbilityAreaEffects.IsAlive)];

    /// <returns>False for one that is known.</returns>
    public bool TryRegister(GameActor summon)
    {
        if (_members.ContainsKey(summon))
            return false;

        var member = _members[summon] = new Member([], message => onDied(summon, message));
        summon.OnDeathEvent.Add(member.OnDeath);
        summon.OnUnavailable += Release;
        foreach (var support in supports)
        {
            if (summon.CombatUnit is not null && SummonStatOf(CoreRuneContentCatalog.FindCandidate(support.Key)?.StatTag) is { } stat)
                member.Modifiers.Add(CoreRune.AttachSupport(support, summon, stat));
        }

        return true;
    }

    public void ReleaseAll() => _members.Keys.ToList().ForEach(Release);

    private static string? SummonStatOf(string? supportStat) => supportStat switch
    {
        "SummonDamage" => "Damage",
        "SummonAttackSpeed" => "AttackSpeed",
        "SummonHealth" => "MaxHealth",
        "SummonCriticalChance" => "CriticalChance",
        "SummonCooldownRecovery" => "CooldownRecoveryRate",
        "SummonDamageReduction" => "DamageReduction",
        _ => null,
    };

    private void Release(GameActor summon)
    {
        if (!_members.Remove(summon, out var member))
            return;

        summon.OnDeathEvent.Remove(member.OnDeath);
        summon.OnUnavailable -= Release;
        member.Modifiers.ForEach(static modifier => modifier.RemoveFromCombatUnit());
    }

    private sealed record Member(List<StatModifier> Modifiers, Action<AttackMessage?> OnDeath);
}
