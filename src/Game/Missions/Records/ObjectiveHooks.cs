namespace Velmoor.Game.Missions.Records;

/// <summary>Which event of the game counts for which objective, and by how much.</summary>
internal sealed class ObjectiveHooks(MissionSaveData mission)
{
    public void Attach(MissionObjective objective)
    {
        // TODO(Enemy): the missions package attaches each objective to its event here as soon as the events exist
        _ = (objective, mission);
    }

    public void DetachAll()
    {
    }
}
