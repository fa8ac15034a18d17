/*
 * Poses a group of figures before a backdrop and films them with a slowly swaying camera. Show
 * instantiates the template, for which Build adds the backdrop, a body for each entry of Cast and
 * the camera. OnStarted then finds those bodies by name and starts their animation states, and
 * OnFrameUpdate moves the camera from there on.
 */
using Velmoor.Engine.Animation;
using Velmoor.Engine.Drawing.Cameras;
using Velmoor.Game.Actors;

namespace Velmoor.Game.Startup.Views;

/// <summary>
/// The heroes in a lane of Mossgate, with the thieves just behind their backs. It stands far from every area and fills the
/// window while the splash screen is open, also when the game is paused.
/// </summary>
public sealed class TitlePicture : Component
{
    private const float SwaySeconds = 24f, SwayDegrees = 3f;
    private const float Pitch = 21f, Distance = 15f;
    private const float ToTheHouses = 23f;

    private static readonly Vector3 FarFromEverybody = new(0f, 0f, -600f);
    private static readonly Vector3 Focus = new(0f, 1.5f, 1f);

    /// <summary>
    /// Name chooses the body and also names the child that OnStarted looks up, so it must be unique
    /// here. X and Z are relative to the root, and Turn is in degrees about the Y axis.
    /// </summary>
    private static readonly IReadOnlyList<(string Name, float X, float Z, float Turn, string State)> Cast =
    [
        ("Pim", 0f, -1.2f, 180f, "InventoryView"),
        ("Aldren", -1.25f, -0.2f, 165f, "Default"),
        ("Ysolde", 1.3f, -0.1f, 195f, "Default"),
        ("Oru", -2.5f, 1.2f, 150f, "Default"),
        ("Pocket", 0.95f, -1.9f, 205f, "Default"),
        ("Cutpurse", 1.6f, 6.5f, 200f, "Default"),
        ("Grubbin", -4.1f, -1.1f, 120f, "Default"),
        ("Wolf", 5f, 0.6f, 235f, "Default"),
        ("Magpie", 6.6f, -1.2f, 225f, "Default"),
        ("Duchess", -6.9f, 2.6f, 140f, "Default"),
    ];

    private float _seconds;

    public required Transform Camera { get; init; }

    protected override void OnStarted()
    {
        foreach (var (name, _, _, _, state) in Cast)
            Object.FindChild(name)!.Get<Animator>().Play(state);
    }

    protected override void OnFrameUpdate()
    {
        _seconds += Time.UnscaledDelta;
        // The sine runs round once in SwaySeconds: the yaw is 3 degrees after 6 seconds, 0 after
        // 12 and -3 after 18, while the pitch stays at 21.
        var rotation = Angle.Rotation(new Vector3(Pitch, SwayDegrees * MathF.Sin(_seconds * MathF.Tau / SwaySeconds), 0f));
        // Stepping back from the focus along the turned Z axis keeps the camera 15 units from that
        // point at each angle.
        Camera.Place(Transform.Position + Focus - Vector3.Transform(Vector3.UnitZ * Distance, rotation), rotation);
    }

    public static SceneObject Show() => Template.Named("TitlePicture").Instantiate(FarFromEverybody);

    [Template("TitlePicture")]
    private static void Build(SceneObject root)
    {
        Template.Named("Backdrops/Title").Instantiate(root);
        foreach (var (name, x, z, turn, _) in Cast)
        {
            var body = root.AddChild(name);
            body.Transform.LocalPosition = new Vector3(x, 0f, z);
            body.Transform.LocalAngles = new Vector3(0f, turn, 0f);
            People.AddBody(body, name).IsUnscaled = true;
        }

        root.Add(new TitlePicture { Camera = root.AddChild("Camera", new Camera { Background = ToTheHouses }).Transform });
    }
}
