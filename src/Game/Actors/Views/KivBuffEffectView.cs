using QV.BuffViews;
using QV.Buffs;
using Velmoor.Game.Abilities.Rows;

namespace Velmoor.Game.Actors.Views;

/// <summary>Decides which buffs of a character are seen, and where.</summary>
public sealed class KivBuffEffectView : BuffEffectView
{
    protected override float BuffVisualReturnDelay => 0f;

    internal static bool IsStun(Buff buff) => buff.RootBuffData?.GetRuntimeEffectType() == "Stun";

    protected override void OnStatusShown() => Find<StatusEffectView>()?.RestoreActiveStatusColors();

    protected override bool ShouldShowBuffVisual(Buff buff)
    {
        if (IsStun(buff) && buff.Receiver is GameActor receiver && (receiver.IsEliteOrBoss || HasEarlierTwin(receiver, buff)))
            return false;
        if (buff.RootBuffData is KivBuffData { VisualOnStackEvent: true } stacking && (stacking.StatusStackCount?.Invoke() ?? 0) < 1)
            return false;
        return StatusEffectView.Ready(buff);
    }

    protected override Transform GetBuffTargetTransform(QvBuffData? data) =>
        KivStatusFxAttachments.GetTarget(this, ResolveBuffTargetTransform(data));

    private static bool HasEarlierTwin(GameActor receiver, Buff stun) => receiver.ActiveBuffs
        .TakeWhile(other => other != stun)
        .Any(other => IsStun(other) && other.RootBuffData!.BuffStartVisualPrefabPath == stun.RootBuffData!.BuffStartVisualPrefabPath);

    private Transform ResolveBuffTargetTransform(QvBuffData? data) =>
        (data is KivBuffData row ? Find<CharacterView>()?.GetStatusMarker(row.GetStatusEffectPosition()) : null)
        ?? base.GetBuffTargetTransform(data);

    /// <summary>Buff views rent from the framework's pool, not from the game's. Without one, each poison would build its effect anew.</summary>
    [Template("BuffVisualPool")]
    private static void BuildPool(SceneObject root) => root.Add(new QV.Pooling.PoolingSystem
    {
        UsePooling = true,
        MaxIdlePerPrefab = 150,
        MaxIdleTotal = 400,
        IdleRetentionSeconds = float.PositiveInfinity,
    });
}
