using System.Globalization;
using QV.GameActors;
using QV.GameData;
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Text;

namespace QV.Buffs;

/// <summary>A buff as designers write it. Rows of the same key act together as one buff.</summary>
public class BuffData : IGameData
{
    // Fields, because a grant replaces these cells in its own copy of the row: see CopyWith
    private float _duration;
    private string _value = "";
    private string _animationSpeedPercent = "";
    private string _tickValue = "";
    private string _secondaryValue = "";

    public int ID { get; init; }
    public string Key { get; init; } = "";
    public string IconPath { get; init; } = "";

    /// <summary>Seconds; 0 lasts until somebody takes it off.</summary>
    public float Duration { get => _duration; init => _duration = value; }

    /// <summary>How many an actor can carry; 0 sets no limit.</summary>
    public int MaxStacks { get; init; }

    public string StatTag { get; init; } = "";
    public string Value { get => _value; init => _value = value; }
    public string CalculationType { get; init; } = "";
    public string BuffStartVisualPrefabPath { get; init; } = "";
    public string BuffEndVisualPrefabPath { get; init; } = "";
    public string StatusEffectColorHex { get; init; } = "";
    public string StatusEmissiveColorHex { get; init; } = "";
    public string AnimationSpeedPercent { get => _animationSpeedPercent; init => _animationSpeedPercent = value; }
    public string BoneTransform { get; init; } = "";
    public string RuntimeEffectType { get; init; } = "";

    /// <summary>Milliseconds.</summary>
    public int TickInterval { get; init; }

    public string TickValue { get => _tickValue; init => _tickValue = value; }
    public string SecondaryValue { get => _secondaryValue; init => _secondaryValue = value; }
    public string ScalingStatTag { get; init; } = "";

    public static bool TryParseFloat(string? text, out float value)
    {
        value = 0f;
        return !string.IsNullOrWhiteSpace(text)
            && float.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out value);
    }

    /// <summary>Reads #C9633F, #C9633F80 and names such as red. Anything else leaves all channels 0.</summary>
    public static bool TryParseColor(string? text, out Color color)
    {
        text = text?.Trim() ?? "";
        if (Color.TryParse(text, out color))
            return true;

        var named = System.Drawing.Color.FromName(text);
        color = named.IsKnownColor ? new Color(named.R, named.G, named.B, named.A) : default;
        return named.IsKnownColor;
    }

    public float GetDuration() => MathF.Max(Duration, 0f);

    public int GetStatValue()
    {
        if (int.TryParse(Value, NumberStyles.Integer, CultureInfo.InvariantCulture, out var value))
            return value;
        Log.Warning($"Failed to parse BuffData Value '{Value}' as int for Buff '{Key}'. Defaulting to 0.");
        return 0;
    }

    public CalculationType GetCalculationType() =>
        string.IsNullOrWhiteSpace(CalculationType) ? GameActors.CalculationType.Additive : Enum.Parse<CalculationType>(CalculationType);

    /// <summary>The name of what the buff does over time.</summary>
    public string GetRuntimeEffectType() => string.IsNullOrWhiteSpace(RuntimeEffectType) ? Key : RuntimeEffectType;

    public float GetTickIntervalSeconds(float defaultSeconds) => TickInterval < 1 ? defaultSeconds : TickInterval / 1000f;
    public float GetTickValue(float defaultValue) => TryParseFloat(TickValue, out var value) ? value : defaultValue;
    public float GetSecondaryValue(float defaultValue) => TryParseFloat(SecondaryValue, out var value) ? value : defaultValue;
    public bool TryGetStatusEffectColor(out Color color) => TryParseColor(StatusEffectColorHex, out color);
    public bool TryGetStatusEmissiveColor(out Color color) => TryParseColor(StatusEmissiveColorHex, out color);

    /// <summary>Without a text it is 100, with one that is no number 0.</summary>
    public bool TryGetAnimationSpeedPercent(out float percent)
    {
        if (!string.IsNullOrWhiteSpace(AnimationSpeedPercent))
            return TryParseFloat(AnimationSpeedPercent, out percent);
        percent = 100f;
        return false;
    }

    /// <summary>The bone that carries what is seen of the buff.</summary>
    public string GetAnimatorBoneTransform() => string.IsNullOrWhiteSpace(BoneTransform) ? "hips" : BoneTransform;

    public IconSprite? GetIcon() => Icons.Find(IconPath);

    /// <summary>All rows of the framework's own table that share this key. Without that table there are none.</summary>
    public List<BuffData> GetBuffGroup() => string.IsNullOrWhiteSpace(Key)
        ? []
        : GameDataManager.Instance?.GetAllGameData<BuffData>()?.Where(row => row?.Key == Key).ToList() ?? [];

    /// <summary>The same row, of the same class, with other numbers. The row itself never changes: all games share it.</summary>
    protected BuffData CopyWith(BuffValues values)
    {
        var copy = (BuffData)MemberwiseClone();
        (copy._duration, copy._value, copy._animationSpeedPercent, copy._tickValue, copy._secondaryValue) = values;
        return copy;
    }
}

/// <summary>The cells of a buff that can depend on who grants it and who gets it.</summary>
public readonly record struct BuffValues(float Duration, string Value, string AnimationSpeedPercent, string TickValue, string SecondaryValue);
