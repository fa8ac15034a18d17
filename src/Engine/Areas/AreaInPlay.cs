using Velmoor.Engine.Drawing;
using Velmoor.Engine.Scenes;

namespace Velmoor.Engine.Areas;

/// <summary>The area that is played just now, for those who need to know what it is like there.</summary>
public sealed class AreaInPlay : Component
{
    [ThreadStatic] private static AreaInPlay? _current;

    private readonly AreaPlan _plan;

    internal AreaInPlay(AreaPlan plan) => _plan = plan;

    /// <summary>The piece that belongs to the land, such as "music/Town"; empty between two areas.</summary>
    public static string Music => _current?._plan.Land.Music ?? "";

    /// <inheritdoc cref="AreaPlan.Relief"/>
    internal static Relief? Relief => _current?._plan.Relief;

    /// <summary>How high flat things are drawn there.</summary>
    internal static float ReliefAt(Vector3 place) => Relief?.HeightAt(place.XZ()) ?? 0f;

    /// <summary>Null between two areas.</summary>
    internal static Terrain? Terrain => _current?._plan.Terrain;

    /// <summary>What somebody stands on.</summary>
    public static Grain GrainAt(Vector3 place) => _current?._plan.Painter.GrainAt(place.XZ()) ?? Grain.None;

    protected override void OnActivated() => _current = this;

    protected override void OnDeactivated()
    {
        if (_current == this) // the next area may have come before this one goes
            _current = null;
    }
}
