/*
 * Draws two scores on one track, split in proportion to the gold. Add builds the track, the masked
 * sides and the labels; Bind then sets texts, sizes and the split. The last totals are remembered,
 * both to skip needless redraws and to let a score that has grown bounce.
 */
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Tweens;
using Velmoor.Engine.Ui;
using Velmoor.Game.CampCombat.Records;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.CampCombat.Views;

/// <summary>The gold of both camps, as two numbers on a bar that they share by it.</summary>
public sealed class CampCombatScoreBar : Component
{
    private const float WinScale = 1.3f;
    private const float LoseScale = 0.85f;

    /// <summary>
    /// Null until the first Bind, which is why even totals of zero are drawn once.
    /// </summary>
    private CampCombatTotals? _shown;

    public required Label RedScore { get; init; }
    public required Label BlueScore { get; init; }
    public required Box RedSide { get; init; }
    public required Box BlueSide { get; init; }
    public required float NonResultTextSize { get; init; }

    /// <param name="winner">Of a result: its number is the larger one.</param>
    public void Bind(CampCombatTotals totals, string? winner = null)
    {
        // Only the totals are compared: the same totals with another winner leave the number sizes
        // as they are.
        if (totals == _shown)
            return;

        ShowScore(RedScore, totals.Red, _shown?.Red, SizeFor(CampCombatSeason.Red));
        ShowScore(BlueScore, totals.Blue, _shown?.Blue, SizeFor(CampCombatSeason.Blue));
        _shown = totals;

        // The cast comes before the addition, so two huge scores cannot overflow an integer sum.
        var sum = (double)totals.Red + totals.Blue;
        // Red 300 and blue 100 give 0.75, so red fills the left three quarters. With no gold at
        // all the halves are equal, which also avoids dividing zero by zero.
        var split = sum == 0d ? 0.5f : (float)(totals.Red / sum);
        RedSide.Between(0f, 0f, split, 1f);
        BlueSide.Between(split, 0f, 1f, 1f);

        // At a text size of 40 the winner's number gets 52 and the loser's 34; without a winner
        // both stay at 40.
        float SizeFor(string camp) => NonResultTextSize * (winner is null ? 1f : winner == camp ? WinScale : LoseScale);
    }

    public static CampCombatScoreBar Add(SceneObject parent, float height = 72f, float textSize = 40f)
    {
        const float rim = 5f;
        var track = parent.AddChild("ScoreBar", new Panel { Look = Palette.Track with { Radius = height / 2f } });
        track.Sized(height: height).Flexible(width: 1f);
        track.Box.FitsWidth = false; // it has no width of its own
        // The inner radius is smaller by the rim, which keeps the border even around the ends: a
        // height of 72 gives 36 outside and 31 inside.
        var way = track.Object.AddChild("Way", new Mask { Shape = new PanelSprite(height / 2f - rim) }).Filling(rim).Object;
        return track.Object.Add(new CampCombatScoreBar
        {
            RedSide = way.AddChild("Red", new Image { Shade = CampLook.Red.Panel.Body }).Box,
            BlueSide = way.AddChild("Blue", new Image { Shade = CampLook.Blue.Panel.Body }).Box,
            RedScore = AddScore("RedScore").At(Spot.Left, height / 3f),
            BlueScore = AddScore("BlueScore").At(Spot.Right, -height / 3f),
            NonResultTextSize = textSize,
        });

        Label AddScore(string name) =>
            Kit.Label(track.Object, name, "", Letters.Caption with { Wrap = false }, Palette.Cream, outline: 3.5f).Sized();
    }

    private static void ShowScore(Label label, long score, long? before, float size)
    {
        label.Text = score.CompactAbbreviate();
        label.Style = label.Style with { Size = size };
        // A comparison with null is false, so the first Bind never bounces, nor does a score that
        // falls.
        if (score > before && label.ActiveAndEnabled)
        {
            Tween.KillAll(label.Transform);
            // A bounce cut short would leave the label at an odd scale, and the next would start
            // from there.
            label.Transform.LocalScale = Vector3.One;
            label.Transform.PunchScale(new Vector3(0.2f, 0.2f, 0f), 0.3f, swings: 4).Unscaled();
        }
    }
}
