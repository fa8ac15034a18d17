namespace Velmoor.Game.Levels.Regions;

/// <summary>What the player has pressed in the download view since the last try began.</summary>
internal sealed class DownloadViewDecision
{
    public bool CancelRequested { get; set; }
    public bool RetryRequested { get; set; }

    public void Reset() => CancelRequested = RetryRequested = false;
}
