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

    private static string Term => HostedServices.Host.IsInsideGame ? "Startup/OpeningAccount" : "Startup/WaitingForServer";

    protected override void OnActivated() => Restart();

    protected override void OnFrameUpdate()
    {
        if (Time.UnscaledNow < _dueAt || !GameDataManager.IsInitialized) // before that the game reads its own files
            return;

        _dueAt = float.PositiveInfinity;
        LocalizedText.Write(Text, Term);
    }

    /// <summary>The same in a short message, where nothing covers the screen.</summary>
    public static async Task TellOfAsync(Task wait)
    {
        if (!await wait.EndsWithin(PatienceSeconds))
            HintViewManager.PlayRawMessage(Translate.T(Term), displayDurationSeconds: 5f);
    }

    /// <summary>Something has moved on.</summary>
    public void Restart()
    {
        _dueAt = Time.UnscaledNow + PatienceSeconds;
        LocalizedText.Write(Text, "");
    }
}
