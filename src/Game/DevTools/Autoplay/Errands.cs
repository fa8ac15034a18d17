using Velmoor.Game.Missions.Rows;

namespace Velmoor.Game.DevTools.Autoplay;

internal sealed class Errands(Hands hands)
{
    public static bool LacksGold(MissionData mission) => mission is null;
    public Func<Task>? FindDue() => hands is null ? () => Task.CompletedTask : null;
}
