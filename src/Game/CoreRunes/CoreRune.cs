using QV.GameActors;
using Velmoor.Game.Actors;
using Velmoor.Game.CoreRunes.Catalog;
using Velmoor.Game.CoreRunes.Records;
using Velmoor.Game.Gear;
using Velmoor.Game.Gear.Rows;

namespace Velmoor.Game.CoreRunes;

/// <summary>A rune at work on a hero: its supports raise his stats, and its core goes to the effect controller.</summary>
public sealed class CoreRune : GameActor, IAffixEquipable
{
    public Dictionary<string, GameActor> Equippped_Abilities { get; } = [];
    public List<StatModifier> Equipped_StatModifiers { get; } = [];
    public CoreRuneSaveData? SaveData { get; private set; }
    public CoreRuneEffectController? EffectController { get; private set; }

    public void Equip(CoreRuneSaveData record, CharacterActor wearer)
    {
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
        EffectController ??= Object.Add(new CoreRuneEffectController());
        EffectController.Initialize(core.Key, core.rolledValue, wearer, supports);
    }

    public void UnEquip()
    {
        ClearEquippedContent();
        SaveData = null;
        Object.Destroy();
    }

    /// <param name="support">One of the catalog.</param>
    internal static StatModifier AttachSupport(AffixSave support, GameActor recipient, string statTag)
    {
        var candidate = CoreRuneContentCatalog.FindCandidate(support.Key)!;
        var unitsPerPercent = statTag is "CriticalChance" or "DodgeChance" ? 10 : 1; // fights read these two in thousandths
        var modifier = new StatModifier();
        modifier.AttachToCombatUnit(
            recipient.CombatUnit, statTag, CoreRuneContentCatalog.ClampRolledValue(candidate, support.rolledValue) * unitsPerPercent,
            CoreRuneContentCatalog.GetSupportCalculationType(support, candidate.StatTag));
        return modifier;
    }

    private void ClearEquippedContent()
    {
        EffectController?.Clear();
        IAffixEquipable.UnEquipAffixes(this);
    }

    private void EquipSupport(AffixSave support, CharacterActor wearer)
    {
        if (!CoreRuneContentCatalog.IsSupportKey(support.Key) && AffixData.GetAffixDataWithFallback(support.Key, log: false) is { } row)
            IAffixEquipable.EquipAffix(row, this, wearer, this, CoreRuneContentCatalog.CreateRuntimeAffixSave(support, row));
        else if (CoreRuneContentCatalog.FindCandidate(support.Key) is { Family: not CoreRuneFamily.Summon } candidate)
            Equipped_StatModifiers.Add(AttachSupport(support, wearer, candidate.StatTag));
    }
}
