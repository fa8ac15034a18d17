using QV.GameActors;

namespace Velmoor.Game.Actors;

/// <summary>Pairs the actors in play with their stats. The first pairing of an actor stays.</summary>
public static class CombatUnitContainer
{
    [ThreadStatic] private static HashSet<CombatUnit>? _units;
    [ThreadStatic] private static Dictionary<Actor, CombatUnit>? _unitOfActor;

    public static void Register(CombatUnit unit, Actor actor)
    {
        (_units ??= []).Add(unit);
        (_unitOfActor ??= []).TryAdd(actor, unit);
    }

    /// <summary>Also for an actor that is being destroyed: its teardown is what calls this.</summary>
    public static void Remove(CombatUnit? unit, Actor? actor)
    {
        if (unit is null || actor is null)
            return;

        _units?.Remove(unit);
        if (_unitOfActor is not null && _unitOfActor.Remove(actor, out var first))
            _units?.Remove(first);
    }

    public static CombatUnit? GetByActor(Actor? actor) => actor.Exists() ? _unitOfActor?.GetValueOrDefault(actor) : null;

    /// <summary>Forgets everybody, and silences their stats.</summary>
    public static void ClearAll()
    {
        Log.Info("CLEAR");
        foreach (var stat in (_units ?? []).SelectMany(unit => unit.GetAllStatsFields()))
            stat.ClearEvent();
        _units = null;
        _unitOfActor = null;
    }
}
