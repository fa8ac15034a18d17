using QV.StylizedAnimation;
using Velmoor.Engine.Collisions;
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks;
using Velmoor.Game.Attacks.Actions;
using Velmoor.Game.Attacks.Launchers;
using Velmoor.Game.Heroes.Skills.Looks;

namespace Velmoor.Game.Heroes.Skills.Templates;

/// <summary>What the templates of skills are put together from.</summary>
internal static class SkillParts
{
    /// <summary>Where shots leave the owner.</summary>
    public static readonly Vector3 Chest = new(0f, 1f, 0f);

    /// <summary>Adds the controller, and makes it the owner of the attacks and launchers that were added below the root before.</summary>
    public static T AddSkill<T>(this SceneObject root, string key, T skill) where T : SkillControllerBase
    {
        skill.sourceKey = key;
        skill.childActors.AddRange(root.FindAllInChildren<IOwnerSettable>(includeInactive: true).Cast<Component>().Select(part => part.Transform));
        return root.Add(skill);
    }

    /// <summary>For a skill that is cast standing: it takes effect in the middle of the state, after a held wind-up.</summary>
    public static T Animated<T>(this T skill, string state, float from = 0f, float holdSeconds = 0f, float until = 0.8f)
        where T : SkillController_StylizedAnimationBase
    {
        var timing = new StylizedAnimationInfo
        {
            StateName = state,
            StartOffset = from,
            AnticipationPoint = MathF.Max(from, 0.2f),
            AnticipationDuration = holdSeconds,
            FollowThroughDuration = 0f,
            EndPoint = until,
        };
        skill.stylizedAnimatedEvent = skill.Object.AddChild("Animation", new StylizedAnimationState_CharacterActorBase { AnimationData = timing });
        skill.siblingActors.Add(skill.stylizedAnimatedEvent.Transform);
        return skill;
    }

    /// <summary>For a skill that is cast on the run.</summary>
    public static T Gesturing<T>(this T skill, string state, float from, float seconds) where T : SkillControllerBase
    {
        skill.SkillStartEvents.Wire(skill.Object.Add(new Gesture { State = state, From = from, Seconds = seconds }).Play);
        return skill;
    }

    public static T BeginsWith<T>(
        this T skill, string? effect = null, string? sound = null, bool isAtTarget = false, bool facesTarget = false) where T : SkillControllerBase
    {
        skill.SkillStartEvents.Wire(skill.AddFlourish(effect, sound, isAtTarget, facesTarget).Play);
        return skill;
    }

    public static T LandsWith<T>(this T skill, string? effect = null, string? sound = null, bool isAtTarget = false) where T : SkillControllerBase
    {
        skill.ActionPointEvents.Wire(skill.AddFlourish(effect, sound, isAtTarget).Play);
        return skill;
    }

    public static Flourish AddFlourish(
        this SkillControllerBase skill, string? effect = null, string? sound = null, bool isAtTarget = false, bool facesTarget = false) =>
        skill.Object.Add(new Flourish
        {
            Effect = effect is null ? null : Template.Named(effect),
            Sound = sound,
            IsAtTarget = isAtTarget,
            FacesTarget = facesTarget,
        });

    public static AttackAOE AddArea(this SceneObject root, string attackKey, float radius) =>
        root.AddChild("Area", new AttackAOE { SourceKey = attackKey, SphereRadius = radius });

    /// <summary>A trigger with its attack, switched off.</summary>
    public static T AddHitBox<T>(this SceneObject root, T attack, float radius) where T : Attack
    {
        var box = root.AddChild("HitBox", attack).Object;
        box.Add(new SphereCollider { Radius = radius, Center = Chest, IsTrigger = true });
        box.Active = false;
        return attack;
    }

    /// <summary>Shoots at the skill's target: one shot, unless the data says more.</summary>
    public static BulletLauncher AddLauncher(this SceneObject root, Template shot, BulletLauncherData? data = null)
    {
        var fromChest = (data ?? new()) with { Offset = Chest };
        return root.AddChild("Launcher", new BulletLauncherProjectile { BulletTemplate = shot, BulletLauncherData = fromChest });
    }

    public static SceneObject AddHidden(this SceneObject root, string name)
    {
        var hidden = root.AddChild(name);
        hidden.Active = false;
        return hidden;
    }
}
