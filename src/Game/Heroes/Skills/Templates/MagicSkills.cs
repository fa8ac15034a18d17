/*
 * Builds the templates of the magic skills and of the projectiles and effects that belong to them.
 * A skill's builder adds launchers, attacks and areas first, because AddSkill hands the controller
 * only the parts that are already below the root. Looks and sounds are then wired to its events:
 * BeginsWith to the start, LandsWith to the action point, and some to a launcher's or controller's
 * own event. Projectiles are either separate templates fetched by name or come from a
 * ProjectilePlan's Template.
 */
using Velmoor.Engine.Drawing.Models;
using Velmoor.Game.Attacks;
using Velmoor.Game.Attacks.Looks;
using Velmoor.Game.Gear.Weapons;
using Velmoor.Game.Heroes.Skills.Looks;
using Velmoor.Game.Heroes.Skills.Shots;
using Velmoor.Game.Heroes.Skills.Strikes;
using Velmoor.Game.Heroes.Skills.Transformations;
using Velmoor.Game.Heroes.Skills.Weaving;

namespace Velmoor.Game.Heroes.Skills.Templates;

/// <summary>The skills of sparks, fire, frost, lightning and song.</summary>
internal static class MagicSkills
{
    [Template("Skill_ArcaneVolley")]
    private static void BuildArcaneVolley(SceneObject root)
    {
        // Gesturing plays its gesture from the start event and sets no stylized animation, so this
        // skill can be cast on the run.
        var skill = root.AddSkill("ArcaneVolley", new SkillController_ArcaneVolley { projectileTemplate = Template.Named("Skills/Spark") })
            .Gesturing("Conjure", from: 0.3f, seconds: 0.5f).LandsWith("Skills/Sparks", "casts/Arcane");
        // This sound hangs on the bolts and not on the action point, which has its own sound and
        // sparks.
        skill.OnBoltThrown.Wire(skill.AddFlourish(sound: "skills/Spark").Play);
    }

    /// <summary>Beside a sword it flies for a few frames only, so it also bursts where it hits.</summary>
    [Template("Skills/Spark")]
    private static void BuildSpark(SceneObject root)
    {
        var look = new AttackLook(LookFamily.Bolt, SkillColors.Arcane, 0.6f);
        var plan = new ProjectilePlan(FlightKind.Shot, "Skill_ArcaneVolley", look) { Speed = 14f, Homes = true };
        plan.Build(root).OnAttackHitEvent.Wire(root.Add(new Burst { Effect = "Skills/SparkBurst" }).Play);
    }

    [Template("Skill_HotCoal")]
    private static void BuildHotCoal(SceneObject root)
    {
        // Added before AddSkill so that the controller becomes the owner of this attack too.
        var coal = root.AddChild("Coal", new SkillAttackSingleTarget());
        // The coal effect starts with the skill and the embers follow at the action point, both at
        // the target. The state starts at 0.15, but the action point stays at 0.2, the least that
        // Animated allows.
        root.AddSkill("HotCoal", new SkillController_AttackSingleIgnite { attack = coal, stacksPerHit = 2 })
            .Animated("Lob", from: 0.15f, until: 0.7f)
            .BeginsWith("Skills/Coal", isAtTarget: true).LandsWith("Skills/Embers", "casts/Fire", isAtTarget: true);
    }

    [Template("Skill_NettlePatch")]
    private static void BuildNettlePatch(SceneObject root) =>
        root.AddSkill("NettlePatch", new SkillController_AOEAttack { attack = root.AddArea("Skill_NettlePatch", 3.5f) })
            .Animated("Conjure", from: 0.1f, until: 0.7f).LandsWith("Skills/Nettles", "skills/Nettles");

    [Template("Skill_ChainLightning")]
    private static void BuildChainLightning(SceneObject root)
    {
        // The crackle is put inside an inactive child, so it stays unseen until that child is
        // switched on. The controller gets the child as its armedVisual.
        var crackle = root.AddHidden("Armed");
        Template.Named("Skills/Crackle").Instantiate(crackle);
        var skill = root.AddSkill("ChainLightning", new SkillController_ChainLightning
        {
            attack = root.AddChild("Bolt", new Attack { SourceKey = "ChainLightning" }),
            boltTemplate = Template.Named("ChainLightningVFX"),
            armedVisual = crackle,
            mainLightningSize = 0.8f, // thicker bolts melt into one white patch in a pack
            criticalBranchLightningSize = 1.2f,
        }).LandsWith(sound: "skills/Telegram");
        // The start of the chain has its own event and sound, apart from the one that LandsWith
        // plays at the action point.
        skill.OnChainBegun.Wire(skill.AddFlourish(sound: "casts/Lightning").Play);
    }

    [Template("Skill_ForstBall")]
    private static void BuildForstBall(SceneObject root)
    {
        var launcher = root.AddLauncher(Template.Named("Skills/Snowball"));
        root.AddSkill("ForstBall", new SkillController_BulletLaunch_FrostBall { bulletLauncher = launcher })
            .Animated("Lob", from: 0.1f, until: 0.7f).LandsWith(sound: "swings/Throw");
    }

    /// <summary>It ends on the first touch, before that becomes a hit: the burst alone hurts, so nobody is hit twice.</summary>
    [Template("Skills/Snowball")]
    private static void BuildSnowball(SceneObject root)
    {
        var look = new AttackLook(LookFamily.Thrown, SkillColors.Ice, 1.2f, "Snowball");
        var touch = new ProjectilePlan(FlightKind.Shot, "Skill_ForstBall", look) { Speed = 12f, Radius = 0.45f, Homes = true }.Build(root);
        // The area is centred on the snowball itself, as its child, so the blast happens wherever
        // the ball touches something.
        touch.OnAttackHitEvent.Wire(root.AddArea("Skill_ForstBall", 1.5f).InitAttack);
        touch.OnAttackHitEvent.Wire(root.Add(new Burst { Effect = "Skills/Snow", Sound = "casts/Ice" }).Play);
        // Get finds the Bullet on the root only because Build has put it there above. Ending the
        // ball is wired after the blast and the snow, which both live on the same object.
        touch.OnAttackHitEvent.Wire(root.Get<Bullet>().EndBullet);
    }

    [Template("Skill_IceBreaker")]
    private static void BuildIceBreaker(SceneObject root)
    {
        var look = new AttackLook(LookFamily.Arrow, SkillColors.Ice, 0.9f, "ThrownIcicle");
        var shard = new ProjectilePlan(FlightKind.Shot, "Skill_IceBreaker", look) { Speed = 16f };
        // Five icicles share an arc of 40 degrees with no interval between them. AddLauncher keeps
        // these values and sets only the offset, to the chest.
        var fan = root.AddLauncher(shard.Template, new() { BulletCount = (5, 5), ArcAngle = 40f, FireInterval = 0f });
        root.AddSkill("IceBreaker", new SkillController_BulletLaunch_StylizedAnimationBase { bulletLauncher = fan })
            .Animated("Cast", from: 0.05f, until: 0.7f).BeginsWith("Skills/Icicles").LandsWith(sound: "skills/Shards");
    }

    /// <summary>
    /// The key is shared with SpellweaverRuntime and also names the song's buff row, so a change
    /// must be made in the data as well. No state is played, so the song does not interrupt the
    /// blow that starts it.
    /// </summary>
    [Template("Skill_WeavingSong")]
    private static void BuildWeavingSong(SceneObject root) =>
        root.AddSkill(SpellweaverRuntime.SongKey, new SkillController_WeavingSong()).LandsWith("Skills/Notes", "skills/Humming");

    [Template("Skills/Notes")]
    private static void BuildNotes(SceneObject root)
    {
        const int Notes = 5;
        var ring = root.AddChild("Ring", new Spinner { DegreesPerSecond = Vector3.UnitY * 120f }).Object;
        for (var i = 0; i < Notes; i++)
        {
            // Spreads the notes evenly: 360 * i / 5 gives 0, 72, 144, 216 and 288 degrees. The
            // float factor comes first, so nothing is lost to whole-number division.
            var way = Vector3.Transform(Vector3.UnitZ, Angle.AroundUp(360f * i / Notes));
            var start = way + SkillParts.Chest;
            // Scaling the whole start vector moves a note up as well as out: the first goes from
            // (0, 1, 1) to (0, 1.8, 1.8). The notes are children of the spinning ring, so they
            // also circle, and their Seconds rise from 1 to 1.4 so that they don't all end
            // together.
            ring.AddChild("Note", new Model { Recipe = "ThrownNote" }).Object
                .Add(new Apparition { From = start, To = start * 1.8f, ArrivesAfter = 1.2f, Seconds = 1f + 0.1f * i });
        }
    }

    [Template("Skill_StormDance")]
    private static void BuildStormDance(SceneObject root)
    {
        var look = new AttackLook(LookFamily.Bolt, SkillColors.Lightning, 0.8f);
        var bolt = new ProjectilePlan(FlightKind.Shot, "Skill_StormDance", look) { Range = 8f, Pierces = true };
        // Eight bolts at intervals of 0.04 take about 0.3 seconds for the full circle, which fits
        // into the turn of 0.45 seconds.
        var ring = root.AddLauncher(bolt.Template, new() { BulletCount = (8, 8), ArcAngle = 360f, FireInterval = 0.04f });
        var turn = root.Add(new Gesture { State = LightningWhirlwind.ANIM_LightningWhirlwind, Layer = Gesture.WholeBody, Seconds = 0.45f });
        var skill = root.AddSkill("StormDance", new LightningWhirlwind { bulletLauncher = ring, Turn = turn });
        // The sound is wired to the launcher because LightningWhirlwind.StartSkill calls neither
        // its base nor the action point events; a LandsWith here would depend on events that it
        // does not raise itself.
        ring.LaunchVisuals.Wire(skill.AddFlourish(sound: "casts/Lightning").Play);
    }

    [Template("Skill_GearShot")]
    private static void BuildGearShot(SceneObject root)
    {
        var look = new AttackLook(LookFamily.Thrown, SkillColors.Gold, 0.6f, "ThrownButton");
        var button = new ProjectilePlan(FlightKind.Shot, "Skill_GearShot", look) { Homes = true };
        var launcher = root.AddLauncher(button.Template);
        var skill = root.AddSkill("GearShot", new SkillController_EquipmentBulletLauncher { bulletLauncher = launcher });
        launcher.LaunchVisuals.Wire(skill.AddFlourish(sound: "swings/Throw").Play);
    }
}
