using Velmoor.Engine.Sprites;
using Velmoor.Game.Gear.Rows;
using Velmoor.Game.Items;
using Velmoor.Game.Save;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Gear.Records;

/// <summary>One owned piece. What heroes wear is a <see cref="UniqueEquipmentSaveData"/>; core runes are the other kind.</summary>
[SavedIn("Equipments")]
public class EquipmentSaveData : GameItem, ISaveDataInstance
{
    /// <summary>The piece's row.</summary>
    public int ID;

    /// <summary>From 0; players see one more.</summary>
    public int Level;

    /// <summary>Unique pieces take theirs from the tier instead.</summary>
    public int Rarity;

    /// <summary>Rises with every merge.</summary>
    public int Tier;

    /// <summary>Not looked at yet.</summary>
    public bool isNew;

    public bool BalanceUpdated;

    /// <summary>Safe from merges, salvage and resets.</summary>
    public bool Favourited;

    public EquipmentPosition EquipmentPosition;
    public List<AffixSave> SavedAffixes = [];

    public string KEY { get; set; } = "";

    /// <summary>Changes with all that decides what the piece does while it is worn.</summary>
    internal string WornSignature =>
        $"{KEY}:{ID}:{Level}:{Tier}:{EquipmentPosition}:{string.Join(',', SavedAffixes.Select(affix => $"{affix?.Key}={affix?.rolledValue}"))}";

    public override int GetItemRarity() => Rarity;

    public override string GetItemName() => "";

    public override Sprite? GetSpriteIcon() => null;

    public virtual void SetToNotNew() => isNew = false;

    public virtual void Salvage()
    {
    }

    public AffixSave? GetAffixSave(string key) => SavedAffixes.Find(affix => affix.Key == key);

    /// <summary>Whether the tables have changed under the piece. Nobody wears it then, until the player resets it.</summary>
    public virtual (bool NeedsReset, string Reason) EquipmentBalancedUpdated(EquipmentDataBase? data)
    {
        foreach (var saved in SavedAffixes)
        {
            if (FindAffixMismatch(saved.Key, data) is { } reason)
                return (true, reason);
        }

        return (false, "");
    }

    /// <summary>The first roll as cards show it, golden when it could not be better.</summary>
    public string GetDisplayValue()
    {
        if (SavedAffixes is not [var first, ..])
            return "";
        if (AffixData.GetAffixDataWithFallback(first.Key, log: true) is not { } affix)
        {
            Log.Warning($"EquipmentSaveData.GetDisplayValue: missing affix data for key '{first.Key}'.");
            return "";
        }

        var value = affix.GetRolledMinMaxValue(first);
        return $"{value}{affix.Suffix}".ColorChange(value == affix.MaxValue ? TextColors.Value : TextColors.Affix);
    }

    private string? FindAffixMismatch(string? key, EquipmentDataBase? data)
    {
        var name = data?.Key ?? "Unknown";
        switch (AffixData.GetAffixDataWithFallback(key, log: true))
        {
            case null:
                Log.Warning($"EquipmentBalancedUpdated: affix key '{key}' could not be resolved for equipment '{name}' (ID {ID}).");
                return $"Affix '{key}' no longer exists.";
            case { Available: false } affix:
                Log.Warning($"EquipmentBalancedUpdated: affix '{key}' resolved to '{affix.Key}' but it is not available.");
                return "Data Not Available.";
            case var affix when !AffixRules.HaveCrossReferenceTags(data?.EquipmentTags, affix.EquipmentTags):
                Log.Warning($"EquipmentBalancedUpdated: equipment tag mismatch for '{name}'.");
                return "EquipmentTag Not Longer Match.";
            default:
                return null;
        }
    }
}
