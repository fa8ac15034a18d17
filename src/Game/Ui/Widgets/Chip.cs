using Velmoor.Engine.Sprites;
using Velmoor.Engine.Text;
using Velmoor.Engine.Tweens;
using Velmoor.Engine.Ui;

namespace Velmoor.Game.Ui.Widgets;

/// <summary>How much the player has of something. The number rolls to its new value.</summary>
public sealed class Chip : Component
{
    private const float RollSeconds = 0.5f;

    private double _shown;
    private long _amount;

    public required Label Number { get; set; }
    public required Image Icon { get; set; }

    public long Amount
    {
        get => _amount;
        set
        {
            if (_amount == value)
                return;
            var from = _shown;
            _amount = value;
            Tween.KillAll(this);
            if (!ActiveAndEnabled)
            {
                Show(value);
                return;
            }

            new Tween(RollSeconds, part => Show(part >= 1f ? value : from + (value - from) * part)).Unscaled().On(this).EndsWithPlay(completes: true);
            Icon.Transform.LocalScale = Vector3.One;
            Icon.Transform.PunchScale(new Vector3(0.25f, 0.25f, 0f), 0.3f, swings: 6).Unscaled();
        }
    }

    protected override void OnActivated() => Show(_amount);

    internal static Chip Add(SceneObject parent, string name, Sprite icon)
    {
        var panel = parent.AddChild(name, new Panel { Look = Palette.Chip }).Sized(height: 66f).Object;
        panel.Add(new RowLayout { Padding = new Margins(9f, 0f, 24f, 0f), Spacing = 9f, Alignment = Spot.Left });
        var picture = Kit.Icon(panel, "Icon", icon, 54f);
        var style = Letters.Caption with { Size = 34f, Wrap = false, Align = TextAlign.Right };
        var number = Kit.Label(panel, "Number", "0", style, Palette.Cream, outline: 3f).Flexible(width: 1f);
        return panel.Add(new Chip { Icon = picture, Number = number });
    }

    private void Show(double amount)
    {
        _shown = amount;
        Number.Text = PlayerCulture.Write($"{Math.Truncate(amount):N0}");
    }
}
