using Velmoor.Engine.Text;
using Velmoor.Engine.Ui;
using Velmoor.Game.Startup.Records;

namespace Velmoor.Game.Startup.Profile;

/// <summary>Keeps the player's name on its label.</summary>
public sealed class PlayerNameText : Component
{
    public string LoadingText { get; set; } = "Loading...";

    protected override void OnActivated()
    {
        PlayerSaveData.OnSaveDataChanged += RefreshView;
        RefreshView();
    }

    protected override void OnDeactivated() => PlayerSaveData.OnSaveDataChanged -= RefreshView;

    /// <summary>Makes a label show the name, on one line and as it was written: tags in it do nothing.</summary>
    public static void Show(Label label)
    {
        label.Style = label.Style with { RichText = false, Wrap = false, Overflow = TextOverflow.Ellipsis };
        label.Object.Add<PlayerNameText>();
    }

    private void RefreshView() => Get<Label>().Text = PlayerSaveData.GetPlayerSaveData()?.playerName ?? LoadingText;
}
