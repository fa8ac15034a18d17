/*
 * Plays the attack looks over and over around a hero who stands in a chosen area. OnStarted builds
 * the ground, places the hero and sets up the two warnings and one lasting whirl. From then on
 * PlayRound repeats the shots and short effects, while OnFrameUpdate fills the warnings in the
 * same rhythm. Places are given through At, relative to the hero, so he must exist before anything
 * else is placed.
 */
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks;
using Velmoor.Game.Attacks.Looks;
using Velmoor.Game.Attacks.Telegraphs;

namespace Velmoor.Game.DevTools.Galleries;

/// <summary>
/// All families of attack looks, the ground warnings and a pack under fire, seen by the game's own camera:
/// <c>./play --scene attack-looks</c>, and <c>attack-looks:AREA</c> on another ground.
/// </summary>
internal sealed class AttackLookSheet : Component
{
    /// <summary>
    /// Sets the pause between rounds, the life of the puddle and the time a warning takes to fill,
    /// so the three stay in step.
    /// </summary>
    private const float RoundSeconds = 1.5f;
    private const string DefaultArea = "Area_PanArena";

    private static readonly Color Copper = Color.Hex(0xF08A3C);
    private static readonly Color Venom = Color.Hex(0x8EDB3A);
    private static readonly Color Frost = Color.Hex(0x5FC8FF);
    private static readonly Color Violet = Color.Hex(0xB060FF);

    /// <summary>
    /// Null only until OnStarted, which fills this and the two warnings below.
    /// </summary>
    private HeroPlayer _hero = null!;
    private DynamicAttackIndicataor_Sphere _circle = null!;
    private DynamicAttackIndicataor_Line _line = null!;

    public required string Area { get; init; }

    protected override void OnStarted()
    {
        Arena.Open().Destroy(); // the bare ground
        var area = Levels.Area.Instantiate(Template.Named(Area));
        // Halfway between the spawn point and the last GPS point. The area needs at least one such
        // point, or the index throws.
        _hero = Arena.AddHero(at: Vector3.Lerp(area.SpawnPoint.Position, area.GPSPoints[^1].Position, 0.5f));
        _circle = DynamicAttackIndicataor_Sphere.Add(Object, radius: 1.6f);
        _circle.Transform.Position = At(0f, 3.5f);
        _line = DynamicAttackIndicataor_Line.Add(Object, width: 1.2f, length: 5f);
        _line.Transform.Place(At(-1.5f, 1f), Angle.AroundUp(190f));
        _circle.Object.Active = _line.Object.Active = true;
        // Started once with an endless duration, so it is not among the looks that PlayRound
        // repeats.
        new AttackLook(LookFamily.Whirl, Frost, 2f).Play(At(-6f, 0.5f), seconds: float.MaxValue);
        CallEvery(0f, RoundSeconds, PlayRound);
    }

    protected override void OnFrameUpdate()
    {
        // The fraction of the current round: at 3.75 seconds, 3.75 / 1.5 is 2.5, which leaves a
        // fill of 0.5. It drops back to 0 when a round is over.
        _circle.SetFill(Time.Now / RoundSeconds % 1f);
        _line.SetFill(_circle.Fill);
    }

    /// <summary>
    /// East is X and north is Z, measured from where the hero stands at the time of the call; the
    /// height is his.
    /// </summary>
    private Vector3 At(float east, float north) => _hero.Transform.Position + new Vector3(east, 0f, north);

    private void PlayRound()
    {
        // A new pack comes only when no enemy is left, so survivors are not topped up and packs
        // don't pile up.
        if (!GameActorContainer.AllGameActors.Exists(actor => actor is Enemy))
            AddPack();

        var puddle = new ProjectilePlan(FlightKind.Field, "Default", new(LookFamily.Puddle, Venom)) { Radius = 1.8f, Seconds = RoundSeconds };
        Launch(puddle, At(-4.5f, 4.5f));
        // Shots start one unit above the ground, unlike the puddle, the lob and the rain.
        Launch(new(FlightKind.Shot, "Default", new(LookFamily.Arrow, Color.Hex(0xFFE27A))), At(0f, 0f) + Vector3.UnitY);
        Launch(new(FlightKind.Shot, "Skill_ForstBall", new(LookFamily.Bolt, Frost)), At(-1f, 1.5f) + Vector3.UnitY);
        Launch(new(FlightKind.Shot, "Default", new(LookFamily.Arrow, Color.White, Prop: "ThrownPaperPlane")), At(-1f, -2f) + Vector3.UnitY);
        Launch(new(FlightKind.Lob, "Default", new(LookFamily.Thrown, Copper, Prop: "ThrownKettle")) { Radius = 1.6f, Range = 6f }, At(0f, 6f));
        Launch(new(FlightKind.Rain, "Default", new(LookFamily.Arrow, Frost, Prop: "ThrownIcicle")) { Radius = 1.2f }, At(7.5f, -3f));
        new AttackLook(LookFamily.ShockRing, Copper, 2f).Play(At(-5f, -4f));
        new AttackLook(LookFamily.SlashArc, Color.Hex(0xFFE27A), 2f).Play(At(0f, 0f));
        new AttackLook(LookFamily.Summoning, Violet, 1.4f).Play(At(4f, -4.5f));
    }

    private void AddPack()
    {
        // Even numbers are wolves at 4 east, odd ones grubbins at 5.5, with north running from -2
        // to 2: three wolves and two grubbins in a zigzag.
        for (var i = 0; i < 5; i++)
            Arena.AddFoe(i % 2 == 0 ? "Wolf" : "Grubbin", At(4f + i % 2 * 1.5f, i - 2f));
    }

    /// <summary>
    /// The heading is the same quarter turn for every plan, wherever the foes are.
    /// </summary>
    private void Launch(ProjectilePlan plan, Vector3 from) =>
        PoolingSystem.LaunchBullet(plan.Template, from, Angle.AroundUp(90f), _hero, forceIgnoreTarget: true);

    /// <summary>
    /// One scene for each area file, named after it without the extension, and a plain one on
    /// DefaultArea. Only the plain one carries the Scene label.
    /// </summary>
    [TemplateFamily]
    private static IEnumerable<Template> All() =>
        Engine.Assets.Content.List("areas", ".json")
            .Select(file => Path.GetFileNameWithoutExtension(file))
            .Select(area => new Template("attack-looks:" + area, root => root.Add(new AttackLookSheet { Area = area })))
            .Append(new Template("attack-looks", root => root.Add(new AttackLookSheet { Area = DefaultArea }), "Scene"));
}
