/*
 * Shows one bonus as an icon beside a line of text; the template builds the row and Bind fills
 * both parts.
 */
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Gear.Stats;

/// <summary>An icon and a bonus, such as "Attack +5".</summary>
public sealed class StatPanel : Component
{
    public required Image StatIcon { get; init; }
    public required Label StatText { get; init; }

    /// <summary>
    /// The plus sign is part of the text, so 5 gives "Attack +5" and 0 gives "Attack +0".
    /// </summary>
    public void Bind(Sprite sprite, string key, int value) => (StatIcon.Sprite, StatText.Text) = (sprite, $"{key} +{value}");

    [Template(nameof(StatPanel))]
    private static void Build(SceneObject root)
    {
        root.Add(new ColumnLayout());
        var row = new Pane(root).Row(alignment: Spot.Left);
        root.Add(new StatPanel { StatIcon = row.Icon(null, 45f), StatText = row.Text("", "Stat") });
    }
}
