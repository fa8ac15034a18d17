namespace Velmoor.Game.Ui;

/// <summary>How strongly a device shakes in the player's hand.</summary>
public enum HapticType
{
    None = 0,
    Light = 1,
    Medium = 2,
    Heavy = 3,
}
