using QV.GameActors;
using Velmoor.Game.Attacks.Launchers;
using Velmoor.Game.Attacks.Rows;
using Velmoor.Game.Data;
using Velmoor.Game.Gear;
using Velmoor.Game.Gear.Rows;

namespace Velmoor.Game.Attacks.Damage;

/// <summary>A weapon in a hand, or one that would be in it.</summary>
/// <param name="Stats">The weapon's own; most bonuses go to whoever holds it.</param>
internal readonly record struct HeldWeapon(EquipmentDataBase Row, int Level, CombatUnit Stats)
{
    public static HeldWeapon? Of(UniqueWeapon? weapon) =>
        weapon is { EquipmentData: { } row, SaveDataBase: { } save, CombatUnit: { } stats } ? new HeldWeapon(row, save.Level, stats) : null;

    /// <summary>The row of its blow, or of what it shoots.</summary>
    public AttackData? FindAttack()
    {
        var weapon = Template.Find(Row.PrefabPath)?.Sample;
        var shot = weapon?.FindInChildren<BulletLauncher>(includeInactive: true)?.BulletTemplate?.Sample;
        var attack = (shot ?? weapon)?.FindInChildren<Attack>(includeInactive: true);
        return GameDataManager.Instance.GetGameDataWithKey<AttackData>(attack?.SourceKey ?? "");
    }
}
