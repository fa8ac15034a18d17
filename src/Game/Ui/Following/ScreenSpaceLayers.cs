namespace Velmoor.Game.Ui.Following;

/// <summary>The layers of what follows the world. A higher one lies above; all lie over the stick and under the HUD.</summary>
public static class ScreenSpaceLayers
{
    /// <summary>Names of drops and props.</summary>
    public const int Labels = 0;
    public const int Bars = 1;
    public const int Numbers = 2;

    /// <summary>The hero's health must stay readable in a crowd.</summary>
    public const int HeroBar = 3;

    /// <summary>Speech bubbles, and buttons in the world.</summary>
    public const int Prompts = 4;

    /// <summary>The arrow that shows the way: nothing may hide it.</summary>
    public const int Guide = 5;

    public const int Count = 6;
}
