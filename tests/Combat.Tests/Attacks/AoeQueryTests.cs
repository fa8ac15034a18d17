/*
 * Lines up 40 fighters along z, queries them once as a sphere and once as a box, and counts who
 * comes back. The dead one is turned away by the predicate, and the rock has no Fighter to be
 * found.
 */
using QV.Attacks;
using Velmoor.Engine.Collisions;

namespace QV.Tests.Attacks;

public class AoeQueryTests
{
    /// <summary>
    /// The box reaches to z = 19.5: fighters 0 to 19, less the dead one, make 19.
    /// </summary>
    [Theory]
    [InlineData(false, 39)]
    [InlineData(true, 19)] // a box half as long
    public void A_crowd_is_found_whole_and_everybody_once(bool isBox, int expected)
    {
        using var game = new GameHost();
        for (var i = 0; i < 40; i++)
        {
            var fighter = Fighter.New();
            fighter.Transform.Position = new Vector3(0f, 0f, i);
            if (i == 7)
                fighter.Die();
            fighter.Object.Add(new SphereCollider { Radius = 0.1f });
            fighter.Object.Add(new BoxCollider { Size = new Vector3(0.1f) });
        }

        new SceneObject("Rock").Add(new SphereCollider());
        var query = new AoeQuery();
        var found = new List<Fighter> { null! };
        // The list starts with a stale entry and is used twice, so leftovers would raise the
        // count, and two colliders on each fighter would double it.
        for (var i = 0; i < 2; i++)
        {
            query.Collect(isBox, Vector3.Zero, Quaternion.Identity, new Vector3(1f, 1f, 39f), radius: 39.5f, Layers.All,
                found, collider => collider.Find<Fighter>(), fighter => !fighter.IsDead);
            Assert.Equal(expected, found.Count);
        }
    }
}
