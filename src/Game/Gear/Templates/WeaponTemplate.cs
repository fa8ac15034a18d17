/*
 * Builds a weapon's model, its swings and its blow from an equipment row. Build makes the weapon
 * with an empty container for actions; AddSwings fills it with timed animation states, and AddBlow
 * adds the attack or launcher. Wired events then link them: leaving the anticipation starts the
 * streak and sound for most kinds, and the damage point sets off the blow. The container must be
 * set on the weapon before AddSwings runs.
 */
using QV.StylizedAnimation;
using Velmoor.Engine.Drawing.Effects;
using Velmoor.Engine.Drawing.Models;
using Velmoor.Game.Attacks;
using Velmoor.Game.Attacks.Actions;
using Velmoor.Game.Attacks.Launchers;
using Velmoor.Game.Gear.Rows;
using Velmoor.Game.Gear.Weapons;

namespace Velmoor.Game.Gear.Templates;

/// <summary>Builds a weapon from its row. Its kind decides its swings, its sound and what happens at the damage point.</summary>
internal static class WeaponTemplate
{
    /// <summary>
    /// AddSwings takes the first entries in this order, so a count of 2 means "Attack" and
    /// "Attack2". A count above 3 throws.
    /// </summary>
    private static readonly string[] States = ["Attack", "Attack2", "Attack3"];

    public static void Build(SceneObject root, EquipmentData row)
    {
        root.Add(new Model { Recipe = row.Key });
        root.Add(new GearLook { Piece = row.Key });
        // Swings and blows become children of this one object, which the weapon knows as its
        // action container.
        var actions = root.AddChild("Actions");
        var weapon = root.Add(new UniqueWeapon_SingleTargetMelee_SequentialActionContainer { actionContainer = actions.Transform });

        // The end points are tuned so that a swing takes the cooldown that the weapon's card shows.
        switch (row.GetEquipmentType())
        {
            case EquipmentType.Hammer:
                AddSwings(weapon, count: 2, anticipation: 0.3f, followThrough: 0.3f, endPoint: 0.847f);
                weapon.VISUALS_OnAnticipationExit.Wire(AddFlourish(root, "swings/Heavy", streakWidth: 0.45f).Play);
                // The hammer is the one kind whose blow is sized by the row's attack range.
                AddSlam(weapon, actions, row.GetAttackRange());
                break;
            case EquipmentType.Bow:
                AddSwings(weapon, count: 2, anticipation: 0.2f, followThrough: 0.18f, endPoint: 0.827f);
                // A bow has no streak, and its sound belongs to the release, so it is wired to the
                // damage point along with the arrow instead of to the end of the anticipation.
                weapon.DamagePointEvents.Wire(root.Add(new SwingFlourish { Sound = "swings/Bow" }).Play);
                AddLauncher(weapon, actions, ShotTemplates.Arrow);
                break;
            case EquipmentType.Staff:
                AddSwings(weapon, count: 2, anticipation: 0.22f, followThrough: 0.2f, endPoint: 0.752f);
                weapon.VISUALS_OnAnticipationExit.Wire(AddFlourish(root, "swings/Staff", streakWidth: 0.16f).Play);
                AddLauncher(weapon, actions, ShotTemplates.BoltOf(row.Key));
                break;
            // Every type without a case is treated as a sword: three quick swings and a blow at a
            // single target. This is also the one branch that sets the weapon's attack field.
            default:
                AddSwings(weapon, count: 3, anticipation: 0.1f, followThrough: 0.18f, endPoint: 0.768f);
                weapon.VISUALS_OnAnticipationExit.Wire(AddFlourish(root, "swings/Light", streakWidth: 0.3f).Play);
                weapon.attack = AddBlow(weapon, actions, new AttackSingleTarget { SourceKey = "Weapon_Sword" });
                weapon.DamagePointEvents.Wire(weapon.attack.InitAttack);
                break;
        }
    }

    private static void AddSwings(UniqueWeapon weapon, int count, float anticipation, float followThrough, float endPoint)
    {
        // All swings of a weapon share the same timing and differ in the animation state they
        // play.
        foreach (var state in States[..count])
        {
            var timing = new StylizedAnimationInfo
            {
                StateName = state,
                AnticipationDuration = anticipation,
                FollowThroughPoint = 0.56f,
                FollowThroughDuration = followThrough,
                EndPoint = endPoint,
                RotationPeriod = Vector2.Zero, // a hero may run one way and strike another
            };
            var swing = weapon.actionContainer!.Object.AddChild(state, new StylizedAnimationState_CharacterActorBase { AnimationData = timing });
            // The order of entry follows States, and the list has to be filled by hand, as adding
            // the child doesn't do it.
            weapon.siblingActors.Add(swing.Transform);
        }
    }

    private static SwingFlourish AddFlourish(SceneObject root, string sound, float streakWidth)
    {
        // Emission starts switched off, so a weapon at rest draws no streak; the flourish gets the
        // trail to control it.
        var streak = root.AddChild("Tip", new Trail
        {
            Seconds = 0.14f,
            Width = streakWidth,
            Color = Color.Hex(0xFFF6E0, 170),
            Adds = 0.5f,
            IsEmitting = false,
        });
        streak.Transform.LocalPosition = Vector3.UnitY * 0.8f;
        return root.Add(new SwingFlourish { Sound = sound, Streak = streak });
    }

    /// <summary>Hits everybody in front of the hero, as far as the hammer reaches.</summary>
    private static void AddSlam(UniqueWeapon weapon, SceneObject actions, float reach)
    {
        // The centre lies one radius ahead, so the sphere starts at the hero and ends at 1.2 times
        // the reach. With a reach of 2.5 the radius is 1.5, and the slam covers 0 to 3 units
        // forward, widest in the middle.
        var radius = reach * 0.6f;
        var slam = AddBlow(weapon, actions, new AttackAOE { SourceKey = "Weapon_Hammer", SphereRadius = radius, Offset = Vector3.UnitY * 0.5f });
        slam.Transform.LocalPosition = Vector3.UnitZ * radius;
        weapon.DamagePointEvents.Wire(slam.InitAttack);
        // The effect sits on the slam's object, so it shows at the centre of the hit area and not
        // on the weapon.
        weapon.DamagePointEvents.Wire(slam.Object.Add(new Burst { Effect = "Gear/Slam", IsOnGround = true }).Play);
    }

    private static void AddLauncher(UniqueWeapon weapon, SceneObject actions, string shot)
    {
        var launcher = AddBlow(weapon, actions, new BulletLauncherProjectile
        {
            BulletTemplate = Template.Named(shot),
            BulletLauncherData = ShotTemplates.OneShot,
        });
        // One unit up and half a unit forward, so the shot starts in front of the body and not at
        // the feet.
        launcher.Transform.LocalPosition = new Vector3(0f, 1f, 0.5f);
        // The weapon's spawn point is the launcher itself, so moving the launcher moves both.
        weapon.projectileSpawnPoint = launcher.Transform;
        weapon.DamagePointEvents.Wire(launcher.Execute);
    }

    /// <summary>
    /// Enters the blow among the weapon's child actors and returns it with its own type, so that
    /// callers can wire InitAttack or Execute without a cast.
    /// </summary>
    private static T AddBlow<T>(UniqueWeapon weapon, SceneObject actions, T blow) where T : Component
    {
        weapon.childActors.Add(actions.AddChild("Blow", blow).Transform);
        return blow;
    }
}
