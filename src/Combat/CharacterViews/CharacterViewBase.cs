using QV.NormalizedTimeEvents;
using Velmoor.Engine.Animation;
using Velmoor.Engine.Drawing;
using Velmoor.Engine.Drawing.Materials;

namespace QV.CharacterViews;

/// <summary>
/// The look of one character: how fast it moves and acts, the flash when it is hit, how it fades away, and other
/// materials for a while.
/// </summary>
public class CharacterViewBase : Component, IAnimationSpeedTarget
{
    public static readonly MaterialProperty Layer1AlphaProperty = new("_Layer1Alpha");

    private const float DamageFlashSeconds = 0.08f;

    private readonly Dictionary<Renderer, RendererLook> _looks = [];
    private float _absoluteSpeed = 1f;
    private float _generalSpeed = 1f;
    private float _movementSpeed = 1f;
    private float _castSpeed = 1f;
    private float _attackSpeed = 1f;
    private bool _isStill;
    private bool _isFlashing;
    private Routine? _ditherFade;
    private Routine? _materialFade;

    /// <summary>What the view changes. Left empty, it takes all on and below its object.</summary>
    public List<Renderer> Renderers { get; set; } = [];

    public Animator? Animator { get; private set; }

    /// <summary>What speeds the character up or slows it down on the whole.</summary>
    public virtual float AnimSpeedMultiplier => _generalSpeed;

    public float AttackAnimSpeedMultiplier => _attackSpeed;
    public float CurrentGeneralAnimationSpeed => AbsoluteAnimationSpeed * AnimSpeedMultiplier;
    public virtual float CurrentMovementAnimationSpeed => AbsoluteAnimationSpeed * _movementSpeed * AnimSpeedMultiplier;

    /// <summary>What an action asks for, whatever the character's own speed.</summary>
    public float AbsoluteAnimationSpeed => _isStill ? 0f : _absoluteSpeed;

    /// <summary>How fast it walks, compared with its usual speed.</summary>
    protected float MovementAnimSpeedMultiplier => _movementSpeed;

    protected virtual bool AutoPopulateRenderers => true;

    private Action EndFlash => field ??= StopDamageFlash;

    protected override void OnCreated()
    {
        Animator = Find<Animator>();
        if (AutoPopulateRenderers && Renderers.Count == 0)
            Renderers = FindAllInChildren<Renderer>(includeInactive: true);
        RefreshVisualCache();
    }

    protected override void OnActivated()
    {
        _castSpeed = _absoluteSpeed = _generalSpeed = _attackSpeed = 1f; // the motor goes on setting the movement speed
        ApplyAnimationSpeedParameters();
        StopDamageFlash();
        ResetDitherTransparency();
    }

    protected override void OnDeactivated()
    {
        StopDamageFlash();
        ReleaseFadeMaterials();
    }

    /// <summary>Holds the body still, whatever speed is asked for meanwhile.</summary>
    public void HoldStill(bool isStill)
    {
        if (_isStill == isStill)
            return;
        _isStill = isStill;
        ApplyAnimationSpeedParameters();
    }

    public virtual void SetAbsoluteAnimationSpeed(float speed) => SetSpeed(ref _absoluteSpeed, speed);
    public void SetAnimSpeedModifier(float speed) => SetSpeed(ref _generalSpeed, speed);
    public void SetMovementAnimSpeedMultiplier(float speed) => SetSpeed(ref _movementSpeed, speed);
    public void SetCastAnimSpeedMultiplier(float speed) => SetSpeed(ref _castSpeed, speed);
    public void SetAttackAnimSpeedMultiplier(float speed) => SetSpeed(ref _attackSpeed, speed);

    /// <summary>Tells the animator again, because it has another controller.</summary>
    public void RefreshAnimationSpeedParameters() => ApplyAnimationSpeedParameters();

    /// <summary>Remembers the renderers' present materials as the ones to restore.</summary>
    public void RefreshVisualCache()
    {
        StopDamageFlash(); // or the flash would count as their own look
        ReleaseFadeMaterials();
        _looks.Clear();
        foreach (var renderer in Renderers)
        {
            if (renderer.Exists())
                _looks[renderer] = new RendererLook(renderer);
        }
    }

    /// <summary>The values that this renderer has instead of its materials'. Set them, then <see cref="ApplyRendererPropertyBlock"/>.</summary>
    public PropertyBlock? GetRendererPropertyBlock(Renderer? renderer) => renderer.Exists() ? LookOf(renderer).TakeValues() : null;

    public void ApplyRendererPropertyBlock(Renderer? renderer, PropertyBlock? values)
    {
        if (renderer.Exists() && values is not null)
            LookOf(renderer).Apply(values);
    }

    public void ClearRendererPropertyBlocks() => ForEachLook(0, static (look, _) => look.Renderer.SetPropertyBlock(null));

    public void RestoreRendererFloatProperty(Renderer? renderer, MaterialProperty property) => Restore(renderer, property);
    public void RestoreRendererColorProperty(Renderer? renderer, MaterialProperty property) => Restore(renderer, property);

    /// <summary>Lays a value over the materials of the whole character. Those that don't have the property stay as they are.</summary>
    public void SetPropertyOfAll(MaterialProperty property, Color color) =>
        ForEachLook((property, color), static (look, value) => look.Set(value.property, value.color));

    /// <inheritdoc cref="SetPropertyOfAll(MaterialProperty, Color)"/>
    public void SetPropertyOfAll(MaterialProperty property, float number) =>
        ForEachLook((property, number), static (look, value) => look.Set(value.property, value.number));

    /// <summary>Drops the override, so that the materials' own value shows.</summary>
    public void RestorePropertyOfAll(MaterialProperty property) => ForEachLook(property, static (look, property) => look.Restore(property));

    public bool TryGetOriginalLayer1Alpha(Renderer? renderer, out float value)
    {
        var alpha = renderer.Exists() ? LookOf(renderer).Layer1Alpha : null;
        value = alpha ?? 0f;
        return alpha is not null;
    }

    public void RestoreRendererMaterials()
    {
        ReleaseFadeMaterials();
        ForEachLook(0, static (look, _) => look.RestoreMaterials());
    }

    public void SetAllRendererMaterials(Material? material)
    {
        if (!material.Exists())
            return;
        ReleaseFadeMaterials();
        ForEachLook(material, static (look, material) => look.SetAllMaterials(material));
    }

    /// <summary>Makes the character see-through until nothing is left, on copies of its materials: other characters share the originals.</summary>
    public void FadeOutRendererMaterials(float seconds)
    {
        if (!Object.ActiveInHierarchy)
            return;
        ForEachLook(0, static (look, _) => look.BeginFade());
        _materialFade?.Stop();
        _materialFade = Start(Fade(seconds, FadeMaterials));
    }

    public void SetRenderersVisible(bool visible) => ForEachLook(visible, static (look, visible) => look.Renderer.Enabled = visible);

    /// <summary>Flashes for a moment. Another hit meanwhile makes it last longer.</summary>
    public void PlayDamageFlash()
    {
        if (!_isFlashing)
        {
            _isFlashing = true;
            ForEachLook(CharacterViewSettings.DamageFlashColor(), static (look, color) => look.Flash(color));
        }

        CallAfter(DamageFlashSeconds, EndFlash);
    }

    /// <summary>Dissolves the character. It stays dissolved until it comes back into play or is reset.</summary>
    public void PlayDitherFadeOut(float seconds)
    {
        _ditherFade?.Stop();
        if (Object.ActiveInHierarchy)
            _ditherFade = Start(Fade(seconds, SetDitherTransparency));
    }

    public void ResetDitherTransparency()
    {
        _ditherFade?.Stop();
        SetDitherTransparency(0f);
    }

    /// <summary>Writes the speeds into the animator, which ignores those that its controller does not know.</summary>
    protected virtual void ApplyAnimationSpeedParameters()
    {
        if (!Animator.Exists())
            return;
        Animator.SetFloat(CharacterAnimationParameters.AnimSpeed, CurrentGeneralAnimationSpeed);
        Animator.SetFloat(CharacterAnimationParameters.CastSpeed, _castSpeed);
        Animator.SetFloat(CharacterAnimationParameters.MovementSpeed, CurrentMovementAnimationSpeed);
        Animator.SetFloat(CharacterAnimationParameters.AttackSpeed, CurrentGeneralAnimationSpeed * _attackSpeed);
    }

    private void SetSpeed(ref float speed, float to)
    {
        const float tolerance = 0.000001f;
        if (speed == to || MathF.Abs(speed - to) < tolerance * MathF.Max(MathF.Abs(speed), MathF.Abs(to)))
            return;
        speed = to;
        ApplyAnimationSpeedParameters();
    }

    private RendererLook LookOf(Renderer renderer)
    {
        if (!_looks.TryGetValue(renderer, out var look))
            _looks[renderer] = look = new RendererLook(renderer);
        return look;
    }

    private void ForEachLook<T>(T value, Action<RendererLook, T> act)
    {
        foreach (var renderer in Renderers)
        {
            if (renderer.Exists())
                act(LookOf(renderer), value);
        }
    }

    private void Restore(Renderer? renderer, MaterialProperty property)
    {
        if (renderer.Exists())
            LookOf(renderer).Restore(property);
    }

    private void StopDamageFlash()
    {
        CancelCall(EndFlash);
        _isFlashing = false;
        ForEachLook(0, static (look, _) => look.EndFlash());
    }

    /// <param name="show">Gets how far the fade is, 0 to 1.</param>
    private static IEnumerator<Wait> Fade(float seconds, Action<float> show)
    {
        for (var elapsed = 0f; elapsed < seconds;)
        {
            elapsed += Time.Delta;
            show(MathF.Min(elapsed / seconds, 1f));
            yield return Wait.Frame;
        }

        show(1f);
    }

    private void SetDitherTransparency(float value) => SetPropertyOfAll(MaterialProperty.Dither, value);

    private void FadeMaterials(float part)
    {
        var left = 1f - part;
        foreach (var look in _looks.Values)
            look.Fade(left * left);
    }

    private void ReleaseFadeMaterials()
    {
        _materialFade?.Stop();
        foreach (var look in _looks.Values)
            look.EndFade();
    }
}
