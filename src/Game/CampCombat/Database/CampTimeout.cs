namespace Velmoor.Game.CampCombat.Database;

/// <summary>How long the contest waits for the database. What it has given up on may still arrive.</summary>
internal static class CampTimeout
{
    private const float Seconds = 12f;

    public static async Task WithTimeout(this Task task)
    {
        try
        {
            await task.Within(Seconds, "[CampCombat] A request");
        }
        catch (TimeoutException) when (!task.IsFaulted)
        {
            throw new TimeoutException("Firebase connection timed out. Please retry.");
        }
    }

    public static async Task<T> WithTimeout<T>(this Task<T> task)
    {
        await ((Task)task).WithTimeout();
        return await task;
    }
}
