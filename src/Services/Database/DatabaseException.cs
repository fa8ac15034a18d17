namespace Velmoor.Services.Database;

/// <summary>Why the database did not do what was asked. The numbers appear in support codes.</summary>
public enum DatabaseError
{
    OperationFailed = -2,
    PermissionDenied = -3,
    Disconnected = -4,
    ExpiredToken = -6,
    InvalidToken = -7,
    Unavailable = -10,
    NetworkError = -24,
}

public sealed class DatabaseException(DatabaseError error, string message, Exception? cause = null) : Exception(message, cause)
{
    public DatabaseError Error => error;

    /// <summary>The database has understood, and won't do it another time either.</summary>
    public bool IsFinal { get; init; }

    /// <summary>The account, or the update, is larger than the database takes.</summary>
    public bool IsTooLarge { get; init; }
}
