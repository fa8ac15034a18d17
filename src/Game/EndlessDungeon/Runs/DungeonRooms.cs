using Velmoor.Game.EndlessDungeon.Records;
using Velmoor.Game.Levels;

namespace Velmoor.Game.EndlessDungeon.Runs;

/// <summary>The dungeon borrows the rooms of other areas, another for each ten levels, and fills them with shelves.</summary>
public static class DungeonRooms
{
    private const string FirstRoom = "Area_OrcStronghold";

    private static readonly IReadOnlyList<string> Rotation = ["Area_OrcStronghold_BossRoom", "Area_Cave_BossRoom", "Area_NorthernCave_Boss"];

    /// <summary>Metres east and north: inside the smallest room, and outside the ring in which foes appear.</summary>
    private static readonly IReadOnlyList<Vector2> ShelfPlaces =
        [new(-9.2f, -2.6f), new(-9.2f, 2.2f), new(-6.2f, 7f), new(6.2f, 7f), new(9.2f, 2.2f), new(9.2f, -2.6f)];

    /// <summary>The first room takes the place of the rotation's first, which so comes at level 31.</summary>
    public static string GetAreaTemplatePathForRunLevel(int runLevel)
    {
        var roomsPassed = (Math.Max(1, runLevel) - 1) / EndlessDungeonProgressSaveData.LevelsPerCheckpoint;
        return roomsPassed == 0 ? FirstRoom : Rotation[roomsPassed % Rotation.Count];
    }

    public static bool ShouldRebuildAreaForRunLevelChange(int previous, int next) =>
        GetAreaTemplatePathForRunLevel(previous) != GetAreaTemplatePathForRunLevel(next);

    /// <summary>Also shuts the room's own ways out: a run ends only with its result.</summary>
    internal static void Furnish(Area room)
    {
        foreach (var passage in room.GetAreaSwitchTriggers())
            passage.Object.Active = false;

        foreach (var place in ShelfPlaces)
        {
            var shelf = Template.Named("Prop/LongShelf").Instantiate(room.Object, active: false);
            shelf.Transform.LocalPosition = new Vector3(place.X, 0f, place.Y);
            shelf.Transform.LocalRotation = Angle.AroundUp(180f + place.X * 5f); // between the camera and the middle
            shelf.Active = true;
        }
    }
}
