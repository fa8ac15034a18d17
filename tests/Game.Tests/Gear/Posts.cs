using Velmoor.Game.Actors;
using Velmoor.Game.DevTools;

namespace Velmoor.Game.Tests.Gear;

/// <summary>Foes that stand still and never fall.</summary>
internal static class Posts
{
    public static Enemy Add(Vector3 at)
    {
        var post = Arena.AddFoe("TrainingScarecrow", at);
        post.OnTakeDamage.Add(post.ClearAllExternalForces);
        return post;
    }

    /// <summary>Fills with the time of each hit.</summary>
    public static List<float> HitsOn(Enemy foe)
    {
        var times = new List<float>();
        foe.OnTakeDamage.Add(() => times.Add(Time.Now));
        return times;
    }
}
