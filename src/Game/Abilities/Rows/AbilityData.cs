using Velmoor.Engine.Sprites;
using Velmoor.Engine.Text;
using Velmoor.Game.Actors;
using Velmoor.Game.Data;

namespace Velmoor.Game.Abilities.Rows;

/// <summary>
/// One step of an ability in the older form of the table: several rows of one key make the ability. Abilities are written
/// as <see cref="KivAbilityData"/> today.
/// </summary>
[Table("AbilityData")]
public sealed class AbilityData : IGameData
{
    public int ID { get; init; }
    public string Key { get; init; } = "";

    /// <summary>Shows a card while it lasts.</summary>
    public bool ShowBuffView { get; init; }

    public string IconPath { get; init; } = "";
    public bool IsControlImpairing { get; init; }

    // What must hold for it to be granted at all
    public string InitCondition { get; init; } = "";
    public string InitConditionValue { get; init; } = "";
    public string InitConditionTarget { get; init; } = "";

    public bool RefreshTimerOnStack { get; init; }

    // When it acts, and on which condition
    public string Trigger { get; init; } = "";
    public string StartConditionTarget { get; init; } = "";
    public string Condition { get; init; } = "";
    public string ConditionValue { get; init; } = "";

    /// <summary>All rows of the key must pass.</summary>
    public bool RequireAllConditions { get; init; }

    /// <summary>All rows of the key act.</summary>
    public bool DoAllFunctions { get; init; }

    // What it does, and to whom
    public string AbilityTarget { get; init; } = "";
    public string AbilityFunction { get; init; } = "";
    public string AbilityFunctionValue { get; init; } = "";
    public string AbilityFunctionPrefabPath { get; init; } = "";

    public string EndTrigger { get; init; } = "";
    public string EndFunction { get; init; } = "";
    public string EndFunctionValue { get; init; } = "";
    public bool RefreshTimerOnDoAbility { get; init; }

    /// <summary>Logs its steps.</summary>
    public bool IsDebug { get; init; }

    /// <summary>Milliseconds, and maybe a stat that adds to them: "1500;FreezeTime".</summary>
    public string Duration { get; init; } = "";

    public int MaxStack { get; init; }
    public int TickInterval { get; init; }
    public string CalculationType { get; init; } = "";
    public string TextColor { get; init; } = "";
    public string Value { get; init; } = "";
    public string ValueSuffix { get; init; } = "";
    public string Suffix { get; init; } = "";
    public string StatTag { get; init; } = "";
    public string StatusEffectPrefabPath { get; init; } = "";
    public string StatusEffectPosition { get; init; } = "";

    public Trigger GetStartTrigger() => Names.ParseExact<Trigger>(Trigger);
    public Trigger GetEndTrigger() => Names.ParseExact<Trigger>(EndTrigger);
    public StatusEffectPosition GetStatusEffectPosition() => Names.ParseExact<StatusEffectPosition>(StatusEffectPosition);
    public Sprite? GetIcon() => Icons.Find(IconPath);
    public bool IsDebuffOrControlEffect() => IsControlImpairing || Tables.BuffTable.Statuses.Contains(Key);

    public static Condition GetCondition(string? text) => Names.ParseExact<Condition>(text);
    public static AbilityFunction GetDynamicFunctionType(string? text) => Names.ParseExact<AbilityFunction>(text);
    public static GameActorTarget GetGameActorType(string? text) => Names.ParseExact<GameActorTarget>(text);

    public static int GetProgressNeedByLevel(int level) => level * 100;

    /// <summary>A "!" before the value turns the condition round.</summary>
    public static (bool IsNegated, string Value) GetConditionValue(string? text)
    {
        if (string.IsNullOrWhiteSpace(text))
            return (false, "");
        return text.StartsWith('!') ? (true, text[1..]) : (false, text);
    }

    /// <summary>Seconds, with what the owner's stats add to it.</summary>
    public float GetDuration(GameActor? owner)
    {
        var parts = DelimitedStringParser.SplitEntries(Duration);
        QvBuffData.TryParseFloat(parts.Count == 2 ? parts[0] : Duration, out var milliseconds);
        if (parts.Count == 2)
            milliseconds += owner.CombinedStat(parts[1]);
        return ApplyDebuffDurationBonus(milliseconds, owner) / 1000f;
    }

    public float ApplyDebuffDurationBonus(float milliseconds, GameActor? owner)
    {
        if (!IsDebuffOrControlEffect())
            return milliseconds;
        var percent = owner.CombinedStat("IncreaseDebuffDuration") + GetStatusDurationBonus(owner, Key);
        return percent == 0f ? milliseconds : milliseconds * (1f + percent / 100f);
    }

    public static float GetStatusDurationBonus(GameActor? owner, string status) => status switch
    {
        "Poison" => owner.CombinedStat("PoisonDuration"),
        "Freeze" or "Frost" => owner.CombinedStat("FreezeDuration"),
        _ => 0f,
    };
}
