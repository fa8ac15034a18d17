using Velmoor.Game.Abilities.Rows;
using Velmoor.Game.Data;
using Velmoor.Game.Data.Columns;
using Velmoor.Game.Gear;
using Velmoor.Game.Gear.Rows;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Actors.Rows;

/// <summary>A kind of hero or foe: what it starts with, whom it fights and what it leaves behind.</summary>
[Table("CharacterData")]
public sealed class CharacterData : IGameData
{
    public int ID { get; init; }

    [Term("CharacterNames/")]
    public string Key { get; init; } = "";

    [Within(0)]
    public int Health { get; init; }

    public int Attack { get; init; }

    /// <summary>Magic attack.</summary>
    public int MATK { get; init; }

    public int MovementSpeed { get; init; }

    /// <summary>Affixes it is born with.</summary>
    [KeyOf(typeof(AffixData), IsList = true)]
    public string BaseAffix { get; init; } = "";

    [KeyOf(typeof(KivAbilityData), typeof(AbilityData), IsList = true)]
    public string InnateAbilities { get; init; } = "";

    // A term, and what fills its {0}
    [Term]
    public string InnateDescriptionKey { get; init; } = "";

    public string InnateDescriptionValue { get; init; } = "";

    /// <summary>The target tags of those it may attack.</summary>
    public string AttackTargets { get; init; } = "";

    [MadeFrom]
    public string PrefabPath { get; init; } = "";

    public string EnemyBehaviorKey { get; init; } = "";

    /// <summary>The kinds of weapon that it can hold.</summary>
    [OneOf(typeof(EquipmentType), IsList = true)]
    public string Equippables { get; init; } = "";

    public string TargetTag { get; init; } = "";

    /// <summary>Milliseconds.</summary>
    [Within(0)]
    public int AttackCooldown { get; init; }

    // Millimetres
    public int ScanRange { get; init; }
    public int AttackRange { get; init; }

    public bool CanKnockback { get; init; }

    /// <summary>Percent.</summary>
    public int StaggerResistance { get; init; }

    /// <summary>What it counts in a pack, and what gold and experience it gives.</summary>
    public int BioMass { get; init; }

    /// <summary>Percent.</summary>
    public int KnockBackResistance { get; init; }

    public bool Unique { get; init; }
    public bool IsAviable { get; init; } = true;
    public EnemyType IsBoss { get; init; }

    /// <summary>Traps in the floor don't reach it.</summary>
    public bool IsFlying { get; init; }

    public int Unstoppable { get; init; }

    // The poster of a wanted foe
    public int MainObjectiveOrder { get; init; }

    [RewardKey]
    public string MainObjectiveRewardGetItemsDataKey { get; init; } = "";

    [Icon]
    public string EnemyIconPath { get; init; } = "";

    /// <summary>Where it is met; the bag tells it for the materials that it drops. A wanted foe has just one area.</summary>
    [KeyOf(typeof(AreaData), IsNameList = true)]
    public string AppearArea { get; init; } = "";

    /// <summary>Materials.</summary>
    [KeyOf(typeof(RawItemData), IsList = true)]
    public string RawItemDrop { get; init; } = "";

    /// <summary>Thousandths; 0 is the usual rate.</summary>
    public int DropRateMultiplier { get; init; }

    private List<string> Targets => field ??= DelimitedStringParser.SplitEntries(AttackTargets);
    private List<string> Tags => field ??= DelimitedStringParser.SplitEntries(TargetTag);

    public List<string> GetInnateAbilities() => DelimitedStringParser.SplitEntries(InnateAbilities);
    public List<string> GetBaseAffixList() => DelimitedStringParser.SplitEntries(BaseAffix);
    public List<string> GetRawItemDropList() => DelimitedStringParser.SplitEntries(RawItemDrop);
    public List<string> GetEquippablesList() => DelimitedStringParser.SplitEntries(Equippables);
    public float GetAttackCooldown() => AttackCooldown / 1000f;
    public float GetAttackRange() => AttackRange / 1000f;
    public float GetScanRange() => ScanRange / 1000f;
    public float GetDropRateMultiplier() => DropRateMultiplier < 1 ? 1f : DropRateMultiplier / 1000f;

    /// <summary>Target tags match to the letter.</summary>
    public bool CanAttackTarget(string? tag) => tag is not null && Targets.Contains(tag);

    /// <summary>Looser than <see cref="CanAttackTarget"/>: any one of the other's tags will do, in any letter case.</summary>
    public bool TargetsAnyTagOf(CharacterData other)
    {
        foreach (var tag in other.Tags)
        {
            foreach (var wanted in Targets)
            {
                if (tag.Equals(wanted, StringComparison.OrdinalIgnoreCase))
                    return true;
            }
        }

        return false;
    }

    /// <summary>Everybody can wear everything but weapons.</summary>
    public bool CharacterCanEquip(EquipmentDataBase equipment)
    {
        if (equipment.GetEquipmentGroup() != EquipmentGroup.Weapon)
            return true;

        var type = equipment.GetEquipmentType().ToString();
        if (Log.IsVerbose)
            Log.Info($"Checking if character can equip weapon: {type}");
        return GetEquippablesList().Contains(type);
    }

    /// <summary>What it can do from birth, for its card.</summary>
    public string GetInnateDescription() => string.IsNullOrWhiteSpace(InnateDescriptionKey)
        ? ""
        : GameDataValue.FillForDisplay(Translate.T(InnateDescriptionKey).FillValue(InnateDescriptionValue), Key);
}
