namespace Velmoor.Game.Levels.Props.Tasks;

/// <summary>A task in an area whose progress is saved under an id.</summary>
public interface ISubmissionPoint
{
    /// <summary>For before its first frame. A blank id stands for the name of its object.</summary>
    void SetSubmissionID(string? id);
}
