namespace Velmoor.Game.CampCombat.Database;

/// <summary>How long the contest waits for the database. What it has given up on may still arrive.</summary>
internal static class CampTimeout
{
    private const float Seconds = 12f;
    private const string What = "[CampCombat] A request";
    private const string Message = "Firebase connection timed out. Please retry.";

    public static Task WithTimeout(this Task task) => task.Within(Seconds, What, Message);

    public static Task<T> WithTimeout<T>(this Task<T> task) => task.Within(Seconds, What, Message);
}
