using Velmoor.Engine.Collisions;
using Velmoor.Engine.Drawing;
using Velmoor.Game.Heroes;
using Velmoor.Game.Levels;

namespace Velmoor.Game.Actors.Cameras;

/// <summary>
/// Hides things of the foreground altogether while they stand between its camera and the hero. In all other scenery the camera
/// only opens a hole.
/// </summary>
public sealed class OcclusionController : Component
{
    private const int MostHits = 256;

    private readonly Dictionary<Renderer, bool> _wasEnabled = [];
    private readonly HashSet<Renderer> _blocking = [];
    private RayHit[] _hits = new RayHit[16];
    private (HeroPlayer Hero, Vector3 HeroAt, Vector3 Eye, Vector3 Forward)? _lastCast;
    private float _nextForcedRefreshTime;

    public int ForegroundLayerMask { get; set; } = Layers.Mask("Foreground");
    public float SphereCastRadius { get; set; } = 0.5f;
    public float MovementThreshold { get; set; } = 0.5f;

    /// <summary>Degrees.</summary>
    public float CameraRotationThreshold { get; set; } = 0.5f;

    public float MaximumRefreshInterval { get; set; } = 0.25f;

    protected override void OnActivated() => LevelManager.OnDungeonNavmeshCreated += ShowAll;

    protected override void OnFrameUpdate()
    {
        if (PartyManager.Instance?.LeaderHeroPlayer is not { } hero)
            ShowAll();
        else if (Time.UnscaledNow >= _nextForcedRefreshTime || HasViewChanged(hero))
            RefreshOcclusion(hero);
    }

    protected override void OnDeactivated()
    {
        LevelManager.OnDungeonNavmeshCreated -= ShowAll;
        ShowAll();
    }

    private bool HasViewChanged(HeroPlayer hero) => _lastCast is not { } last || last.Hero != hero
        || Vector3.Distance(last.HeroAt, hero.Transform.Position) > MovementThreshold
        || Vector3.Distance(last.Eye, Transform.Position) > MovementThreshold
        || Angle.Between(last.Forward, Transform.Forward) > CameraRotationThreshold;

    private void RefreshOcclusion(HeroPlayer hero)
    {
        _lastCast = (hero, hero.Transform.Position, Transform.Position, Transform.Forward);
        _nextForcedRefreshTime = Time.UnscaledNow + MathF.Max(0.02f, MaximumRefreshInterval);

        _blocking.Clear();
        foreach (var hit in CastToward(hero))
        {
            if (hit.Collider.Find<Renderer>() is { } renderer && _blocking.Add(renderer) && _wasEnabled.TryAdd(renderer, renderer.Enabled))
                renderer.Enabled = false;
        }

        ShowWhatNoLongerBlocks();
    }

    private ReadOnlySpan<RayHit> CastToward(HeroPlayer hero)
    {
        var way = hero.Transform.Position - Transform.Position;
        while (true)
        {
            var count = Physics.SphereCastAll(Transform.Position, SphereCastRadius, way, _hits, way.Length(), ForegroundLayerMask);
            if (count < _hits.Length || count >= MostHits)
                return _hits.AsSpan(0, count);
            _hits = new RayHit[count * 2];
        }
    }

    private void ShowAll()
    {
        _lastCast = null;
        _blocking.Clear();
        ShowWhatNoLongerBlocks();
    }

    private void ShowWhatNoLongerBlocks()
    {
        foreach (var (renderer, wasEnabled) in _wasEnabled)
        {
            if (!_blocking.Contains(renderer) && _wasEnabled.Remove(renderer))
                renderer.OrNull()?.Enabled = wasEnabled;
        }
    }
}
