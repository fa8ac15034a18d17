/*
 * Makes the rows of a ranking and writes players into them. Add builds a blank row with medal,
 * name and score, and Bind fills it, as often as needed: the leaderboard makes its list rows anew
 * but binds the player's own row again and again. AddVacant makes a bare numbered place without
 * this component, so nothing can be bound to it.
 */
using Velmoor.Engine.Text;
using Velmoor.Engine.Ui;
using Velmoor.Game.CampCombat.Records;
using Velmoor.Game.Items;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.CampCombat.Views;

/// <summary>One player in a camp's ranking. The first three wear gold, silver and bronze.</summary>
public sealed class CampRankPanel : Component
{
    private const float Height = 108f;

    public required RankMedal Medal { get; init; }
    public required Label PlayerName { get; init; }
    public required Label Score { get; init; }

    public void Bind(CampCombatEntry entry, bool own)
    {
        Get<Panel>().Look = own ? Palette.MarkedPanel : Palette.Panel;
        Medal.Show(entry.Rank);
        // A line break in a name would make the row taller even with wrapping off, so it becomes a
        // space.
        PlayerName.Text = entry.PlayerName.ReplaceLineEndings(" ");
        Score.Text = $"{CurrencyItem.GoldTag} {entry.Score.CompactAbbreviate()}";
    }

    public static CampRankPanel Add(Pane parent, string name)
    {
        var row = parent.ListRow(name, icon: null, title: "", note: "");
        row.Box.MinHeight = Height;
        // Without rich text, tags that a player types into a name appear as plain letters and
        // style nothing.
        row.Title.Style = row.Title.Style with { RichText = false, Wrap = false, Overflow = TextOverflow.Ellipsis }; // others wrote it
        var lines = Box.Of(row.Title.Object.Parent!);
        (lines.MinWidth, lines.PreferredWidth) = (0f, 0f); // a long name is cut, and widens no column

        return row.Object.Add(new CampRankPanel { Medal = RankMedal.AddFirst(row), PlayerName = row.Title, Score = row.Note! });
    }

    /// <summary>A place that nobody has taken.</summary>
    public static void AddVacant(Pane parent, int rank)
    {
        var place = parent.Object.AddChild($"Vacant{rank}", new Panel { Look = Palette.EmptyCard }).Sized(height: Height).Flexible(width: 1f);
        var number = Kit.Label(place.Object, "Rank", $"{rank}", Letters.Caption with { Size = 36f }, Palette.FadedInk.WithAlpha(0.6f));
        number.Sized(72f, 72f).At(Spot.Left, 18f);
    }
}
