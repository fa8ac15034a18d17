using Velmoor.Engine.Ui;
using Velmoor.Game.Save;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Startup.Settings;

/// <summary>
/// Holds the game behind a warning while there is no network. The boot scene does without it: changes wait in the outbox, and the
/// player plays on.
/// </summary>
public sealed class PoorNetworkWarning : Component
{
    public required SceneObject Warning { get; init; }

    protected override void OnActivated() => SaveWatch.OnFirebaseConnectionValueChanged += CheckNetwork;

    protected override void OnDeactivated()
    {
        SaveWatch.OnFirebaseConnectionValueChanged -= CheckNetwork;
        UIPauseManager.ReleasePause(this);
    }

    public void CheckNetwork()
    {
        Warning.Active = SaveWatch.IsStalled || !HostedServices.Host.HasNetwork;
        if (Warning.Active)
            UIPauseManager.AcquirePause(this);
        else
            UIPauseManager.ReleasePause(this);
    }

    [Template("PoorNetworkWarning")]
    private static void Build(SceneObject root)
    {
        var warning = root.AddChild("Warning", new Box()).Object;
        var window = Kit.Window(warning, "Settings/NoNetwork_Title");
        window.Text("Settings/NoNetwork", style: Letters.Centered);
        window.Close.Object.Active = warning.Active = false;
        var view = root.Add(new PoorNetworkWarning { Warning = warning });
        window.Button("TryAgain", "Startup/TryAgain", Meaning.Go).OnClick.Wire(view.CheckNetwork);
    }
}
