namespace Velmoor.Game.Ui;

/// <summary>What closed a screen.</summary>
public enum UICloseSource
{
    /// <summary>The back key, or a button that acts like it.</summary>
    BackNavigation = 0,

    /// <summary>Code that closed just this one.</summary>
    Direct = 1,
}
