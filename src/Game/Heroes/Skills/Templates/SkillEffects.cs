/*
 * Builds short effects out of models, which skills play by template name through their flourishes.
 * Most builders call Add, which hangs a model below the root and gives it an Apparition that
 * carries it from one place and angle to another. Pairs are made by a loop over the sides -1 and
 * 1, which mirrors offsets and angles. The guard blades instead circle on a spinning ring and draw
 * trails.
 */
using Velmoor.Engine.Drawing.Effects;
using Velmoor.Engine.Drawing.Models;
using Velmoor.Game.Attacks.Looks;
using Velmoor.Game.Heroes.Skills.Looks;

namespace Velmoor.Game.Heroes.Skills.Templates;

/// <summary>The effects of skills that show a thing. Those of particles alone are files in content/effects/Skills.</summary>
internal static class SkillEffects
{
    /// <summary>
    /// X and Z are the same at both ends, so the boot drops straight down, 1.3 in front of the
    /// root.
    /// </summary>
    [Template("Skills/Boot")]
    private static void BuildBoot(SceneObject root) => Add(root, "BigBoot", new Apparition
    {
        From = new Vector3(0f, 3.2f, 1.3f),
        To = new Vector3(0f, 0f, 1.3f),
        FromAngles = new Vector3(-30f, 0f, 0f),
    });

    [Template("Skills/TwoArrows")]
    private static void BuildTwoArrows(SceneObject root)
    {
        foreach (var side in (float[])[-1f, 1f])
        {
            // The side mirrors the place and the direction of the full turn. It also shifts the
            // arrival: 0.1 for side -1 and 0.3 for side 1.
            Add(root, "SecondArrow", new Apparition
            {
                From = new Vector3(1.1f * side, -1.4f, -0.2f),
                To = new Vector3(1.1f * side, -0.1f, -0.2f),
                ToAngles = new Vector3(0f, 360f * side, 0f),
                ArrivesAfter = 0.2f + 0.1f * side, // one after the other
                Seconds = 0.7f,
            });
        }
    }

    [Template("Skills/Hands")]
    private static void BuildHands(SceneObject root)
    {
        foreach (var side in (float[])[-1f, 1f])
        {
            // The hands close from 2.4 to 0.3 on either side, which leaves a gap of 0.6 between
            // their origins. The roll changes sign on the way, so they swing inwards as they meet.
            Add(root, "ThunderHand", new Apparition
            {
                From = new Vector3(2.4f * side, 0.5f, -1.5f),
                To = new Vector3(0.3f * side, 0.5f, -1.5f),
                FromAngles = new Vector3(35f, 0f, -35f * side),
                ToAngles = new Vector3(35f, 0f, 12f * side),
                Seconds = 0.65f,
            });
        }
    }

    [Template("Skills/Ghost")]
    private static void BuildGhost(SceneObject root) => Add(root, "BooGhost", new Apparition
    {
        From = new Vector3(0.5f, 0f, 0.5f),
        To = new Vector3(1.6f, 1f, 0.5f),
        FromAngles = new Vector3(0f, 180f, 0f),
        ToAngles = new Vector3(-30f, 180f, 0f),
        Seconds = 0.95f,
    });

    [Template("Skills/Coal")]
    private static void BuildCoal(SceneObject root)
    {
        var coal = Add(root, "HotCoal", new Apparition
        {
            From = new Vector3(0f, 4.5f, 0f),
            To = new Vector3(0f, 1f, 0f),
            ToAngles = new Vector3(160f, 0f, 40f),
            Seconds = 0.42f,
        });
        // The glow is added to the falling coal and not to the root, so it comes down with it.
        new AttackLook(LookFamily.Bolt, SkillColors.Fire, 1.2f).AddTo(coal);
    }

    [Template("Skills/Book")]
    private static void BuildBook(SceneObject root)
    {
        var spine = new Vector3(0f, 2.2f, 0f);
        // This half has the same start and end and stays still. Only the second half, turned to
        // face the other way, swings from 10 to 180 degrees, so the book seems to open around the
        // common spine.
        Add(root, "BookHalf", new Apparition { From = spine, To = spine, Seconds = 1f });
        Add(root, "BookHalf", new Apparition
        {
            From = spine,
            To = spine + new Vector3(0f, 0.3f, 0f),
            FromAngles = new Vector3(0f, 180f, 10f),
            ToAngles = new Vector3(0f, 180f, 180f),
            ArrivesAfter = 0.45f,
            Seconds = 1f,
        });
    }

    [Template("Skills/GuardBlades")]
    private static void BuildGuardBlades(SceneObject root)
    {
        const int Blades = 4;
        var ring = root.AddChild("Ring", new Spinner { DegreesPerSecond = Vector3.UnitY * 280f }).Object;
        for (var i = 0; i < Blades; i++)
        {
            var blade = ring.AddChild("Blade", new Model { Recipe = "SpiritBlade" }).Transform;
            // The tilt applies first and the turn around the ring after it, so each blade leans
            // the same way relative to its own place. The four places are 0, 90, 180 and 270
            // degrees, 1.9 from the centre.
            blade.LocalRotation = Angle.AroundUp(360f * i / Blades) * Angle.Around(Vector3.UnitX, -20f);
            blade.LocalScale = new Vector3(1.4f);
            blade.LocalPosition = Vector3.Transform(Vector3.UnitZ * 1.9f, Angle.AroundUp(360f * i / Blades));
            blade.Object.Add(new Trail { Color = SkillColors.Steel, Width = 0.35f, Seconds = 0.28f, Adds = 0.1f });
        }
    }

    /// <summary>
    /// The recipe also names the child, so pairs have two children of one name. The child is
    /// returned for callers that add more to it, as the coal does.
    /// </summary>
    private static SceneObject Add(SceneObject root, string recipe, Apparition motion)
    {
        var thing = root.AddChild(recipe, new Model { Recipe = recipe }).Object;
        thing.Add(motion);
        return thing;
    }
}
