using System.Diagnostics.CodeAnalysis;
using Velmoor.Engine.Sprites;
using Velmoor.Game.CoreRunes.Catalog;
using Velmoor.Game.Gear;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Save;

namespace Velmoor.Game.CoreRunes.Records;

/// <summary>One owned rune: a core affix and five supports. Its rarity is its Tier, from 1; Rarity follows one below.</summary>
[SavedIn("CoreRunes")]
public sealed class CoreRuneSaveData : EquipmentSaveData
{
    public const int RequiredCoreAffixCount = 1;
    public const int RequiredSupportAffixCount = 5;
    public const int RequiredTotalAffixCount = RequiredCoreAffixCount + RequiredSupportAffixCount;
    public const int MaxLockedSupports = 3;

    public CoreRuneFamily Family;

    /// <summary>Made from a family's embryo. It salvages for more.</summary>
    public bool IsFamilyLimitedCraft;

    [field: ThreadStatic]
    public static event Action? OnEquipChanged;

    [field: ThreadStatic]
    public static event Action? OnSaveDataChanged;

    [field: ThreadStatic]
    public static event Action? OnSalvaged;

    /// <summary>A list that comes from the database may have gaps.</summary>
    internal IEnumerable<AffixSave> Affixes => SavedAffixes.OfType<AffixSave>();

    private IEnumerable<AffixSave> Supports => Affixes.Where(static affix => affix.AffixSaveType == AffixSaveType.Explicit);

    /// <summary>A normal rune for the bag that is not stored yet. It takes the affixes over.</summary>
    public static CoreRuneSaveData Create(
        CoreRuneFamily family, AffixSave coreAffix, IEnumerable<AffixSave> supportAffixes, bool isFamilyLimitedCraft, string key)
    {
        var rune = new CoreRuneSaveData
        {
            KEY = key,
            Family = family,
            IsFamilyLimitedCraft = isFamilyLimitedCraft,
            Tier = CoreRuneRarity.Normal,
            SavedAffixes = [coreAffix, .. supportAffixes],
        };
        foreach (var affix in rune.SavedAffixes)
            affix.AffixSaveType = affix == coreAffix ? AffixSaveType.Runeword : AffixSaveType.Explicit;
        rune.EnsureValidAffixShape();
        return rune;
    }

    public static void NormalizeSupportAffixRarities(IEnumerable<AffixSave> affixes)
    {
        foreach (var affix in affixes)
            affix.Rarity = CoreRuneContentCatalog.GetSupportAffixRarity(affix);
    }

    /// <summary>After the load: a rune is worn if a hero names it, and by the first who does.</summary>
    public static void ReconcileEquipmentState()
    {
        if (!CoreRuneFeature.IsEnabled)
            return;

        var worn = new HashSet<CoreRuneSaveData>();
        foreach (var hero in SaveHandler.GetAll<HeroSaveData>().OrderBy(static hero => hero.ID))
        {
            if (hero.GetEquippedCoreRune() is { } rune && !worn.Add(rune))
                hero.UnEquipCoreRune(rune);
        }

        foreach (var rune in SaveHandler.GetAll<CoreRuneSaveData>().Except(worn))
        {
            if (rune.EquipmentPosition != EquipmentPosition.Bag)
                rune.MoveTo(EquipmentPosition.Bag);
        }
    }

    public int GetRarity() => CoreRuneRarity.Clamp(Tier);

    public bool CanIncreaseRarity() => Tier < CoreRuneRarity.Legendary;

    public int GetNextRarity() => CoreRuneRarity.Clamp(GetRarity() + 1);

    public override int GetItemRarity() => GetRarity() - 1;

    public override string GetItemName() => GetCoreAffix()?.Key ?? KEY;

    public override Sprite? GetSpriteIcon() => Icons.Find("RawItemIcons/Crystal");

    public AffixSave? GetCoreAffix() => Affixes.FirstOrDefault(static affix => affix.AffixSaveType == AffixSaveType.Runeword);

    /// <summary>The rune's own affixes, in the order by which they are locked and rerolled.</summary>
    public List<AffixSave> GetSupportAffixes()
    {
        NormalizeSupportAffixRarities(Supports);
        return [.. Supports];
    }

    public int CountLockedSupports() => Supports.Count(static affix => affix.isLocked);

    /// <summary>The heroes who name it: one at most in a sound account.</summary>
    public List<HeroSaveData> FindWearers() => SaveHandler.GetAll<HeroSaveData>().FindAll(hero => hero.EquippedCoreRuneKey == KEY);

    public bool TryGetInvariantViolation([NotNullWhen(true)] out string? reason) => (reason = FindViolation()) is not null;

    public bool HasValidAffixShape() => FindViolation() is null;

    public bool IsEquippable() => Family != CoreRuneFamily.None && HasValidAffixShape();

    public void EnsureValidAffixShape()
    {
        if (TryGetInvariantViolation(out var reason))
            throw new InvalidOperationException(reason);
        NormalizeSupportAffixRarities(Supports);
    }

    /// <summary>Takes it from whoever wore it. The hero's last rune returns to the bag.</summary>
    public void SetToEquip(int heroId)
    {
        if (!CoreRuneFeature.IsEnabled || !IsEquippable() || HeroSaveData.Find(heroId) is not { } hero)
            return;

        TakeOffEverybody();
        hero.GetEquippedCoreRune()?.MoveTo(EquipmentPosition.Bag);
        hero.EquipCoreRune(this);
        MoveTo(EquipmentPosition.Equipped);
        AnnounceEquipChange();
    }

    public void SetToUnEquip(int heroId)
    {
        HeroSaveData.Find(heroId)?.UnEquipCoreRune(this);
        MoveTo(EquipmentPosition.Bag);
        AnnounceEquipChange();
    }

    /// <summary>Stores what a screen has changed by itself, such as the favourite mark.</summary>
    public void PersistChanges()
    {
        EnsureValidAffixShape();
        SaveHandler.Set(this);
        OnSaveDataChanged?.Invoke();
    }

    /// <summary>Only removes it from the account. Materials and gold come from the transaction.</summary>
    public override void Salvage()
    {
        TakeOffEverybody();
        SaveHandler.Remove(this);
        OnSalvaged?.Invoke();
        AnnounceEquipChange();
    }

    internal static void AnnounceEquipChange()
    {
        OnEquipChanged?.Invoke();
        OnSaveDataChanged?.Invoke();
    }

    internal void MoveTo(EquipmentPosition position)
    {
        EquipmentPosition = position;
        SaveHandler.Set(this);
    }

    private void TakeOffEverybody() => FindWearers().ForEach(hero => hero.UnEquipCoreRune(this));

    private string? FindViolation()
    {
        if (Affixes.Count() != RequiredTotalAffixCount)
            return $"Core rune must contain exactly {RequiredTotalAffixCount} affixes.";
        if (Affixes.Count(static affix => affix.AffixSaveType == AffixSaveType.Runeword) != RequiredCoreAffixCount)
            return "Core rune must contain exactly one runeword affix.";
        if (Supports.Count() != RequiredSupportAffixCount)
            return "Core rune must contain exactly five explicit support affixes.";
        if (Affixes.Any(static affix => string.IsNullOrWhiteSpace(affix.Key)))
            return "Core rune affix keys cannot be empty.";
        if (Affixes.DistinctBy(static affix => affix.Key!.Trim(), StringComparer.OrdinalIgnoreCase).Count() != RequiredTotalAffixCount)
            return "Core rune affix keys cannot repeat.";
        return CountLockedSupports() > MaxLockedSupports ? "Core rune can lock at most three support affixes." : null;
    }
}
