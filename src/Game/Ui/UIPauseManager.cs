namespace Velmoor.Game.Ui;

/// <summary>Stops game time while at least one part of the interface asks for it.</summary>
public static class UIPauseManager
{
    [ThreadStatic] private static HashSet<EngineObject>? _requesters;

    public static bool HasActivePauseRequesters
    {
        get
        {
            _requesters?.RemoveWhere(static requester => !requester.Exists());
            return _requesters is { Count: > 0 };
        }
    }

    /// <summary>Holds the pause until it is released or the requester is destroyed.</summary>
    public static void AcquirePause(EngineObject requester)
    {
        (_requesters ??= []).Add(requester);
        TimeScale.Hold(requester, 0f);
    }

    public static void ReleasePause(EngineObject requester)
    {
        if (_requesters?.Remove(requester) == true)
            TimeScale.Release(requester);
    }

    public static void ClearAllPauses()
    {
        foreach (var requester in _requesters ?? [])
            TimeScale.Release(requester);
        _requesters?.Clear();
    }
}
