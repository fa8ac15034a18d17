using Velmoor.Engine.Sprites;
using Velmoor.Engine.Ui;

namespace Velmoor.Game.Missions.Views;

/// <summary>A streak of light that crosses a panel again and again, as long as it is in play.</summary>
public sealed class ReflectionSweep : UiComponent
{
    private const float CompletedReflectionDuration = 1.05f;
    private const float CompletedReflectionInterval = 1.25f;
    private const float CompletedReflectionAlpha = 0.6f;

    private float _startedAt;

    public required Image Streak { get; set; }

    protected override void OnActivated()
    {
        base.OnActivated();
        _startedAt = Time.UnscaledNow;
    }

    protected override void OnLateFrameUpdate()
    {
        var share = (Time.UnscaledNow - _startedAt) % (CompletedReflectionDuration + CompletedReflectionInterval) / CompletedReflectionDuration;
        Streak.Enabled = share < 1f;
        if (!Streak.Enabled)
            return;

        var start = Box.Size * new Vector2(0.75f, -0.75f);
        Streak.Box.SizeDelta = new Vector2(Box.Width * 1.6f, MathF.Max(Box.Height * 0.9f, 26f));
        Streak.Box.AnchoredPosition = Vector2.Lerp(start, -start, Curves.SmoothStep(share));
    }

    internal static void Add(SceneObject panel, float cornerRadius)
    {
        var window = panel.AddChild("Reflection", new Mask { Shape = new PanelSprite(cornerRadius) }).Object;
        var streak = window.AddChild("CompletedReflectionSweep", new Image
        {
            Sprite = Sprite.Glow,
            Color = Color.White.WithAlpha(CompletedReflectionAlpha),
            CatchesPointer = false,
        }).Sized(0f, 0f);
        streak.Transform.LocalRotation = Angle.Around(Vector3.UnitZ, 45f);
        window.Add(new ReflectionSweep { Streak = streak });
    }
}
