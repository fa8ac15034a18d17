/*
 * Sends a hero who has waited in the trigger to the area with ID 0. The base class fills the bar
 * and calls DoAction, which first moves on the act or tier that PortalType asks for, and
 * SetPortalType keeps the label in step with that type. With the base values the wait is 100 / 50
 * = 2 seconds.
 */
using Velmoor.Engine.Collisions;
using Velmoor.Engine.Drawing;
using Velmoor.Game.Data;
using Velmoor.Game.Levels.Props.Labels;
using Velmoor.Game.Levels.Rows;

namespace Velmoor.Game.Levels.Props.Portals;

public enum PortalType
{
    Home = 0,
    Act = 1,
    End = 2,
}

/// <summary>Takes a hero who waits in it to the first area, and on to the next act or tier if it is of that type.</summary>
public sealed class ReturnHomePortal : MapProp_TimedAction
{
    public PortalType PortalType { get; set; }

    protected override void OnStarted()
    {
        base.OnStarted();
        // A type set while there is no label changes only the property, so its text is applied
        // again here.
        SetPortalType(PortalType);
    }

    public void SetPortalType(PortalType type)
    {
        PortalType = type;
        ClonedMapPropLabel?.SetLabelText(type switch
        {
            PortalType.Act => "Go to Next Act",
            PortalType.End => "Go to Next Tier",
            _ => "Return Home",
        });
    }

    protected override void DoAction()
    {
        var level = LevelManager.Instance!;
        if (PortalType == PortalType.End)
            level.AddTier();
        else if (PortalType == PortalType.Act)
            level.AddAct();
        level.BuildArea(GameDataManager.Instance.GetGameDataWithID<AreaData>(0));
        // The base acts in each frame with a full bar; removing the portal keeps it from advancing
        // again.
        Object.Destroy();
    }

    [Template(nameof(ReturnHomePortal))]
    private static void Build(SceneObject root)
    {
        root.Add(new SphereCollider { Radius = 1.5f, IsTrigger = true });
        root.Add(new ReturnHomePortal { MapPropLabelTemplate = Template.Named(nameof(MapPropLabel_TimedAction)) });
        root.AddChild("Glow", new GroundMark { Form = MarkForm.Spot, Radius = 1.9f, Color = Color.Hex(0x4FC8F0, 210) });
        Template.Named("PortalFX").Instantiate(root);
    }
}
