using Velmoor.Game.Data;
using Velmoor.Game.Gear;
using Velmoor.Game.Gear.Details;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Heroes.Rows;
using Velmoor.Game.Items;
using Velmoor.Game.Save;

namespace Velmoor.Game.Heroes.Records;

/// <summary>A hero that the player owns: the skills in his slots and what he wears. Its KEY is its ID.</summary>
[SavedIn("HeroSaves")]
public sealed class HeroSaveData : ISaveDataInstance
{
    private static readonly int[] DefaultStarterSkillIds = [200];

    /// <summary>The hero's row.</summary>
    public int ID;

    // Carried along for old saves, as is EquippedEquipmentKeys
    public int currentLevel;
    public int currentExperience;
    public List<HeroStatSaveData> StatSaves = [];

    /// <summary>The KEYs of what he wears.</summary>
    public List<string> EquippedUniqueKeys = [];

    /// <summary><see cref="EquipmentPresets"/> makes and applies them.</summary>
    public List<HeroEquipmentPreset> EquippedUniquePresets = [];

    public List<string> EquippedEquipmentKeys = [];

    /// <summary>In the order in which they were equipped.</summary>
    public List<EquippedSkillSaveData> EquippedSkills = [];

    /// <summary>Empty when he wears no rune. <c>HeroCoreRune</c> reads and sets it.</summary>
    public string EquippedCoreRuneKey = "";

    /// <summary>With the hero's ID.</summary>
    [field: ThreadStatic]
    public static event Action<int>? OnHeroUnlocked;

    public string KEY { get; set; } = "";

    /// <summary>Null while the player does not own the hero. It changes nothing, unlike <see cref="GetHeroSaveData"/>.</summary>
    public static HeroSaveData? Find(int id) => SaveHandler.GetWithKey<HeroSaveData>($"{id}");

    /// <summary>Null for a hero who is not owned, except hero 0: he gets a bare record, so a new save unlocks him before it asks.</summary>
    public static HeroSaveData? GetHeroSaveData(int id)
    {
        var hero = Find(id) ?? (id == StarterHeroABTest.HeroHumanId ? Create(id) : null);
        if (hero?.NormalizeEquippedSkillSlots() == true)
            SaveHandler.Set(hero);
        return hero;
    }

    /// <summary>A new hero comes with a weapon in his hand, as good as the player's best.</summary>
    public static HeroSaveData UnlockHero(int id)
    {
        if (Find(id) is { } owned)
            return owned;

        var hero = Create(id);
        var weapon = ItemSystem.GetNewUniqueEquipment(StarterHeroABTest.GetStarterEquipmentIDForHero(id), tier: 0, isNew: false);
        PrepareBrought(weapon).SetToEquip(EquipmentPosition.MainHand, id);
        OnHeroUnlocked?.Invoke(id);
        return hero;
    }

    /// <summary>
    /// What a hero brings is not left to chance, for his figures are promised before he joins. Nor is it a beginner's, or who pays for
    /// him would fight worse than before.
    /// </summary>
    internal static UniqueEquipmentSaveData PrepareBrought(UniqueEquipmentSaveData weapon)
    {
        weapon.SavedAffixes.ForEach(static affix => affix.rolledValue = 100);
        if (EquipmentActions.FindBestWeapon(static _ => true) is { } best) // which may be rare, but hardly levelled
            (weapon.Tier, weapon.Level) = (best.Tier, EquipmentActions.GetWeapons(static _ => true).Max(static owned => owned.Level));
        return weapon;
    }

    public static void EquipDefaultStarterSkills(int heroID) => EquipStarterSkills(heroID, DefaultStarterSkillIds);

    /// <summary>Grants and equips those that the hero lacks, as long as the leader has a free slot.</summary>
    public static void EquipStarterSkills(int heroID, IEnumerable<int> starterSkillIds)
    {
        if (GetHeroSaveData(heroID) is not { } hero)
            return;

        foreach (var id in starterSkillIds.Except([.. hero.EquippedSkills.Select(entry => entry.SkillID)]))
        {
            if (id <= 0 || GameDataManager.Instance.GetGameDataWithID<SkillData>(id) is not { } row)
                continue;
            var slot = SkillSlots.GetFreeSlotIndex();
            if (slot < 0)
                return;
            (SkillSaveData.Find(id) ?? ItemSystem.GetNewSkill(row.ID, amount: 1, isNew: false)).SetToEquip(heroID, slot);
        }
    }

    /// <summary>A slot that is locked or taken gives way to the first free one.</summary>
    public void EquipSkill(int skillID, int slotIndex)
    {
        if (EquippedSkills.Exists(entry => entry.SkillID == skillID))
            return;
        var slot = SkillSlots.ResolveEquippedSkillSlotIndex(EquippedSkills, slotIndex);
        EquippedSkills.Add(new EquippedSkillSaveData { SkillID = skillID, SlotIndex = slot });
        SaveHandler.Set(this);
    }

    public void UnEquipSkill(int skillID)
    {
        if (EquippedSkills.RemoveAll(entry => entry.SkillID == skillID) > 0)
            SaveHandler.Set(this);
    }

    /// <summary>Those of his skills that the player owns.</summary>
    public List<SkillSaveData> GetEquippedSkills() =>
        [.. EquippedSkills.Select(entry => SkillSaveData.Find(entry.SkillID)).OfType<SkillSaveData>()];

    /// <summary>Moves skills out of slots that are locked or taken twice. The caller saves.</summary>
    /// <returns>Whether any has moved.</returns>
    public bool NormalizeEquippedSkillSlots()
    {
        var placed = new List<EquippedSkillSaveData>();
        var hasMoved = false;
        foreach (var entry in EquippedSkills)
        {
            var slot = SkillSlots.ResolveEquippedSkillSlotIndex(placed, entry.SlotIndex);
            hasMoved |= slot != entry.SlotIndex;
            placed.Add(new EquippedSkillSaveData { SkillID = entry.SkillID, SlotIndex = slot });
        }

        if (hasMoved)
            EquippedSkills = placed;
        return hasMoved;
    }

    /// <summary>Only the list. The item's own <see cref="UniqueEquipmentSaveData.SetToEquip"/> keeps one item in each position.</summary>
    public void EquipUnique(UniqueEquipmentSaveData item)
    {
        if (EquippedUniqueKeys.Contains(item.KEY))
            return;
        EquippedUniqueKeys.Add(item.KEY);
        SaveHandler.Set(this); // whole, so that the list is stored together with the item's position or not at all
    }

    public void UnEquipUnique(UniqueEquipmentSaveData item)
    {
        if (EquippedUniqueKeys.Remove(item.KEY))
            SaveHandler.Set(this);
    }

    /// <summary>What he wears. Items that no longer exist leave his list.</summary>
    public List<UniqueEquipmentSaveData> GetEquippedUniques()
    {
        if (EquippedUniqueKeys.RemoveAll(key => SaveHandler.GetWithKey<UniqueEquipmentSaveData>(key) is null) > 0)
            SaveHandler.Set(this);
        return EquippedUniqueKeys.ConvertAll(key => SaveHandler.GetWithKey<UniqueEquipmentSaveData>(key)!);
    }

    /// <summary>Null once everything was taken off him.</summary>
    public UniqueEquipmentSaveData? FindWeapon() => GetEquippedUniques().Find(static item => item.IsEquippedWeapon);

    /// <summary>Those of his items that sit in a slot, as all should.</summary>
    public List<UniqueEquipmentSaveData> GetWornUniques() => GetEquippedUniques().FindAll(item => item.IsWorn);

    private static HeroSaveData Create(int id)
    {
        var hero = new HeroSaveData { KEY = $"{id}", ID = id };
        SaveHandler.Set(hero);
        return hero;
    }
}

/// <summary>A skill in one of a hero's slots.</summary>
public sealed class EquippedSkillSaveData
{
    public int SkillID;
    public int SlotIndex;
}

/// <summary>A stat that old saves have levelled for one hero.</summary>
public sealed class HeroStatSaveData
{
    public string Key = "";
    public int ID;
    public int Level;
}
