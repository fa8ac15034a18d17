using Velmoor.Engine.Sprites;
using Velmoor.Engine.Text;
using Velmoor.Engine.Tweens;
using Velmoor.Engine.Ui;

namespace Velmoor.Game.Ui.Widgets;

/// <summary>Fills up with health, progress or time. It glides to a new value.</summary>
public sealed class Bar : Component
{
    private float _shown;

    public required Box Filling { get; set; }
    public required Label Caption { get; set; }

    /// <summary>0 to 1.</summary>
    public float Value
    {
        get;
        set
        {
            value = Math.Clamp(value, 0f, 1f);
            if (field == value)
                return;
            field = value;
            Tween.KillAll(this);
            if (ActiveAndEnabled)
                Tween.Value(_shown, value, 0.25f, Show).Unscaled().On(this).EndsWithPlay(completes: true);
            else
                Show(value);
        }
    }

    protected override void OnActivated() => Show(Value);

    /// <summary>Takes a value without gliding there.</summary>
    public void Jump(float value)
    {
        Value = value;
        Tween.KillAll(this);
        Show(Value);
    }

    internal static Bar Add(SceneObject parent, string name, Color? color)
    {
        var track = parent.AddChild(name, new Panel { Look = Palette.Track }).Sized(height: 54f);
        var way = track.Object.AddChild("Way", new Box()).Filling(6f);
        var tint = color ?? Color.Hex(0x6FCB4E);
        var look = new PanelLook(Shade.Down(Color.Lerp(tint, Color.White, 0.35f), tint), Color.Lerp(tint, Color.Black, 0.45f));
        var filling = way.Object.AddChild("Filling", new Panel { Look = look with { Radius = 21f, EdgeWidth = 2f } });
        var caption = Kit.Label(track.Object, "Caption", "", Letters.Caption with { Size = 34f }, Palette.Cream, outline: 3.5f);
        return track.Object.Add(new Bar { Filling = filling.Box, Caption = caption });
    }

    private void Show(float value)
    {
        _shown = value;
        Filling.Object.Active = value > 0f;
        Filling.AnchorMax = new Vector2(MathF.Max(value, 0.08f), 1f); // never narrower than its round ends
    }
}
