namespace Velmoor.Game.Ui;

/// <summary>Lets a button say something: wire its click to <see cref="SendHint"/>.</summary>
public sealed class HintHandler : Component
{
    /// <summary>The key of a hint.</summary>
    public required string Message { get; set; }

    public void SendHint() => HintViewManager.PlayMessage(Message);
}
