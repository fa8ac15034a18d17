using Velmoor.Engine.Scenes;

namespace Velmoor.Engine.Drawing;

/// <summary>Gives an area its light and air while it is in play. The one that came last counts.</summary>
public sealed class Daylight : Component
{
    private static readonly Mood Plain = new();

    [ThreadStatic] private static List<Daylight>? _inPlay;

    public Mood Mood { get; set; } = Plain;

    public static Mood Current => _inPlay is { Count: > 0 } all ? all[^1].Mood : Plain;

    protected override void OnActivated() => (_inPlay ??= []).Add(this);
    protected override void OnDeactivated() => _inPlay!.Remove(this);
}
