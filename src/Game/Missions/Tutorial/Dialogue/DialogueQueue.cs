using Velmoor.Game.Actors;
using Velmoor.Game.Heroes;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Missions.Tutorial.Dialogue;

/// <summary>
/// Gives sequences to the panel one at a time. What is said once is owed to the account until it was heard to its end, so that a break
/// only puts it off.
/// </summary>
internal sealed class DialogueQueue(TutorialManager manager)
{
    private readonly List<(TutorialDialogueSequence Sequence, bool IsUrgent)> _waiting = [];
    private TutorialDialogueSequence? _current; // until its last line has been shown
    private TutorialPanel? _panel;

    /// <summary>Somebody speaks, or is about to. Who waits for a quiet moment holds up nobody else.</summary>
    public bool IsBusy => IsSpeaking || HasNext(isUrgent: true);

    private bool IsSpeaking => _panel.OrNull() is { IsPlaying: true };

    /// <summary>Waits for a quiet moment, if need be until after another start of the game.</summary>
    public void PlaySequence(TutorialDialogueSequence sequence)
    {
        if (CanPlaySequence(sequence))
        {
            Owe(sequence);
            Add(sequence, isUrgent: false);
        }
    }

    /// <summary>For words that fit only now, in the middle of a fight too.</summary>
    public void PlaySequenceNow(TutorialDialogueSequence sequence)
    {
        if (CanPlaySequence(sequence))
            Add(sequence, isUrgent: true);
    }

    public static void Owe(TutorialDialogueSequence sequence)
    {
        if (sequence.PlayOnce)
            TutorialSaveData.GetOrCreateSave().OweDialogue(sequence.Key);
    }

    /// <summary>For every frame.</summary>
    public void Update()
    {
        if (_panel.OrNull() is { HasShownAll: true })
            MarkAsPlayed();
    }

    public bool HasNext(bool isUrgent) => !IsSpeaking && FindNext(isUrgent) >= 0;

    public void BeginNext(bool isUrgent)
    {
        var index = FindNext(isUrgent);
        var next = _waiting[index].Sequence;
        _waiting.RemoveAt(index);
        if (IsPast(next))
        {
            TutorialSaveData.GetOrCreateSave().ForgetDialogue(next.Key);
            return;
        }

        _current = next;
        manager.Trace("Starting sequence. key=" + next.Key);
        FindPanel()?.PlaySequence(next, MarkAsPlayed);
    }

    public void Clear() => _waiting.Clear();

    private static bool HasListener(TutorialDialogueSequence sequence, bool isUrgent) => isUrgent
        ? PartyManager.Instance?.LeaderHeroPlayer is not ({ IsDead: true } or { ActiveAndEnabled: false })
        : !IsOnTheWayToSpeaker(sequence);

    /// <summary>Who has been too quick for the giver of an errand gets a letter.</summary>
    private static bool IsOnTheWayToSpeaker(TutorialDialogueSequence sequence)
    {
        if (MainMissionSaveData.GetSave() is not { ObjectiveReached: false } mission || mission.ID != sequence.Errand)
            return false;

        for (var i = 0; i < sequence.Lines.Count; i++)
        {
            if (Speaker.IsElsewhere(sequence.Lines[i].SpeakerNameTerm, Speaker.TalkingDistance))
                return true;
        }

        return false;
    }

    /// <summary>Nobody explains an errand that is over, or sends the hero to a foe whom he has beaten.</summary>
    private static bool IsPast(TutorialDialogueSequence sequence) => sequence is { Opening: { } mission, TellsStory: false }
        && MainMissionSaveData.GetSave()?.HasCompletedMissionObjective(mission) == true;

    private bool CanPlaySequence(TutorialDialogueSequence sequence)
    {
        var hasPlayed = sequence.PlayOnce && TutorialSaveData.GetOrCreateSave().HasPlayedDialogue(sequence.Key);
        var isDue = sequence.Key == _current?.Key || _waiting.Exists(waiting => waiting.Sequence.Key == sequence.Key);
        manager.Trace($"CanPlaySequence. key={sequence.Key}, playOnce={sequence.PlayOnce}, hasPlayed={hasPlayed}, isDue={isDue}");
        return !hasPlayed && !isDue && FindPanel() is not null;
    }

    private void Add(TutorialDialogueSequence sequence, bool isUrgent)
    {
        _waiting.Add((sequence, isUrgent));
        manager.Trace($"Queued sequence. key={sequence.Key}, queueCount={_waiting.Count}");
    }

    private int FindNext(bool isUrgent)
    {
        for (var i = 0; i < _waiting.Count; i++)
        {
            if (_waiting[i].IsUrgent == isUrgent && HasListener(_waiting[i].Sequence, isUrgent))
                return i;
        }

        return -1;
    }

    private void MarkAsPlayed()
    {
        if (_current is { PlayOnce: true })
        {
            TutorialSaveData.GetOrCreateSave().MarkDialogueAsPlayed(_current.Key);
            manager.Trace("MarkSequenceAsPlayed. key=" + _current.Key);
        }

        _current = null;
    }

    private TutorialPanel? FindPanel()
    {
        if (_panel.Exists())
            return _panel;

        _panel = AssetManager.LoadAsset<Template>(manager.TutorialPanelResourcePath)
            ?.Instantiate(UIController.GetRectTransformWithLayer(UILayers.Prompts), active: false)
            .Find<TutorialPanel>();
        manager.Trace($"PlaySequence resolved tutorialPanel. found={_panel is not null}");
        if (_panel is null)
            Log.Warning($"[TutorialManager] There is no dialogue panel at '{manager.TutorialPanelResourcePath}'.");
        return _panel;
    }
}
