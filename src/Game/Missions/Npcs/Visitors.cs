using Velmoor.Engine.Assets;
using Velmoor.Game.Actors;
using Velmoor.Game.Levels.Props.Tasks;

namespace Velmoor.Game.Missions.Npcs;

/// <summary>Makes the templates of the daily visitors from <c>content/settings/visitors.json</c>: a person, and a task.</summary>
internal static class Visitors
{
    [TemplateFamily]
    internal static IEnumerable<Template> All() => DesignFile.Read<Dictionary<string, Visitor>>("settings/visitors.json")
        .Select(visitor => new Template(visitor.Key, root => Build(root, visitor.Value)));

    private static void Build(SceneObject root, Visitor visitor)
    {
        People.BuildTownsperson(root, visitor.Person);
        var person = root.Get<NPC>();
        if (visitor.Wants?.Split(':') is [var material, var amount])
        {
            var errand = Template.Named("TurnIn").Instantiate(root).Get<MapProp_RawItemTurnIn>();
            errand.RawItemKey = material;
            errand.TargetAmount = int.Parse(amount);
            errand.RewardGetItemsDataKey = visitor.Reward;
            errand.LinkedNPC = person;
        }
        else
        {
            var fight = Template.Named("RewardFight").Instantiate(root).Get<MapProp_SpawnKillReward>();
            fight.EnemyGroupSourceKey = visitor.Fights ?? "";
            fight.RewardGetItemsDataKey = visitor.Reward;
            fight.NPC = person;
        }
    }

    /// <param name="Reward">The key of a reward row.</param>
    /// <param name="Wants">A material and how much of it, such as "MeadowWool:4".</param>
    /// <param name="Fights">The key of a group of foes.</param>
    private sealed record Visitor(string Person, string Reward, string? Wants = null, string? Fights = null);
}
