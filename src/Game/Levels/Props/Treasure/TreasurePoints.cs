/*
 * Scatters gold when the navmesh of a dungeon has been created, unless this place is still
 * resting. SpawnUnlessResting looks up the rest in the LevelManager, lets SpawnTreasures roll and
 * place the heaps, then hooks each heap so that taking it starts the rest. DrawApartFrom keeps the
 * heaps from overlapping where it can, and the teardown destroys those that are left.
 */
using Velmoor.Engine.Pathfinding;
using Velmoor.Game.Actors;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Drops;
using Velmoor.Game.Shop.Buffs;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Levels.Props.Treasure;

/// <summary>Now and then scatters a few heaps of gold around itself when its area is built.</summary>
public sealed class TreasurePoints : Component
{
    private const int MostRejectedDraws = 12;
    private const float RestSeconds = 300f; // or the map, tapped again and again, would bring more than any fight

    private readonly List<DropItem> _spawnedTreasures = [];

    public float MinDonut { get; set => field = MathF.Max(0f, value); } = 1f;
    /// <summary>
    /// Raised on reading, not on setting, so the two limits can be set in any order. A stored 2
    /// with a MinDonut of 3 reads as 3.
    /// </summary>
    public float MaxDonut { get => MathF.Max(field, MinDonut); set; } = 3f;
    public float ItemRadius { get; set => field = MathF.Max(0f, value); } = 0.5f;
    public float OverlapAllowance { get; set => field = MathF.Max(0f, value); } = 0.2f;
    public float NoSpawnChance { get; set => field = Math.Clamp(value, 0f, 1f); } = 0.6f;
    public float NavmeshSearchRadius { get; set => field = MathF.Max(0f, value); } = 2.5f;
    public List<Template> TreasureTemplates { get; set; } = [];

    /// <summary>Multiplies the gold.</summary>
    public int DungeonDepth { get; set; } = 1;

    /// <summary>
    /// Waits for the navmesh because SpawnTreasures samples the ground on it.
    /// </summary>
    protected override void OnActivated() => LevelManager.OnDungeonNavmeshCreated += SpawnUnlessResting;

    protected override void OnDeactivated() => LevelManager.OnDungeonNavmeshCreated -= SpawnUnlessResting;

    protected override void OnTeardown() => _spawnedTreasures.ForEach(static treasure => treasure.OrNull()?.Object.Destroy());

    public Vector3 GetRandomPoint() => Transform.Position + NavmeshUltility.RandomDirection() * Dice.Range(MinDonut, MaxDonut);

    public void SpawnTreasures()
    {
        // With the default of 0.6, about four calls in ten go on.
        if (Dice.Value < NoSpawnChance || TreasureTemplates.Count == 0)
            return;

        var accepted = new List<Vector3>();
        for (var left = Dice.Range(3, 6); left > 0; left--)
        {
            var template = Dice.Pick(TreasureTemplates);
            // A failed sample uses up one of the heaps, so fewer may appear than were rolled.
            if (!Navigation.Sample(DrawApartFrom(accepted), NavmeshSearchRadius, out var ground))
                continue;

            var treasure = template.Instantiate(ground.Position).Get<DropItem>();
            treasure.Transform.Rotation = Angle.AroundUp(Dice.Range(0f, 360f));
            // Depth counts before the bonus: depth 3 and a roll of 20 hand 60 to WithGoldBonus.
            var gold = TimeLimitedBuffManager.WithGoldBonus(DungeonDepth * Dice.Range(10, 50));
            treasure.Initialize($"{CurrencyItem.GoldTag}{Translate.T("Items/Gold")} ", gold);
            DropItemManager.RegisterDropItem(ItemType.Gold, treasure);
            _spawnedTreasures.Add(treasure);
            // Keeps the sampled ground, not the drawn point, as sampling may have moved it.
            accepted.Add(ground.Position);
        }
    }

    private void SpawnUnlessResting()
    {
        var level = LevelManager.Instance!;
        // Points with the same object name in the same area and tier share one rest.
        var place = $"{level.CurrentTier}/{level.CurrentAreaData?.Key}/{Object.Name}";
        if (Time.RealNow < level.GoldRestsUntil.GetValueOrDefault(place))
            return;

        SpawnTreasures();
        // Each heap taken sets the end anew: taken at 100 and 130 seconds, the place rests until
        // 430.
        foreach (var treasure in _spawnedTreasures) // not before: it may lie behind a gate whose toll the hero has yet to earn
            treasure.OnGiven += () => level.GoldRestsUntil[place] = Time.RealNow + RestSeconds;
    }

    private Vector3 DrawApartFrom(List<Vector3> accepted)
    {
        // By default 2 * 0.5 - 0.2 = 0.8 between centres. An allowance above the full width gives
        // 0, and then no draw is rejected.
        var spacing = MathF.Max(0f, 2f * ItemRadius - OverlapAllowance);
        for (var draw = 0; draw < MostRejectedDraws; draw++)
        {
            var point = GetRandomPoint();
            if (!accepted.Exists(other => Vector3.Distance(other, point) < spacing))
                return point;
        }

        // After twelve rejected draws a point is taken unchecked, so a crowded ring may overlap
        // but cannot hold up the loop.
        return GetRandomPoint();
    }

    [Template("LooseGold")]
    private static void Build(SceneObject root) =>
        root.Add(new TreasurePoints { MaxDonut = 2f, TreasureTemplates = [Template.Named("DropItem_Treasure")] });
}
