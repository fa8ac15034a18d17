using Velmoor.Game.Data;

namespace Velmoor.Game.Abilities.Rows;

/// <summary>An ability: when it acts, on which conditions, and what it does.</summary>
public sealed class KivAbilityData : QvAbilityData, IGameData
{
    /// <summary>The buff that the ability belongs to and ends with, if its conditions name one.</summary>
    public static string? BuffScopeKey(QvAbilityData row)
    {
        var scopes = row.GetConditionCalls().Where(call => call.Name == "WhileBuffActive").ToList();
        if (scopes.Count == 0)
            return null;
        return scopes is [{ Parameters: [var buff] }] && !string.IsNullOrWhiteSpace(buff)
            ? buff
            : throw new ArgumentException($"Ability requires one nonempty WhileBuffActive scope: {row.Key}");
    }

    /// <summary>The ability that says how a buff lives.</summary>
    /// <param name="rows">Where to look; without it in the game's table.</param>
    public static KivAbilityData? FindForBuff(string buffKey, IEnumerable<KivAbilityData>? rows = null)
    {
        if (rows is null)
            return GameDataManager.IsInitialized ? GameDataManager.Instance.FindBuffLifetimeRule(buffKey) : null;

        KivAbilityData? found = null;
        foreach (var row in rows.Where(row => BuffScopeKey(row) == buffKey))
        {
            if (found is not null)
                throw new ArgumentException($"Combine Buff lifetime triggers/effects in one AbilityData row: {buffKey}");
            found = row;
        }

        return found;
    }
}
