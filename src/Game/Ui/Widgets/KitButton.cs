using Velmoor.Engine.Ui;

namespace Velmoor.Game.Ui.Widgets;

/// <summary>A button that sinks into its lip when it is pressed.</summary>
public sealed class KitButton : TapButton
{
    private const float Rim = 6f; // above and below the text

    public required Panel Panel { get; set; }

    /// <summary>Holds what lies on the button, and lets it sink.</summary>
    public required RowLayout Face { get; set; }

    /// <summary>Room to the left and right of that.</summary>
    public float Side { get; set; }

    /// <summary>What it says; null for an icon alone.</summary>
    public Label? Caption { get; set; }

    /// <summary>The smaller line below, such as the price; null when it was made without one.</summary>
    public Label? Note { get; set; }

    protected override void OnActivated()
    {
        base.OnActivated();
        ShowDepth(0f);
    }

    protected override void ShowDepth(float depth)
    {
        Panel.Sunk = depth;
        var down = 0.8f * depth * PanelLook.LipHeight;
        Face.Padding = new Margins(Side, Rim + down, Side, Rim + PanelLook.LipHeight - down);
    }
}
