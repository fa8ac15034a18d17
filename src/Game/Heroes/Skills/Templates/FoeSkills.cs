/*
 * Builds the foes' skills as templates found by name. Each builder fills an empty root: first the
 * launcher or the damage area, then the controller through AddSkill, which takes the parts already
 * below the root as its own, and last the animation and sounds. The self-destruct is split in two,
 * because its damage sits in the separate bomb template that the controller refers to by name.
 */
using Velmoor.Game.Attacks;
using Velmoor.Game.Attacks.Flights;
using Velmoor.Game.Attacks.Looks;
using Velmoor.Game.Attacks.Responses;
using Velmoor.Game.Gear.Weapons;
using Velmoor.Game.Heroes.Skills.Channels;
using Velmoor.Game.Heroes.Skills.OfFoes;
using Velmoor.Game.Heroes.Skills.Shots;

namespace Velmoor.Game.Heroes.Skills.Templates;

/// <summary>The skills that only foes have. They play states that every body knows.</summary>
internal static class FoeSkills
{
    [Template("Skill_FoeShot")]
    private static void BuildShot(SceneObject root)
    {
        var look = new AttackLook(LookFamily.Thrown, SkillColors.Danger, Prop: "ThrownRock");
        var stone = new ProjectilePlan(FlightKind.Shot, "Skill_FoeShot", look) { Speed = 8f };
        // The wind-up is held for 0.4 seconds at 0.2 of the state, since Animated never holds
        // earlier than that, and the state ends at 0.8.
        root.AddSkill("FoeShot", new SkillShot { bulletLauncher = root.AddLauncher(stone.Template) })
            .Animated("Shot", holdSeconds: 0.4f).LandsWith(sound: "swings/Throw");
    }

    [Template("Skill_FoeFlurry")]
    private static void BuildFlurry(SceneObject root)
    {
        // It has to exist before AddSkill runs, or the controller would not list it among its
        // child actors.
        var blow = root.AddArea("Skill_FoeFlurry", radius: 1.2f);
        blow.Offset = new Vector3(0f, 0.5f, 1f);
        var skill = root.AddSkill("FoeFlurry", new SkillController_LoopingAttack()).Animated("Flurry").LandsWith(sound: "swings/Light");
        skill.ActionPointEvents.Wire(blow.InitAttack);
    }

    [Template("Skill_FoeBoom")]
    private static void BuildBoom(SceneObject root) => root.AddSkill("FoeBoom", new SkillController_SelfDestruct
    {
        bombTemplate = Template.Named("Skills/Bomb"),
        flashTo = root.Add(new RenderersFlashTo { TargetColor = SkillColors.Fire }),
    }).Animated("Field", holdSeconds: 0.8f).BeginsWith(sound: "skills/Fuse");

    /// <summary>The dead foe is its attacker, so the row gives his plain blow.</summary>
    [Template("Skills/Bomb")]
    private static void BuildBomb(SceneObject root)
    {
        // The bomb is a bullet that only waits out its short life time. Its end events then set
        // off both the blast and the burst.
        var bomb = root.Add(new Bullet { EndConditions = [new(EndCondition.LifeTime, 0.05f)] });
        var blast = root.AddArea("Skill_FoeBoom", radius: 2.5f);
        blast.AttackMultiplier = 2f;
        bomb.EndEvents.Wire(blast.InitAttack);
        bomb.EndEvents.Wire(root.Add(new Burst { Effect = "Gear/PumpkinBlast", Sound = "hits/Burst" }).Play);
    }

    [Template("Skill_FoeCall")]
    private static void BuildCall(SceneObject root) => root.AddSkill("FoeCall", new SkillController_Summon
    {
        EnemyKey = "OrcRecruit",
        spawnCount = 3,
        summonEffectTemplate = Template.Named("DeathPuffFX"),
    }).Animated("Call").LandsWith(sound: "casts/Summon");
}
