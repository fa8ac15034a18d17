using Velmoor.Engine.Input;
using Velmoor.Engine.Ui;

namespace Velmoor.Game.Ui.Widgets;

/// <summary>Makes a button copy a text, such as the player's id.</summary>
public sealed class CopyTextToClip : Component
{
    public required Label Text { get; set; }
    public required Button Button { get; set; }

    protected override void OnStarted() => Button.OnClick.Add(CopyToClip);

    public void CopyToClip()
    {
        HintViewManager.PlayMessage("COPIED_TO_CLIPBOARD");
        Clipboard.Text = Text.Text;
    }
}
