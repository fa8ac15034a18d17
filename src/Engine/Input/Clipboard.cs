namespace Velmoor.Engine.Input;

/// <summary>What the player copies and pastes. Without a window the game keeps it to itself.</summary>
public static class Clipboard
{
    [ThreadStatic] private static string? _text;
    [ThreadStatic] private static (Func<string?> Get, Action<string> Set)? _device;

    public static string Text
    {
        get => (_device is { } device ? device.Get() : _text) ?? "";
        set
        {
            _text = value;
            _device?.Set(value);
        }
    }

    /// <summary>Shares it with all programs of the machine.</summary>
    /// <param name="get">Gives null when there is no text, perhaps a picture.</param>
    internal static void Connect(Func<string?> get, Action<string> set) => _device = (get, set);
}
