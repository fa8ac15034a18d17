using System.Globalization;
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Text;
using Velmoor.Game.Abilities.Rows;
using static Velmoor.Game.Abilities.Rows.CombatRows;

namespace Velmoor.Game.Abilities;

/// <summary>What texts and cards show of an ability or a buff. The older rows of steps are asked last.</summary>
public static class AbilityPresentation
{
    /// <summary>False when the key names neither a buff nor an ability of today's form.</summary>
    public static bool TryGetValue(string key, string property, out string value)
    {
        value = "";
        var buff = Find<KivBuffData>(key);
        if (buff is null && Find<KivAbilityData>(key) is null)
            return false;

        value = property switch
        {
            "Key" => key,
            "Duration" => $"{(int)(buff?.GetDuration() ?? 0f)}",
            "MaxStack" => $"{StackPayload(buff)?.MaxStacks ?? 1}",
            "Value" => ValuePayload(buff)?.Value ?? "",
            "ConditionValue" when TryDistance(key, out var distance) => $"{MathF.Ceiling(distance)}",
            _ => "",
        };
        return true;
    }

    public static string? GetStatTag(string key) =>
        ValuePayload(Find<KivBuffData>(key)) is { StatTag.Length: > 0 } buff ? buff.StatTag : LegacyRow(key)?.StatTag;

    /// <summary>Whether its condition is a way that must be walked.</summary>
    public static bool IsDistanceCondition(string key) => TryDistance(key, out _) || LegacyRow(key)?.Condition == nameof(Condition.DistanceTraveled);

    public static Sprite? GetIcon(string key) => Find<KivBuffData>(key) switch
    {
        { IconPath.Length: > 0 } buff => Icons.Find(buff.IconPath),
        { AnimationSpeedPercent.Length: > 0 } => Icons.Find("AttackSpeed"),
        _ => LegacyRow(key)?.GetIcon(),
    };

    public static AbilityData? LegacyRow(string key) => Find<AbilityData>(key);

    /// <summary>The row that says what a stack does: a window keeps it apart.</summary>
    private static KivBuffData? StackPayload(KivBuffData? buff)
    {
        var passed = new HashSet<string>();
        while (buff is { StackBuffKey.Length: > 0 })
        {
            if (!passed.Add(buff.Key))
                throw new InvalidOperationException($"Cyclic Buff stack presentation: {buff.Key}");
            buff = Find<KivBuffData>(buff.StackBuffKey) ?? throw new InvalidOperationException($"Missing Buff stack presentation: {buff.StackBuffKey}");
        }

        return buff;
    }

    /// <summary>The row of the buff that has something to show: a stat, or else a speed.</summary>
    private static KivBuffData? ValuePayload(KivBuffData? buff)
    {
        if (StackPayload(buff) is not { } payload)
            return null;
        var group = AllBuffs.Where(row => row.Key == payload.Key).ToList();
        return group.Find(row => !string.IsNullOrWhiteSpace(row.StatTag))
            ?? group.Find(row => !string.IsNullOrWhiteSpace(row.AnimationSpeedPercent))
            ?? payload;
    }

    private static bool TryDistance(string key, out float distance)
    {
        distance = 0f;
        foreach (var call in Find<KivAbilityData>(key)?.GetConditionCalls() ?? [])
        {
            if (QvAbilityData.NormalizeConditionName(call.Name) == nameof(Condition.DistanceTraveled) && call.Parameters is [var metres])
                return float.TryParse(metres, NumberStyles.Float, CultureInfo.InvariantCulture, out distance);
        }

        return false;
    }
}
