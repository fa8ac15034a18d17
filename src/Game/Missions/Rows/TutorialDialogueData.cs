using Velmoor.Engine.Sprites;
using Velmoor.Engine.Text;
using Velmoor.Game.Actors.Rows;
using Velmoor.Game.Data;
using Velmoor.Game.Data.Columns;
using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Levels;
using Velmoor.Game.Missions.Tutorial.Dialogue;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Missions.Rows;

/// <summary>One line that somebody says to the player. Lines of the same sequence follow each other.</summary>
[Table("TutorialDialogueData")]
public sealed class TutorialDialogueData : IGameData, ICheckedRow
{
    public int ID { get; init; }
    public string Key { get; init; } = "";
    public string SequenceKey { get; init; } = "";

    /// <summary>
    /// What starts the sequence: "MissionStarted:4", "MissionAreaReached:121", or a foe's face, "FoeMet:Gulp:Hell" and "FoeBeaten:Gulp:Hell".
    /// </summary>
    public string TriggerKey { get; init; } = "";

    public int LineOrder { get; init; }
    public bool PlayOnce { get; init; }

    /// <summary>With the first line of a mission: it is told late, too. What only helps with the mission is not said once that is over.</summary>
    public bool TellsStory { get; init; }

    [Term]
    public string SpeakerNameTerm { get; init; } = "";

    [Term]
    public string MessageTerm { get; init; } = "";

    [Icon]
    public string PortraitPath { get; init; } = "";

    /// <summary>The id of the thing in the area's file that the line is about: it must be in the picture. Speakers are there anyway.</summary>
    public string About { get; init; } = "";

    /// <summary>How fast the game runs while the line is read; -1 leaves it as it is.</summary>
    public float TimeScale { get; init; } = -1f;

    /// <summary>The mission that begins with these words.</summary>
    public int? Opening => TriggerKey.Split(':') is ["MissionStarted" or "MissionAreaReached", var id]
        ? int.Parse(id)
        : null;

    /// <summary>The mission whose giver the hero must see first; null when the words come without that.</summary>
    public int? Errand => TriggerKey.Split(':') is ["MissionAreaReached", var id] ? int.Parse(id) : null;

    public string ResolvedSequenceKey => string.IsNullOrWhiteSpace(SequenceKey) ? Key : SequenceKey.Trim();

    public bool MatchesTriggerKey(string? key) =>
        !string.IsNullOrWhiteSpace(key) && TriggerKey.Trim().Equals(key, StringComparison.OrdinalIgnoreCase);

    public Sprite? LoadPortrait() => string.IsNullOrWhiteSpace(PortraitPath) ? null : Icons.Find(PortraitPath.Trim());

    public TutorialDialogueLine ToDialogueLine() => new(SpeakerNameTerm, MessageTerm, LoadPortrait() ?? FindHeroPortrait(), TimeScale, About);

    /// <summary>A slip in its trigger would silence it.</summary>
    public string? FindMistake()
    {
        var (isRight, expected) = TriggerKey.Split(':') switch
        {
            [""] => (true, ""), // only code plays it, by its sequence
            [FoeTalks.Met or FoeTalks.Beaten, var foe, var tier] => (
                GameDataManager.Instance.GetGameDataWithKey<CharacterData>(foe) is not null && Enum.TryParse<ChapterDifficulty>(tier, out _),
                "a key of CharacterData and a difficulty"),
            ["MissionStarted" or "MissionAreaReached" or "MissionObjectiveReached" or "MissionCompleted", var id] => (
                int.TryParse(id, out var mission) && GameDataManager.Instance.GetGameDataWithID<MissionData>(mission) is not null,
                "the ID of a mission"),
            ["PlayerRespawn", var death] => (int.TryParse(death, out _), "the number of a defeat"),
            _ => (false, "something that happens, such as MissionStarted:4 or FoeMet:Gulp:Hell"),
        };
        if (!isRight)
            return $"TriggerKey: found \"{TriggerKey}\", expected {expected}";
        var letter = Speaker.LetterOf(SpeakerNameTerm);
        return Terms.Find(letter) is null ? $"SpeakerNameTerm: {SpeakerNameTerm} has no text {letter} for when the hero is elsewhere" : null;
    }

    /// <summary>No row can name the hero's portrait: it is that of whoever leads.</summary>
    private Sprite? FindHeroPortrait() =>
        SpeakerNameTerm == TutorialPanel.HeroSpeakerTerm && PartySaveData.GetExistingPartySaveData() is { } party
            ? Icons.Find(PartyManager.GetHeroSourceKey(party.LeaderHeroID))
            : null;
}
