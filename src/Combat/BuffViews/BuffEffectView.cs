/*
 * Mirrors an actor's buff list onto the character view found on creation. Initialize sets the
 * owner, and Bind subscribes to its events and shows the buffs it already has; from then on those
 * events drive visuals, warning and visibility. Each buff has at most one visual, kept in a
 * dictionary, while tint and glow are worked out anew from the whole list at every change.
 * Teardown goes through Initialize with null, which unsubscribes and clears everything.
 */
using QV.Buffs;
using QV.CharacterViews;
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
    private const float WarningBrightness = 25f;

    /// <summary>
    /// An entry is taken out before its visual is released, so a second removal of the same buff
    /// finds nothing to release.
    /// </summary>
    private readonly Dictionary<Buff, BuffVisual> _visuals = [];
    private IBuffViewOwner? _owner;
    private CharacterViewBase? _characterView;
    private Tween? _attackWarning;
    private Tween? _layer1Fade;

    /// <summary>Seconds until the warning is at its brightest.</summary>
    public float AttackColorWarningTweenDuration { get; set; } = 0.5f;

    /// <summary>Seconds that a visual has to finish.</summary>
    protected virtual float BuffVisualReturnDelay => 3f;

    /// <summary>Without one there is nothing to paint.</summary>
    private CharacterViewBase? Character => _characterView.OrNull();

    protected override void OnCreated() => _characterView = Find<CharacterViewBase>();

    protected override void OnStarted() => Bind();

    protected override void OnTeardown() => Initialize(null);

    /// <summary>Shows the buffs of this actor from now on; null shows none.</summary>
    public void Initialize(IBuffViewOwner? owner)
    {
        // Unbind works on the field, so it must run before the owner is replaced. Passing the same
        // owner again keeps its visuals, and Bind adds just those that are missing.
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
        // A buff that the owner no longer lists is ignored, so a late call can't bring its visual
        // back.
        if (buff?.RootBuffData is null || _owner?.ActiveBuffs.Contains(buff) != true)
            return;
        if (restart)
            RemoveVisual(buff);
        // Without a restart an existing visual stays as it is, and only tint and glow are
        // refreshed.
        AddBuff(buff);
    }

    public void PlayLayer1AlphaFade(float from, float to, float duration)
    {
        // A duration of zero or less jumps straight to the end value. The call also kills a
        // running fade, which would otherwise go on writing the same property.
        SetLayer1AlphaImmediate(duration > 0f ? from : to);
        if (duration > 0f)
            _layer1Fade = Tween.Value(from, to, duration, SetLayer1Alpha).With(Ease.Linear).On(this).EndsWithPlay(completes: true);
    }

    public void SetLayer1AlphaImmediate(float value)
    {
        _layer1Fade?.Kill();
        SetLayer1Alpha(value);
    }

    public void ResetLayer1Alpha()
    {
        _layer1Fade?.Kill();
        Character?.RestorePropertyOfAll(CharacterViewBase.Layer1AlphaProperty);
    }

    protected virtual bool ShouldShowBuffVisual(Buff buff) => true;

    /// <summary>Tint and glow have just been set or cleared: the moment to lay other colors over them.</summary>
    protected virtual void OnStatusShown() { }

    /// <summary>Where the visuals of a row sit: on its bone, else on the character itself.</summary>
    protected virtual Transform GetBuffTargetTransform(BuffData? data) =>
        (data is null ? null : Find<Rig>()?.Anchor(data.GetAnimatorBoneTransform()))?.Transform ?? Transform;

    private void Bind()
    {
        if (_owner is null)
            return;

        // Initialize and OnStarted can both bind the same owner. Unsubscribing first keeps each
        // handler attached once, so a buff isn't handled twice.
        Unbind();
        _owner.OnGameActorInitialize.Add(RestartForOwner);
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

        _owner.OnGameActorInitialize.Remove(RestartForOwner);
        _owner.OnTakeDamage.Remove(RemoveAttackWarning);
        _owner.OnDestroyed.Remove(LeaveOwner);
        _owner.OnBuffAdded -= AddBuff;
        _owner.OnBuffRemoved -= RemoveBuff;
        _owner.OnAboutToAttack -= PlayAttackWarning;
        _owner.OnAboutToAttackCleared -= RemoveAttackWarning;
        _owner.OnVisibilityChanged -= SetVisible;
    }

    private void RestartForOwner()
    {
        ClearVisuals();
        // Both tweens end before the property blocks are cleared, or their next step would write
        // the old effect back.
        _attackWarning?.Kill();
        _layer1Fade?.Kill();
        Character?.RefreshVisualCache();
        Character?.ClearRendererPropertyBlocks();
        ShowAll();
        // ShowAll refreshes the status only through AddBuff. With an empty buff list this call is
        // the one that clears it and reaches OnStatusShown.
        RefreshStatusVisual();
    }

    /// <summary>
    /// The field keeps the owner, but its events go unheard until Bind runs again.
    /// </summary>
    private void LeaveOwner()
    {
        ClearAll();
        Unbind();
    }

    private void ShowAll()
    {
        // Without an owner the count is null and the comparison false, so the loop doesn't start.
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
        // Removing entries from a Dictionary while enumerating it is allowed, so the keys need no
        // copy; adding one here would make the loop throw.
        foreach (var buff in _visuals.Keys)
            RemoveVisual(buff);
    }

    private void SetVisible(bool isVisible) => Character?.SetRenderersVisible(isVisible);

    private void AddBuff(Buff buff)
    {
        // Comes before the checks, because a buff that gets no visual may still bring a tint or a
        // glow.
        RefreshStatusVisual();
        if (_visuals.ContainsKey(buff) || !ShouldShowBuffVisual(buff) || buff.RootBuffData is not { } row
            || BuffVisual.Spawn(row.BuffStartVisualPrefabPath, "buff visual") is not { } visual)
            return;

        visual.Object.SetParent(GetBuffTargetTransform(row).Object);
        // Local values count from the new parent, so they are set after parenting. A pooled visual
        // may still carry the pose of its last use.
        visual.Transform.LocalPosition = Vector3.Zero;
        visual.Transform.LocalRotation = Quaternion.Identity;
        visual.Transform.LocalScale = Vector3.One;
        visual.PlayBuffVfx();
        _visuals[buff] = visual;
    }

    private void RemoveBuff(Buff buff)
    {
        RemoveVisual(buff);
        if (buff.RootBuffData is { } row && BuffVisual.Spawn(row.BuffEndVisualPrefabPath, "buff end visual") is { } visual)
        {
            var target = GetBuffTargetTransform(row);
            // The end visual is placed at the target but not parented to it, so it doesn't follow
            // the character. Its release is scheduled at once, and the delay is its time to play.
            visual.Transform.Place(target.Position, target.Rotation);
            visual.PlayBuffVfx();
            visual.Release(BuffVisualReturnDelay);
        }

        ShowStatus(except: buff); // the owner may still list it
    }

    private void RemoveVisual(Buff buff)
    {
        if (!_visuals.Remove(buff, out var visual) || !visual.Exists())
            return;
        visual.StopBuffVfx();
        visual.Release(BuffVisualReturnDelay);
    }

    private void ShowStatus(Buff? except)
    {
        Color? tint = null;
        Color? glow = null;
        // Walks back from the end of the list and settles tint and glow separately. If the last
        // buff has only a tint and the one before it has both, the tint comes from the last and
        // the glow from the one before.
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
        }
        else
        {
            // When only one of the two was found, the other gets its value from the settings, so
            // no color of an earlier buff stays behind.
            Character?.SetPropertyOfAll(MaterialProperty.StatusColor, tint ?? BuffViewSettings.ClearedStatusEffect());
            Character?.SetPropertyOfAll(MaterialProperty.StatusEmission, glow ?? BuffViewSettings.InactiveEmission());
        }

        OnStatusShown();
    }

    private void ClearStatus()
    {
        Character?.RestorePropertyOfAll(MaterialProperty.StatusColor);
        Character?.RestorePropertyOfAll(MaterialProperty.StatusEmission);
    }

    private void SetLayer1Alpha(float alpha) => Character?.SetPropertyOfAll(CharacterViewBase.Layer1AlphaProperty, alpha);

    private void PlayAttackWarning()
    {
        _attackWarning?.Kill();
        SetWarning(0f);
        // The floor of 0.01 seconds keeps a zero or negative setting from reaching the tween.
        _attackWarning = Tween.Value(0f, WarningBrightness, MathF.Max(AttackColorWarningTweenDuration, 0.01f), SetWarning)
            .With(Ease.Linear).On(this).EndsWithPlay();
    }

    private void RemoveAttackWarning()
    {
        // The tween goes first; still running, it would paint the warning again after the restore.
        _attackWarning?.Kill();
        Character?.RestorePropertyOfAll(MaterialProperty.Warning);
    }

    private void SetWarning(float brightness) => Character?.SetPropertyOfAll(MaterialProperty.Warning, brightness);
}
