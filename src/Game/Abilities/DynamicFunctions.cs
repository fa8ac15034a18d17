using System.Globalization;
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks;
using Velmoor.Game.Data;
using Velmoor.Game.Gear;

namespace Velmoor.Game.Abilities;

public enum CompareType
{
    None = 0,
    EqualTo = 1,
    GreaterThan = 2,
    GreaterThanOrEqualTo = 3,
    LessThan = 4,
}

/// <summary>A stat that grows by a percentage for each point of an attribute.</summary>
public sealed record AttributeScaling(string targetStatTag, string scalingStatTag, int conversionRate);

/// <summary>The small tests behind the conditions of abilities. Somebody who is missing fails them all.</summary>
public static class DynamicFunctions
{
    public static List<string> SplitInput(string? text) => DelimitedStringParser.SplitEntries(text);
    public static bool Condition_GameActorHasAbility(string key, GameActor? target) => AbilityConditionResolver.HasStatus(target, key);

    public static bool Condition_GameActorHasAnyAbility(string keys, GameActor? target) =>
        SplitInput(keys).Exists(key => Condition_GameActorHasAbility(key, target));

    public static bool Condition_GameActorIsElite(GameActor? target) => target.Exists() && target.IsEliteOrBoss;
    public static bool GetRollChance(float percent) => Dice.Value < percent / 100f;
    public static bool DoRollAgainstStats(string statTag, GameActor? actor) => actor.OwnStat(statTag) > Dice.Range(0, 100);
    public static void DoEquipmentAction(Equipment? equipment) => equipment.OrNull()?.PlayAbilityEquipmentActions();

    /// <summary>Whether the defender is weak enough for the attacker to finish it off. If so, that shows.</summary>
    public static bool DoExecutionCheck(AttackMessage? message)
    {
        if (message is not { defender: CharacterActor defender } || !message.attacker.Exists()
            || defender.GetHealthRemainRatio() > message.attacker.OwnStat("ExecutionThreshold") / 100f)
            return false;

        AbilityAreaEffects.PlayFx("ExecutionFX", defender.Transform.Position);
        return true;
    }

    /// <summary>Counts the characters around somebody.</summary>
    /// <param name="arguments">Their target tag, a <see cref="CompareType"/>, a count, and a range in millimetres.</param>
    public static (bool Passes, List<GameActor> Found) GetGameActorCountCheck(IReadOnlyList<string> arguments, GameActor center)
    {
        var compareType = Enum.Parse<CompareType>(arguments[1]);
        var count = int.Parse(arguments[2], CultureInfo.InvariantCulture);
        var found = GameActorContainer.GetAllGameActorWithInRange(center, float.Parse(arguments[3], CultureInfo.InvariantCulture) / 1000f);
        found.RemoveAll(actor => (actor as CharacterActor)?.CharacterData?.TargetTag != arguments[0]);
        return (Compare(found.Count, compareType, count), found);
    }

    /// <summary>Reads <c>Attack(Strength, 2);Armor(Dexterity, 1)</c>. Entries of another shape are left out.</summary>
    public static List<AttributeScaling> ExtraDataEntryToAttributeScaling(string? text)
    {
        var scalings = new List<AttributeScaling>();
        foreach (var entry in SplitInput(text))
        {
            if (entry.Split('(') is [var stat, var rest] && rest.TrimEnd(')').Split(',') is [var attribute, var rateText]
                && AbilityValueResolver.TryParseInt(rateText, out var rate))
                scalings.Add(new AttributeScaling(stat.Trim(), attribute.Trim(), rate));
        }

        return scalings;
    }

    private static bool Compare(int found, CompareType compareType, int count) => compareType switch
    {
        CompareType.EqualTo => found == count,
        CompareType.GreaterThan => found > count,
        CompareType.GreaterThanOrEqualTo => found >= count,
        CompareType.LessThan => found < count,
        _ => throw new ArgumentException("Invalid CompareType value", nameof(compareType)),
    };
}
