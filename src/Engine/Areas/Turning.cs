using Velmoor.Engine.Scenes;
using Velmoor.Engine.Timing;

namespace Velmoor.Engine.Areas;

/// <summary>Turns all the time, as the sails of a mill do.</summary>
public sealed class Turning : Component
{
    /// <summary>Around each of its own axes.</summary>
    public Vector3 DegreesASecond { get; set; }

    protected override void OnFrameUpdate() => Transform.LocalRotation *= Angle.Rotation(DegreesASecond * Time.Delta);
}
