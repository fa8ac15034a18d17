using Velmoor.Game.Actors;
using Velmoor.Game.Heroes;
using Velmoor.Game.Levels;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Missions.Tutorial.Dialogue;

/// <summary>
/// Gives sequences to the panel one at a time, each when its moment has come. What is said once is owed to the account until it was
/// heard to its end, so that a break only puts it off.
/// </summary>
internal sealed class DialogueQueue(TutorialManager manager)
{
    private readonly List<(TutorialDialogueSequence Sequence, bool IsUrgent)> _waiting = [];
    private TutorialDialogueSequence? _current; // until its last line has been shown
    private TutorialPanel? _panel;

    /// <summary>Somebody speaks, or is about to. Who waits for a quiet moment holds up nobody else.</summary>
    public bool IsBusy => IsSpeaking || FindNext() >= 0;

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
        _waiting.RemoveAll(IsPast);
        if (!IsSpeaking && FindNext() is >= 0 and var next)
            Begin(next);
    }

    public void Clear() => _waiting.Clear();

    private static bool MayBegin(TutorialDialogueSequence sequence, bool isUrgent) => isUrgent
        ? PartyManager.Instance?.LeaderHeroPlayer is not ({ IsDead: true } or { ActiveAndEnabled: false })
        : QuietMoment.IsPeaceful && !UIController.HasOpenUI() && Scene.InPlay<TimedPopupBase>().Count == 0
            && !MainObjectiveFeature.HasPendingOrActivePresentation()
            && !IsOnTheWayToSpeaker(sequence);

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
    private static bool IsPast((TutorialDialogueSequence Sequence, bool IsUrgent) waiting)
    {
        if (waiting.Sequence is not { Opening: { } mission, TellsStory: false }
            || MainMissionSaveData.GetSave()?.HasCompletedMissionObjective(mission) != true)
            return false;
        TutorialSaveData.GetOrCreateSave().ForgetDialogue(waiting.Sequence.Key);
        return true;
    }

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
        Update();
    }

    private int FindNext()
    {
        for (var i = 0; i < _waiting.Count; i++)
        {
            if (MayBegin(_waiting[i].Sequence, _waiting[i].IsUrgent))
                return i;
        }

        return -1;
    }

    private void Begin(int index)
    {
        if (FindPanel() is not { } panel)
            return;

        _current = _waiting[index].Sequence;
        _waiting.RemoveAt(index);
        manager.Trace("Starting sequence. key=" + _current.Key);
        panel.PlaySequence(_current, Finish);
    }

    private void Finish()
    {
        MarkAsPlayed();
        Update(); // at once, so that the game doesn't run on for a moment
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
