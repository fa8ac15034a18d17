using Velmoor.Engine.Assets;
using Velmoor.Game.Actors;

namespace Velmoor.Game.Missions.Npcs;

/// <summary>Makes the templates of the daily visitors from <c>content/settings/visitors.json</c>: a person, and a task.</summary>
internal static class Visitors
{
    [TemplateFamily]
    private static IEnumerable<Template> All() => DesignFile.Read<Dictionary<string, Visitor>>("settings/visitors.json")
        .Select(visitor => new Template(visitor.Key, root => Build(root, visitor.Value)));

    private static void Build(SceneObject root, Visitor visitor)
    {
        People.BuildTownsperson(root, visitor.Person);
        // TODO(MapProp_RawItemTurnIn): add it when visitor.Wants is set ("material:amount"), else a MapProp_SpawnKillReward for the group visitor.Fights; both pay visitor.Reward
    }

    /// <param name="Reward">The key of a reward row.</param>
    /// <param name="Wants">A material and how much of it, such as "MeadowWool:4".</param>
    /// <param name="Fights">The key of a group of foes.</param>
    private sealed record Visitor(string Person, string Reward, string? Wants = null, string? Fights = null);
}
