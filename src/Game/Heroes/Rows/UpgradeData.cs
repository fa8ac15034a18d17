using QV.GameActors;
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Text;
using Velmoor.Game.Data;
using Velmoor.Game.Data.Columns;

namespace Velmoor.Game.Heroes.Rows;

/// <summary>A stat that gold raises, level by level.</summary>
[Table("UpgradeData")]
public sealed class UpgradeData : IGameData
{
    public int ID { get; init; }

    [Term("Upgrades/UpgradeView_", "_Name")]
    [Term("Upgrades/UpgradeView_", "_Gain")]
    public string Key { get; init; } = "";

    public bool Available { get; init; }

    [Icon]
    public string IconPath { get; init; } = "";

    public int CostPerLevel { get; init; }

    /// <summary>0 for none.</summary>
    [Within(0)]
    public int MaxLevel { get; init; }

    public string StatTag { get; init; } = "";

    [OneOf(typeof(CalculationType))]
    public string CalculationType { get; init; } = "";

    /// <summary>For each level.</summary>
    public float Value { get; init; }

    public int PlayerLevelUnlock { get; init; }

    // So many levels are allowed, and as many again for each interval of player levels
    public int RankAllowancePerPlayerLevel { get; init; }
    public int PlayerLevelInterval { get; init; }

    public Sprite? GetIcon() => string.IsNullOrWhiteSpace(IconPath) ? null : Icons.Find("SkillTreeIcons/" + IconPath);
    public CalculationType GetCalculationType() => GameValue.GetCalculationType(CalculationType);

    /// <summary>Gold for the step from this level to the next.</summary>
    public int GetUpgradeCost(int level) => CostPerLevel * (level + 1);

    public float GetValuePerLevel(int level)
    {
        if (level > 0)
            return Value * level;
        if (Log.IsVerbose)
            Log.Info($"UpgradeData.GetValuePerLevel Key={Key} Level={level} Value=0");
        return 0f;
    }
}
