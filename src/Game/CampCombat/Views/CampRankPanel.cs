using Velmoor.Engine.Text;
using Velmoor.Engine.Ui;
using Velmoor.Game.CampCombat.Records;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.CampCombat.Views;

/// <summary>One player in a camp's ranking. The first three wear gold, silver and bronze.</summary>
public sealed class CampRankPanel : Component
{
    private static readonly IReadOnlyList<PanelLook> Medals =
        [Medal(0xFFE070, 0xE8A02A), Medal(0xF2F4FA, 0xA5ACC2), Medal(0xF0B07A, 0xB8683A)];

    private static readonly PanelLook NoMedal = Palette.Tab with { Radius = 36f };

    public required Panel RankBadge { get; init; }
    public required Label Rank { get; init; }
    public required Label PlayerName { get; init; }
    public required Label Score { get; init; }

    public void Bind(CampCombatEntry entry, bool own)
    {
        Get<Panel>().Look = own ? Palette.MarkedPanel : Palette.Panel;
        RankBadge.Look = Medals.ElementAtOrDefault(entry.Rank - 1) ?? NoMedal;
        Rank.Text = entry.Rank < 1 ? "-" : $"{entry.Rank}";
        PlayerName.Text = entry.PlayerName.ReplaceLineEndings(" ");
        Score.Text = "<sprite name=\"Gold\"> " + entry.Score.CompactAbbreviate();
    }

    public static CampRankPanel Add(Pane parent, string name)
    {
        var row = parent.ListRow(name, icon: null, title: "", note: "");
        row.Title.Style = row.Title.Style with { RichText = false, Wrap = false, Overflow = TextOverflow.Ellipsis }; // others wrote it
        var lines = Box.Of(row.Title.Object.Parent!);
        (lines.MinWidth, lines.PreferredWidth) = (0f, 0f); // a long name is cut, and widens no column

        var badge = row.Object.AddChild("Badge", new Panel { Look = NoMedal }).Sized(height: 72f);
        badge.Box.MinWidth = 72f;
        badge.Object.SiblingIndex = 0;
        badge.Object.Add(new RowLayout { Alignment = Spot.Center, Padding = new Margins(12f, 0f) });
        var rank = Kit.Label(badge.Object, "Rank", "", Letters.Caption with { Size = 36f, Wrap = false });
        return row.Object.Add(new CampRankPanel { RankBadge = badge, Rank = rank, PlayerName = row.Title, Score = row.Note! });
    }

    private static PanelLook Medal(uint top, uint bottom) => new(top, bottom, 0x6B4630) { Radius = 36f, Glows = true };
}
