using Velmoor.Game.Ui;

namespace Velmoor.Game.Levels.Props.Labels;

/// <summary>Names where a passage leads.</summary>
public sealed class MapPropLabel_AreaSwitcher : MapPropLabel
{
    /// <summary>A term follows the player's language.</summary>
    public void SetText(string termOrText) => LocalizedText.Write(LabelText, termOrText);

    [Template(nameof(MapPropLabel_AreaSwitcher))]
    private static void Build(SceneObject root) =>
        root.Add(new MapPropLabel_AreaSwitcher { LabelText = AddText(AsColumn(root)), Offset = Vector3.UnitY * 2f });
}
