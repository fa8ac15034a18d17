using System.Diagnostics.CodeAnalysis;
using QV.Buffs;
using QV.CharacterViews;
using QV.Pooling;
using Velmoor.Engine;
using Velmoor.Engine.Animation;
using Velmoor.Engine.Drawing.Materials;
using Velmoor.Engine.Tweens;

namespace QV.BuffViews;

/// <summary>
/// Shows an actor's buffs on its character: a visual for each, a tint and a glow from the newest that have one, and the
/// warning before it attacks.
/// </summary>
public class BuffEffectView : Component
{
    private const float FullWarning = 25f;

    private readonly Dictionary<Buff, SceneObject> _visuals = [];
    private IBuffViewOwner? _owner;
    private CharacterViewBase? _characterView;
    private Tween? _attackWarning;
    private Tween? _layer1Fade;

    /// <summary>Seconds until the warning is at its brightest.</summary>
    public float AttackColorWarningTweenDuration { get; set; } = 0.5f;

    /// <summary>Seconds that a visual has to finish.</summary>
    protected virtual float BuffVisualReturnDelay => 3f;

    private CharacterPaint Paint => new(_characterView);

    protected override void OnCreated() => _characterView = Find<CharacterViewBase>();

    protected override void OnStarted() => Bind();

    protected override void OnTeardown() => Initialize(null);

    /// <summary>Shows the buffs of this actor from now on; null shows none.</summary>
    public void Initialize(IBuffViewOwner? owner)
    {
        Unbind();
        if (owner != _owner)
            ClearAll();
        _owner = owner;
        Bind();
    }

    /// <summary>Works out tint and glow anew.</summary>
    public void RefreshStatusVisual() => ShowStatus(except: null);

    /// <summary>Shows a buff whose look has changed.</summary>
    /// <param name="restart">Begins its visual anew.</param>
    public void RefreshBuffVisual(Buff? buff, bool restart)
    {
        if (buff?.RootBuffData is null || _owner?.ActiveBuffs.Contains(buff) != true)
            return;
        if (restart)
            TakeVisual(buff);
        AddBuff(buff);
    }

    public void PlayLayer1AlphaFade(float from, float to, float duration)
    {
        SetLayer1AlphaImmediate(from);
        _layer1Fade = Tween.Value(from, to, duration, alpha => Paint.SetLayer1Alpha(alpha)).With(Ease.Linear).On(this).EndsWithPlay(completes: true);
    }

    public void SetLayer1AlphaImmediate(float value)
    {
        _layer1Fade?.Kill();
        Paint.SetLayer1Alpha(value);
    }

    public void ResetLayer1Alpha()
    {
        _layer1Fade?.Kill();
        Paint.ResetLayer1Alpha();
    }

    protected virtual bool ShouldShowBuffVisual(Buff buff) => true;

    /// <summary>Where the visuals of a row sit: on its bone, else on the character itself.</summary>
    protected virtual Transform GetBuffTargetTransform(BuffData? data) =>
        (data is null ? null : Find<Rig>()?.Anchor(data.GetAnimatorBoneTransform()))?.Transform ?? Transform;

    private void Bind()
    {
        if (_owner is null)
            return;

        Unbind();
        _owner.OnGameActorInitialize.Add(BeginLife);
        _owner.OnTakeDamage.Add(RemoveAttackWarning);
        _owner.OnDestroyed.Add(LeaveOwner);
        _owner.OnBuffAdded += AddBuff;
        _owner.OnBuffRemoved += RemoveBuff;
        _owner.OnAboutToAttack += PlayAttackWarning;
        _owner.OnAboutToAttackCleared += RemoveAttackWarning;
        _owner.OnVisibilityChanged += SetVisible;
        ShowAll();
    }

    private void Unbind()
    {
        if (_owner is null)
            return;

        _owner.OnGameActorInitialize.Remove(BeginLife);
        _owner.OnTakeDamage.Remove(RemoveAttackWarning);
        _owner.OnDestroyed.Remove(LeaveOwner);
        _owner.OnBuffAdded -= AddBuff;
        _owner.OnBuffRemoved -= RemoveBuff;
        _owner.OnAboutToAttack -= PlayAttackWarning;
        _owner.OnAboutToAttackCleared -= RemoveAttackWarning;
        _owner.OnVisibilityChanged -= SetVisible;
    }

    private void BeginLife()
    {
        ClearVisuals();
        _attackWarning?.Kill();
        _layer1Fade?.Kill();
        _characterView.OrNull()?.RefreshVisualCache();
        _characterView.OrNull()?.ClearRendererPropertyBlocks();
        ShowAll();
        RefreshStatusVisual();
    }

    private void LeaveOwner()
    {
        ClearAll();
        Unbind();
    }

    private void ShowAll()
    {
        for (var i = 0; i < _owner?.ActiveBuffs.Count; i++)
            AddBuff(_owner.ActiveBuffs[i]);
    }

    private void ClearAll()
    {
        ClearVisuals();
        RemoveAttackWarning();
        ResetLayer1Alpha();
        ClearStatus();
    }

    private void ClearVisuals()
    {
        foreach (var buff in _visuals.Keys)
            TakeVisual(buff);
    }

    private void SetVisible(bool isVisible) => _characterView.OrNull()?.SetRenderersVisible(isVisible);

    private void AddBuff(Buff buff)
    {
        RefreshStatusVisual();
        if (_visuals.ContainsKey(buff) || !ShouldShowBuffVisual(buff) || buff.RootBuffData is not { } row
            || !TryMakeVisual(row.BuffStartVisualPrefabPath, "buff visual", out var visual))
            return;

        visual.SetParent(GetBuffTargetTransform(row).Object);
        visual.Transform.LocalPosition = Vector3.Zero;
        visual.Transform.LocalRotation = Quaternion.Identity;
        visual.Transform.LocalScale = Vector3.One;
        Play(visual);
        _visuals[buff] = visual;
    }

    private void RemoveBuff(Buff buff)
    {
        TakeVisual(buff);
        if (buff.RootBuffData is { } row && TryMakeVisual(row.BuffEndVisualPrefabPath, "buff end visual", out var visual))
        {
            var target = GetBuffTargetTransform(row);
            visual.Transform.Place(target.Position, target.Rotation);
            Play(visual);
            Return(visual);
        }

        ShowStatus(except: buff); // the owner may still list it
    }

    private void TakeVisual(Buff buff)
    {
        if (!_visuals.Remove(buff, out var visual) || !visual.Exists())
            return;
        visual.Find<BuffVisual>()?.StopBuffVfx();
        Return(visual);
    }

    private static bool TryMakeVisual(string path, string what, [NotNullWhen(true)] out SceneObject? visual)
    {
        visual = null;
        if (string.IsNullOrWhiteSpace(path))
            return false;
        if (BuffViewSettings.LoadPrefab(path) is not { } template)
        {
            Log.Warning($"Failed to load {what} prefab: {path}");
            return false;
        }

        visual = PoolingSystem.Instance?.GetObjectFromPool(template, childOfPoolingSystem: true) ?? template.Instantiate();
        return true;
    }

    /// <summary>Any effect will do as a visual.</summary>
    private static void Play(SceneObject visual) => (visual.Find<BuffVisual>() ?? visual.Add(new BuffVisual())).PlayBuffVfx();

    /// <summary>Leaves it where it is, to finish by itself.</summary>
    private void Return(SceneObject visual)
    {
        if (visual.ActiveInHierarchy)
            visual.SetParent(null);
        else
            visual.Active = false;

        if (PoolingSystem.Instance is { } pool)
            pool.ReturnObjectToPool(visual, BuffVisualReturnDelay, childOfPoolingSystem: true);
        else
            visual.DestroyAfter(BuffVisualReturnDelay);
    }

    private void ShowStatus(Buff? except)
    {
        Color? tint = null;
        Color? glow = null;
        for (var i = (_owner?.ActiveBuffs.Count ?? 0) - 1; i >= 0 && (tint is null || glow is null); i--)
        {
            var buff = _owner!.ActiveBuffs[i];
            if (buff == except || buff.RootBuffData is not { } row)
                continue;
            if (tint is null && row.TryGetStatusEffectColor(out var color))
                tint = color;
            if (glow is null && row.TryGetStatusEmissiveColor(out color))
                glow = color;
        }

        if (tint is null && glow is null)
        {
            ClearStatus();
            return;
        }

        Paint.Set(MaterialProperty.StatusColor, tint ?? BuffViewSettings.ClearedStatusEffect());
        Paint.Set(MaterialProperty.StatusEmission, glow ?? BuffViewSettings.InactiveEmission());
    }

    private void ClearStatus()
    {
        Paint.Restore(MaterialProperty.StatusColor);
        Paint.Restore(MaterialProperty.StatusEmission);
    }

    private void PlayAttackWarning()
    {
        _attackWarning?.Kill();
        SetWarning(0f);
        _attackWarning = Tween.Value(0f, FullWarning, MathF.Max(AttackColorWarningTweenDuration, 0.01f), SetWarning)
            .With(Ease.Linear).On(this).EndsWithPlay();
    }

    private void RemoveAttackWarning()
    {
        _attackWarning?.Kill();
        Paint.Restore(MaterialProperty.Warning);
    }

    private void SetWarning(float brightness) => Paint.Set(MaterialProperty.Warning, brightness);
}
