using Velmoor.Game.Abilities.Rows;
using Velmoor.Game.Abilities.Tables;
using Velmoor.Game.Attacks.Rows;
using Velmoor.Game.Data.Sources;

namespace Velmoor.Game.Data;

/// <summary>The tables of abilities and buffs, which only count together.</summary>
internal sealed record CombatDefinitions(Table<AbilityData> Legacy, Table<KivAbilityData> Canonical, Table<KivBuffData> Buffs)
{
    private IReadOnlyList<AttackData>? _checkedAgainst;

    /// <summary>Null when there are no abilities at all. There may be no buffs.</summary>
    public static CombatDefinitions? Read(IGameDataSource source)
    {
        if (TableText.Find(source, "AbilityData") is not { } abilities)
            return null;
        var (legacy, canonical) = AbilityTable.Parse(abilities);
        return new CombatDefinitions(
            new Table<AbilityData>(legacy),
            new Table<KivAbilityData>(canonical),
            (Table<KivBuffData>?)Table.Read(source, typeof(KivBuffData), "BuffData") ?? new Table<KivBuffData>([]));
    }

    /// <summary>Once for each table of attacks: all games share theirs.</summary>
    public void Validate(IReadOnlyList<AttackData>? attacks)
    {
        if (attacks is not null && attacks == _checkedAgainst)
            return;
        CombatTableValidation.Validate(Legacy.Rows, Canonical.Rows, Buffs.Rows, attacks);
        _checkedAgainst = attacks;
    }
}
