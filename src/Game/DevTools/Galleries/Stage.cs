/*
 * Sets up a meadow with a camera and puts named things on it, dressed, armed or mounted as their
 * data asks. Put works out who wears a piece, adds the body and remembers four corner points;
 * StepBack then moves the camera until the remembered points fit. Call Put at least once before
 * StepBack, and StepBack last, since things added later aren't measured. PlanOf and HeightOf are
 * static, so callers can plan a layout before anything stands there.
 */
using Velmoor.Engine.Animation;
using Velmoor.Engine.Drawing;
using Velmoor.Engine.Drawing.Cameras;
using Velmoor.Engine.Drawing.Models;
using Velmoor.Game.Actors;
using Velmoor.Game.Data;
using Velmoor.Game.Gear;
using Velmoor.Game.Gear.Rows;

namespace Velmoor.Game.DevTools.Galleries;

/// <summary>A meadow on which things stand for their picture, and a camera that steps back until all of them are in it.</summary>
internal sealed class Stage
{
    private const float Margin = 0.03f;
    /// <summary>
    /// Added to the height of whatever has a seat: a mount of 1.6 counts as 2.4.
    /// </summary>
    private const float Rider = 0.8f;

    private static readonly Mood Clear = new() { HazeStrength = 0f };

    private readonly SceneObject _root;
    private readonly Camera _camera;
    private readonly List<Vector3> _corners = [];

    public Stage(SceneObject root)
    {
        _root = root;
        Template.Named("Meadow").Instantiate(root);
        _camera = root.AddChild("Camera", new Camera { FieldOfView = 24f, Mood = Clear });
        // The tilt is set once; StepBack changes the position and relies on this direction.
        _camera.Transform.LocalAngles = new Vector3(28f, 0f, 0f);
    }

    public float Aspect => _camera.Aspect;

    /// <summary>What a thing looks like there: clothes are worn by heroes, who take turns.</summary>
    public static ModelPlan PlanOf(string name) =>
        WearerOf(name) is { } wearer ? RecipeBook.Plan(wearer, [name]) : RecipeBook.Plan(name, []);

    /// <summary>With whoever sits on it.</summary>
    public static float HeightOf(string name) => PlanOf(name) is var plan && plan.Skeleton.Find("seat") >= 0 ? plan.Height + Rider : plan.Height;

    public SceneObject Put(string name, Vector3 place)
    {
        var stand = _root.AddChild(name);
        stand.Transform.LocalPosition = place;
        stand.Transform.LocalAngles = new Vector3(0f, 180f, 0f);
        var plan = PlanOf(name);
        // A piece of gear goes on a hero's body, a thing without moves is a bare model, and
        // anything else gets a body of its own, with its usual weapons if it is one of the heroes.
        if (WearerOf(name) is { } wearer)
            Arm(People.AddBody(stand, wearer), wearer, name);
        else if (plan.Moves is null)
            stand.Add(new Model { Recipe = name });
        else
            Arm(People.AddBody(stand, name), name, null);
        // A stand without a rig or without a seat anchor gets no rider.
        if (stand.Find<Rig>()?.Anchor("seat") is { } seat)
            Seat(People.AddBody(seat, "Pim"));

        // The corners come from the place and the plan, not from the pose. Turning a stand
        // afterwards leaves them valid, but moving it doesn't carry them along.
        var top = HeightOf(name);
        // With a top of 2 and a reach of 3, the width to each side is 1.2.
        var width = MathF.Min(plan.Reach, top * 0.6f); // a lance may point out of the picture
        foreach (var side in new[] { -width, width })
        {
            _corners.Add(place + new Vector3(side, 0f, -width * 0.5f));
            _corners.Add(place + new Vector3(side, top, 0f));
        }

        return stand;
    }

    public void StepBack()
    {
        // Aggregate throws on an empty list, so at least one thing must stand here.
        var middle = (_corners.Aggregate(Vector3.Min) + _corners.Aggregate(Vector3.Max)) * 0.5f;
        var place = _camera.Transform;
        // Goes back in steps of 0.1 and keeps the first distance that fits, which shows the things
        // as large as possible; if none below 80 fits, the last one tried remains.
        for (var distance = 2f; distance < 80f; distance += 0.1f)
        {
            place.LocalPosition = middle - place.Forward * distance;
            var heights = _corners.Select(corner => _camera.WorldToViewport(corner).Y).ToArray();
            // Heights of 0.9 and 0.3 give a lift of 0.1, which moves the camera up until top and
            // bottom have equal margins. It has to be done again at each distance, as perspective
            // changes both.
            var lift = (heights.Max() + heights.Min() - 1f) * 0.5f;
            place.LocalPosition += place.Up * (lift / _camera.View.ShareOfHeight(middle, 1f));
            if (_corners.All(corner => IsInside(_camera.WorldToViewport(corner))))
                return;
        }
    }

    /// <summary>
    /// Viewport coordinates run from 0 to 1 across the picture; Z above 0 rules out points behind
    /// the camera, which could otherwise seem to be inside.
    /// </summary>
    private static bool IsInside(Vector3 seen) =>
        seen is { X: > Margin and < 1f - Margin, Y: > Margin and < 1f - Margin, Z: > 0f };

    private static string? WearerOf(string name)
    {
        // Drops the rarity, so PartyHat:3 is looked up as PartyHat.
        var piece = name.Split(':')[0];
        // Weapons go to the hero who fights with them. Names without a row, pets and mounts have
        // no wearer. Other pieces go round the heroes by their place in gear/worn: index 5 goes to
        // hero 1. Such a piece must be listed there, because an index of -1 makes ElementAt throw.
        return ShippedTables.RowsOf<EquipmentData>("EquipmentData").FirstOrDefault(row => row.Key == piece)?.GetEquipmentType() switch
        {
            EquipmentType.Sword => "Aldren",
            EquipmentType.Bow => "Ysolde",
            EquipmentType.Staff => "Pim",
            EquipmentType.Hammer => "Oru",
            null or EquipmentType.Pet or EquipmentType.Mount => null,
            _ => RecipeBook.NamesIn("people/heroes").ElementAt(RecipeBook.NamesIn("gear/worn").ToList().IndexOf(piece) % 4),
        };
    }

    private static void Seat(Animator rider)
    {
        // Riding is split into two layers, and both need the pose and full weight, or half of the
        // body would stay as it was.
        foreach (var layer in new[] { rider.LayerIndex("RidingUpper"), rider.LayerIndex("RidingBottom") })
        {
            rider.Play("Mount", layer);
            rider.SetLayerWeight(layer, 1f);
        }
    }

    /// <summary>Gives heroes the weapon they come with, or one piece to show.</summary>
    private static void Arm(Animator animator, string hero, string? piece)
    {
        (string Controller, string[] Arms)? armed = hero switch
        {
            "Aldren" => ("Human_Sword_AnimController", ["WoodenSword", "Shield"]),
            "Ysolde" => ("Human_Bow_AnimController", ["DuskBow"]),
            "Pim" => ("Human_Staff_AnimController", ["HazelStaff"]),
            "Oru" => ("Hammer_AnimController", ["OldRoot"]),
            _ => null,
        };
        // Bodies other than these four heroes keep what AddBody gave them.
        if (armed is null)
            return;
        // A shown piece replaces the usual weapons instead of joining them.
        animator.Get<Model>().Worn = piece is null ? armed.Value.Arms : [piece];
        // The controller follows the weapon in hand; a hero who shows clothes holds none and keeps
        // the present one.
        if (piece is null || RecipeBook.NamesIn("gear/weapons").Contains(piece.Split(':')[0]))
            animator.Controller = AnimatorController.Named(armed.Value.Controller);
    }
}
