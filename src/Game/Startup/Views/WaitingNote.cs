using Velmoor.Engine.Ui;
using Velmoor.Game.Data;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Startup.Views;

/// <summary>Tells who has waited for some seconds what the game waits for.</summary>
public sealed class WaitingNote : Component
{
    private const float PatienceSeconds = 3f;

    private float _dueAt;

    public required Label Text { get; init; }

    protected override void OnActivated() => Restart();

    protected override void OnFrameUpdate()
    {
        if (Time.UnscaledNow < _dueAt || !GameDataManager.IsInitialized) // before that the game reads its own files
            return;

        _dueAt = float.PositiveInfinity;
        LocalizedText.Write(Text, HostedServices.Host.IsInsideGame ? "Startup/OpeningAccount" : "Startup/WaitingForServer");
    }

    /// <summary>Something has moved on.</summary>
    public void Restart()
    {
        _dueAt = Time.UnscaledNow + PatienceSeconds;
        LocalizedText.Write(Text, "");
    }
}
