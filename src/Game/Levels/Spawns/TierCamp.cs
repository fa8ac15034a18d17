using Velmoor.Engine.Drawing;
using Velmoor.Game.Levels.Props;
using Velmoor.Game.Levels.Rows;

namespace Velmoor.Game.Levels.Spawns;

/// <summary>The pack that joins every camp from a higher tier on: the one of the area whose key begins with the tier's name.</summary>
internal sealed class TierCamp : EnemySpawnPoint_ProjectBase
{
    public required ChapterDifficulty Tier { get; init; }

    public bool IsOfTier(EnemyGroupData group) => group.Key.StartsWith($"{Tier}_", StringComparison.Ordinal);

    protected override EnemyGroupData? GetEnemyGroupData() =>
        EnemyGroupData.OfArea(LevelManager.Instance?.CurrentAreaData?.Key ?? "").Find(IsOfTier);

    /// <summary>
    /// For area files: <c>"template": "Camp", "set": { "EnemySpawnPoint_ProjectBase.EnemyGroupSourceKey": "Mossgate_Wolves" }</c>.
    /// </summary>
    [Template("Camp")]
    private static void BuildCamp(SceneObject root)
    {
        const float Cooldown = 45f; // who only stands there earns much less than who walks on
        var gaze = new GroundMark { Form = MarkForm.Fan, FanDegrees = 24f, Color = Color.Hex(0xFFC93C, 150), Enabled = false };
        root.Add(new EnemySpawnPoint_ProjectBase
        {
            MinDonut = 1f,
            MaxDonut = 3.5f,
            SpawnCooldown = Cooldown,
            MapPropLabelTemplate = Template.Named("MapPropLabel_EnemySpawnPoint"),
            AlertIndicator = root.AddChild("Gaze", gaze),
        });
        foreach (var tier in (ChapterDifficulty[])[ChapterDifficulty.Nightmare, ChapterDifficulty.Hell])
        {
            AreaDifficultyContent.AddChildFrom(root, tier.ToString(), tier)
                .Add(new TierCamp { Tier = tier, MinDonut = 2.5f, MaxDonut = 4.5f, SpawnCooldown = Cooldown });
        }
    }
}
