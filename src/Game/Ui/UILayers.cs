namespace Velmoor.Game.Ui;

/// <summary>The layers of <see cref="UIController"/>, named after what they mostly hold. A higher one lies above.</summary>
public static class UILayers
{
    public const int BossBar = 4;
    public const int Hud = 5;

    /// <summary>What an area or its game mode shows: waves, the boss clock.</summary>
    public const int AreaHud = 7;

    public const int Screens = 8;

    /// <summary>What opens over a screen, such as an item's details, and the currency counters.</summary>
    public const int Details = 9;

    /// <summary>Dialogues, questions and the pause.</summary>
    public const int Prompts = 10;

    /// <summary>The splash screen, and confirmations of a prompt.</summary>
    public const int Splash = 11;

    /// <summary>What covers all screens: the world map, loading, announcements, the pointing hand.</summary>
    public const int Overlays = 12;

    /// <summary>Notices that come unasked, such as a reached mission or a daily reward.</summary>
    public const int Notices = 13;

    public const int Count = 14;
}
