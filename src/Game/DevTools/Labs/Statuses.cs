/*
 * Holds the lab's own small buff table and finds rows in it by key, for both the duellists' buff
 * containers and the rules of the duel.
 */
namespace Velmoor.Game.DevTools.Labs;

/// <summary>The buffs of the lab.</summary>
internal static class Statuses
{
    /// <summary>
    /// Keys must match the Lesson names, since the rules look a row up by the lesson's text; Freeze
    /// and Shield are also asked for by name. Shield has no duration: the blow it absorbs removes
    /// it.
    /// </summary>
    private static readonly QvBuffData[] Rows =
    [
        new() { Key = "Ignite", Duration = 3f, TickInterval = 500, TickValue = "1.2", BoneTransform = "chest", StatusEffectColorHex = "#FF8A3C90", StatusEmissiveColorHex = "#4A1400", BuffStartVisualPrefabPath = "IgniteFX" },
        new() { Key = "Poison", Duration = 3f, TickInterval = 500, TickValue = "2", BoneTransform = "chest", StatusEffectColorHex = "#7BC944B0", BuffStartVisualPrefabPath = "PoisonFX" },
        new() { Key = "Bleed", Duration = 4f, TickValue = "1", SecondaryValue = "0.4", BoneTransform = "chest", StatusEffectColorHex = "#D9432F80", BuffStartVisualPrefabPath = "BleedFX" },
        new() { Key = "Freeze", Duration = 2.2f, BoneTransform = "chest", StatusEffectColorHex = "#8FD8FF", StatusEmissiveColorHex = "#143C5A", BuffStartVisualPrefabPath = "FreezeFX" },
        new() { Key = "Stun", Duration = 2.2f, BoneTransform = "head", BuffStartVisualPrefabPath = "StunFX" },
        new() { Key = "Shield", BoneTransform = "chest", StatusEffectColorHex = "#6FC0FFA0", StatusEmissiveColorHex = "#0E2E5C", BuffStartVisualPrefabPath = "BuffFX/GlowBlue", BuffEndVisualPrefabPath = "HitFX_Shield" },
    ];

    /// <summary>
    /// Matches case and all. Hit, Dodge and Block give null, which the rules take as no buff to
    /// grant.
    /// </summary>
    public static QvBuffData? Find(string key) => Array.Find(Rows, row => row.Key == key);
}
