using Velmoor.Game.Actors;
using Velmoor.Game.Attacks.Deaths;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Missions.Tutorial.Dialogue;

/// <summary>Gives sequences to the panel one at a time, and keeps those away that the account has heard.</summary>
internal sealed class DialogueQueue(TutorialManager manager)
{
    private readonly Queue<TutorialDialogueSequence> _queuedSequences = [];
    private TutorialPanel? _panel;

    public bool IsBusy => _queuedSequences.Count > 0 || _panel.OrNull() is { IsPlaying: true };

    /// <param name="waitsForFall">False for a boss's last words, which come before he falls.</param>
    public void PlaySequence(TutorialDialogueSequence sequence, bool waitsForFall = true)
    {
        manager.Trace($"PlaySequence requested. key={sequence.Key}, playOnce={sequence.PlayOnce}, lineCount={sequence.Lines.Count}");
        if (FindPanel() is not { } panel)
            return;
        if (!TryMarkAsPlayed(sequence))
        {
            manager.Trace("PlaySequence blocked by CanPlaySequence. key=" + sequence.Key);
        }
        else if (IsBusy)
        {
            _queuedSequences.Enqueue(sequence);
            manager.Trace($"TutorialPanel already playing. Queued sequence. key={sequence.Key}, queueCount={_queuedSequences.Count}");
        }
        else if (waitsForFall && BossFall.IsUnderway)
        {
            _queuedSequences.Enqueue(sequence);
            manager.Start(PlayAfterBossFall());
        }
        else
        {
            manager.Trace("Starting sequence immediately. key=" + sequence.Key);
            panel.PlaySequence(sequence, PlayNext);
        }
    }

    public void Clear() => _queuedSequences.Clear();

    /// <summary>A sequence counts as heard once it is accepted, even if the game is closed before its turn.</summary>
    private bool TryMarkAsPlayed(TutorialDialogueSequence sequence)
    {
        if (!sequence.PlayOnce)
            return true;

        var save = TutorialSaveData.GetOrCreateSave();
        var hasPlayed = save.HasPlayedDialogue(sequence.Key);
        var played = save.PlayedDialogueKeys;
        manager.Trace($"CanPlaySequence. key={sequence.Key}, playOnce={sequence.PlayOnce}, "
            + $"hasPlayed={hasPlayed}, playedDialogueCount={played.Count}");
        if (hasPlayed)
            return false;
        save.MarkDialogueAsPlayed(sequence.Key);
        manager.Trace($"MarkSequenceAsPlayed. key={sequence.Key}, playedDialogueCount={played.Count}");
        return true;
    }

    private IEnumerator<Wait> PlayAfterBossFall()
    {
        while (BossFall.IsUnderway)
            yield return Wait.Frame;
        PlayNext();
    }

    private void PlayNext()
    {
        if (_queuedSequences.TryDequeue(out var next))
            _panel!.PlaySequence(next, PlayNext);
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
