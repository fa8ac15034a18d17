using Velmoor.Engine.Collisions;
using Velmoor.Engine.Drawing;
using Velmoor.Engine.Drawing.Models;
using Velmoor.Engine.Pathfinding;
using Velmoor.Game.Levels.BossRooms;
using Velmoor.Game.Levels.Props.Labels;

namespace Velmoor.Game.Levels.Props;

/// <summary>
/// The ways between areas, for area files: <c>"template": "Passage", "turn": 180, "set": { "AreaSwitchTrigger.AreaKey": "MillHill" }</c>.
/// A passage is turned toward the area that it lies in, for that is where those stand who come back through it.
/// </summary>
internal static class Passages
{
    private const float Reach = 2f;
    private const float ReturnDistance = 4.5f;

    [Template("Passage")]
    private static void Build(SceneObject root)
    {
        root.Add(new SphereCollider { Radius = Reach, IsTrigger = true });
        root.AddChild("Glow", new GroundMark { Form = MarkForm.Spot, Radius = Reach, Color = Color.Hex(0xFFC93C, 170) });
        root.AddChild("Ring", new GroundMark { Form = MarkForm.Ring, Radius = Reach * 0.7f, Color = Color.Hex(0xFFFBE6) });
        Template.Named("PassageFX").Instantiate(root);
        var returnPoint = root.AddChild("ReturnPoint").Transform;
        returnPoint.LocalPosition = Vector3.UnitZ * ReturnDistance;
        root.Add(new AreaSwitchTrigger { ReturnPoint = returnPoint, MapPropLabelTemplate = Template.Named(nameof(MapPropLabel_AreaSwitcher)) });
    }

    /// <summary>Barred before the story comes there, and while the boss rests. The bar is narrower than the trigger, so that a hero can wait in it.</summary>
    [Template("BossPassage")]
    private static void BuildForBoss(SceneObject root)
    {
        Build(root);
        var bar = root.AddChild("Bar", new Model { Recipe = "Barricade" }).Object;
        var obstacle = root.Add(new NavObstacle { Size = new Vector2(2.4f, 1f), Enabled = false });
        bar.Active = false;
        var passage = root.Get<AreaSwitchTrigger>();
        root.Add(new BossRoomEntryBlocker { EntryTrigger = passage, BlockedObjects = [bar], BlockingObstacles = [obstacle] });
    }
}
