using Velmoor.Engine.Ui;
using Velmoor.Game.Hud;
using Velmoor.Game.Missions.Tutorial.Dialogue;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Following;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Missions.Npcs;

/// <summary>The bubble in which somebody's words appear letter by letter.</summary>
public sealed class NPCDialogueBox : ScreenSpaceUIElement
{
    private const float TailHeight = 24f;
    private const float Width = 480f;
    private const float Corner = 42f; // the tail keeps off it
    private const float SlideDistance = 75f;
    private const float FadeDistance = 30f;
    private const float FarthestUp = 150f; // or down
    private const float FarthestAside = 210f; // farther off it would be somebody else's
    private const float AsideSpeed = 1500f; // units a second, or it would jump when another side becomes nearer
    private const float SecondsToFade = 0.2f;
    private const float SecondsBetweenSpeakers = 1.2f; // a few can speak before the first of them begins anew
    private const float Leeway = 30f; // so that a hero at the limit does not make it jump to and fro

    // As shares of the window's height, which is what the camera goes by.
    private const float HeadRadius = 0.04f;
    private const float PersonHeight = 0.096f;

    private Routine? _typing;
    private float _begunAt = float.NegativeInfinity;
    private bool _hangsBelow;
    private Vector2 _aside;
    private float _side; // 1 is right of the head, -1 left

    public required SceneObject Bubble { get; set; }
    public required Box Tail { get; set; }
    public required Label DialogueText { get; set; }

    internal override int Turn => IsNearestToHero() ? ScreenSpaceTurns.NearestSpeaker : ScreenSpaceTurns.Speakers;

    /// <summary>Seconds for each character.</summary>
    public float TypingSpeed { get; set; } = 0.05f;

    public void BindMessage(string? message)
    {
        _typing?.Stop();
        DialogueText.Text = message ?? "";
        Bubble.Active = false;
        if (DialogueText.Text.Length > 0)
            _typing = Start(Type());
    }

    /// <summary>The bubble stays in the window, and hangs below a speaker over whose head it would cover the hero.</summary>
    public override void RefreshScreenPosition(ScreenSpaceUIReferences references)
    {
        base.RefreshScreenPosition(references);
        if (!Bubble.Active)
            return;

        var head = Transform.LocalPosition.AsVector2();
        var window = references.MainCanvas.Size;
        var room = window.X / 2f - Width / 2f;
        var intoWindow = Math.Clamp(Math.Clamp(head.X, -room, room) - head.X, Corner - Width / 2f, Width / 2f - Corner);
        var drop = MathF.Max(0f, head.Y + TailHeight + Box.Of(Bubble).Height - (window.Y / 2f - HudLayout.TopRowsHeight));

        _hangsBelow = BeforeHero(window.Y).Grow(_hangsBelow ? Leeway : 0f).Contains(head with { X = head.X + intoWindow });
        if (_hangsBelow)
            PlaceBelowFeet(intoWindow, PersonHeight * window.Y);
        else
            PlaceAtHead(intoWindow, drop, window);
        var isCovered = !KeepClear(references) || Scene.InPlay<TutorialPanel>().Count > 0 // half a word would freeze there
            || FreePlace.FindHudOver(Rect.Around(head, Vector2.One), references) is not null; // a button would seem to speak

        var tooLow = IsNearestToHero() ? head.Y - window.Y / 2f : drop; // a farther one would slide onto the nearest
        var outside = MathF.Abs(head.X) - window.X / 2f;
        var alpha = isCovered ? 0f : 1f - Math.Clamp(MathF.Max(tooLow, outside) / FadeDistance, 0f, 1f);
        var group = Get<CanvasGroup>();
        group.Alpha += Math.Clamp(alpha - group.Alpha, -Time.UnscaledDelta / SecondsToFade, Time.UnscaledDelta / SecondsToFade);
    }

    internal override Rect WordsIn(Box window) => Bubble.Active && Get<CanvasGroup>().Alpha > 0f ? Box.Of(Bubble).RectIn(window) : default;

    /// <summary>Over a head in here a bubble would cover the hero or his bar. He stands in the middle of the window.</summary>
    private static Rect BeforeHero(float height) =>
        Rect.Between(-Width / 2f - 0.09f * height, -0.09f * height, Width / 2f + 0.07f * height, 0.1f * height);

    private void PlaceBelowFeet(float shift, float personHeight)
    {
        var bubble = Box.Of(Bubble);
        bubble.AnchoredPosition = new Vector2(shift, -personHeight - TailHeight - bubble.Height);
        Tail.AnchoredPosition = new Vector2(-shift, bubble.Height);
    }

    /// <summary>Where the HUD's top rows leave no room above a head, it slides down beside it.</summary>
    private void PlaceAtHead(float intoWindow, float drop, Vector2 window)
    {
        var headX = Transform.LocalPosition.X;
        if (drop == 0f || _side == 0f || headX * _side > window.X / 2f - Width)
            _side = headX > 0f ? -1f : 1f; // kept while there is room, or it would jump to and fro over the hero

        var bubble = Box.Of(Bubble);
        var shift = float.Lerp(intoWindow, _side * (Width / 2f + HeadRadius * window.Y), MathF.Min(1f, drop / SlideDistance));
        bubble.AnchoredPosition = new Vector2(shift, TailHeight - drop);
        Tail.AnchoredPosition = MathF.Abs(shift) > Width / 2f
            ? new Vector2(-_side * Width / 2f, MathF.Max(Corner, MathF.Min(drop - TailHeight, bubble.Height - Corner)))
            : new Vector2(Math.Clamp(-shift, Corner - Width / 2f, Width / 2f - Corner), 0f);
    }

    /// <summary>Steps out from below the HUD and off other words. The tail stays as near to the speaker as it can.</summary>
    /// <returns>False where there is no room near the speaker.</returns>
    private bool KeepClear(ScreenSpaceUIReferences references)
    {
        var (bubble, tail) = (Box.Of(Bubble), Tail.AnchoredPosition);
        if (FreePlace.FindWay(this, bubble.RectIn(references.MainCanvas), references) is not { Y: > -FarthestUp and < FarthestUp } aside
            || MathF.Abs(bubble.AnchoredPosition.X + aside.X) > Width / 2f + FarthestAside)
        {
            return false;
        }

        var way = aside - _aside;
        _aside = Get<CanvasGroup>().Alpha == 0f ? aside : _aside + way.Normalized() * MathF.Min(way.Length(), AsideSpeed * Time.Delta);
        bubble.AnchoredPosition += _aside;
        if (MathF.Abs(tail.X) < Width / 2f)
            Tail.AnchoredPosition = tail with { X = Math.Clamp(tail.X - _aside.X, Corner - Width / 2f, Width / 2f - Corner) };
        return true;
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
        var bubble = root.AddChild("Bubble", new ColumnLayout()).Sized(width: Width).At(Spot.Bottom, 0f, TailHeight).Object;
        var tail = bubble.AddChild("Tail", new Panel { Look = look with { Radius = 5f } }).Sized(34f, 34f).At(Spot.Bottom, 0f, -20f);
        tail.Box.Pivot = new Vector2(0.5f);
        tail.Box.AnchoredPosition = Vector2.Zero;
        tail.Transform.LocalRotation = Angle.Around(Vector3.UnitZ, 45f);
        var text = Kit.In(bubble).Panel("Paper", look, padding: 18f).Text("", style: Letters.Centered with { Size = 36f });
        root.Add(new NPCDialogueBox { UiLayer = ScreenSpaceLayers.Prompts, Bubble = bubble, Tail = tail.Box, DialogueText = text });
    }
}
