using Velmoor.Engine.Sprites;
using Velmoor.Engine.Text;
using Velmoor.Game.Data;
using Velmoor.Game.Data.Columns;
using Velmoor.Game.Save;

namespace Velmoor.Game.Gear.Rows;

/// <summary>What all things that can be worn have in common.</summary>
public class EquipmentDataBase : IGameData
{
    private readonly bool _isReleased;

    public int ID { get; init; }

    [Term("Equipments/EquipmentName_")]
    public string Key { get; init; } = "";

    /// <summary>Released for this player.</summary>
    public bool Available
    {
        get => _isReleased || (TestServerAvailable && SaveHandler.IsUsingTestDatabase);
        init => _isReleased = value;
    }

    /// <summary>Released only for players of the test server.</summary>
    public bool TestServerAvailable { get; init; }

    public string AttributeScaling { get; init; } = "";

    [Icon("EquipmentIcons/")]
    public string IconPath { get; init; } = "";

    [MadeFrom]
    public string PrefabPath { get; init; } = "";

    [OneOf(typeof(EquipmentGroup))]
    public string EquipmentGroup { get; init; } = "";

    [OneOf(typeof(EquipmentType))]
    public string EquipmentType { get; init; } = "";

    /// <summary>What affixes are matched against.</summary>
    public string EquipmentTags { get; init; } = "";

    /// <summary>Affixes that every piece rolls when it is made.</summary>
    [KeyOf(typeof(AffixData), IsList = true)]
    public string ImplicitAffixes { get; init; } = "";

    // The damage of a weapon. An amulet gives its lower end as attack.
    public int MinValue { get; init; }
    public int MaxValue { get; init; }

    public int ActDrop { get; init; }

    /// <summary>Millimetres.</summary>
    public int AttackRange { get; init; }

    public string TertrisInfo { get; init; } = "";

    /// <summary>Milliseconds between two swings.</summary>
    [Within(0)]
    public int EquipmentCooldown { get; init; }

    public Sprite? GetIcon() => Icons.Find("EquipmentIcons/" + IconPath);
    public EquipmentGroup GetEquipmentGroup() => Names.Parse<EquipmentGroup>(EquipmentGroup);
    public EquipmentType GetEquipmentType() => Names.Parse<EquipmentType>(EquipmentType);
    public List<string> GetEquipmentTags() => DelimitedStringParser.SplitEntries(EquipmentTags);
    public float GetAttackRange() => AttackRange / 1000f;
    public float GetEquipmentCooldown() => EquipmentCooldown / 1000f;

    /// <summary>Each key once, whatever its case.</summary>
    public List<string> GetImplicitKeys() => [.. DelimitedStringParser.SplitEntries(ImplicitAffixes).Distinct(StringComparer.OrdinalIgnoreCase)];
}
