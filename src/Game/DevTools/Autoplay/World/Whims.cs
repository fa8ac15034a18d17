using Velmoor.Game.Data;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.Rows;
using static Velmoor.Game.DevTools.Autoplay.Glance;

namespace Velmoor.Game.DevTools.Autoplay.World;

/// <summary>
/// For a player who changes the difficulty in the middle of anything. It looks around there for some minutes, or until it falls,
/// and goes back to where it was.
/// </summary>
internal sealed class Whims(Pursuit pursuit)
{
    private const float LeastSecondsBetween = 600f;
    private const float MostSecondsBetween = 2400f;
    private const float SecondsAway = 300f;

    private (string AreaKey, int Tier)? _goal;
    private (string AreaKey, int Tier)? _home; // while it is away
    private float _leavesAt = LeastSecondsBetween;

    public bool IsFickle { get; set; }
    public bool IsAway => _home is not null;

    public void GoHome() => _leavesAt = 0f;

    /// <returns>Whether it is on its way there or back.</returns>
    public bool TryTravel()
    {
        if (IsFickle && _goal is null && Time.UnscaledNow > _leavesAt)
            _goal = _home ?? Leave();
        if (_goal is not var (areaKey, tier))
            return false;
        if (!IsIn(areaKey, tier))
        {
            pursuit.Travel(areaKey, tier);
            return true;
        }

        if (_goal == _home)
            _home = null;
        _goal = null;
        _leavesAt = Time.UnscaledNow + (IsAway ? SecondsAway : Dice.Range(LeastSecondsBetween, MostSecondsBetween));
        return false;
    }

    /// <returns>Null while there is no other difficulty, or no way back.</returns>
    private (string AreaKey, int Tier)? Leave()
    {
        var here = (Level.CurrentAreaData!.Key, Level.CurrentTier);
        var goals = (
            from tier in Enumerable.Range(0, DifficultySystem.LastTier + 1)
            from area in GameDataManager.Instance.GetAllGameData<AreaData>()!
            where tier != Level.CurrentTier && area.HaveWaystone && DifficultySystem.CanTeleportToWaystone(tier, area.Key)
            select (area.Key, tier)).ToList();
        if (goals.Count == 0 || !DifficultySystem.CanTeleportToWaystone(here.CurrentTier, here.Key))
            return null;

        _home = here;
        return Dice.Pick(goals);
    }
}
