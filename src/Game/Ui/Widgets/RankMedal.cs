using Velmoor.Engine.Ui;

namespace Velmoor.Game.Ui.Widgets;

/// <summary>The number in front of a row of a ranking. The first three wear gold, silver and bronze.</summary>
public sealed class RankMedal : Component
{
    private static readonly IReadOnlyList<PanelLook> Medals = [Medal(0xFFE070, 0xE8A02A), Medal(0xF2F4FA, 0xA5ACC2), Medal(0xF0B07A, 0xB8683A)];
    private static readonly PanelLook NoMedal = Palette.Tab with { Radius = 36f };

    public required Label Rank { get; init; }

    /// <param name="rank">0 for somebody who has none.</param>
    public void Show(int rank)
    {
        Get<Panel>().Look = Medals.ElementAtOrDefault(rank - 1) ?? NoMedal;
        Rank.Text = rank < 1 ? "-" : $"{rank}";
    }

    /// <summary>Puts one before all that a row holds.</summary>
    public static RankMedal AddFirst(Pane row)
    {
        var badge = row.Object.AddChild("Badge", new Panel { Look = NoMedal }).Sized(height: 72f);
        badge.Box.MinWidth = 72f;
        badge.Object.SiblingIndex = 0;
        badge.Object.Add(new RowLayout { Alignment = Spot.Center, Padding = new Margins(12f, 0f) });
        return badge.Object.Add(new RankMedal { Rank = Kit.Label(badge.Object, "Rank", "", Letters.Caption with { Size = 36f, Wrap = false }) });
    }

    private static PanelLook Medal(uint top, uint bottom) => new(top, bottom, 0x6B4630) { Radius = 36f, Glows = true };
}
