using Velmoor.Engine.Ui;
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks;
using Velmoor.Game.DevTools;
using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Rows;
using Velmoor.Game.Ui.Steering;

namespace Velmoor.Game.Tests.Heroes;

/// <summary>A hero with one skill, foes that stand still, and a list of all that the skill hit.</summary>
internal sealed class SkillFight : IDisposable
{
    public const int FoeHealth = 100_000;

    private readonly PartyManager _party;

    public GameHost Game { get; } = new();
    public HeroPlayer Hero => _party.LeaderHeroPlayer!;
    public SkillData Row { get; }
    public SkillControllerBase Skill { get; }
    public List<AttackMessage> Hits { get; } = [];
    public int Casts { get; private set; }

    public bool HeroHasControl =>
        InputManager.Instance is { IsControlReady: true } input && input.Controllable == Hero && Hero is { isCastingSkill: false, IsDashing: false };

    public SkillFight(string key, int? level = null)
    {
        Arena.Open();
        Arena.LetSkillsCast();
        Row = SkillBook.RowOf(key);
        _party = PartyManager.Instance!;
        SkillBook.AddHeroFor(Row);
        Hero.GetStat("CriticalChance").SetBaseValue(-1000f);
        Skill = Row.Available ? SkillBook.Teach(Hero, Row, level) : SkillBook.Lend(Hero, Row);
        Skill.OnSkillStarted += _ => Casts++;
        Skill.OnAttackAfterHit.Add(Hits.Add);
    }

    public void Dispose() => Game.Dispose();

    /// <summary>It can't be pushed, so that distances stay as the test wants them.</summary>
    public Enemy AddFoe(float x, float z)
    {
        var foe = Arena.AddFoe("OrcRecruit", new Vector3(x, 0f, z));
        SkillBook.MakeTarget(foe, FoeHealth);
        foe.OnDamageTaken.Add(_ => foe.ClearAllExternalForces());
        return foe;
    }

    public int HitsOn(Enemy foe) => Hits.Count(hit => hit.defender == foe && hit.attackData?.Key == Row.AttackData);

    public void RunUntilCast() => Game.RunUntil(() => Casts > 0, withinSeconds: 3f, $"A cast of {Row.Key}");
}
