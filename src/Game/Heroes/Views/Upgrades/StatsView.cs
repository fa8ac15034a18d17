/*
 * Shows the leader's figures as lines of text and animates those that an upgrade changes. The last
 * shown snapshot is kept in _displayedStats. RefreshView replaces it and writes plain text, while
 * AnimateStatChange compares the old and new snapshots and plays a sequence over the lines that
 * changed. A line and its figure share the same index in Texts and HeroFigure.All.
 */
using Velmoor.Engine.Tweens;
using Velmoor.Engine.Ui;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Heroes.Views.Upgrades;

/// <summary>The leader's eight figures. The one that an upgrade has changed rolls, flashes and bounces.</summary>
public sealed class StatsView : Component
{
    private const float ValueTweenDuration = 0.35f;
    private const float ColorInDuration = 0.08f;
    private const float ColorOutDuration = 0.15f;
    private const float BounceScale = 0.15f;

    /// <summary>
    /// Null until the first refresh that finds a leader; a later refresh without one leaves it as
    /// it was.
    /// </summary>
    private StatsSnapshot? _displayedStats;

    /// <summary>One for each figure, in their order.</summary>
    public required Label[] Texts { get; init; }

    public Color IncreasedColor { get; set; } = Color.Hex(0x4DFF4D);
    public Color DecreasedColor { get; set; } = Color.Hex(0xFF4D4D);

    /// <summary>Null without a leader.</summary>
    public static StatsSnapshot? CaptureStats() => PartyManager.Instance?.LeaderHeroPlayer is { } hero ? StatsSnapshot.Of(hero) : null;

    public void RefreshView()
    {
        if (CaptureStats() is not { } stats)
            return;

        _displayedStats = stats;
        for (var i = 0; i < Texts.Length; i++)
        {
            // Ends a running animation before the text is written, or its next step would
            // overwrite the new figure.
            Tween.CompleteAll(Texts[i]);
            Texts[i].Text = Line(HeroFigure.All[i], stats);
        }
    }

    public void AnimateStatChange(string? statTag)
    {
        // Read before RefreshView, which overwrites the field.
        var before = _displayedStats;
        RefreshView();
        // With no earlier snapshot there is nothing to compare, and the plain refresh is enough.
        // If the leader is gone, both snapshots are equal and nothing plays below.
        if (before is not { } previous || _displayedStats is not { } updated)
            return;

        for (var i = 0; i < Texts.Length; i++)
        {
            var figure = HeroFigure.All[i];
            var change = figure.Change(previous, updated);
            if (change != 0f && (figure.StatTag == statTag || figure.StatTag == "Attack")) // magic raises the attack of a staff
                PlayAnimation(Texts[i], figure, previous, updated, change > 0f ? IncreasedColor : DecreasedColor);
        }
    }

    internal static StatsView Add(Pane parent)
    {
        var panel = parent.Panel("Stats", Palette.Chip with { Radius = 39f }, padding: 24f).Fill();
        var list = panel.Object.Get<ColumnLayout>();
        (list.Spacing, list.Alignment) = (3f, Spot.Left);
        return panel.Object.Add(new StatsView { Texts = [.. HeroFigure.All.Select(AddLine)] });

        Label AddLine(HeroFigure figure)
        {
            var row = panel.Row(figure.Term, spacing: 15f, Spot.Left).Object;
            Kit.Icon(row, "Icon", figure.Icon, 42f);
            var text = Kit.Label(row, "Text", "", Letters.Text with { Size = 36f, Wrap = false }, Palette.Cream);
            // The pivot is at the middle of the left edge, so the bounce grows to the right and
            // the start of the line stays in place.
            text.Box.Pivot = new Vector2(0f, 0.5f);
            return text;
        }
    }

    private static void PlayAnimation(Label text, HeroFigure figure, StatsSnapshot previous, StatsSnapshot updated, Color highlight)
    {
        // 0.35 + 0.15 = 0.5 seconds: the figure arrives first, and the colour fades while it
        // stands still.
        const float seconds = ValueTweenDuration + ColorOutDuration;
        // The tween is linear so that Show receives real seconds; Show eases the figures itself.
        // The end handler writes the line once more without a colour tag.
        new Sequence()
            .Append(new Tween(seconds, part => Show(part * seconds)).With(Ease.Linear))
            .Join(text.Transform.PunchScale(new Vector3(BounceScale), ValueTweenDuration, swings: 1, elasticity: 0.5f))
            .Unscaled().On(text).EndsWithPlay(completes: true)
            .OnEnd(() => text.Text = Line(figure, updated));

        void Show(float time)
        {
            // Capped at 1, so the figures hold their final value from 0.35 seconds on.
            var stats = previous.Towards(updated, Ease.OutCubic.At(MathF.Min(1f, time / ValueTweenDuration)));
            // Rises, holds and falls: at 0.04 seconds it is 0.04 / 0.08 = 0.5, at 0.2 it is 1, and
            // at 0.425 it is 0.075 / 0.15 = 0.5.
            var flash = MathF.Min(1f, MathF.Min(time / ColorInDuration, (seconds - time) / ColorOutDuration));
            text.Text = Line(figure, stats, Color.Lerp(text.Color, highlight, flash));
        }
    }

    /// <summary>
    /// Only the value takes the colour, as a tag of red, green, blue and alpha in hex; the name
    /// keeps the label's own.
    /// </summary>
    private static string Line(HeroFigure figure, StatsSnapshot stats, Color? color = null)
    {
        var value = figure.Format(stats);
        return $"{figure.Name}: {(color is { } ink ? value.ColorChange($"#{ink.R:X2}{ink.G:X2}{ink.B:X2}{ink.A:X2}") : value)}";
    }
}
