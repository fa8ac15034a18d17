using QV.Affixes;
using QV.GameActors;
using Velmoor.Game.Actors;
using Velmoor.Game.Actors.Loadout;
using Velmoor.Game.Actors.Rows;
using Velmoor.Game.Attacks;
using Velmoor.Game.Attacks.Damage;
using Velmoor.Game.Data;
using Velmoor.Game.Gear;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Save;

namespace Velmoor.Game.Heroes;

/// <summary>The figures that a hero fights with, the same on every screen. Chance and damage of critical hits are percentages.</summary>
/// <param name="AttackMin">What a blow deals at least to a foe of his level without defences.</param>
/// <param name="MagicAttack">The percentage by which magic hits harder than the weapon alone.</param>
public readonly record struct StatsSnapshot(
    int AttackMin, int AttackMax, float MagicAttack, float CriticalChance, float CriticalDamage,
    int Health, float Armor, float Recovery, float MovementSpeed)
{
    public static StatsSnapshot Of(HeroBase hero) => Of(hero.CombatUnit!, HeldWeapon.Of(hero.uniqueWeapon));

    /// <summary>A hero of the player's: the leader as he stands there, any other in what he wears.</summary>
    public static StatsSnapshot Of(int heroID) =>
        heroID == PartySaveData.LeaderID ? PartyManager.Instance?.LeaderHeroPlayer is { } leader ? Of(leader) : default
        : Of(heroID, HeroSaveData.Find(heroID)?.GetWornUniques() ?? []);

    /// <summary>A hero as he would be in these pieces. All is 0 for one whose row is gone.</summary>
    internal static StatsSnapshot Of(int heroID, IReadOnlyList<UniqueEquipmentSaveData> worn) =>
        GameDataManager.Instance.GetGameDataWithID<CharacterData>(heroID) is { } row ? Of(row, worn) : default;

    /// <summary>A hero whom the player does not own yet, as he will join: with the upgrades, and the weapon that he brings.</summary>
    public static StatsSnapshot OfNewcomer(CharacterData row) => Of(row, [HeroSaveData.PrepareBrought(
        UniqueEquipmentSaveData.Create(StarterHeroABTest.GetStarterEquipmentIDForHero(row.ID), tier: 0, isNew: false))]);

    /// <summary>A hero who may stand nowhere, as he would be in these pieces: with the upgrades, and without what passes.</summary>
    internal static StatsSnapshot Of(CharacterData row, IReadOnlyList<UniqueEquipmentSaveData> worn)
    {
        var stats = new CombatUnit();
        stats.AddStat("MaxHealth", row.Health);
        stats.AddStat("MovementSpeed", row.MovementSpeed);
        HeroBase.SetStartingStats(stats, row);
        UpgradeRules.Attach(SaveHandler.GetAll<UpgradeSaveData>(), stats);

        var pieces = worn.Where(static piece => !piece.EquipmentBalancedUpdated().NeedsReset).ToList();
        foreach (var piece in pieces)
        {
            if (PieceStats.FindImplicit(piece.Row!, piece.Level) is var (tag, amount))
                Add(tag, amount, CalculationType.Additive);
            foreach (var (line, roll) in PieceStats.LinesOf(piece, piece.Row!))
                Grant(line, roll);
        }

        foreach (var bonus in SetBonuses.Group(pieces).SelectMany(SetBonuses.GrantsOf))
            Grant(bonus, roll: null);
        HeroBase.SetMagicAttack(stats, HeroBase.GetBaseMagicAttackValue(row));
        var weapon = pieces.Find(static piece => piece.Row!.GetEquipmentGroup() == EquipmentGroup.Weapon);
        return Of(stats, weapon is null ? null : new HeldWeapon(weapon.Row!, weapon.Level, new CombatUnit()));

        void Grant(AffixDefinition grant, AffixSave? roll)
        {
            if (grant.GetAffixType() == QvAffixType.StatGrant && KivEquipmentAffixBindings.ReadStat(grant, roll) is var (tag, amount, calculation))
                Add(tag, amount, calculation);
        }

        void Add(string tag, float amount, CalculationType calculation) => new StatModifier().AttachToCombatUnit(stats, tag, amount, calculation);
    }

    /// <summary>Without a weapon he deals 0 to 0.</summary>
    public static (int Min, int Max) GetAttack(HeroBase hero) => GetAttack(hero.CombatUnit!, HeldWeapon.Of(hero.uniqueWeapon));

    /// <summary>The figures a part of the way to others.</summary>
    public StatsSnapshot Towards(StatsSnapshot to, float part)
    {
        return new StatsSnapshot(
            Whole(AttackMin, to.AttackMin), Whole(AttackMax, to.AttackMax), Mix(MagicAttack, to.MagicAttack), Mix(CriticalChance, to.CriticalChance),
            Mix(CriticalDamage, to.CriticalDamage), Whole(Health, to.Health), Mix(Armor, to.Armor),
            Mix(Recovery, to.Recovery), Mix(MovementSpeed, to.MovementSpeed));

        float Mix(float from, float end) => float.Lerp(from, end, part);
        int Whole(int from, int end) => (int)MathF.Round(Mix(from, end));
    }

    private static StatsSnapshot Of(CombatUnit stats, HeldWeapon? weapon)
    {
        var (min, max) = GetAttack(stats, weapon);
        return new StatsSnapshot(
            min, max, Final("MATK"), Final("CriticalChance") / 10f, GameValue.CriticalDamage(stats) * 100f,
            stats.GetStatByTag("MaxHealth").GetFinalValueInt(), Final("Armor"), Final("HealthRecovery"), CharacterActor.GetMovementSpeed(stats));

        float Final(string tag) => stats.GetStatByTag(tag).GetFinalValueFloat();
    }

    private static (int Min, int Max) GetAttack(CombatUnit stats, HeldWeapon? weapon) =>
        weapon is { } held && held.FindAttack() is { } attack
            ? AttackCalculation_ProjectBase.GetDamageRange(DamageSource.Of(held, attack, stats))
            : (0, 0);
}
