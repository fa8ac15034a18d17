using Velmoor.Engine.Assets;
using Velmoor.Engine.Drawing;
using Velmoor.Game.Actors;
using Velmoor.Game.Actors.Behaviours;
using Velmoor.Game.Attacks;
using Velmoor.Game.Attacks.Actions;
using Velmoor.Game.DevTools;

namespace Velmoor.Game.Tests.Foes;

/// <summary>One foe against a hero who can take any number of blows, and has no weapon unless he is armed.</summary>
internal sealed class Duel : IDisposable
{
    public GameHost Game { get; }
    public HeroPlayer Hero { get; }
    public Enemy Foe { get; }

    /// <summary>The blows that the hero took from this foe, without the ticks of statuses.</summary>
    public List<AttackMessage> Hits { get; } = [];

    /// <summary>The actions that the foe has begun, in order.</summary>
    public List<string> Begun { get; } = [];

    public float Distance => Vector3.Distance(Hero.Transform.Position, Foe.Transform.Position);

    /// <summary>The red marks on the ground.</summary>
    public List<GroundMark> Warnings =>
        [.. new[] { Foe.Object, PoolingSystem.Instance.Object }.SelectMany(root => root.FindAllInChildren<GroundMark>()).Where(mark => mark.Color == GroundMark.Danger)];

    public Duel(string key, float distance = 6f, int framesPerSecond = 60, bool isArmed = false)
    {
        Game = new GameHost(new GameOptions { FrameSeconds = 1f / framesPerSecond });
        Arena.Open();
        Hero = Arena.AddHero("Aldren", isUnlocked: isArmed);
        Hero.GetStat("MaxHealth").SetBaseValue(100_000f);
        Hero.SetHealthByRatio(100);
        Foe = Arena.AddFoe(key, Vector3.UnitZ * distance);
        Hero.OnDamageTaken.Add(hit =>
        {
            if (hit.attackData?.Key.StartsWith(key + "_", StringComparison.Ordinal) == true)
                Hits.Add(hit);
        });
        foreach (var action in Foe.ActionContainer.Object.Children)
            action.Get<StylizedAnimationState_CharacterActorBase>().OnStateEnter.Add(() => Begun.Add(action.Name));
    }

    public T Action<T>(string name) where T : class => Foe.ActionContainer.Object.FindChild(name)!.Get<T>();

    /// <summary>Gives the foe another script: these lines, indented by blanks, are its root sequence.</summary>
    public void Script(string lines, string otherTrees = "")
    {
        var root = "tree(\"Root\")\n sequence\n  CombatRules(0, 0, 10)\n  " + lines.Replace("\n", "\n  ");
        Foe.Get<EnemyTreeBehavior>().Script = new TextAsset("Test", root + "\n" + otherTrees);
        Foe.Initialize(1);
    }

    public void Dispose() => Game.Dispose();
}
