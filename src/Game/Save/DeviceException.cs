using Velmoor.Game.Ui;

namespace Velmoor.Game.Save;

/// <summary>Something on this device keeps the account closed. The message is for the player.</summary>
public sealed class DeviceException(string supportCode, string term, params ReadOnlySpan<object?> arguments) : Exception(Translate.T(term, arguments))
{
    public string SupportCode => supportCode;
}
