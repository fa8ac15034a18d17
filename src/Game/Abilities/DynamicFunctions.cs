using QV.GameActors;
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

/// <summary>The small tests and readers behind the rows of abilities. Somebody who is missing fails every test.</summary>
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
            || defender.GetHealthRemainRatio() > message.attacker.CombinedStat("ExecutionThreshold") / 100f)
            return false;

        AbilityAreaEffects.PlayFx("ExecutionFX", defender.Transform.Position);
        return true;
    }

    /// <summary>Counts the characters around somebody.</summary>
    /// <param name="arguments">Their target tag, a <see cref="CompareType"/>, a count, and a range in millimetres.</param>
    public static (bool Passes, List<GameActor> Found) GetGameActorCountCheck(IReadOnlyList<string> arguments, GameActor center)
    {
        var compareType = Enum.Parse<CompareType>(arguments[1]);
        var count = int.Parse(arguments[2]);
        var found = GameActorContainer.GetAllGameActorWithInRange(center, float.Parse(arguments[3]) / 1000f);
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

    /// <summary>Reads <c>Attack(3, Additive, 2)</c>: 3 for every 2 points of the attribute. The modifiers are not attached to anybody yet.</summary>
    public static List<StatModifier> ExtractDataEntryToStatModifiers(string? text, int attribute)
    {
        var modifiers = new List<StatModifier>();
        foreach (var entry in SplitInput(text))
        {
            if (ExtractFunctionFormatFromString(entry) is not ({ } tag, [var valueText, var calculation, .. var rest]))
                continue;

            AbilityValueResolver.TryParseInt(valueText, out var value);
            AbilityValueResolver.TryParseInt(rest.FirstOrDefault(), out var divisor);
            var amount = (long)attribute * value / Math.Max(1, divisor);
            modifiers.Add(new StatModifier());
            modifiers[^1].AttachToCombatUnit(null, tag.Trim(), amount, GameValue.GetCalculationType(calculation));
        }

        return modifiers;
    }

    /// <summary>Reads <c>Name(a, b)</c>, without blank parameters. Nulls for a text of another shape.</summary>
    public static (string? Name, string[]? Parameters) ExtractFunctionFormatFromString(string? text) =>
        SplitCall(text, StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries);

    /// <summary>Reads <c>!Name(a,b)</c>, and leaves the parameters as they are written.</summary>
    public static (string? Name, string[]? Parameters, bool IsNegated) ExtractConditionFormatFromString(string? text)
    {
        var (name, parameters) = SplitCall(text, StringSplitOptions.None);
        return name is ['!', .. var rest] ? (rest, parameters, true) : (name, parameters, false);
    }

    public static void DoKillGameActor(Ability ability, GameActor target) =>
        target.KillGameActor(new AttackMessage { attacker = ability.abilityGiver, defender = target });

    /// <param name="parameters">The key, its giver and its receiver. "Self" is the actor, "AbilityGiver" its owner.</param>
    public static (string? Key, GameActor? Receiver) DoAddAbility(IReadOnlyList<string> parameters, GameActor actor)
    {
        var key = parameters[0];
        if (Find(parameters[1]) is not { } giver || Find(parameters[2]) is not { } receiver)
        {
            Log.Info("AbilityOwner or AbilityReceiver is null, key: " + key);
            return default;
        }

        receiver.AddAbility(key, giver, receiver);
        return (key, receiver);

        GameActor? Find(string whom) => Rows.AbilityData.GetGameActorType(whom) switch
        {
            GameActorTarget.Self => actor,
            GameActorTarget.AbilityGiver => actor.owner.OrNull(),
            _ => null,
        };
    }

    private static (string?, string[]?) SplitCall(string? text, StringSplitOptions options) =>
        text is [.., ')'] && text.IndexOf('(') is var open and >= 0 ? (text[..open], text[(open + 1)..^1].Split(',', options)) : default;

    private static bool Compare(int found, CompareType compareType, int count) => compareType switch
    {
        CompareType.EqualTo => found == count,
        CompareType.GreaterThan => found > count,
        CompareType.GreaterThanOrEqualTo => found >= count,
        CompareType.LessThan => found < count,
        _ => throw new ArgumentException("Invalid CompareType value", nameof(compareType)),
    };
}
