using Velmoor.Engine.Sprites;
using Velmoor.Game.Missions.Rows;

namespace Velmoor.Game.Missions.Tutorial.Dialogue;

/// <param name="About">The id of a thing of the area that must be in the picture.</param>
/// <param name="TimeScale">How fast the game should run while the line shows; below 0 leaves it as it is.</param>
public sealed record TutorialDialogueLine(
    string SpeakerNameTerm, string MessageTerm, Sprite? Portrait = null, float TimeScale = TutorialPanel.UseCurrentTimeScale,
    string About = "");

/// <summary>Lines that are said one after the other.</summary>
/// <param name="PlayOnce">An account hears it only once.</param>
/// <param name="Errand">The mission that begins with these words, said once the hero stands before whoever gives it.</param>
/// <param name="Opening">The mission that begins with these words, wherever they are said.</param>
/// <param name="TellsStory">They are told even when that mission is over.</param>
public sealed record TutorialDialogueSequence(
    string Key, bool PlayOnce, IReadOnlyList<TutorialDialogueLine> Lines, int? Errand = null, int? Opening = null, bool TellsStory = false)
{
    /// <summary>Gathers rows into their sequences, which come in the order of their keys.</summary>
    public static List<TutorialDialogueSequence> BuildSequences(IEnumerable<TutorialDialogueData> rows) =>
    [
        .. rows.Where(static row => !string.IsNullOrWhiteSpace(row.ResolvedSequenceKey))
            .OrderBy(static row => row.ResolvedSequenceKey, StringComparer.OrdinalIgnoreCase)
            .ThenBy(static row => row.TriggerKey.Trim(), StringComparer.OrdinalIgnoreCase)
            .ThenBy(static row => row.LineOrder)
            .ThenBy(static row => row.ID)
            .GroupBy(static row => row.ResolvedSequenceKey, StringComparer.OrdinalIgnoreCase)
            .Select(static lines => (First: lines.First(), Lines: lines.Select(row => row.ToDialogueLine())))
            .Select(static talk => new TutorialDialogueSequence(talk.First.ResolvedSequenceKey, talk.First.PlayOnce, [.. talk.Lines],
                talk.First.Errand, talk.First.Opening, talk.First.TellsStory)),
    ];
}
