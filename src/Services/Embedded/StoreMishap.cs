namespace Velmoor.Services.Embedded;

/// <summary>What has happened to the file with everything in it, for the player to hear before they play on.</summary>
/// <param name="CopyMadeAt">When the copy was made that has taken the file's place; null when there was none.</param>
public sealed record StoreMishap(StoreLoss Loss, DateTime? CopyMadeAt = null);

public enum StoreLoss
{
    /// <summary>All that the player has done is there.</summary>
    Nothing,

    /// <summary>What came after the copy may be missing.</summary>
    SinceCopy,

    /// <summary>There was no whole copy. What could be read is there.</summary>
    Unknown,
}
