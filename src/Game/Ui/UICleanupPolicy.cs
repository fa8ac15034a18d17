namespace Velmoor.Game.Ui;

/// <summary>How much memory a screen gives back once it is closed. Each does more than the one before.</summary>
public enum UICleanupPolicy
{
    None = 0,

    /// <summary>Collects garbage.</summary>
    Light = 1,

    /// <summary>First lets go of content that nothing uses.</summary>
    Heavy = 2,

    /// <summary>The screen judges by its own size.</summary>
    Auto = 3,
}
