/*
 * Moves a camera back along its view until all collected corner points lie inside the picture.
 * Show adds four points for a thing and StepBack reads them, so Show must have run at least once:
 * Aggregate throws on an empty list.
 */
using Velmoor.Engine.Drawing;
using Velmoor.Engine.Drawing.Cameras;
using Velmoor.Engine.Drawing.Models;

namespace Velmoor.Game.DevTools.Galleries;

/// <summary>A camera that steps back until everything it shows is in the picture.</summary>
internal sealed class Framing(SceneObject place)
{
    private const float Margin = 0.03f;
    private static readonly Mood Clear = new() { HazeStrength = 0f };

    private readonly Camera _camera = place.Add(new Camera { FieldOfView = 24f, Mood = Clear });
    private readonly List<Vector3> _corners = [];

    public float Aspect => _camera.Aspect;

    public void Show(Vector3 at, ModelPlan plan)
    {
        var width = MathF.Min(plan.Reach, plan.Height * 0.6f); // a lance may point out of the picture
        foreach (var side in new[] { -width, width })
        {
            _corners.Add(at + new Vector3(side, 0f, -width * 0.5f));
            _corners.Add(at + new Vector3(side, plan.Height, 0f));
        }
    }

    public void StepBack()
    {
        var low = _corners.Aggregate(Vector3.Min);
        var high = _corners.Aggregate(Vector3.Max);
        place.Transform.LocalAngles = new Vector3(28f, 0f, 0f);
        // Tries distances in steps of 0.1 and stops at the first that fits; if none does, the
        // camera stays at the last one tried.
        for (var distance = 2f; distance < 80f; distance += 0.1f)
        {
            place.Transform.LocalPosition = (low + high) * 0.5f - place.Transform.Forward * distance;
            var view = _camera.View;
            var seen = _corners.Select(view.WorldToViewport).ToArray();
            // With the highest point at 0.9 and the lowest at 0.3 the middle is 0.6, so the lift
            // is 0.1 of the picture's height, which the next line turns into a distance.
            var lift = (seen.Max(at => at.Y) + seen.Min(at => at.Y)) * 0.5f - 0.5f;
            place.Transform.LocalPosition += place.Transform.Up * (lift / view.ShareOfHeight((low + high) * 0.5f, 1f));
            // The camera has just moved, so the view is taken again before the test.
            view = _camera.View;
            if (_corners.All(corner => IsInside(view.WorldToViewport(corner))))
                return;
        }
    }

    private static bool IsInside(Vector3 seen) =>
        seen is { X: > Margin and < 1f - Margin, Y: > Margin and < 1f - Margin, Z: > 0f };
}
