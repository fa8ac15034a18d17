using Velmoor.Engine.Ui;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Levels.WorldMap;

/// <summary>Tells how far a run through the end game has come.</summary>
public sealed class VoyageCompleteView : PopUpView
{
    public required Label HighestTierText { get; init; }
    public required SceneObject NewRecord { get; init; }

    public void SetView(int highestTier, bool isNewRecord)
    {
        HighestTierText.Text = $"Highest Tier: {highestTier}";
        NewRecord.Active = isNewRecord;
    }

    [Template(nameof(VoyageCompleteView))]
    private static void Build(SceneObject root)
    {
        var window = Kit.Window(root, "WorldMap/VoyageComplete");
        window.Icon("Trophy", 150f);
        window.AsPopup(new VoyageCompleteView
        {
            HighestTierText = window.Text("", "HighestTier", Letters.Caption),
            NewRecord = window.Text("WorldMap/NewRecord", "NewRecord", Letters.Caption, Palette.Banner.Body.BottomLeft).Object,
        });
    }
}
