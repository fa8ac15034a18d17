using Velmoor.Engine.Drawing.Effects;
using Velmoor.Game.Actors;

namespace Velmoor.Game.Heroes.Skills.Ricochet;

/// <summary>The line of light between two foes of a ricochet. It fades by itself, whatever becomes of the skill.</summary>
internal sealed class RicochetStreak : Component
{
    private const string Name = "RicochetTrailVFX";

    public required Trail Ribbon { get; init; }

    protected override void OnActivated() => Ribbon.IsEmitting = true;

    public static void Show(Vector3 start, Vector3 end, float width, float seconds)
    {
        // A ribbon is widest at its head, so it is drawn from the end back to the start.
        var streak = PoolingSystem.PlayEffect(Template.Named(Name), end, seconds).Get<RicochetStreak>();
        (streak.Ribbon.Width, streak.Ribbon.Seconds) = (width, seconds);
        streak.Start(streak.DrawTo(start));
    }

    private IEnumerator<Wait> DrawTo(Vector3 start)
    {
        yield return Wait.Frame;
        Transform.Position = start;
        yield return Wait.Frame;
        Ribbon.IsEmitting = false;
    }

    [Template(Name)]
    private static void Build(SceneObject root) =>
        root.Add(new RicochetStreak { Ribbon = root.Add(new Trail { Color = Color.Hex(0xFF5AB4), Adds = 0.1f }) });
}
