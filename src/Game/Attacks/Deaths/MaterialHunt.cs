using Velmoor.Game.Missions;
using Velmoor.Game.Missions.Records;

namespace Velmoor.Game.Attacks.Deaths;

/// <summary>Bounds the bad luck of a player whose main mission asks for materials.</summary>
internal static class MaterialHunt
{
    private const int MostWithout = 5;

    [ThreadStatic] private static int _without;

    /// <summary>For every foe that may carry a material.</summary>
    /// <returns>Whether it owes one, because it would be the sixth in a row without.</returns>
    public static bool Count(bool hasDropped)
    {
        var isOwed = !hasDropped && _without >= MostWithout && IsOn();
        _without = hasDropped || isOwed ? 0 : _without + 1;
        return isOwed;
    }

    private static bool IsOn() => MainMissionSaveData.GetSave() is { ObjectiveReached: false } save
        && save.GetMissionData() is { } mission && mission.GetMissionObjective() == MissionObjective.CollectRaw && mission.CountsInCurrentTier();
}
