using System.Text.Json.Serialization;
using QV.GameData;
using Velmoor.Engine.Json;

namespace QV.Abilities;

/// <summary>
/// An ability as designers write it: what triggers it, on which conditions, and what it does, each as a list of calls.
/// What the names of the calls mean is up to who binds them.
/// </summary>
public class AbilityData : IGameData
{
    private IReadOnlyList<AbilityCall>? _triggerCalls;
    private IReadOnlyList<AbilityCall>? _conditionCalls;
    private IReadOnlyList<AbilityCall>? _effectCalls;

    public int ID { get; init; }
    public string Key { get; init; } = "";

    [JsonConverter(typeof(StringOrArrayConverter))]
    public List<string> Triggers { get; init; } = [];

    [JsonConverter(typeof(StringOrArrayConverter))]
    public List<string> Conditions { get; init; } = [];

    [JsonConverter(typeof(StringOrArrayConverter))]
    public List<string> Effects { get; init; } = [];

    /// <summary>The parameters of the first effect, where it is written without any.</summary>
    public string EffectValues { get; init; } = "";

    // Parsed once. Games on other threads may parse the same row meanwhile: whole lists are swapped in, never filled.
    public IReadOnlyList<AbilityCall> GetTriggerCalls() => _triggerCalls ??= ParseCalls(Triggers);
    public IReadOnlyList<AbilityCall> GetConditionCalls() => _conditionCalls ??= ParseCalls(Conditions);
    public IReadOnlyList<AbilityCall> GetEffectCalls() => _effectCalls ??= ParseEffectCalls();

    public AbilityCall GetTriggerCall() => FirstOf(GetTriggerCalls());
    public AbilityCall GetConditionCall() => FirstOf(GetConditionCalls());
    public AbilityCall GetEffectCall() => FirstOf(GetEffectCalls());

    public AbilityTriggerType GetAbilityTriggerType() =>
        TypeNamed(NormalizeTriggerName(GetTriggerCall().Name), AbilityTriggerType.OnUpdate);

    public AbilityConditionType GetAbilityConditionType() =>
        TypeNamed(NormalizeConditionName(GetConditionCall().Name), AbilityConditionType.None);

    public AbilityEffectType GetAbilityEffectType() =>
        TypeNamed(NormalizeEffectName(GetEffectCall().Name), AbilityEffectType.GrantBuff);

    /// <summary>Reads <c>Name(p1; p2, p3)</c>. Whatever the text, it gives a name and parameters.</summary>
    public static AbilityCall ParseCall(string? raw)
    {
        if (string.IsNullOrWhiteSpace(raw))
            return AbilityCall.Empty;

        var open = raw.IndexOf('(');
        var close = raw.LastIndexOf(')');
        return open < 0 || close < open
            ? new AbilityCall(raw.Trim(), [])
            : EffectValueParser.Parse(raw[..open], raw[(open + 1)..close]);
    }

    public static string NormalizeTriggerName(string name) => name switch
    {
        "Always" or "Update" => "OnUpdate",
        _ => name,
    };

    public static string NormalizeConditionName(string name) => name switch
    {
        "DistanceTravel" => "DistanceTraveled",
        "HaveTag" => "AttackHasTag",
        _ => name,
    };

    public static string NormalizeEffectName(string name) => name switch
    {
        "BulletLaunch" or "BulletLanch" => "LaunchBullet",
        "ApplyBuff" => "GrantBuff",
        "MaintainBuff" => "ApplyBuffWhile",
        _ => name,
    };

    private static AbilityCall FirstOf(IReadOnlyList<AbilityCall> calls) => calls.Count > 0 ? calls[0] : AbilityCall.Empty;

    private static T TypeNamed<T>(string name, T otherwise) where T : struct, Enum =>
        Enum.TryParse<T>(name, ignoreCase: true, out var type) ? type : otherwise;

    private static List<AbilityCall> ParseCalls(List<string>? texts) =>
        (texts ?? []).Where(text => !string.IsNullOrWhiteSpace(text)).Select(ParseCall).ToList();

    private List<AbilityCall> ParseEffectCalls()
    {
        var calls = ParseCalls(Effects);
        if (calls.Count > 0 && calls[0].Parameters.Count == 0 && !string.IsNullOrWhiteSpace(Effects[0]))
            calls[0] = EffectValueParser.Parse(calls[0].Name, EffectValues);
        return calls;
    }

    /// <summary>Reads a list of calls that is written as an array or as one text with ; between the calls.</summary>
    public sealed class StringOrArrayConverter : ListOrTextConverter
    {
        protected override string ErrorText => "AbilityData string-or-array field must be a string or array.";
    }
}
