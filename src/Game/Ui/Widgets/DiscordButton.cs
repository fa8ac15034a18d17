using Velmoor.Engine.Ui;
using Velmoor.Game.Startup;

namespace Velmoor.Game.Ui.Widgets;

/// <summary>Lets the button of its object open the page of the game's community. Without an address it hides.</summary>
public sealed class DiscordButton : Component
{
    public string Link { get; set; } = Links.Current.Community;

    protected override void OnStarted()
    {
        Get<Button>().OnClick.Add(OpenPage);
        Object.Active = Link.Length > 0;
    }

    private void OpenPage() => App.OpenAddress(Link);
}
