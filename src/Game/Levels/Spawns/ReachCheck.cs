using Velmoor.Game.Actors;

namespace Velmoor.Game.Levels.Spawns;

/// <summary>Whether the hero can walk to a place. The answer is cached for a moment: a search that fails visits the whole area.</summary>
internal sealed class ReachCheck
{
    private const float CacheSeconds = 0.25f;

    private bool _isReachable;
    private float _nextSearchTime;

    public bool IsReachable(HeroPlayer hero, Vector3 place)
    {
        if (!hero.ActiveAndEnabled)
            return false;

        if (Time.UnscaledNow >= _nextSearchTime)
        {
            _nextSearchTime = Time.UnscaledNow + CacheSeconds;
            _isReachable = NavmeshUltility.IsPointReachable(hero.Agent, place);
        }

        return _isReachable;
    }
}
