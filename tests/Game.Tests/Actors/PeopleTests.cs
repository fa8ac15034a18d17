using Velmoor.Engine.Animation;
using Velmoor.Engine.Drawing.Models;

namespace Velmoor.Game.Tests.Actors;

/// <summary>Everybody that content/people describes, as the game meets them.</summary>
public class PeopleTests
{
    private static readonly string[] Promised =
    [
        "Default", "Attack", "Cast", "TakeDamage", "Stun", "Death", "Cheer", "InventoryView",
        "Hit", "Shot", "Lob", "Dash", "Jump", "Field", "Pull", "Call", "Song",
    ];

    public static TheoryData<string> Everybody => [.. RecipeBook.NamesIn("people")];

    [Theory]
    [MemberData(nameof(Everybody))]
    public void Everybody_can_do_what_code_asks_of_everybody(string name)
    {
        using var game = new GameHost();
        var body = game.Instantiate("People/" + name);
        var (animator, rig) = (body.Get<Animator>(), body.Get<Rig>());
        var atRest = rig.Bones.ToArray();

        foreach (var state in Promised)
        {
            Assert.True(animator.HasState(state), $"{name} has no state {state}");
            animator.Play(state);
            game.Step();
            game.Run(seconds: 0.25f);
            Assert.False(rig.Bones.SequenceEqual(atRest), $"{name} does not move in {state}");
        }
    }
}
