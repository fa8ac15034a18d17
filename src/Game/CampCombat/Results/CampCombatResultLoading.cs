namespace Velmoor.Game.CampCombat.Results;

/// <summary>Lets an area's loading wait a little for last season's result, so that the player meets no second wait.</summary>
public static class CampCombatResultLoading
{
    public const int ExtraLoadingMilliseconds = 3000;
    public const int ServerReadTimeoutSeconds = 8;

    public static Task WaitBeforeAreaReadyAsync(Task preload) => preload.EndsWithin(ExtraLoadingMilliseconds / 1000f);
}
