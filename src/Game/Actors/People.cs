using Velmoor.Engine.Animation;
using Velmoor.Engine.Drawing.Models;
using Velmoor.Engine.Pathfinding;
using Velmoor.Game.Missions.Npcs;

namespace Velmoor.Game.Actors;

/// <summary>
/// Gives the visible bodies of the cast: heroes, people, pets, mounts and foes, each a recipe in content/people.
/// </summary>
/// <remarks>
/// <code>
/// game.Instantiate("People/Hetty");                      // by herself, as areas place her
/// var animator = People.AddBody(root, "Wolf");           // as a part of an actor's template
/// animator.SetFloat("y", 1f);                            // runs; x: sideways, both -1 to 1
/// animator.Play("Attack");                               // the blow lands at normalized time 0.5
/// animator.Get&lt;Rig&gt;().Anchor("gripRight");               // an object that follows the hand; mounts have a "seat"
/// </code>
/// Everybody has the states Default, Attack, Cast, TakeDamage, Stun, Death, Cheer and InventoryView, and one for each
/// kind of a foe's attack: Hit, Shot, Lob, Dash, Jump, Field, Pull, Call and Song. Weapons and clothes are put on with
/// <see cref="Model.Wear"/>.
/// </remarks>
public static class People
{
    private const float Room = 2f; // metres across: who talks with somebody stands a step away, and both are seen whole

    private static IEnumerable<string> Townsfolk => new[] { "people/town", "people/road" }.SelectMany(RecipeBook.NamesIn);

    /// <summary>Adds the body of a recipe to an object, best while its template builds it.</summary>
    public static Animator AddBody(SceneObject root, string name)
    {
        root.Add<Rig>(); // first: on an object that is in play, the model looks for it at once
        root.Add(new Model { Recipe = name });
        root.Add<Footsteps>();
        return root.Add(new Animator { Controller = ControllerOf(name) });
    }

    internal static AnimatorController ControllerOf(string name) => AnimatorController.Named(RecipeBook.Plan(name, []).Moves ?? "Person");

    [TemplateFamily]
    private static IEnumerable<Template> All() =>
    [
        .. RecipeBook.NamesIn("people").Except(Townsfolk).Select(name => new Template("People/" + name, root => BuildStanding(root, name))),
        .. Townsfolk.Select(name => new Template("People/" + name, root => BuildTownsperson(root, name))),
        .. Townsfolk.Select(name => new Template("Guest/" + name, root => BuildGuest(root, name))),
    ];

    internal static void BuildTownsperson(SceneObject root, string name)
    {
        BuildGuest(root, name);
        NPC.AddTo(root, name);
    }

    /// <summary>Somebody away from home, where nobody looks for them: they keep their lines for there.</summary>
    private static void BuildGuest(SceneObject root, string name)
    {
        BuildStanding(root, name);
        root.Add<Bystander>();
    }

    /// <summary>Nobody runs through people, or shines through them.</summary>
    private static void BuildStanding(SceneObject root, string name)
    {
        var body = AddBody(root, name).Get<Model>();
        body.StaysWhole = true;
        root.Add(new NavObstacle { Size = new Vector2(MathF.Max(Room, MathF.Min(body.Plan.Reach * 1.4f, body.Plan.Height))), IsRound = true });
    }
}
