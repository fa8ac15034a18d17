using Velmoor.Game.Attacks;
using Velmoor.Game.Attacks.Launchers;
using Velmoor.Game.Attacks.Looks;
using Velmoor.Game.Heroes.Skills.Ricochet;
using Velmoor.Game.Heroes.Skills.Shots;

namespace Velmoor.Game.Heroes.Skills.Templates;

/// <summary>The skills of the bow. The quick ones are shot on the run; for the drawn ones the archer must stand.</summary>
internal static class BowSkills
{
    [Template("Skill_DoubleShot")]
    private static void BuildDoubleShot(SceneObject root)
    {
        var arrow = Arrow("Skill_DoubleShot", SkillColors.Gold, 1.4f, "BargainArrow") with { Homes = true };
        var twice = root.AddLauncher(arrow.Template, new() { BulletCount = (2, 2), FireInterval = 0.12f });
        Quick(root.AddSkill("DoubleShot", new SkillController_BulletLaunch_DoubleShot { bulletLauncher = twice }), "skills/TwoArrows");
    }

    [Template("Skill_PoisonArrow")]
    private static void BuildPoisonArrow(SceneObject root)
    {
        var launcher = root.AddLauncher(Template.Named("Skills/SourArrow"));
        Quick(root.AddSkill("PoisonArrow", new SkillController_BulletLaunch_PoisonArrow { bulletLauncher = launcher }), "casts/Poison");
    }

    [Template("Skills/SourArrow")]
    private static void BuildSourArrow(SceneObject root)
    {
        (Arrow("Skill_PoisonArrow", SkillColors.Poison, 1.35f) with { Pierces = true, Speed = 17f }).Build(root);
        Template.Named("Skills/Drips").Instantiate(root.Get<Bullet>().VisualRoot!.Object);
    }

    [Template("Skill_Multishot")]
    private static void BuildMultishot(SceneObject root)
    {
        // Wide, or an even fan would pass on both sides of the foe that it is meant for.
        var arrow = Arrow("Skill_Multishot", Color.Hex(0xFF9A4A), 0.85f) with { Radius = 0.65f };
        var fan = root.AddLauncher(arrow.Template, new() { FireInterval = 0f });
        Quick(root.AddSkill("Multishot", new SkillController_BulletLaunch_Multishot { bulletLauncher = fan }), "skills/ManyArrows");
    }

    [Template("Skill_ArrowRain")]
    private static void BuildArrowRain(SceneObject root)
    {
        var drop = new ProjectilePlan(FlightKind.Rain, "Skill_ArrowRain", new(LookFamily.Arrow, Color.Hex(0x7FB8F0)))
        {
            Radius = 1.1f,
            Seconds = 0.4f,
            Warns = false,
            LandingSound = "hits/Arrow",
        };
        var cloud = root.AddChild("Launcher", new BulletLauncherScatter
        {
            BulletTemplate = drop.Template,
            BulletLauncherData = new()
            {
                FirePointType = SpawnPointType.Target,
                BulletCount = (12, 12),
                SpawnPointRadiusOffset = new(0f, 2.5f),
                FireInterval = 0.125f,
            },
        });
        Quick(root.AddSkill("ArrowRain", new SkillController_BulletLaunch_ArrowRain { bulletLauncher = cloud }), "skills/ManyArrows")
            .LandsWith("Skills/Cloud", isAtTarget: true);
    }

    [Template("Skill_RicochetShot")]
    private static void BuildRicochetShot(SceneObject root) => Quick(root.AddSkill("RicochetShot", new SkillController_BulletLaunch_RicochetShot
    {
        ricochetBulletTemplate = (Arrow("Skill_RicochetShot", Color.Hex(0xFF5AB4), 1.2f) with { Radius = 0.3f }).Template,
        ricochetLauncherData = new() { Offset = SkillParts.Chest },
        ricochetRange = 7f,
        trailStartWidth = 0.6f, // wide and slow enough to outlast the flashes of its hits
        trailDuration = 0.55f,
    }), "skills/Gossip");

    [Template("Skill_LongBreath")]
    private static void BuildLongBreath(SceneObject root)
    {
        var arrow = Arrow("Skill_LongBreath", Color.Hex(0x6FF0D8), 1.8f) with { Pierces = true, Radius = 0.6f, Range = 15f };
        var launcher = root.AddLauncher(arrow.Template);
        Drawn(root.AddSkill("LongBreath", new SkillController_BulletLaunch_Charge { bulletLauncher = launcher }),
            "Skills/Breath", holdSeconds: 0.45f);
    }

    [Template("Skill_SecondOpinion")]
    private static void BuildSecondOpinion(SceneObject root)
    {
        var arrow = Arrow("Skill_SecondOpinion", Color.Hex(0x6A5AF0), 1.45f) with { Homes = true, Range = 19f };
        var twice = root.AddLauncher(arrow.Template, new() { BulletCount = (2, 2), FireInterval = 0.18f });
        Drawn(root.AddSkill("SecondOpinion", new SkillController_BulletLaunch_TwinCharge { bulletLauncher = twice }),
            "Skills/TwoArrows", holdSeconds: 0.55f);
    }

    [Template("Skill_DeadeyeShot")]
    private static void BuildDeadeyeShot(SceneObject root)
    {
        var launcher = root.AddLauncher((Arrow("Skill_DeadeyeShot", Color.Hex(0xC81E4A), 1.7f) with { Speed = 24f, Radius = 0.5f }).Template);
        root.AddSkill("DeadeyeShot", new SkillController_BulletLaunch_DeadeyeShot { bulletLauncher = launcher })
            .Animated("Kneel", from: 0.1f, holdSeconds: 0.3f)
            .BeginsWith("Skills/Sights", "skills/Hush", isAtTarget: true).LandsWith(sound: "skills/Loose");
    }

    private static ProjectilePlan Arrow(string attackKey, Color streak, float size = 1f, string prop = "") =>
        new(FlightKind.Shot, attackKey, new(LookFamily.Arrow, streak, size, prop)) { Speed = 22f };

    private static T Quick<T>(T skill, string sound) where T : SkillControllerBase =>
        skill.Gesturing("Loose", from: 0.4f, seconds: 0.3f).LandsWith(sound: sound);

    private static void Drawn(SkillController_BulletLaunch_Charge skill, string windUpEffect, float holdSeconds) =>
        skill.Animated("Aim", from: 0.1f, holdSeconds).BeginsWith(windUpEffect, "skills/Breath").LandsWith(sound: "skills/Loose");
}
