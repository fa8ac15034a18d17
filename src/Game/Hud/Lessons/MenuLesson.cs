using Velmoor.Engine.Ui;
using Velmoor.Game.Missions.Tutorial.Highlight;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Hud.Lessons;

/// <summary>Points at one button of the HUD. A press of the button ends it.</summary>
internal sealed class MenuLesson
{
    private const float InitialHighlightPadding = 480f;
    private const float HandTravel = 36f; // all on the button: above it the finger would point at the skills

    private readonly Button _button;
    private SharedButtonTutorialOverlay? _overlay;

    public bool IsDue { get; set; }

    /// <summary>Off leaves only the hand, below all screens.</summary>
    public bool BlocksGame { get; set; } = true;

    public bool BlocksBackNavigation { get; init; }

    /// <summary>In unscaled time.</summary>
    public float EarliestStartTime { get; set; }

    public bool IsShown => _overlay is not null;

    /// <summary>Its button is there to be pressed.</summary>
    public bool IsFitting => IsDue && _button.IsInteractable && Time.UnscaledNow >= EarliestStartTime;

    public MenuLesson(Button button)
    {
        _button = button;
        button.OnClick.Add(Stop);
    }

    public void Stop()
    {
        IsDue = false;
        Hide();
    }

    public void Show()
    {
        _overlay = SharedButtonTutorialOverlay.Create(BlocksGame ? UILayers.Overlays : UILayers.AreaHud);
        _overlay.SetBackgroundBlockerEnabled(BlocksGame);
        var hand = _overlay.Pointer;
        hand.Transform.LocalScale = new Vector3(BlocksGame ? 1f : 0.6f); // one that stays for minutes must hide nothing but the button
        (hand.AboveTargetMoveDistance, hand.PointerButtonGap) = BlocksGame ? (HandTravel, -HandTravel) : (18f, -72f);
        _overlay.BindToTarget(_button, TutorialPointerMode.AboveTarget, InitialHighlightPadding);
        UIController.SetBackNavigationBlocked(_overlay, BlocksBackNavigation); // the block goes with the overlay, and only with its own
    }

    public void Hide()
    {
        _overlay.OrNull()?.Object.Destroy();
        _overlay = null;
    }
}
