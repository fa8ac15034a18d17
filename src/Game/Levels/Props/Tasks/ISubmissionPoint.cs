using Velmoor.Game.Levels.Records;

namespace Velmoor.Game.Levels.Props.Tasks;

/// <summary>A task in an area whose progress is saved under an id.</summary>
public interface ISubmissionPoint
{
    /// <summary>For before its first frame. A blank id stands for the name of its object.</summary>
    void SetSubmissionID(string? id);
}

/// <summary>Finds the record of a task.</summary>
internal static class SubmissionSaves
{
    /// <param name="saves">Of the current area; null where no level runs.</param>
    public static T? GetOrCreate<T>(List<T>? saves, string submissionID, SceneObject task) where T : SubmissionSave, new()
    {
        if (saves is null)
            return null;

        var id = string.IsNullOrWhiteSpace(submissionID) ? task.Name : submissionID.Trim();
        if (saves.Find(save => save.SubmissionID == id) is { } found)
            return found;

        var created = new T { SubmissionID = id };
        saves.Add(created);
        LevelSaveData.SaveAtCurrentTier();
        return created;
    }
}
