using Velmoor.Engine.Drawing.Models;
using Velmoor.Game.Levels.Props.Visuals;

namespace Velmoor.Game.Levels;

/// <summary>
/// Readies the decorations of an area for being drawn together. The engine already draws all copies of a mesh in one call, so
/// nothing is merged or switched off, and there is nothing to undo.
/// </summary>
public sealed class AreaModelBatchTools : Component
{
    /// <summary>The recipes of the models that the area has many copies of.</summary>
    public List<string> Batches { get; set; } = [];

    protected override void OnActivated() => Rebuild();

    /// <summary>Turns decorations of a fixed yaw at once, so that the first frame shows them as they will stand.</summary>
    /// <returns>How many copies of the listed models are drawn.</returns>
    public int Rebuild()
    {
        foreach (var visual in Object.FindAllInChildren<MapVisual_SetRotationToFaceCamera>().Where(visual => visual.Enabled))
            visual.ApplyWorldYaw();
        return Object.FindAllInChildren<Model>().Count(model => model.Enabled && Batches.Contains(model.Recipe));
    }
}
