using Velmoor.Game.Missions.Records;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Missions.Tutorial;

/// <summary>Says once, in a short message, what a mark in the world means.</summary>
public static class FirstSight
{
    /// <param name="mark">Its words are the term "HintMessage/Sight_" + mark.</param>
    public static void Explain(string mark)
    {
        var key = "Sight_" + mark;
        if (TutorialSaveData.GetSave() is not { } save || save.HasPlayedDialogue(key))
            return;

        save.MarkDialogueAsPlayed(key);
        HintViewManager.PlayMessage(key);
    }
}
