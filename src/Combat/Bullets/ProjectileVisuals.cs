using Velmoor.Engine.Areas;
using Velmoor.Engine.Drawing;
using Velmoor.Engine.Drawing.Effects;

namespace QV.Bullets;

/// <summary>How far something has fallen.</summary>
public interface IProjectileFallState
{
    /// <summary>0 at the start, 1 on the ground.</summary>
    float FallProgress { get; }

    float GroundHeight { get; }
}

/// <summary>
/// What can be seen of a projectile, through all its flights: trails and particles finish after its end, the body goes
/// at once. It may keep a shadow below it, and let its visual root fall to the ground.
/// </summary>
public sealed class ProjectileVisuals
{
    private const float ShadowHeight = 0.1f;

    private readonly Transform _transform;
    private readonly Transform? _root;
    private readonly List<Trail> _trails;
    private readonly List<ParticleSystem> _particles;
    private readonly List<Renderer> _renderers;
    private readonly bool[] _defaults;
    private IProjectileFallState? _fallState;
    private Transform? _shadow;
    private Transform? _shadowRoot;
    private Vector3 _initialRootPosition;
    private Vector3 _initialShadowScale;
    private Vector3 _fallStartPosition;
    private float _initialHeight;
    private float _initialShadowSize;
    private float _facing;

    /// <param name="root">What is hidden at the end; may be the projectile itself, which then stays.</param>
    public ProjectileVisuals(Transform transform, Transform? root)
    {
        _transform = transform;
        _root = root;
        _trails = transform.Object.FindAllInChildren<Trail>(includeInactive: true);
        _particles = transform.Object.FindAllInChildren<ParticleSystem>(includeInactive: true);
        _renderers = transform.Object.FindAllInChildren<Renderer>(includeInactive: true);
        _defaults = [.. _renderers.Select(renderer => renderer.Enabled)];
    }

    private Quaternion Heading => Angle.AroundUp(_facing);

    public ProjectileVisuals WithGroundShadow(Transform groundShadow)
    {
        _shadow = groundShadow;
        return this;
    }

    /// <param name="groundShadowRoot">Moves with the projectile over the ground and carries the shadow.</param>
    /// <param name="initialShadowSize">The share of its size with which the shadow begins to grow.</param>
    /// <param name="facing">Degrees around the upright axis.</param>
    public ProjectileVisuals WithFalling(
        IProjectileFallState state, Transform? groundShadow, Transform? groundShadowRoot, float initialHeight, float initialShadowSize, float facing)
    {
        _fallState = state;
        _shadow = groundShadow;
        _shadowRoot = groundShadowRoot;
        _initialHeight = initialHeight;
        _initialShadowSize = initialShadowSize;
        _facing = facing;
        _initialRootPosition = _root?.LocalPosition ?? Vector3.Zero;
        _initialShadowScale = groundShadow?.LocalScale ?? Vector3.One;
        return this;
    }

    /// <summary>As good as new, for the next flight.</summary>
    public void Reset()
    {
        foreach (var trail in _trails)
        {
            trail.Clear();
            trail.IsEmitting = true;
        }

        foreach (var particles in _particles)
            particles.StopAndClear(withChildren: false);
        for (var i = 0; i < _renderers.Count; i++)
            _renderers[i].Enabled = _defaults[i];
        ShowRootBelow(true);
        if (_fallState is null)
            return;

        PutRootBack();
        if (_shadowRoot is not null)
            _shadowRoot.Object.Active = true;
        if (_shadow is null)
            return;
        _shadow.Object.Active = true;
        _shadow.LocalScale = _initialShadowScale;
    }

    public void Launch()
    {
        if (_fallState is not null)
        {
            _transform.Rotation = Heading;
            PutRootBack();
            _fallStartPosition = _root?.Position ?? Vector3.Zero;
        }

        Update();
        foreach (var particles in _particles)
        {
            if (particles.Settings.PlaysByItself && particles.Object.ActiveInHierarchy)
                particles.Play(withChildren: false);
        }
    }

    /// <summary>After each step of the flight.</summary>
    public void Update()
    {
        if (_fallState is not null)
        {
            Fall(Math.Clamp(_fallState.FallProgress, 0f, 1f), _fallState.GroundHeight);
        }
        else if (_shadow is not null)
        {
            _shadow.Position = Slopes.Raise(_transform.Position with { Y = ShadowHeight });
            _shadow.Rotation = Quaternion.Identity;
        }
    }

    /// <summary>The flight is over: what still glows fades by itself.</summary>
    public void StopEmission()
    {
        if (_shadowRoot is not null)
            _shadowRoot.Object.Active = false;
        foreach (var trail in _trails)
            trail.IsEmitting = false;
        foreach (var particles in _particles)
            particles.Stop(withChildren: false);
        foreach (var renderer in _renderers)
        {
            if (renderer is not (Trail or ParticleSystem))
                renderer.Enabled = false;
        }
    }

    public void ShowRoot()
    {
        if (_root is not null)
            _root.Object.Active = true;
    }

    public void HideRoot() => ShowRootBelow(false);

    private void ShowRootBelow(bool isShown)
    {
        if (_root is not null && _root != _transform)
            _root.Object.Active = isShown;
    }

    private void PutRootBack()
    {
        if (_root is not null)
            _root.LocalPosition = _initialRootPosition with { Y = MathF.Max(_initialHeight, 0f) };
    }

    private void Fall(float progress, float groundHeight)
    {
        _transform.Rotation = Heading;
        if (_root is not null)
            _root.Position = _fallStartPosition with { Y = _fallStartPosition.Y + progress * (groundHeight - _fallStartPosition.Y) };
        if (_shadowRoot is not null)
            _shadowRoot.Position = _transform.Position with { Y = groundHeight };
        if (_shadow is null)
            return;
        var start = Math.Clamp(_initialShadowSize, 0f, 1f);
        _shadow.LocalScale = _initialShadowScale * (start + progress * (1f - start));
    }
}
