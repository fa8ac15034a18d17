using System.Globalization;
using QV.GameActors;
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Text;
using Velmoor.Game.Abilities;
using Velmoor.Game.Abilities.Rows;
using Velmoor.Game.Attacks;
using Velmoor.Game.Attacks.Rows;
using Velmoor.Game.Data;
using Velmoor.Game.Data.Columns;
using Velmoor.Game.Gear;
using Velmoor.Game.Gear.Rows;
using Velmoor.Game.Gear.Tables;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Heroes.Rows;

/// <summary>A skill that heroes can own, level and equip.</summary>
[Table("SkillData")]
public sealed class SkillData : IGameData
{
    public const string FULL_ART_PATH = "SkillArts/";
    public const int MaxLevel = 10;
    public const string PhysicalColor = "#352A21";
    public const string FireColor = "#c93c00ff";
    public const string ArcaneColor = "#d401b1ff";

    private static readonly int[] StartingLevels = [0, 2, 5, 8]; // by rarity

    /// <summary>By rarity, from its starting level on.</summary>
    private static readonly int[][] LevelCardRequirements =
    [
        [2, 4, 6, 10, 16, 24, 36, 48, 60, 80],
        [2, 4, 6, 10, 16, 24, 36, 48],
        [2, 4, 6, 10, 16],
        [4, 8],
    ];

    private static readonly int[] LevelUpGold = [1000, 2000, 3000, 5000, 8000, 10000, 20000, 50000, 75000, 100000];

    private IReadOnlyList<EquipmentType>? _requiredEquipment;

    public int ID { get; init; }

    [Term("Skills/", "_Name")]
    [Term("Skills/", "_Desc")]
    public string Key { get; init; } = "";

    public bool Available { get; init; }

    [Icon]
    public string IconPath { get; init; } = "";

    /// <summary>The template that carries the skill out.</summary>
    [MadeFrom]
    public string TemplatePath { get; init; } = "";

    /// <summary>From 0 to 3.</summary>
    [Within(0, 3)]
    public int Rarity { get; init; }

    // When it may be cast: a condition and its percentage, with "!" before it the other way round
    [OneOf(typeof(Condition))]
    public string InitCondition { get; init; } = "";

    public string InitConditionValue { get; init; } = "";

    public bool RequireWeaponTarget { get; init; }

    /// <summary>Milliseconds.</summary>
    [Within(0)]
    public int Cooldown { get; init; }

    public int MaxCharges { get; init; }

    /// <summary>Milliseconds.</summary>
    public int CastDuration { get; init; }

    public bool CanMoveCancel { get; init; }

    [KeyOf(typeof(AffixData))]
    public string AffixKey { get; init; } = "";

    /// <summary>What the owner is granted when the skill takes effect.</summary>
    [KeyOf(typeof(KivAbilityData), typeof(AbilityData), typeof(KivBuffData))]
    public string ActiveAbility { get; init; } = "";

    // Numbers, products, or placeholders that read live values
    public string BaseValue { get; init; } = "";

    /// <summary>Percent of the base value.</summary>
    public string ValuePerLevel { get; init; } = "";

    public string BaseValueSuffix { get; init; } = "";

    // The skill's second number, such as how many arrows fly
    public int BaseSpecialValue { get; init; }
    public int SpecialValuePerLevel { get; init; }

    [KeyOf(typeof(AttackData))]
    public string AttackData { get; init; } = "";

    [OneOf(typeof(ElementalType))]
    public string ElementalType { get; init; } = "";

    /// <summary>The kinds of weapon that can cast it; without any all can.</summary>
    [OneOf(typeof(EquipmentType), IsNameList = true)]
    public string EquipmentTypeRequired { get; init; } = "";

    public static int GetStartingLevel(int rarity) => rarity is >= 0 and <= 3
        ? StartingLevels[rarity]
        : throw new ArgumentOutOfRangeException(nameof(rarity), "Unsupported skill rarity.");

    public static int GetMaxLevel() => MaxLevel;

    /// <summary>Cards for the step from this level to the next.</summary>
    public int GetLevelCardNeed(int level) =>
        level >= MaxLevel ? 0 : LevelCardRequirements[Rarity][Math.Max(0, level - GetStartingLevel(Rarity))];

    /// <summary>Gold for the step from this level to the next.</summary>
    public static int GetLevelUpGoldNeed(int level) => level is >= 0 and < MaxLevel ? LevelUpGold[level] : LevelUpGold[^1];

    /// <summary>The skill's main value, which grows by a percentage of what it starts with.</summary>
    /// <param name="unit">The skill's own stats.</param>
    /// <param name="owner">Those of the hero who has it.</param>
    public int GetSkillValue(int level, CombatUnit? unit = null, CombatUnit? owner = null)
    {
        owner ??= unit;
        var growth = SkillValue.Resolve(this, ValuePerLevel, unit, owner);
        var start = SkillValue.Resolve(this, BaseValue, unit, owner);
        return start + (int)MathF.Ceiling(growth / 100f * level * start);
    }

    public int GetSpecialValue(int level) => BaseSpecialValue + level * SpecialValuePerLevel;

    /// <summary>Whether the health of its owner and of whom he fights lets it be cast.</summary>
    public bool ConditionCheck((int Now, int Max) owner, (int Now, int Max)? target)
    {
        if (string.IsNullOrWhiteSpace(InitCondition))
            return true;
        var (isNegated, text) = AbilityData.GetConditionValue(InitConditionValue);
        if (!float.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out var percent))
            return false;

        bool? isMet = AbilityData.GetCondition(InitCondition) switch
        {
            Condition.GameActorHealthRatioGreaterThan => Compare(owner) > 0,
            Condition.GameActorHealthRatioLessThan => Compare(owner) < 0,
            Condition.TargetHealthRatioGreaterThan when target is { } health => Compare(health) > 0,
            _ => null,
        };
        return isMet is not null && isMet != isNegated;

        int Compare((int Now, int Max) health) => (health.Now * 100f).CompareTo(percent * health.Max);
    }

    /// <summary>Whole seconds.</summary>
    public int GetCooldown() => (int)MathF.Ceiling(Cooldown / 1000f);

    public float GetCastDurationInSeconds() => CastDuration / 1000f;
    public int GetMaxCharges() => Math.Max(1, MaxCharges);
    public ElementalType GetElementalType() => Names.Parse<ElementalType>(ElementalType);
    public Sprite? GetIcon() => Icons.Find(IconPath);
    public Sprite? GetFullArtSprite() => Icons.Find(FULL_ART_PATH + Key);

    /// <summary>The range of its attack, or 1 to 1 without one.</summary>
    public (float Min, float Max) GetDamage() =>
        GameDataManager.Instance.GetGameDataWithKey<AttackData>(AttackData) is { } attack ? (attack.MinDamage, attack.MaxDamage) : (1f, 1f);

    /// <summary>Colours a text by the skill's element.</summary>
    public string GetElementValueString(string value) => GetElementalType() switch
    {
        Attacks.ElementalType.Fire => value.ColorChange(FireColor),
        Attacks.ElementalType.Ice => value.ColorChange("#00d5ffff"),
        Attacks.ElementalType.Lightning => value.ColorChange("#dedb00ff"),
        Attacks.ElementalType.Physical => value.ColorChange(PhysicalColor),
        Attacks.ElementalType.Arcane => value.ColorChange(ArcaneColor),
        _ => value,
    };

    public IReadOnlyList<EquipmentType> GetRequiredEquipmentTypes() =>
        _requiredEquipment ??= ParseRequiredEquipmentTypes(EquipmentTypeRequired) is { Count: > 0 } types ? types : [EquipmentType.Any];

    public EquipmentType GetRequiredEquipmentType() => GetRequiredEquipmentTypes()[0];

    public bool RequiresEquipmentType(EquipmentType type) =>
        GetRequiredEquipmentTypes() is var types && (types.Contains(EquipmentType.Any) || types.Contains(type));

    public bool EquipmentTypeCanCastThisSkill(EquipmentDataBase? equipment) =>
        equipment?.GetEquipmentType() is { } type && type != EquipmentType.None && RequiresEquipmentType(type);

    public static List<EquipmentType> ParseRequiredEquipmentTypes(string? text) =>
        [.. DelimitedStringParser.SplitNames(text).Select(Names.Parse<EquipmentType>).Where(type => type != EquipmentType.None).Distinct()];

    /// <summary>What the skill does, with the numbers that hold for the leading hero.</summary>
    public static string GetSkillDescription(SkillData skill)
    {
        var unit = GetSkillControllerDummyCombatUnit(skill);
        var hero = PartyManager.Instance?.LeaderHeroPlayer.OrNull()?.CombatUnit;
        if (SkillAffixTable.Select(skill).Length > 0)
            return string.Join('\n', SkillAffixTable.GetDescriptions(skill, unit, hero));
        return Terms.Find($"Skills/{skill.Key}_Desc") is { } text
            ? GameDataValue.FillForDisplay(text, skill.Key, unit, hero)
            : $"ADD TRANSATIONS IN Skills/{skill.Key}_Desc".ColorChange(TextColors.Missing);
    }

    /// <summary>The stats that the skill brings along, for its texts.</summary>
    public static CombatUnit GetSkillControllerDummyCombatUnit(SkillData skill)
    {
        var unit = new CombatUnit();
        var rows = SkillAffixTable.Select(skill);
        foreach (var row in rows)
        {
            if (row.TryGetStatGrant(out var tag, out var value))
                Add(tag, value, row.GetCalculationType());
        }

        if (rows.Length == 0
            && AffixData.GetAffixDataWithFallback(skill.AffixKey, log: true) is { StatModifierTarget: "Equipment", StatTag.Length: > 0 } affix)
            Add(affix.StatTag, affix.MinValue, affix.GetCalculationType());
        return unit;

        void Add(string tag, int value, CalculationType type) =>
            new StatModifier { DebugName = skill.Key }.AttachToCombatUnit(unit, tag, value, type);
    }
}
