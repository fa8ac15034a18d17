using Velmoor.Game.Abilities;
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks;
using Velmoor.Game.Data;
using Velmoor.Game.DevTools;
using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Tests.Data;

namespace Velmoor.Game.Tests.Abilities;

/// <summary>An unarmed hero without his innate ability and three scarecrows in a row, all with 1000 health. They strike when they are told to.</summary>
internal sealed class Bout : IDisposable
{
    public const int FullHealth = 1000;

    private readonly Dictionary<string, Attack> _attacks = [];

    public GameHost Game { get; }
    public HeroPlayer Hero { get; }
    public Enemy Foe { get; }

    /// <summary>Stands 1.5 m from the foe.</summary>
    public Enemy Near { get; }

    /// <summary>Stands 3.5 m from the foe.</summary>
    public Enemy Far { get; }

    /// <param name="abilities">Rows in place of the game's.</param>
    /// <param name="buffs">Rows in place of the game's.</param>
    public Bout(string? abilities = null, string? buffs = null, int framesPerSecond = 60)
    {
        Game = new GameHost(new GameOptions { FrameSeconds = 1f / framesPerSecond });
        Arena.Open();
        Hero = Ready(Arena.AddHero());
        Hero.CharacterData!.GetInnateAbilities().ForEach(Hero.RemoveAbility);
        (Foe, Near, Far) = (AddFoe(0f), AddFoe(1.5f), AddFoe(-3.5f));
        if (abilities is not null || buffs is not null)
            ReplaceTables(abilities ?? "", buffs);
        Game.Step();
    }

    /// <summary>A table of one ability of calls, whose key is "It".</summary>
    public static string Row(string triggers, string conditions, string effects) =>
        $$"""{"ID":1,"Key":"It","Triggers":"{{triggers}}","Conditions":"{{conditions}}","Effects":"{{effects}}"}""";

    public static void Set(GameActor actor, string stat, float value) => actor.GetStat(stat).SetBaseValue(value);
    public static int Wounds(GameActor actor) => FullHealth - actor.GetCurrentHealth();

    public int Stat(string tag) => Hero.GetStat(tag).GetFinalValueInt();
    public IDisposable Grant(string key) => Hero.GrantAbility(key, Hero, Hero)!;

    /// <summary>The hero hits the foe.</summary>
    public AttackMessage Hit(string attack = "Default") => Strike(Hero, Foe, attack);

    public AttackMessage GetHit() => Strike(Foe, Hero, "Default");

    public void Kill()
    {
        Set(Foe, "Health", 1f);
        Hit();
    }

    /// <summary>Carries the hero in strides of a metre, one a frame.</summary>
    public void Walk(int metres)
    {
        for (var i = 0; i < metres; i++)
        {
            Hero.Agent.Warp(Hero.Transform.Position - Vector3.UnitZ);
            Game.Step();
        }
    }

    /// <summary>Gives the hero a skill that has five seconds to wait.</summary>
    public SkillControllerBase AddRestingSkill()
    {
        var skill = Hero.SkillsContainer.AddChild("Stomp", new SkillControllerBase { sourceKey = "Stomp" });
        skill.EquipSkill(new SkillSaveData(), skill.SkillData, Hero);
        Hero.AddEquipmentSkill(skill);
        skill.RestoreCooldownState(5f);
        return skill;
    }

    public Attack AttackOf(string key) =>
        _attacks.TryGetValue(key, out var attack) ? attack : _attacks[key] = new SceneObject(key).Add(new Attack { SourceKey = key });

    public void Dispose() => Game.Dispose();

    private static Enemy AddFoe(float x) => Ready(Arena.AddFoe("TrainingScarecrow", new Vector3(x, 0f, 3f)));

    private static T Ready<T>(T actor) where T : GameActor
    {
        Set(actor, "MaxHealth", FullHealth);
        Set(actor, "Health", FullHealth);
        Set(actor, "CriticalChance", 0f);
        return actor;
    }

    private static void ReplaceTables(string abilities, string? buffs)
    {
        GameDataManager.Instance.Source = new OverShipped(("AbilityData", $"[{abilities}]"), ("BuffData", buffs is null ? "" : $"[{buffs}]"));
        GameDataManager.Instance.LoadCombatDefinitions();
        AbilityManager.Instance!.Init();
    }

    private AttackMessage Strike(GameActor attacker, GameActor defender, string attack) =>
        AttackOf(attack).AttackHit(attacker, defender, attacker.Transform.Position)!;
}
