using Velmoor.Engine.Scenes;

namespace Velmoor.Engine.Drawing;

/// <summary>
/// For what follows a body without hanging on it: it is drawn as that body's own. So the hero, whom nothing that floats covers, still
/// wears his flames before him.
/// </summary>
public sealed class PartOf : Component
{
    public required SceneObject Whole { get; init; }

    /// <summary>Whether a thing hangs on somebody, or follows them.</summary>
    internal static bool IsOn(SceneObject? whole, SceneObject thing) => whole is not null
        && (thing.IsWithin(whole) || thing.FindInParents<PartOf>()?.Whole.IsWithin(whole) == true);
}
