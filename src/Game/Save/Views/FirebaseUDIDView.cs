using Velmoor.Engine.Ui;
using Velmoor.Game.Startup;

namespace Velmoor.Game.Save.Views;

/// <summary>Shows the account's id on its label, for a player to read out to support.</summary>
public sealed class FirebaseUDIDView : Component
{
    protected override void OnActivated() => Refresh();

    /// <summary>For when the save has moved to another id.</summary>
    public void Refresh() => Start(Show());

    private IEnumerator<Wait> Show()
    {
        while (HostedServices.Accounts.Current is null)
            yield return Wait.RealSeconds(0.1f);
        Get<Label>().Text = HostedServices.Accounts.Current.Id;
    }
}
