using QV.GameActors;
using Velmoor.Game.Data;

namespace Velmoor.Game.Abilities.Legacy;

/// <summary>What an ability of the older form adds to a stat: its value for each stack, or for a few keys a value that follows other stats.</summary>
internal sealed class LegacyStatEffect(Ability ability)
{
    private readonly StatModifier _modifier = new();
    private Stat[] _watched = [];
    private bool _isApplying;

    public bool IsActive { get; private set; }
    public int Value { get; private set; }

    public void ApplyStatEffect()
    {
        if (_isApplying) // it may watch the very stat that it changes
            return;
        if (ability is not { abilityReceiver: { } receiver, abilityTarget: { } target })
        {
            ability.Trace?.Invoke($"Null reference in SetStatModifier: abilityReceiver={Ability.NameOf(ability.abilityReceiver)}, "
                + $"abilityTarget={Ability.NameOf(ability.abilityTarget)}");
            return;
        }

        var row = ability.abilityData;
        var watchedTags = WatchedTags(row.Key);
        Value = watchedTags is null
            ? int.CreateSaturating((long)ability.cachedFormulatedValue * ability.stackCount)
            : AbilityManager.GetAbilityValue(row, receiver, affixSave: null);
        if (watchedTags is not null)
            ability.NotifyTicking();

        var calculation = GameValue.GetCalculationType(row.CalculationType);
        _isApplying = true;
        try
        {
            _modifier.AttachToCombatUnit(target.CombatUnit, row.StatTag, Value, calculation);
        }
        finally
        {
            _isApplying = false;
        }

        if (!IsActive)
            _watched = [.. (watchedTags ?? []).Select(tag => receiver.GetStat(tag).Register(ApplyStatEffect))];
        IsActive = true;
    }

    public void RemoveStatEffect()
    {
        IsActive = false;
        foreach (var stat in _watched)
            stat.UnRegister(ApplyStatEffect);
        _watched = [];
        _modifier.RemoveFromCombatUnit();
    }

    /// <summary>Null for the usual abilities, whose value counts by stacks.</summary>
    private static string[]? WatchedTags(string key) => key switch
    {
        "FeatherPacker" => ["MaxEquipLoad", "EquipLoad"],
        "Simplicity" => ["Mana"],
        "Adrenaline" => ["Health"],
        "GoldFind" => [],
        _ => null,
    };
}
