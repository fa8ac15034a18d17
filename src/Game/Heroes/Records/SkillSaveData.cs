using Velmoor.Engine.Sprites;
using Velmoor.Game.Data;
using Velmoor.Game.Heroes.Rows;
using Velmoor.Game.Items;
using Velmoor.Game.Save;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Heroes.Records;

/// <summary>A skill that the player owns, with its spare cards. Its KEY is its ID. <see cref="SkillSlots"/> has the rules of slots.</summary>
[SavedIn("SkillSaves")]
public sealed class SkillSaveData : GameItem, ISaveDataInstance
{
    private const int TopRarity = 3;

    /// <summary>The skill's row.</summary>
    public int ID;

    /// <summary>Spare cards. Item cards read the same number from <see cref="GameItem.amount"/>.</summary>
    public int Amount;

    /// <summary>From 0; players see one more.</summary>
    public int Level;

    /// <summary>Not looked at yet.</summary>
    public bool isNew;

    [field: ThreadStatic]
    public static event Action? OnSaveDataChanged;

    public string KEY { get; set; } = "";

    public SkillData? Row => GameDataManager.Instance.GetGameDataWithID<SkillData>(ID);

    /// <summary>Null while the player does not own the skill.</summary>
    public static SkillSaveData? Find(int skillID) => SaveHandler.GetWithKey<SkillSaveData>($"{skillID}");

    /// <summary>The player's, or the one at which the skill is found.</summary>
    public static int GetLevel(SkillData skill) => Find(skill.ID)?.Level ?? SkillData.GetStartingLevel(skill.Rarity);

    /// <summary>A skill as it is first found. It is not saved yet.</summary>
    public static SkillSaveData Create(SkillData skill, int cards, bool isNew) => new()
    {
        KEY = $"{skill.ID}",
        ID = skill.ID,
        Level = SkillData.GetStartingLevel(skill.Rarity),
        Amount = cards,
        amount = cards,
        isNew = isNew,
    };

    public static void NotifySaveDataChanged() => OnSaveDataChanged?.Invoke();

    /// <summary>Raises old top skills to the level at which they are found today.</summary>
    /// <returns>Those that were raised; the caller saves them.</returns>
    public static List<SkillSaveData> MigrateLegacyPurpleLevels() => GameDataManager.IsInitialized
        ? SaveHandler.GetAll<SkillSaveData>().FindAll(skill => skill.EnsurePurpleStartingLevel(skill.Row))
        : [];

    /// <summary>Raises a top skill to its starting level, without saving.</summary>
    public bool EnsurePurpleStartingLevel(SkillData? skillData)
    {
        if (skillData is not { Rarity: TopRarity } || skillData.ID != ID || Level >= SkillData.GetStartingLevel(TopRarity))
            return false;
        Level = SkillData.GetStartingLevel(TopRarity);
        return true;
    }

    /// <summary>Pays gold and cards for one level, or tells the player what is missing.</summary>
    public void LevelUp()
    {
        var skill = Row!;
        if (EnsurePurpleStartingLevel(skill))
            SaveAndNotify();
        if (FindLevelUpRefusal() is { } refusal)
        {
            HintViewManager.PlayMessage(refusal);
            return;
        }

        amount = Amount -= skill.GetLevelCardNeed(Level);
        Wallet.Take(CurrencyType.Gold, SkillData.GetLevelUpGoldNeed(Level));
        Level++;
        SaveAndNotify();
    }

    /// <summary>The key of the hint that refuses the next level; null when the player can pay for it.</summary>
    public string? FindLevelUpRefusal()
    {
        if (Level >= SkillData.MaxLevel)
            return "AtMaxLevel";
        if (Wallet.Amount(CurrencyType.Gold) < SkillData.GetLevelUpGoldNeed(Level))
            return "NotEnoughGold";
        return Amount < Row?.GetLevelCardNeed(Level) ? "NotEnoughSkillCard" : null;
    }

    public void SetToEquip(int heroID, int targetIndex)
    {
        SaveHandler.Set(this);
        HeroSaveData.Find(heroID)?.EquipSkill(ID, targetIndex);
        OnSaveDataChanged?.Invoke();
    }

    public void SetToUnEquip(int heroID)
    {
        HeroSaveData.Find(heroID)?.UnEquipSkill(ID);
        SaveAndNotify();
    }

    public void SetToNotNew()
    {
        if (!isNew)
            return;
        isNew = false;
        if (SaveHandler.IsInitialized)
            SaveHandler.Set(this);
        OnSaveDataChanged?.Invoke();
    }

    public override int GetItemRarity() => Row?.Rarity ?? 0;

    public override string GetItemName() => "";

    public override Sprite? GetSpriteIcon() => Row?.GetIcon();

    private void SaveAndNotify()
    {
        SaveHandler.Set(this);
        OnSaveDataChanged?.Invoke();
    }
}
