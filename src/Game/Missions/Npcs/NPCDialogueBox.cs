using Velmoor.Engine.Ui;
using Velmoor.Game.Hud;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Following;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Missions.Npcs;

/// <summary>The bubble in which somebody's words appear letter by letter.</summary>
public sealed class NPCDialogueBox : ScreenSpaceUIElement
{
    private const float TailHeight = 24f;
    private const float LongestShift = 120f;
    private const float FadeDistance = 30f;

    private Routine? _typing;

    public required SceneObject Bubble { get; set; }
    public required Label DialogueText { get; set; }

    /// <summary>Seconds for each character.</summary>
    public float TypingSpeed { get; set; } = 0.05f;

    public void BindMessage(string? message)
    {
        _typing?.Stop();
        DialogueText.Text = "";
        Bubble.Active = false;
        if (!string.IsNullOrEmpty(message))
            _typing = Start(Type(message));
    }

    /// <summary>The bubble never lies under the HUD's top rows: it gives way a little, and then fades.</summary>
    public override void RefreshScreenPosition(ScreenSpaceUIReferences references)
    {
        base.RefreshScreenPosition(references);
        if (!Bubble.Active)
            return;

        var place = Transform.LocalPosition;
        var overlap = place.Y + TailHeight + Box.Of(Bubble).Height - (references.MainCanvas.Height / 2f - HudLayout.TopRowsHeight);
        Transform.LocalPosition = place with { Y = place.Y - Math.Clamp(overlap, 0f, LongestShift) };
        Get<CanvasGroup>().Alpha = 1f - Math.Clamp((overlap - LongestShift) / FadeDistance, 0f, 1f);
    }

    private IEnumerator<Wait> Type(string message)
    {
        for (var length = 1; length <= message.Length; length++)
        {
            yield return Wait.Seconds(TypingSpeed); // first, so that no lone letter stands in a paused game
            DialogueText.Text = message[..length];
            Bubble.Active = true;
        }
    }

    [Template(nameof(NPCDialogueBox))]
    private static void Build(SceneObject root)
    {
        root.Add(new CanvasGroup { BlocksPointer = false }).Sized(0f, 0f);
        var look = Palette.Panel with { Edge = Palette.Paper.Edge, HasShine = false };
        var bubble = root.AddChild("Bubble", new ColumnLayout()).Sized(width: 480f).At(Spot.Bottom, 0f, TailHeight).Object;
        var tail = bubble.AddChild("Tail", new Panel { Look = look with { Radius = 5f } }).Sized(34f, 34f).At(Spot.Bottom, 0f, -20f);
        tail.Box.Pivot = new Vector2(0.5f);
        tail.Box.AnchoredPosition = Vector2.Zero;
        tail.Transform.LocalRotation = Angle.Around(Vector3.UnitZ, 45f);
        var text = Kit.In(bubble).Panel("Paper", look, padding: 18f).Text("", style: Letters.Centered with { Size = 36f });
        root.Add(new NPCDialogueBox { UiLayer = ScreenSpaceLayers.Prompts, Bubble = bubble, DialogueText = text });
    }
}
