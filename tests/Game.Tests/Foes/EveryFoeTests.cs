using Velmoor.Engine.Assets;
using Velmoor.Engine.Drawing.Models;
using Velmoor.Game.Actors;
using Velmoor.Game.Actors.Foes;
using Velmoor.Game.Attacks.Actions;
using Velmoor.Game.Attacks.Deaths;
using Velmoor.Game.DevTools;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Drops;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Levels.Spawns;

namespace Velmoor.Game.Tests.Foes;

public sealed class EveryFoeTests
{
    public static IEnumerable<string> Keys => Content.NamesIn("foes", ".json");
    public static TheoryData<string> Everybody => [.. Keys];

    [Theory]
    [MemberData(nameof(Everybody))]
    public void Fights_with_all_it_has_then_dies_and_pays(string key)
    {
        using var duel = new Duel(key, framesPerSecond: 30);
        var actions = FoeDesign.Of(key).Actions;
        foreach (var (name, action) in actions.Where(entry => entry.Value.Hurts))
            SparesWhoLeavesTheWarning(duel, name, action);

        BeginNightmare();
        duel.Begun.Clear();
        duel.Foe.SetToAlert(invokeOthers: false);
        var manners = new Dictionary<string, HashSet<string>>(); // the actions used in each look
        var body = duel.Foe.Object.GetInChildren<Model>();
        foreach (var health in duel.Foe is Boss ? [100, 60, 20] : (int[])[100])
        {
            duel.Foe.SetHealthByRatio(health);
            var begunBefore = duel.Begun.Count;
            for (var second = 0; second < 16 && (duel.Foe is Boss || Unseen().Any()); second++)
            {
                if (second == 8) // some blows are only for a hero who comes close
                    duel.Hero.WarpTo(duel.Foe.Transform.Position - Vector3.UnitZ * (duel.Foe.Agent.Radius + 1f));
                duel.Game.Run(1f);
            }

            manners[body.Recipe] = [.. duel.Begun.Skip(begunBefore).Where(name => actions[name].Kind != FoeActionKind.Show)];
        }

        Assert.Empty(Unseen());
        Assert.Equal(1 + actions.Values.Count(action => action.Becomes.Length > 0), manners.Count);
        Assert.True(duel.Foe is not Boss || !manners.Values.First().SetEquals(manners.Values.Last()), "It ends as it began");
        DiesAndPays(duel);
        NoticesTheHeroAtItsCamp(duel, key);

        IEnumerable<string> Unseen() =>
            from entry in actions
            where entry.Value.Hurts ? !duel.Hits.Exists(hit => hit.attackData!.Key == $"{key}_{entry.Key}") : !duel.Begun.Contains(entry.Key)
            select entry.Key;
    }

    /// <summary>By the slowest hero, from the middle. Light blows at arm's length are quicker than what is laid at his feet.</summary>
    [Theory]
    [MemberData(nameof(Everybody))]
    public void Each_warning_can_be_left_on_foot(string key)
    {
        using var duel = new Duel(key);
        duel.Script("Delay(1000)");
        duel.Hero.GetStat("MovementSpeed").SetBaseValue(420f);
        var tooShort = new List<string>();
        foreach (var (name, action) in FoeDesign.Of(key).Actions.Where(entry => entry.Value.Hurts))
        {
            var isLine = action.Length > 0f && action.Kind != FoeActionKind.Jump;
            var isClose = action.Kind == FoeActionKind.Hit;
            var touching = duel.Foe.Agent.Radius + duel.Hero.Agent.Radius;
            duel.Hero.WarpTo(Vector3.Zero);
            duel.Foe.WarpTo(Vector3.UnitZ * (isClose ? MathF.Max(action.Ahead, touching) : 4f));
            duel.Action<IAnimationCombatAction>(name).RequestAnimation(null);
            duel.Game.RunUntil(() => duel.Warnings.Count > 0, what: $"The warning of {name}");
            duel.Game.Run(isClose ? 0.3f : 0.4f); // until somebody has seen it and goes

            duel.Hits.Clear();
            var (start, secondsOut) = (Time.Now, (action.Radius + 0.2f) / 4.2f);
            while (Time.Now < start + action.Warning + (isLine ? 0.5f : -0.2f))
            {
                if (Time.Now < start + secondsOut)
                    duel.Hero.Dragging(isLine ? Vector3.UnitX : -Vector3.UnitZ);
                else
                    duel.Hero.MouseUp();
                duel.Game.Step();
            }

            if (duel.Hits.Count > 0)
                tooShort.Add(name);
            duel.Game.Run(4f);
        }

        Assert.Empty(tooShort);
    }

    /// <summary>Some blows wait for it.</summary>
    private static void BeginNightmare()
    {
        Arena.LetSkillsCast(); // camps wait for a ready area, too
        var gate = AreaData.Find(DifficultySystem.GetDefinition(1)!.UnlockWaystoneAreaKey)!;
        DifficultySystem.RecordWaystone(tier: 0, gate.Act, gate.Key);
        LevelManager.Instance!.SetTier(1);
    }

    /// <summary>The hero steps to just beside the warning, a moment after it shows.</summary>
    private static void SparesWhoLeavesTheWarning(Duel duel, string name, FoeAction action)
    {
        duel.Foe.WarpTo(Vector3.UnitZ * (action.Kind == FoeActionKind.Hit ? MathF.Max(action.Ahead, 1f) : 5f));
        duel.Hero.WarpTo(Vector3.Zero);
        var isOver = false;
        duel.Action<IAnimationCombatAction>(name).RequestAnimation(() => isOver = true);
        duel.Game.RunUntil(() => duel.Warnings.Count > 0, what: $"The warning of {name}");
        duel.Game.Run(0.1f);

        var isOneSpot = action is { Count: 1, Waves: 1 } or { Kind: FoeActionKind.Shot, Count: 1 };
        if (action is { Kind: FoeActionKind.Lob, Waves: > 1 }) // each wave aims anew
            duel.Game.Run(action.Waves * 0.3f - 0.3f);
        duel.Hero.WarpTo(isOneSpot ? duel.Warnings[0].Transform.Position.Flat() with { X = action.Radius + 0.35f } : Vector3.UnitZ * 12f);
        duel.Game.RunUntil(() => isOver, what: $"The end of {name}");
        duel.Game.Run(action.Kind == FoeActionKind.Field ? action.Lasts : 1.2f);

        Assert.True(duel.Hits.Count == 0, $"{name} hurt a hero beside its warning");
        Assert.Empty(duel.Warnings);
        duel.Hero.WarpTo(Vector3.Zero);
        duel.Foe.WarpTo(Vector3.UnitZ * 6f);
    }

    private static void DiesAndPays(Duel duel)
    {
        var (gold, party) = (0, PartySaveData.GetPartySaveData());
        var before = (party.currentLevel, party.currentExperience);
        duel.Foe.SetMustDropItems(true);
        DeathResponse_ProjectBase.OnEnemyGoldDropped += Count;
        duel.Foe.ApplyEffectDamage(int.MaxValue, duel.Hero, duel);
        DeathResponse_ProjectBase.OnEnemyGoldDropped -= Count;
        var materials = DropItem.GetDropItems().Count(drop => drop.DropManagerItemType == ItemType.RawItem);
        duel.Game.RunUntil(() => !duel.Foe.Object.Active, what: "The end of the body");

        Assert.True(gold > 0);
        Assert.InRange(materials, Math.Max(1, duel.Foe.CharacterData!.GetRawItemDropList().Count), int.MaxValue);
        Assert.NotEqual(before, (party.currentLevel, party.currentExperience));

        void Count(Enemy payer, int amount) => gold += amount;
    }

    private static void NoticesTheHeroAtItsCamp(Duel duel, string key)
    {
        duel.Hero.WarpTo(Vector3.UnitZ * -32f);
        var camp = new SceneObject("Camp").Add(new CampOf(key));
        Assert.True(camp.TryBeginSpawnRequest());
        camp.SpawnNextQueuedEnemy();
        var foe = Assert.Single(camp.Enemies);
        duel.Game.Run(1f);
        Assert.False(foe.isAlerted);

        duel.Hero.WarpTo(Vector3.UnitZ * -4f);
        duel.Game.RunUntil(() => foe.isAlerted, withinSeconds: 3f, what: "The alert");
    }

    private sealed class CampOf(string key) : EnemySpawnPoint_ProjectBase
    {
        protected override EnemyGroupData GetEnemyGroupData() => new() { EnemyGroup = $"{key}(1)", MaxBioMass = 1 };
    }
}
