using Velmoor.Engine.Scenes;

namespace Velmoor.Engine.Drawing;

/// <summary>Gives an area its light and air while it is in play. The one that came last counts.</summary>
public sealed class Daylight : Component
{
    internal static readonly Mood Plain = new();

    [ThreadStatic] private static List<Daylight>? _inPlay;

    /// <summary>The mood of each <see cref="Drawing.Hour"/>.</summary>
    public required IReadOnlyList<Mood> Moods { get; init; }

    public Hour Hour { get; set; }

    public static Mood Current => _inPlay is { Count: > 0 } all ? all[^1].Moods[(int)all[^1].Hour] : Plain;

    protected override void OnActivated() => (_inPlay ??= []).Add(this);
    protected override void OnDeactivated() => _inPlay!.Remove(this);
}
