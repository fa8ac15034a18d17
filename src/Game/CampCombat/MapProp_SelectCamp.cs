/*
 * Builds the two props at which a new player picks a camp: the red and the blue template differ
 * only in the CampLook they hand to Build. That look gives the prop its key and colours, OnStarted
 * turns the key back into a look to fill the label, and a click passes the key on to the feature.
 */
using Velmoor.Engine.Drawing;
using Velmoor.Game.CampCombat.Views;
using Velmoor.Game.Levels.Props;
using Velmoor.Game.Levels.Props.Labels;
using Velmoor.Game.Ui;

namespace Velmoor.Game.CampCombat;

/// <summary>The ring at a camp's lantern. A new player who lets go inside it joins that camp.</summary>
public sealed class MapProp_SelectCamp : MapPropBase
{
    private const float RingRadius = 1.5f;

    public required string CampKey { get; set; }

    public override string MouseUpHintTerm => "PortalHint_ReleaseToJoin";

    protected override void OnStarted()
    {
        base.OnStarted();
        // Read after the base call and taken as present: without a label the next line would
        // throw.
        var (label, look) = (ClonedMapPropLabel!, CampLook.Of(CampKey));
        label.SetLabelText(Translate.T(look.NameTerm));
        label.SetLabelColor(look.Light);
        MapPropLabel.AddText(label.Object, "Motto", look.MottoTerm, size: 36f);
    }

    /// <summary>
    /// Does nothing while no feature instance exists.
    /// </summary>
    public override void OnButtonClicked() => CampCombatFeature.Instance?.SelectFromProp(CampKey);

    [Template("MapProp_SelectCamp_Red")]
    private static void BuildRed(SceneObject root) => Build(root, CampLook.Red);

    [Template("MapProp_SelectCamp_Blue")]
    private static void BuildBlue(SceneObject root) => Build(root, CampLook.Blue);

    private static void Build(SceneObject root, CampLook look)
    {
        var prop = root.Add(new MapProp_SelectCamp { CampKey = look.Key, MapPropLabelTemplate = Template.Named("CampLabel") });
        var ring = MouseUpRingTrigger.Add(prop, RingRadius);
        (ring.KeepCircleVisible, ring.DefaultCircleColor) = (true, look.Light);
        // The glow's radius is 1.5 + 0.2 = 1.7, so it reaches a little past the ring.
        root.AddChild("Glow", new GroundMark { Form = MarkForm.Spot, Radius = RingRadius + 0.2f, Color = look.Color.WithAlpha(0.7f) });
    }

    /// <summary>It floats over the lantern, which stands behind the ring.</summary>
    [Template("CampLabel")]
    private static void BuildLabel(SceneObject root) =>
        root.Add(new MapPropLabel { LabelText = MapPropLabel.AddText(MapPropLabel.AsColumn(root), size: 60f), Offset = new Vector3(0f, 4f, 2.3f) });
}
