using Velmoor.Engine.Animation;
using Velmoor.Engine.Collisions;
using Velmoor.Engine.Drawing;
using Velmoor.Engine.Drawing.Models;
using Velmoor.Engine.Pathfinding;
using Velmoor.Game.Actors.Views;

namespace Velmoor.Game.Actors.Templates;

/// <summary>What the templates of heroes and foes share, sized to the body that a recipe gives.</summary>
internal sealed class Figure
{
    /// <summary>A foe's ring lies this far outside its body, to be seen. The hero's own is smaller by as much: where they meet, his weapon reaches.</summary>
    public const float RingMargin = 0.3f;

    public Transform Root { get; }
    public SceneObject Body { get; }
    public Animator Animator { get; }
    public Model Model { get; }
    public NavAgent Agent { get; }
    public HurtBox HurtBox { get; }
    public Transform Actions { get; }
    public Transform Head { get; }
    public Transform Middle { get; }
    public Transform Feet { get; }

    public float Height => Model.Plan.Height;

    /// <param name="radius">Left out, it follows from the body.</param>
    public Figure(SceneObject actor, string recipe, float? radius = null)
    {
        Root = actor.AddChild("Root").Transform;
        Body = Root.Object.AddChild("Body");
        Animator = People.AddBody(Body, recipe);
        Model = Body.Get<Model>();
        Body.Add<StatusEffectView>();

        var bodyRadius = MathF.Min(Model.Plan.Reach * 0.7f, Height * 0.5f); // the reach includes what it holds out
        Agent = actor.Add(new NavAgent { Radius = radius ?? Math.Clamp(bodyRadius, 0.35f, 1.6f) });
        Agent.UpdatesRotation = false; // the motor turns the body
        Actions = actor.AddChild("Actions").Transform;

        // Markers on bones would have every body posed each frame, seen or not.
        (Head, Middle, Feet) = (Marker("Head", Height + 0.1f), Marker("Middle", Height * 0.5f), Marker("Feet", 0f));

        var height = MathF.Max(Height, 1.6f); // shots fly at a hero's chest, and must hit small foes too
        var middle = Vector3.UnitY * height * 0.5f;
        Collider shape = radius is null
            ? new BoxCollider { Size = new(2f * Agent.Radius, height, 2f * Agent.Radius), Center = middle, IsTrigger = true }
            // A box's corners were hit from beyond the rims of warnings. The round ends stick out, so that he is as wide at his feet.
            : new CapsuleCollider { Radius = Agent.Radius, Height = height + 2f * Agent.Radius, Center = middle, IsTrigger = true };
        var box = actor.AddChild("HurtBox", shape).Object;
        box.Layer = Layers.Named("HurtBox");
        HurtBox = box.Add<HurtBox>();
    }

    /// <summary>Something flat under its feet, switched off until it is needed.</summary>
    public static SceneObject HiddenMark(SceneObject parent, string name, MarkForm form, Color color, float radius)
    {
        var mark = parent.AddChild(name, new GroundMark { Form = form, Color = color, Radius = radius }).Object;
        mark.Active = false;
        return mark;
    }

    private Transform Marker(string name, float height)
    {
        var marker = Body.AddChild(name).Transform;
        marker.LocalPosition = Vector3.UnitY * height;
        return marker;
    }
}
