namespace Velmoor.Game.Levels.Props;

/// <summary>Scenery of a room that several areas share, which is only there in one of them: the dumbbell of Gulp's rematch.</summary>
public sealed class GuestProp : Component
{
    public string AreaKey { get; set; } = "";

    public string Recipe { get; set; } = "";

    /// <summary>Sets up all that belongs to the area as which the room is entered.</summary>
    public static void ShowAll(SceneObject room, string areaKey)
    {
        foreach (var guest in room.FindAllInChildren<GuestProp>().Where(guest => guest.AreaKey == areaKey))
            Template.Named("Prop/" + guest.Recipe).Instantiate(guest.Object);
    }

    [Template("GuestProp")]
    private static void Build(SceneObject root) => root.Add<GuestProp>();
}
