using Velmoor.Engine.Collisions;
using Velmoor.Engine.Drawing.Effects;
using Velmoor.Engine.Drawing.Models;
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks;
using Velmoor.Game.Attacks.Flights;
using Velmoor.Game.Attacks.Looks;
using Velmoor.Game.Heroes.Skills.Channels;
using Velmoor.Game.Heroes.Skills.Looks;
using Velmoor.Game.Heroes.Skills.Strikes;
using Velmoor.Game.Heroes.Skills.Swords;
using Velmoor.Game.Heroes.Skills.Transformations;

namespace Velmoor.Game.Heroes.Skills.Templates;

/// <summary>The skills that are done with feet, hands, sword and hammer.</summary>
internal static class BrawlingSkills
{
    [Template("Skill_SecondWind")]
    private static void BuildSecondWind(SceneObject root) => root.AddSkill("SecondWind", new SkillController_ChannelingAttack())
        .Gesturing("Raise", from: 0.25f, seconds: 0.45f).LandsWith("Skills/SecondWind", "casts/Heal");

    [Template("Skill_Barkskin")]
    private static void BuildBarkskin(SceneObject root) => root.AddSkill("Barkskin", new SkillController_ChannelingAttack())
        .Gesturing("Raise", from: 0.1f, seconds: 0.35f).LandsWith("Skills/Bark", "skills/Bark");

    [Template("Skill_Stomp")]
    private static void BuildStomp(SceneObject root) =>
        root.AddSkill("Stomp", new SkillController_AOEAttack { attack = root.AddArea("Skill_Stomp", 3f) })
            .Animated("Stomp").BeginsWith("Skills/Boot", facesTarget: true).LandsWith("Skills/Stomp", "skills/Stomp");

    [Template("Skill_Boo")]
    private static void BuildBoo(SceneObject root) => root.AddSkill("Boo", new SkillController_AOEAttack { attack = root.AddArea("Skill_Boo", 4f) })
        .Animated("Boo").BeginsWith("Skills/Ghost").LandsWith("Skills/Boo", "skills/Boo");

    [Template("Skill_Aftershock")]
    private static void BuildAftershock(SceneObject root) =>
        root.AddSkill("Aftershock", new SkillController_AOEAttack { attack = root.AddArea("Skill_Aftershock", 4.5f) })
            .Animated("Slam", until: 0.7f).BeginsWith(sound: "swings/Heavy").LandsWith("Skills/Aftershock", "skills/Aftershock");

    [Template("Skill_Thunderclap")]
    private static void BuildThunderclap(SceneObject root) => root.AddSkill("Thunderclap", new SkillController_Thunderclap
    {
        attack = root.AddChild("Clap", new Attack { SourceKey = "Skill_Thunderclap" }),
        clapEffectTemplate = Template.Named("Skills/Thunderclap"),
        knockbackPower = 35f, // an acceleration: they fly nearly two metres, as its card promises
        knockbackDuration = 0.3f,
    }).Animated("Clap").BeginsWith("Skills/Hands").LandsWith(sound: "skills/Thunderclap");

    [Template("Skill_LastPage")]
    private static void BuildLastPage(SceneObject root) => root.AddSkill("LastPage", new SkillController_Execution())
        .Gesturing("Push", from: 0.4f, seconds: 0.3f).LandsWith("Skills/Book", "skills/LastPage", isAtTarget: true);

    [Template("Skill_Gatecrash")]
    private static void BuildGatecrash(SceneObject root)
    {
        var hitBox = root.AddHitBox(new AttackOnOverlapBegin { SourceKey = "Skill_Gatecrash" }, radius: 1.2f).Object;
        Template.Named("Skills/Rush").Instantiate(hitBox);
        var streak = hitBox.AddChild("Streak", new Trail { Color = SkillColors.Gold.WithAlpha(0.8f), Width = 1.1f, Seconds = 0.3f });
        streak.Transform.LocalPosition = SkillParts.Chest;
        var skill = new SkillController_DashAttack { hitBox = hitBox, minCastDistance = 3f, dashDistance = 9f, dashDuration = 0.35f };
        root.AddSkill("Gatecrash", skill).Animated("Dash", from: 0.45f, until: 0.95f).LandsWith(sound: "skills/Gatecrash");
        skill.stylizedAnimatedEvent!.AnimationData = skill.stylizedAnimatedEvent.AnimationData! with { RotationPeriod = Vector2.Zero };
    }

    [Template("Skill_MerryGoRound")]
    private static void BuildMerryGoRound(SceneObject root)
    {
        const float Radius = 2.6f;
        var area = root.AddArea("Skill_MerryGoRound", Radius);
        var skill = new SkillController_Whirlwind { whirlwindAttack = area, whirlwindVFX = AddSpin(root, Color.Hex(0xFF7E6B), Radius) };
        root.AddSkill("MerryGoRound", skill).LandsWith(sound: "skills/MerryGoRound");
        area.AttackInitEvents.Wire(skill.AddFlourish(sound: "swings/Heavy").Play);
    }

    [Template("Skill_DustDevil")]
    private static void BuildDustDevil(SceneObject root)
    {
        const float Radius = 1.8f;
        var hitBox = root.AddHitBox(new AttackDamageOverTime { SourceKey = "Skill_DustDevil" }, Radius);
        root.AddSkill("DustDevil", new Whirlwind { wwHitBox = hitBox, whirlwindPFX = AddSpin(root, SkillColors.Earth, Radius) })
            .BeginsWith(sound: "skills/Wind");
    }

    [Template("Skill_BearHour")]
    private static void BuildBearHour(SceneObject root)
    {
        var bear = root.AddHidden("Bear");
        bear.AddHitBox(new AttackOnOverlapBegin { SourceKey = "Skill_BearHour" }, radius: 1.3f).Object.Active = true;
        var skill = root.AddSkill("BearHour", new Werebear { wereBear = People.AddBody(bear, "HourBear") }).BeginsWith("Skills/Puff", "skills/Bear");
        skill.SkillEndEvents.Wire(skill.AddFlourish("Skills/Puff").Play);
    }

    [Template("Skill_BladeGuard")]
    private static void BuildBladeGuard(SceneObject root) =>
        root.AddSkill(SkillController_BladeGuard.Key, new SkillController_BladeGuard { guardVisualTemplate = Template.Named("Skills/GuardBlades") })
            .LandsWith(sound: "casts/Guardian");

    [Template("Skill_BladeTempest")]
    private static void BuildBladeTempest(SceneObject root) =>
        root.AddSkill("BladeTempest", new SkillController_TripleBladeTempest { projectileTemplate = Template.Named("Skills/TempestBlade") })
            .Gesturing("Fling", from: 0.35f, seconds: 0.35f).LandsWith(sound: "skills/Blades");

    [Template("Skills/TempestBlade")]
    private static void BuildTempestBlade(SceneObject root)
    {
        var look = root.AddChild("Look", new Trail { Color = SkillColors.Steel, Width = 0.5f, Seconds = 0.3f, Adds = 0.1f }).Object;
        look.AddChild("Blade", new Model { Recipe = "SpiritBlade" }).Object.Add(new Spinner { DegreesPerSecond = Vector3.UnitY * 1200f });
        var edge = root.Add(new SphereCollider { Radius = 0.7f, IsTrigger = true });
        root.Add(new Bullet_TripleBladeTempest
        {
            contactAttack = root.Add(new Attack_TempestContact { SourceKey = "Skill_BladeTempest", hitSphere = edge }),
            VisualRoot = look.Transform,
            InitSpeed = 20f,
            EndConditions = [new(EndCondition.DistanceTraveled, 11f), new(EndCondition.LifeTime, 1.2f)],
        });
    }

    private static SceneObject AddSpin(SceneObject root, Color color, float radius)
    {
        var spin = root.AddHidden("Spin");
        new AttackLook(LookFamily.Whirl, color, radius).AddTo(spin);
        spin.Add(new Gesture { State = "Whirlwind", Layer = Gesture.WholeBody });
        return spin;
    }
}
