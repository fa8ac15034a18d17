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
        .. RecipeBook.NamesIn("people").Except(Townsfolk).Select(name => Bodied("People/" + name, name)),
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
        AddBody(root, name);
        root.Add<Bystander>();
        root.Add(new NavObstacle { Size = new Vector2(0.6f), IsRound = true }); // nobody runs through people
    }

    private static Template Bodied(string template, string name) => new(template, root => AddBody(root, name));
}
