using Velmoor.Engine.Input;
using Velmoor.Engine.Tweens;
using Velmoor.Engine.Ui;
using Velmoor.Game.Hud;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Missions.Tutorial;

/// <summary>A hand that pushes a stick around, and the other ways to walk in words.</summary>
public sealed class DragToMoveHint : Component
{
    private const float LoopSeconds = 3f;
    private const float FadeSeconds = 0.3f;
    private static readonly Vector2 Swing = new(100f, 45f);

    private bool _isLeaving;

    public required Box Knob { get; set; }
    public required CanvasGroup Group { get; set; }

    protected override void OnActivated()
    {
        Tween.Value(0f, 1f, FadeSeconds, SetAlpha).Unscaled().On(this);
        Tween.Value(0f, MathF.Tau, LoopSeconds, PushKnob).With(Ease.Linear).Repeat(-1).Unscaled().On(this);
    }

    protected override void OnFrameUpdate()
    {
        if (_isLeaving && UIController.IsStageGiven) // the clock stands still, and it would lie across the words
            Object.Destroy();
    }

    /// <summary>Fades, and is gone after so much game time, or when somebody speaks.</summary>
    public void Leave(float seconds)
    {
        _isLeaving = true;
        Tween.Value(1f, 0f, FadeSeconds, SetAlpha).After(seconds - FadeSeconds).On(this).OnEnd(Object.Destroy);
    }

    private void SetAlpha(float alpha) => Group.Alpha = alpha;

    private void PushKnob(float angle) => Knob.AnchoredPosition = Swing * new Vector2(MathF.Sin(angle), MathF.Sin(2f * angle));

    [Template("Tutorial_DragToMove")]
    private static void Build(SceneObject root)
    {
        var group = root.Add(new CanvasGroup { BlocksPointer = false });
        var aside = new HudLayout(Upright: new(Spot.Bottom, -345f, 370f), Wide: new(Spot.Bottom, -690f, 130f)); // off the ferryman's words
        var ring = aside.Put(root.AddChild("Ring", new Panel { Look = Palette.StickRing }).Sized(330f, 330f));
        var knob = ring.Object.AddChild("Knob", new Panel { Look = Palette.Knob with { Radius = 60f } }).Sized(120f, 120f);
        Kit.Icon(knob.Object, "Hand", "PointingHand", 190f).Box.AnchoredPosition = new Vector2(63f, -68f);

        var note = root.AddChild("Note", new Panel { Look = Palette.Toast }).Sized(width: 1000f).At(Spot.Bottom, 0f, 130f);
        note.Object.Add(new ColumnLayout { Padding = new Margins(30f, 24f), Spacing = 6f });
        Kit.Label(note.Object, "Text", "Tutorial/DragToMove", Letters.Title with { Size = 50f }, Palette.Cream, outline: 4f);
        Kit.Label(note.Object, "OtherWays", Translate.T("Tutorial/OtherWaysToMove", KeyLetters.On("WASD")), Letters.Centered with { Size = 40f }, Palette.Gold);
        root.Add(new DragToMoveHint { Knob = knob.Box, Group = group });
    }
}
