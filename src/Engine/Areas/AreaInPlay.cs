using Velmoor.Engine.Drawing;
using Velmoor.Engine.Scenes;

namespace Velmoor.Engine.Areas;

/// <summary>The area that is played just now, for those who need to know what it is like there.</summary>
public sealed class AreaInPlay : Component
{
    [ThreadStatic] private static AreaInPlay? _current;

    private readonly AreaPlan _plan;
    private readonly (Vector2 Place, float Height)[] _heights = new (Vector2, float)[1024]; // a fight asks often for the same places

    internal AreaInPlay(AreaPlan plan)
    {
        _plan = plan;
        Array.Fill(_heights, (new Vector2(float.NaN), 0f));
    }

    /// <summary>The piece that belongs to the land, such as "music/Town"; empty between two areas.</summary>
    public static string Music => _current?._plan.Land.Music ?? "";

    /// <inheritdoc cref="AreaPlan.Relief"/>
    internal static Relief? Relief => _current?._plan.Relief;

    internal static AreaInPlay? Current => _current;
    internal bool HasSlopes => !_plan.Terrain.AreWaysLevel;

    /// <summary>What somebody stands on.</summary>
    public static Grain GrainAt(Vector3 place) => _current?._plan.Painter.GrainAt(place.XZ()) ?? Grain.None;

    /// <summary>The height at which people walk.</summary>
    internal float HeightAt(Vector2 place)
    {
        if (!HasSlopes)
            return 0f;
        ref var known = ref _heights[(uint)place.GetHashCode() % _heights.Length];
        if (known.Place != place)
            known = (place, _plan.Terrain.WalkHeight(place));
        return known.Height;
    }

    protected override void OnActivated() => _current = this;

    protected override void OnDeactivated()
    {
        if (_current == this) // the next area may have come before this one goes
            _current = null;
    }
}
