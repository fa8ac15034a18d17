namespace Velmoor.Game.Ui.Following;

/// <summary>In which order all that follows the world takes its place in a frame. Whoever comes later keeps off the words of those before.</summary>
internal static class ScreenSpaceTurns
{
    /// <summary>The hero's bar, and what may be covered.</summary>
    public const int Fixed = 0;

    /// <summary>Names, prices and buttons of things.</summary>
    public const int Labels = 1;

    /// <summary>The arrow over a goal. The one that leads there waits for it.</summary>
    public const int Goal = 2;

    public const int Guide = 3;
    public const int NearestSpeaker = 4;
    public const int Speakers = 5;

    /// <summary>The bars of foes, of which only the gold gives way.</summary>
    public const int Foes = 6;

    public const int Drops = 7;
    public const int Count = 8;
}
