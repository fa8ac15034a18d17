/*
 * Keeps a whole number within two limits and shows it between two buttons. Presses and, while
 * active, new limits go through the setter of Value, which clamps, redraws and tells OnChanged.
 * Changes made while inactive are stored without telling anybody.
 */
using Velmoor.Engine.Ui;

namespace Velmoor.Game.Ui.Widgets;

/// <summary>Chooses a number with a button for less and one for more.</summary>
public sealed class Stepper : Component
{
    public required KitButton Less { get; set; }
    public required KitButton More { get; set; }
    public required Label Number { get; set; }

    public EventList<int> OnChanged { get; } = new();

    public int Least { get; set => Limit(ref field, value); }
    public int Most { get; set => Limit(ref field, value); }

    public int Value
    {
        get;
        set
        {
            // Math.Clamp throws where the upper bound is below the lower, so Least wins: with
            // Least 1 and Most 0 the value is 1, and both buttons are off.
            value = Math.Clamp(value, Least, Math.Max(Least, Most));
            if (field == value)
                return;
            field = value;
            Show();
            if (ActiveAndEnabled)
                OnChanged.Invoke(value);
        }
    }

    protected override void OnActivated() => Show();

    internal static Stepper Add(SceneObject parent, string name, int least, int most)
    {
        var row = parent.AddChild(name, new RowLayout { Spacing = 12f, Alignment = Spot.Center }).Object;
        var less = Kit.Button(row, "Less", "", Meaning.Plain, icon: "Minus").Sized(99f, 99f);
        var field = row.AddChild("Field", new Panel { Look = Palette.Hollow with { Radius = 27f } }).Sized(150f, 90f);
        var number = Kit.Label(field.Object, "Number", "", Letters.Caption);
        var more = Kit.Button(row, "More", "", Meaning.Plain, icon: "Plus").Sized(99f, 99f);
        // Value comes last, for its setter clamps to both limits and may call Show, which needs
        // the label and the buttons.
        var stepper = row.Add(new Stepper { Less = less, More = more, Number = number, Least = least, Most = most, Value = least });
        less.OnClick.Wire(stepper.GoDown);
        more.OnClick.Wire(stepper.GoUp);
        return stepper;
    }

    private void Limit(ref int limit, int value)
    {
        limit = value;
        if (!ActiveAndEnabled)
            return;
        Value = Value; // may lie outside now
        // The setter returns early where the number stays, yet a button may have to change: at
        // Value 5, raising Most from 5 to 8 wakes More.
        Show();
    }

    private void GoDown() => Value--;
    private void GoUp() => Value++;

    private void Show()
    {
        Number.Text = PlayerCulture.Write($"{Value:N0}");
        Less.Interactable = Value > Least;
        More.Interactable = Value < Most;
    }
}
