/*
 * Runs the reroll animation of one support slot: eight previews, then the result. The frames are
 * made together with the reel. The caller passes the time since the start to ShowAt until it
 * returns true; ShowAt works out the frame anew from that time, so a slow game frame skips
 * previews without delaying the end.
 */
using Velmoor.Game.CoreRunes.Catalog;
using Velmoor.Game.Gear;

namespace Velmoor.Game.CoreRunes.Views;

/// <summary>The supports that flick past in one line, ever slower, before the new one stands.</summary>
internal sealed class RerollReel(CoreRuneHandmadeAffixSlot slot, int index, CoreRuneFamily family, AffixSave result)
{
    private const int PreviewCount = 8;
    private const float DelayPerLine = 0.055f;

    private readonly (string Text, Color Color)[] _frames = [.. Previews(family, index).Append(result).Select(CreateRerollAnimationFrame)];

    /// <returns>Whether it has come to rest.</returns>
    public bool ShowAt(float seconds)
    {
        // Reels start one after another. The reel with index 2 waits 0.11 seconds and shows its
        // first preview at progress 0 until then.
        seconds = MathF.Max(0f, seconds - index * DelayPerLine);
        var frame = 0;
        // The loop ends at PreviewCount at the latest, which is the place of the result behind the
        // previews.
        for (; frame < PreviewCount && seconds >= DurationOf(frame); frame++)
            seconds -= DurationOf(frame);

        var progress = MathF.Min(1f, seconds / DurationOf(frame));
        slot.SetRerollAnimationFrame(_frames[frame].Text, _frames[frame].Color, progress);
        return progress >= 1f;
    }

    public void Celebrate()
    {
        CoreRuneUIFeedback.PlaySelection(slot);
        slot.PlayHighestRarityShine(result);
    }

    private static (string Text, Color Color) CreateRerollAnimationFrame(AffixSave affix) =>
        (CoreRuneHandmadeUI.FormatAffix(affix), CoreRuneHandmadeAffixSlot.GetTextColor(affix));

    /// <summary>
    /// The time grows with the square of the frame: 0.045 seconds for frame 0, about 0.079 for
    /// frame 4 and 0.18 for the result.
    /// </summary>
    private static float DurationOf(int frame) => 0.045f + 0.135f * frame * frame / (PreviewCount * PreviewCount);

    private static IEnumerable<AffixSave> Previews(CoreRuneFamily family, int index)
    {
        var candidates = CoreRuneContentCatalog.GetSupportDefinitions()
            .Select(static row => row.Candidate).Where(one => one.GetWeightForFamily(family) > 0).ToList();
        for (var i = 0; i < PreviewCount; i++)
        {
            // No chance is involved: index 1 and i 2 give candidate 13 modulo the count. The
            // family needs at least one candidate, or the remainder throws. Rarities run from 1 to
            // Legendary.
            var (candidate, rarity) = (candidates[(7 * index + 3 * i) % candidates.Count], (index + i) % CoreRuneRarity.Legendary + 1);
            var (low, high) = candidate.GetRollRange(rarity);
            yield return new AffixSave
            {
                Key = candidate.Key,
                rolledValue = low + (high - low) / 2,
                Rarity = rarity,
                AffixSaveType = AffixSaveType.Explicit,
            };
        }
    }
}
