using Velmoor.Engine.Collisions;
using Velmoor.Engine.Drawing;
using Velmoor.Game.EndlessDungeon.Views;
using Velmoor.Game.Heroes;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.Props;
using Velmoor.Game.Levels.Props.Labels;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Ui;

namespace Velmoor.Game.EndlessDungeon.Props;

/// <summary>A cellar door to the endless dungeon. After the run the hero stands before it, on the side from which he came.</summary>
public sealed class MapProp_EndlessDungeonEntrance : MapPropBase
{
    private const float Reach = 1.7f;
    private const float RingRadius = 1.4f; // whoever comes from below hides its rim from the player, and stops there
    private const float ReturnDistance = Reach + 1f; // or the door would ask him again as soon as he is back

    private bool _hasEntered;

    public string AreaKey { get; set; } = EndlessDungeonFeature.AreaKey;

    /// <summary>Without it the hero is in the dungeon at once, and pays nothing.</summary>
    public bool OpenConfirmPopup { get; set; } = true;

    public int PopupLayer { get; set; } = UILayers.Overlays;
    public bool EnterOnlyOnce { get; set; }

    /// <summary>The one to which the player is to be led, if any.</summary>
    public static Transform? FindSought() =>
        EndlessDungeonFeature.IsDoorSought && Scene.InPlay<MapProp_EndlessDungeonEntrance>() is [var door, ..] ? door.Transform : null;

    public override void OnPlayerEnter()
    {
        if ((EnterOnlyOnce && _hasEntered) || LevelManager.Instance is not { CurrentAreaData: { } here } level
            || UIController.HasOpenPopup()) // nobody walks in meanwhile: another hero has taken the place of one who stood here
            return;

        (EndlessDungeonFeature.IsDoorSought, EndlessDungeonFeature.IsDoorKnown) = (false, true);
        if (AreaData.Find(AreaKey) is not { } dungeon)
        {
            Log.Error($"[MapProp_EndlessDungeonEntrance] Area '{AreaKey}' was not found.");
            return;
        }

        _hasEntered = true;
        var hero = (PartyManager.Instance?.LeaderHeroPlayer?.Transform ?? Transform).Position;
        EndlessDungeonFeature.SetExitReturnTarget(here, Transform.Position + (hero - Transform.Position).Flat().Normalized() * ReturnDistance);
        if (OpenConfirmPopup)
            EndlessDungeonEntranceView.Show(dungeon, PopupLayer);
        else
            level.BuildArea(dungeon);
    }

    /// <summary>The door itself is scenery, and lies there from the first day.</summary>
    [Template("CellarEntrance")]
    private static void Build(SceneObject root)
    {
        var way = root.AddChild("Way", new SphereCollider { Radius = Reach, IsTrigger = true }).Object;
        way.AddChild("Glow", new GroundMark { Form = MarkForm.Spot, Radius = Reach + 0.5f, Color = Color.Hex(0x7FE8DC, 170) });
        way.AddChild("Ring", new GroundMark { Form = MarkForm.Ring, Radius = RingRadius, Color = Color.Hex(0xE6FFFB) });
        Template.Named("PassageFX").Instantiate(way);
        way.Add(new MapProp_EndlessDungeonEntrance { MapPropLabelTemplate = Template.Named("CellarEntranceLabel") });
        OpensLater.Add(root, way, EndlessDungeonFeature.UnlockMissionId + 1);
    }

    [Template("CellarEntranceLabel")]
    private static void BuildLabel(SceneObject root) => root.Add(new MapPropLabel
    {
        LabelText = MapPropLabel.AddText(MapPropLabel.AsColumn(root), text: "Leaderboard/EndlessDungeon_Title"),
        Offset = Vector3.UnitY * 2.4f,
    });
}
