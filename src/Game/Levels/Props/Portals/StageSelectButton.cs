/*
 * Holds the settings and scene references of one stage entry as plain data, without behaviour; the
 * references may be null, while the list of required stages starts out empty.
 */
using Velmoor.Engine.Ui;

namespace Velmoor.Game.Levels.Props.Portals;

/// <summary>What a template says of one stage on a board of stages.</summary>
public sealed class StageSelectButton : Component
{
    public bool IsBossLevel { get; set; }
    public int AreaLevel { get; set; }
    public int Index { get; set; }
    public Button? Button { get; set; }
    public Image? StageIcon { get; set; }
    public Label? AreaLevelText { get; set; }
    public SceneObject? Cleared { get; set; }
    public Color UnavailableColor { get; set; }
    public Color AvailableColor { get; set; }
    public List<StageSelectButton> RequiredStage { get; set; } = [];

    public int GetIndex() => Index;
}
