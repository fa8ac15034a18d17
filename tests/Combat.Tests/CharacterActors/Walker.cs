using QV.CharacterActors;
using QV.CharacterViews;
using Velmoor.Engine.Pathfinding;

namespace QV.Tests.CharacterActors;

/// <summary>Somebody on a meadow of 30 by 30 metres with a wall right across, at x from 15 to 16. Agents keep 0.4 away from it.</summary>
internal static class Walker
{
    public static CharacterActorController At(float x, float z, float speed = 3f)
    {
        if (!Scene.Find<NavSurface>().Exists())
            new SceneObject("Meadow").Add(new NavSurface { Ground = [Box(0f, 30f)], Obstacles = [Box(15f, 16f)] });
        var walker = new Template("Walker", root =>
        {
            root.Transform.Position = new Vector3(x, 0f, z);
            root.Add(new NavAgent { UpdatesRotation = false });
            root.Add(new CharacterActorController { MovementSpeed = speed });
            var body = root.AddChild("Body");
            Puppet.New(body);
            body.Add(new CharacterViewBase());
        });
        return walker.Instantiate().Get<CharacterActorController>();
    }

    private static Vector2[] Box(float left, float right) => [new(left, 0f), new(right, 0f), new(right, 30f), new(left, 30f)];
}
