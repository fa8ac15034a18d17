using Velmoor.Engine.Sprites;
using Velmoor.Engine.Text;
using Velmoor.Game.Data;
using Velmoor.Game.Data.Columns;
using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Missions.Tutorial.Dialogue;

namespace Velmoor.Game.Missions.Rows;

/// <summary>One line that somebody says to the player. Lines of the same sequence follow each other.</summary>
[Table("TutorialDialogueData")]
public sealed class TutorialDialogueData : IGameData
{
    public int ID { get; init; }
    public string Key { get; init; } = "";
    public string SequenceKey { get; init; } = "";

    /// <summary>What starts the sequence, such as "MissionStarted:4".</summary>
    public string TriggerKey { get; init; } = "";

    public int LineOrder { get; init; }
    public bool PlayOnce { get; init; }

    [Term]
    public string SpeakerNameTerm { get; init; } = "";

    [Term]
    public string MessageTerm { get; init; } = "";

    [Icon]
    public string PortraitPath { get; init; } = "";

    /// <summary>How fast the game runs while the line is read; -1 leaves it as it is.</summary>
    public float TimeScale { get; init; } = -1f;

    public string ResolvedSequenceKey => string.IsNullOrWhiteSpace(SequenceKey) ? Key : SequenceKey.Trim();

    public bool MatchesTriggerKey(string? key) =>
        !string.IsNullOrWhiteSpace(key) && TriggerKey.Trim().Equals(key, StringComparison.OrdinalIgnoreCase);

    public Sprite? LoadPortrait() => string.IsNullOrWhiteSpace(PortraitPath) ? null : Icons.Find(PortraitPath.Trim());

    public TutorialDialogueLine ToDialogueLine() => new(SpeakerNameTerm, MessageTerm, LoadPortrait() ?? FindHeroPortrait(), TimeScale);

    /// <summary>No row can name the hero's portrait: it is that of whoever leads.</summary>
    private Sprite? FindHeroPortrait() =>
        SpeakerNameTerm == TutorialPanel.HeroSpeakerTerm && PartySaveData.GetExistingPartySaveData() is { } party
            ? Icons.Find(PartyManager.GetHeroSourceKey(party.LeaderHeroID))
            : null;
}
