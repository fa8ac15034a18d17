/*
 * Assembles pets and mounts from components, with the equipment key choosing the parts. BuildPet
 * makes the body, its look and a path-finding agent, then adds one pet behaviour with the help of
 * AddBiter, AddShooter, AddLauncher or AddCollector. BuildMount makes a body with a seat and its
 * particles. Behaviours are joined by wiring events to effects and launchers, so most of what
 * happens later is set up here. The animator must be on a pet before AddLauncher is called, since
 * the launcher hangs from it.
 */
using Velmoor.Engine.Animation;
using Velmoor.Engine.Drawing.Effects;
using Velmoor.Engine.Pathfinding;
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks;
using Velmoor.Game.Attacks.Launchers;
using Velmoor.Game.Gear.Companions;
using Velmoor.Game.Gear.Weapons;

namespace Velmoor.Game.Gear.Templates;

/// <summary>Builds pets and mounts. A pet that is not named here only follows.</summary>
internal static class CompanionTemplates
{
    public static void BuildPet(SceneObject root, string key)
    {
        // The body is a child of its own, while the agent and the behaviour sit on the root that
        // moves.
        var body = People.AddBody(root.AddChild("Body"), key);
        var look = body.Object.Add(new GearLook { Piece = key });
        var agent = root.Add(new NavAgent { Radius = 0.25f, AvoidsOthers = false, AngularSpeed = 720f });
        switch (key)
        {
            case "Pocket":
                root.Add(new Pet_Looter { agent = agent, animator = body, itemCollector = AddCollector(root, body, DropKinds.Usual) });
                break;
            case "Brenda":
                root.Add(new Pet_Looter { agent = agent, animator = body, itemCollector = AddCollector(root, body, DropKinds.Gold) });
                break;
            case "CountMole":
                AddBiter(root, agent, body, share: 0.25f, DropKinds.Usual);
                break;
            case "Tax":
                AddBiter(root, agent, body, share: 0.2f, DropKinds.Gold | DropKinds.Keys);
                break;
            case "Wink":
                // AddShooter returns the finished pet, because the component on the body needs to
                // know which pet it belongs to.
                body.Object.Add(new HeadOrbit { Pet = AddShooter(root, agent, body, share: 0.2f, chargeSound: null) });
                break;
            case "Grumble":
                AddShooter(root, agent, body, share: 0.35f, chargeSound: "pets/Rumble");
                break;
            case "Gourdon":
                // The bomber gets the look component and two piece names, its own key and the
                // headless one, so that it has what it needs to change between them.
                var bomber = new PumpkinBomber
                {
                    agent = agent,
                    animator = body,
                    Look = look,
                    Whole = key,
                    Headless = "HeadlessGourdon",
                    ownerAttackMultiplier = 0.8f,
                };
                // The argument is evaluated first, so the bomber is already on the root when the
                // launcher is attached to it.
                AddLauncher(root.Add(bomber), ShotTemplates.Pumpkin, "swings/Throw");
                break;
            // Any key without a case lands here and gets the support behaviour, with a ring effect
            // that plays on its healing event.
            default:
                var doctor = root.Add(new Pet_SupportBase { agent = agent, animator = body });
                doctor.OnHeroHealed.Wire(root.Add(new Burst { Effect = "Gear/GetWellRing" }).Play);
                break;
        }
    }

    public static void BuildMount(SceneObject root, string key)
    {
        var body = root.AddChild("Body");
        var animator = People.AddBody(body, key);
        body.Add(new GearLook { Piece = key });
        // The seat comes from the rig, so a model for a mount must have an anchor named "seat";
        // without it this line throws. Two mounts have trails of their own, and other keys get
        // hoof dust.
        root.Add(new Mount
        {
            mountCharacter = body,
            mountAnimator = animator,
            mountPoint = body.Get<Rig>().Anchor("seat")!.Transform,
            walkSmoke = AddParticles(root, key switch
            {
                "VeryLargeSnail" => "Gear/SilverLine",
                "Sunday" => "Gear/DustCloud",
                _ => "Gear/HoofDust",
            }),
            Puff = AddParticles(root, "Gear/MountPuff"),
        });
    }

    /// <summary>
    /// A biter both fights and collects. Its attack sits on a child named "Bite", and the kinds to
    /// collect are flags: Tax passes Gold | Keys and so takes both.
    /// </summary>
    private static void AddBiter(SceneObject root, NavAgent agent, Animator body, float share, DropKinds collects) =>
        root.Add(new Pet_CombatLooter
        {
            agent = agent,
            animator = body,
            ownerAttackMultiplier = share,
            itemCollector = AddCollector(root, body, collects),
            attack = root.AddChild("Bite", new Attack { SourceKey = "Pet_Bite" }),
        });

    private static Pet_Bullet AddShooter(SceneObject root, NavAgent agent, Animator body, float share, string? chargeSound)
    {
        // The animator is set in the initializer because AddLauncher reads it in the next step.
        var pet = root.Add(new Pet_Bullet { agent = agent, animator = body, ownerAttackMultiplier = share });
        var muzzle = AddLauncher(pet, ShotTemplates.PetSpark, "casts/Lightning");
        // Added to the launcher's object, so that the charge shows where the shot will leave and
        // not at the pet's feet.
        pet.OnCharging.Wire(muzzle.Add(new Burst { Effect = "Gear/PetCharge", Sound = chargeSound }).Play);
        return pet;
    }

    /// <summary>
    /// Returns the launcher's object so that the caller can put more effects on it. Shot and sound
    /// are wired to the same event, so one action of the pet sets off both.
    /// </summary>
    private static SceneObject AddLauncher(Pet pet, string shot, string sound)
    {
        var launcher = pet.animator.Object.AddChild("Launcher", new BulletLauncherProjectile { BulletTemplate = Template.Named(shot) });
        launcher.Transform.LocalPosition = Vector3.UnitY * 0.8f;
        // The pet keeps a list of the actors below it, and the launcher has to be entered there by
        // hand.
        pet.childActors.Add(launcher.Transform);
        pet.Ability_EquipmentActions.Wire(launcher.Execute);
        pet.Ability_EquipmentActions.Wire(launcher.Object.Add(new SwingFlourish { Sound = sound }).Play);
        return launcher.Object;
    }

    /// <summary>
    /// The sparkle is a child of the root, half a unit up, and plays each time the collector
    /// reports a fetched item.
    /// </summary>
    private static PetItemCollector AddCollector(SceneObject root, Animator body, DropKinds collects)
    {
        var sparkle = root.AddChild("PickUpPFX", new Burst { Effect = "PickUpPFX" });
        sparkle.Transform.LocalPosition = Vector3.UnitY * 0.5f;
        var collector = root.Add(new PetItemCollector { animator = body, Collects = collects });
        collector.OnFetched.Wire(sparkle.Play);
        return collector;
    }

    private static ParticleSystem AddParticles(SceneObject root, string effect) => Template.Named(effect).Instantiate(root).Get<ParticleSystem>();
}
