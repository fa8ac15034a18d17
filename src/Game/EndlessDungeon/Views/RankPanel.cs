/*
 * Builds a row of the season board and fills it with a player's data. Add lays out the widgets,
 * hands them to a new panel and wires the button to it once. Bind then sets every one of those
 * widgets, with or without an entry, so a row can be bound again and keep nothing of its last
 * player. A press runs whatever callback the latest Bind left in _onPressed.
 */
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Text;
using Velmoor.Engine.Ui;
using Velmoor.Game.EndlessDungeon.Leaderboards;
using Velmoor.Game.Items;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.EndlessDungeon.Views;

/// <summary>One row of the season board: rank, hero, name and cleared level.</summary>
public sealed class RankPanel : Component
{
    private static readonly Color YourNameColor = Color.Hex(0x1F6FB8);

    private Action? _onPressed;

    public required TapButton RowButton { get; init; }
    public required RankMedal Medal { get; init; }
    public required Image Portrait { get; init; }
    public required Label NameText { get; init; }
    public required Image Badge { get; init; }
    public required Label ScoreText { get; init; }

    /// <param name="entry">Null for the player, who has none yet.</param>
    public void Bind(LeaderboardEntry? entry, bool isCurrentPlayer, Action<LeaderboardEntry> onLoadoutPressed)
    {
        Get<Panel>().Look = isCurrentPlayer ? Palette.MarkedPanel : Palette.Panel;
        Medal.Show(entry?.Rank ?? 0);
        // Falls back to the empty sprite when there is no entry, no loadout snapshot or no icon
        // for the hero. The next line hides the portrait only in the first case.
        Portrait.Sprite = (entry?.LoadoutSnapshot is { } loadout ? UIController.GetHeroIcon(loadout.ShownHeroId) : null) ?? Sprite.None;
        Portrait.Object.Active = entry is not null;
        (NameText.Text, NameText.Color) = (entry?.DisplayName ?? "You", isCurrentPlayer ? YourNameColor : Palette.Ink);
        Badge.Sprite = entry?.LoadoutSnapshot?.ResolveBadgeSprite() ?? Sprite.None;
        ScoreText.Text = entry is null ? "-" : $"{entry.ClearedRunLevel}";
        RowButton.Enabled = entry is not null;
        // Replaced by each Bind, so binding again never stacks handlers. It is null without an
        // entry, which HandleRowPressed passes over.
        _onPressed = entry is null ? null : () => onLoadoutPressed(entry);
    }

    internal static RankPanel Add(Pane parent, string name)
    {
        var row = parent.ListRow(name, icon: null, title: "");
        row.Title.Style = row.Title.Style with { Size = 38f, RichText = false, Wrap = false, Overflow = TextOverflow.Ellipsis }; // others wrote it
        var lines = Box.Of(row.Title.Object.Parent!);
        (lines.MinWidth, lines.PreferredWidth) = (0f, 0f); // a long name is cut, and pushes nothing out
        var portrait = Kit.Icon(row.Object, "Portrait", null, 84f);
        // The portrait is created after the title, so it has to be moved to the front of the row.
        portrait.Object.SiblingIndex = 0;
        var medal = RankMedal.AddFirst(row);
        var badge = Kit.Icon(row.Object, "GloryBadge", null, 66f);
        row.Icon("EndlessDungeon", 48f);
        var score = row.Text("", "ScoreText", Letters.Caption with { Size = 48f, Wrap = false, Align = TextAlign.Right });
        score.Box.MinWidth = 84f;
        var panel = row.Object.Add(new RankPanel
        {
            RowButton = row.AsButton(),
            Medal = medal,
            Portrait = portrait,
            NameText = row.Title,
            Badge = badge,
            ScoreText = score,
        });
        panel.RowButton.OnClick.Wire(panel.HandleRowPressed);
        return panel;
    }

    private void HandleRowPressed() => _onPressed?.Invoke();
}
