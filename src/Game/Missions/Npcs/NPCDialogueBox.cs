using Velmoor.Engine.Ui;
using Velmoor.Game.Hud;
using Velmoor.Game.Levels;
using Velmoor.Game.Missions.Tutorial.Dialogue;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Following;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Missions.Npcs;

/// <summary>The bubble in which somebody's words appear letter by letter.</summary>
public sealed class NPCDialogueBox : ScreenSpaceUIElement
{
    private const float Width = 480f;
    private const float SecondsToFade = 0.2f;
    private const float SecondsBetweenSpeakers = 1.2f; // a few can speak before the first of them begins anew
    private const float Stride = 60f; // units a frame; farther off it fades and comes again, or it would jump
    private const float Breadth = 0.85f; // of a person, as a share of the height

    private Routine? _typing;
    private float _begunAt = float.NegativeInfinity;
    private Vector2? _corner; // of the bubble, from the speaker's head; null until it has found its place

    public required SceneObject Bubble { get; set; }
    public required Box Tail { get; set; }
    public required Label DialogueText { get; set; }

    internal override int Turn => IsNearestToHero() ? ScreenSpaceTurns.NearestSpeaker : ScreenSpaceTurns.Speakers;

    /// <summary>Seconds for each character.</summary>
    public float TypingSpeed { get; set; } = 0.05f;

    public void BindMessage(string? message)
    {
        _typing?.Stop();
        _corner = null;
        DialogueText.Text = message ?? "";
        Bubble.Active = false;
        if (DialogueText.Text.Length > 0)
            _typing = Start(Type());
    }

    public override void RefreshScreenPosition(ScreenSpaceUIReferences references)
    {
        base.RefreshScreenPosition(references);
        if (!Bubble.Active)
            return;

        var place = FindPlace(references);
        if (place is { } free)
            Put(free);
        var group = Get<CanvasGroup>();
        var step = Time.UnscaledDelta / SecondsToFade;
        group.Alpha = Math.Clamp(group.Alpha + (place is null ? -step : step), 0f, 1f);
        if (group.Alpha == 0f)
            _corner = null;
    }

    internal override Rect WordsIn(Box window) => Bubble.Active && Get<CanvasGroup>().Alpha > 0f ? Box.Of(Bubble).RectIn(window) : default;

    /// <summary>Null while it must fade: there is no room beside the speaker, or only far from where it was.</summary>
    private SpeechPlace? FindPlace(ScreenSpaceUIReferences references)
    {
        var head = Transform.LocalPosition.AsVector2();
        var window = references.MainCanvas.Rect;
        if (TargetPosition() is not { } ground || references.Locate(ground) is not { } feet || !window.Contains(head)
            || Scene.InPlay<TutorialPanel>().Count > 0 // half a word would freeze there
            || QuietMoment.IsHunted() // he has other things to look at
            || FreePlace.FindObstacle(Rect.Around(head, Vector2.One), FreePlace.ListHud(references)) is not null) // a button would seem to speak
        {
            return null;
        }

        var aside = Breadth / 2f * (head.Y - feet.Y);
        var speaker = Rect.Between(head.X - aside, feet.Y, head.X + aside, head.Y);
        var place = SpeechPlace.Find(speaker, Box.Of(Bubble).Size, window, FreePlace.ListTaken(this, references), head + _corner);
        return place is { } found && Vector2.Distance(found.Bubble.Corner, head + _corner ?? found.Bubble.Corner) > Stride ? null : place;
    }

    private void Put(SpeechPlace place)
    {
        var head = Transform.LocalPosition.AsVector2();
        var foot = place.Bubble.Corner + Vector2.UnitX * place.Bubble.Width / 2f;
        _corner = place.Bubble.Corner - head;
        Box.Of(Bubble).AnchoredPosition = foot - head;
        Tail.AnchoredPosition = place.Tail - foot;
    }

    /// <summary>The hero stands in the middle of the window.</summary>
    private bool IsNearestToHero()
    {
        var boxes = Scene.InPlay<NPCDialogueBox>();
        for (var i = 0; i < boxes.Count; i++)
        {
            if (boxes[i].Bubble.Active && boxes[i].Transform.LocalPosition.LengthSquared() < Transform.LocalPosition.LengthSquared())
                return false;
        }

        return true;
    }

    /// <summary>Neighbours in the same picture begin one after the other. Nobody waits for those outside: a town is large.</summary>
    private bool MustWait()
    {
        if (Get<CanvasGroup>().Alpha == 0f)
            return false;

        var boxes = Scene.InPlay<NPCDialogueBox>();
        for (var i = 0; i < boxes.Count; i++)
        {
            if (Time.Now < boxes[i]._begunAt + SecondsBetweenSpeakers && boxes[i].Get<CanvasGroup>().Alpha > 0f)
                return true;
        }

        return false;
    }

    private IEnumerator<Wait> Type()
    {
        while (MustWait())
            yield return Wait.Frame;

        var start = _begunAt = Time.Now;
        for (var length = 1; length <= DialogueText.Text.Length; length++)
        {
            while (Time.Now < start + length * TypingSpeed) // also before the first, or it would stand alone in a paused game
                yield return Wait.Frame;
            DialogueText.ShownCharacters = length;
            Bubble.Active = true;
        }
    }

    [Template(nameof(NPCDialogueBox))]
    private static void Build(SceneObject root)
    {
        root.Add(new CanvasGroup { BlocksPointer = false }).Sized(0f, 0f);
        var look = Palette.Panel with { Edge = Palette.Paper.Edge, HasShine = false };
        var bubble = root.AddChild("Bubble", new ColumnLayout()).Sized(width: Width).At(Spot.Bottom).Object;
        var tail = bubble.AddChild("Tail", new Panel { Look = look with { Radius = 5f } }).Sized(34f, 34f).At(Spot.Bottom, 0f, -20f);
        tail.Box.Pivot = new Vector2(0.5f);
        tail.Box.AnchoredPosition = Vector2.Zero;
        tail.Transform.LocalRotation = Angle.Around(Vector3.UnitZ, 45f);
        var text = Kit.In(bubble).Panel("Paper", look, padding: 18f).Text("", style: Letters.Centered with { Size = 36f });
        root.Add(new NPCDialogueBox { UiLayer = ScreenSpaceLayers.Prompts, Bubble = bubble, Tail = tail.Box, DialogueText = text });
    }
}
