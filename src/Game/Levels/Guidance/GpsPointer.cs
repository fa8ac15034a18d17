using Velmoor.Engine.Sprites;
using Velmoor.Engine.Ui;
using Velmoor.Game.Hud;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Following;

namespace Velmoor.Game.Levels.Guidance;

/// <summary>The arrow that circles the hero on the screen. It sways toward its goal, and may shine. To what heals it brings a heart.</summary>
public sealed class GpsPointer : ScreenSpaceUIElement
{
    private const float Radius = 285f; // units of the interface: clear of the bar over the hero
    private const float Side = 102f;
    private const float WaveAmplitude = 9f;
    private const float WaveFrequency = 1f;
    private const float ShineFrequency = 1.25f;
    private const float ShineStrength = 0.65f;
    private const float TurnSpeed = 540f; // degrees a second, where the way bends
    private const float FarthestOut = 450f; // to pass by words
    private const float StepOut = 15f;
    private const float OutSpeed = 1200f; // units a second
    private static readonly Color Gold = Color.Hex(0xFFC93C);

    private float _shownSince;
    private bool _hasTurn;
    private Vector3 _goal;
    private float _radius;
    private float _out;

    internal override int Turn => ScreenSpaceTurns.Guide;

    public required Image Arrow { get; init; }
    public required Image Glow { get; init; }
    public required Image Heart { get; init; }
    public bool Shines { get; set; }

    protected override void OnActivated()
    {
        base.OnActivated();
        _shownSince = Time.Now;
        _hasTurn = false;
        _out = 0f;
    }

    /// <param name="goal">The next bend of the way, in the world.</param>
    public void Point(Transform hero, Vector3 goal)
    {
        if (Target != hero)
            SetTarget(hero);
        _goal = goal;
    }

    public override void RefreshScreenPosition(ScreenSpaceUIReferences references)
    {
        if (references.MainCam is not { } camera || TargetPosition() is not { } from)
            return;

        var here = camera.WorldToScreen(from);
        var ahead = camera.WorldToScreen(from + (_goal - from).Normalized());
        if (here.Z <= 0f || ahead.Z <= 0f)
            return;

        var reach = Vector2.Distance(camera.WorldToScreen(_goal).AsVector2(), here.AsVector2()) / Canvas.PixelsPerUnit;
        _radius = Heart.Object.Active ? MathF.Min(Radius, reach) : Radius; // what heals is reached on foot, and never behind the arrow
        var way = (ahead - here).AsVector2();
        var turn = Quaternion.CreateFromAxisAngle(Vector3.UnitZ, MathF.Atan2(-way.X, way.Y));
        Transform.LocalRotation = _hasTurn ? Angle.Toward(Transform.LocalRotation, turn, TurnSpeed * Time.Delta) : turn;
        Heart.Transform.LocalRotation = Quaternion.Inverse(Transform.LocalRotation);
        _hasTurn = true;
        var direction = Vector3.Transform(Vector3.UnitY, Transform.LocalRotation).AsVector2();
        PassByWords(references, references.MainCanvas.FromWindow(here.AsVector2()), direction);
        var radius = (_radius + _out + WaveAmplitude * Wave(WaveFrequency)) * Canvas.PixelsPerUnit;
        Transform.Position = new Vector3(GpsManager.CalculateCharacterCenteredScreenPosition(here.AsVector2(), direction, radius), 0f);

        var pulse = Shines ? (Wave(ShineFrequency) + 1f) / 2f : 0f;
        Arrow.Color = Color.Lerp(Gold, Color.White, ShineStrength * pulse * pulse);
        Glow.Object.Active = Shines;
        Glow.Color = Gold.WithAlpha(0.55f + 0.45f * pulse);
        Glow.Transform.LocalScale = new Vector3(0.9f + 0.2f * pulse);
    }

    internal override Rect WordsIn(Box window) => Find<CanvasGroup>() is { Alpha: 0f }
        ? default
        : Rect.Around(window.FromWindow(Transform.Position.AsVector2()), new Vector2(Side));

    /// <summary>Where it would lie over words, it goes farther out. Without a free place in the window it stays on its circle.</summary>
    private void PassByWords(ScreenSpaceUIReferences references, Vector2 hero, Vector2 direction)
    {
        var size = new Vector2(Side);
        var taken = FreePlace.ListTaken(this, references);
        var free = 0f;
        while (free < FarthestOut && FreePlace.FindObstacle(PlaceAt(free), taken) is not null)
            free += StepOut;
        var window = references.MainCanvas.Rect;
        if (free >= FarthestOut || !window.Contains(PlaceAt(free).Corner) || !window.Contains(PlaceAt(free).Corner + size))
            free = 0f;

        _out += Math.Clamp(free - _out, -OutSpeed * Time.Delta, OutSpeed * Time.Delta);

        Rect PlaceAt(float farther) => Rect.Around(hero + direction * (_radius + farther), size);
    }

    /// <summary>Adds it switched off. It moves to its layer of the interface when it first shows.</summary>
    internal static GpsPointer Add(SceneObject parent)
    {
        var pointer = parent.AddChild("GpsPointer", new Box()).Sized(150f, 150f).Object;
        pointer.Active = false;
        return pointer.Add(new GpsPointer
        {
            UiLayer = ScreenSpaceLayers.Guide,
            Glow = pointer.AddChild("Glow", new Image { Sprite = Sprite.Glow, CatchesPointer = false }),
            Arrow = Kit.Icon(pointer, "Arrow", "Guide", Side),
            Heart = AddHeart(pointer),
        });
    }

    private static Image AddHeart(SceneObject pointer)
    {
        var heart = Kit.Icon(pointer, "Heart", "Health", Side * 0.45f);
        heart.Color = Color.Hex(0xFF6B6B);
        heart.Box.AnchoredPosition = Vector2.UnitY * (-Side * 0.05f); // in the arrow, which alone keeps off words
        heart.Object.Active = false;
        return heart;
    }

    private float Wave(float frequency) => MathF.Sin(MathF.Tau * frequency * (Time.Now - _shownSince));
}
