/*
 * Puts a stored rune to work on a hero and takes it off again. Equip clears what an earlier rune
 * left, turns the supports into stat modifiers and abilities, and last hands the core affix with
 * all the supports to the effect controller. What was granted is kept in lists on this actor, from
 * which ClearEquippedContent takes it back. Equip can be called again with another record, while
 * UnEquip also destroys the object.
 */
using QV.GameActors;
using Velmoor.Game.Abilities.Rows;
using Velmoor.Game.Actors;
using Velmoor.Game.CoreRunes.Catalog;
using Velmoor.Game.CoreRunes.Records;
using Velmoor.Game.Gear;
using Velmoor.Game.Gear.Rows;

namespace Velmoor.Game.CoreRunes;

/// <summary>A rune at work on a hero: its supports raise his stats, and its core goes to the effect controller.</summary>
public sealed class CoreRune : GameActor, IAffixEquipable
{
    private readonly List<IDisposable> _abilities = [];

    public Dictionary<string, GameActor> Equippped_Abilities { get; } = [];
    public List<StatModifier> Equipped_StatModifiers { get; } = [];
    public CoreRuneSaveData? SaveData { get; private set; }
    public CoreRuneEffectController? EffectController { get; private set; }

    public void Equip(CoreRuneSaveData record, CharacterActor wearer)
    {
        // Comes before the checks, so that a record which cannot be equipped, or a feature that is
        // switched off, leaves no bonus of the last rune behind.
        ClearEquippedContent();
        if (!CoreRuneFeature.IsEnabled || !record.IsEquippable())
            return;

        SaveData = record;
        SetOwner(wearer);
        Initialize(0);
        var supports = record.GetSupportAffixes();
        foreach (var support in supports)
            EquipSupport(support, wearer);

        var core = record.GetCoreAffix()!;
        // The component is made once and kept; a later Equip initializes the same one again.
        EffectController ??= Object.Add(new CoreRuneEffectController());
        EffectController.Initialize(core.Key, core.rolledValue, wearer, supports);
    }

    public void UnEquip()
    {
        ClearEquippedContent();
        SaveData = null;
        Object.Destroy();
    }

    /// <summary>What a support of the catalog adds, in the units of the stat that it raises.</summary>
    internal static int GetStatValue(AffixSave support, string statTag)
    {
        // A roll of 7 becomes 70 for CriticalChance, but stays 7 for BlockChance.
        var unitsPerPercent = statTag is "CriticalChance" or "DodgeChance" ? 10 : 1; // fights read these two in thousandths
        return CoreRuneContentCatalog.ClampRolledValue(support.Key, support.rolledValue) * unitsPerPercent;
    }

    private void ClearEquippedContent()
    {
        EffectController?.Clear();
        _abilities.ForEach(static ability => ability.Dispose());
        _abilities.Clear();
        IAffixEquipable.UnEquipAffixes(this);
    }

    private void EquipSupport(AffixSave support, CharacterActor wearer)
    {
        // A key that is no catalog support but has an affix row is equipped the way gear is.
        // Otherwise the catalog is asked, and its summon supports are passed over here, because
        // they reach the summon pack through the controller. A key that neither knows adds
        // nothing.
        if (!CoreRuneContentCatalog.IsSupportAffixKey(support.Key)
            && AffixData.GetAffixDataWithFallback(support.Key, log: false) is { } row)
            IAffixEquipable.EquipAffix(row, this, wearer, this, CoreRuneContentCatalog.CreateRuntimeAffixSave(support, row));
        else if (CoreRuneContentCatalog.FindCandidate(support.Key) is { Family: not CoreRuneFamily.Summon } candidate)
            EquipCatalogStatAffix(support, candidate.StatTag, wearer);
    }

    private void EquipCatalogStatAffix(AffixSave support, string statTag, CharacterActor wearer)
    {
        var modifier = new StatModifier();
        var calculation = CoreRuneContentCatalog.GetSupportCalculationType(support, statTag);
        modifier.AttachToCombatUnit(wearer.CombatUnit, statTag, GetStatValue(support, statTag), calculation);
        Equipped_StatModifiers.Add(modifier);

        // A chance to burn needs the ability that rolls it, which gear with the same stat brings, too
        var likeGear = CombatRows.All<AffixData>().FirstOrDefault(row => row.StatTag == statTag && row.AbilityKey.Length > 0);
        if (likeGear is not null && wearer.GrantAbility(likeGear.AbilityKey, this, wearer) is { } ability)
            _abilities.Add(ability);
    }
}
