using Velmoor.Engine.Sprites;
using Velmoor.Engine.Ui;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Gear.Stats;

/// <summary>An icon and a bonus, such as "Attack +5".</summary>
public sealed class StatPanel : Component
{
    public required Image StatIcon { get; init; }
    public required Label StatText { get; init; }

    public void Bind(Sprite sprite, string key, int value) => (StatIcon.Sprite, StatText.Text) = (sprite, $"{key} +{value}");
}

/// <summary>A value with a smaller line beside it.</summary>
public sealed class AttributePanel : Component
{
    public required Label ValueText { get; init; }
    public required Label SecoundaryText { get; init; }

    /// <param name="colorHex">Digits without "#"; blank for white.</param>
    public void SetText(string text, string? colorHex)
    {
        if (string.IsNullOrWhiteSpace(colorHex))
            (ValueText.Color, ValueText.Text) = (Color.White, text);
        else
            ValueText.Text = text.ColorChange("#" + colorHex);
    }

    public void SetSecoundText(string text) => SecoundaryText.Text = text;
}
