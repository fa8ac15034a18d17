using Velmoor.Services.Database;

namespace Velmoor.Game.Save;

/// <summary>What became of the changes that a flush has waited for.</summary>
/// <param name="Exception">Why the database still does not take some of them; null when it has them all.</param>
public sealed record SaveFlushResult(SaveDurabilityLevel DurabilityLevel, Exception? Exception = null)
{
    public bool CompletedSuccessfully => Exception is null;

    /// <summary>Also where the account is full: then all is stored but what it has no room for.</summary>
    public bool HasStoredAllThatFits => Exception is null or DatabaseException { IsTooLarge: true };

    public override string ToString() => $"Durability: {DurabilityLevel}. Exception: {Exception}";
}

/// <summary>Where changes wait until the database has them.</summary>
public enum SaveDurabilityLevel
{
    /// <summary>They end with the process.</summary>
    MemoryOnlyPendingWrites = 0,

    DiskBackedPendingWrites = 1,
}
