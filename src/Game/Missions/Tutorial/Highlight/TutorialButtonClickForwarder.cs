using Velmoor.Engine.Input;
using Velmoor.Engine.Sound;
using Velmoor.Engine.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Missions.Tutorial.Highlight;

/// <summary>Passes a click on the overlay to the button below it.</summary>
public sealed class TutorialButtonClickForwarder : Component
{
    private Button? _targetButton;

    protected override void OnFrameUpdate()
    {
        if (Controls.WasConfirmPressed)
            Forward();
    }

    protected override void OnPointerClick(PointerEvent pointer)
    {
        if (pointer.Button == 0)
            Forward();
    }

    public void Bind(Button destinationButton) => _targetButton = destinationButton;

    private void Forward()
    {
        if (_targetButton.OrNull() is { IsInteractable: true } button)
            Press(button);
    }

    /// <summary>Clicks a button without a finger on it.</summary>
    internal static void Press(Button button)
    {
        if (button is TapButton tapped)
            Audio.Play(tapped.Sound);
        button.Click();
    }
}
