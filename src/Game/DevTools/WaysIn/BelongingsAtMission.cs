using Velmoor.Game.Data;
using Velmoor.Game.Gear;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Gear.Rows;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Heroes.Rows;
using Velmoor.Game.Items;
using Velmoor.Game.Missions;
using Velmoor.Game.Missions.Rows;
using Velmoor.Game.Save;

namespace Velmoor.Game.DevTools.WaysIn;

/// <summary>Gives the hero the level, upgrades, skills, pieces and purse of a usual player at a main mission.</summary>
internal static class BelongingsAtMission
{
    private const int GoldPerMinuteAndLevel = 27, MinutesOfGold = 5;

    /// <summary>What chests, books and the forge have brought, and after which mission.</summary>
    private static readonly IReadOnlyList<(int After, string Key)> FoundPieces =
        [(AccountAtMission.EquipmentLesson, "GrannysQuilt"), (11, "WetSocks"), (14, "KnittedMittens"), (22, "BrassButton")];

    private static readonly IReadOnlyList<(int After, string Key)> FoundSkills =
    [
        (AccountAtMission.SkillLesson, "Stomp"), (9, "HotCoal"), (17, "MerryGoRound"), (30, "SecondWind"), (60, "Thunderclap"),
        (100, "ChainLightning"), (150, "BladeTempest"),
    ];

    private static GameDataManager Tables => GameDataManager.Instance;

    public static void Write(List<MissionData> missions, int missionID)
    {
        var purse = Purse.At(missionID);
        var party = PartySaveData.GetPartySaveData();
        party.currentLevel = purse.HeroLevel;
        SaveHandler.Set(party);

        var hero = HeroSaveData.Find(party.LeaderHeroID)!;
        GrantRewards(missions, missionID, purse);
        if (missionID > AccountAtMission.UpgradeLesson)
            BuyUpgrades(missions, missionID, purse);
        LearnSkills(hero, missionID, purse);
        Dress(hero, missionID, purse);
    }

    /// <summary>Pieces are kept. Of all else only the last mission's reward is left, which the next one may need.</summary>
    private static void GrantRewards(List<MissionData> missions, int missionID, Purse purse)
    {
        GetItemHandler.GetItemsFromCodeSilently(
        [
            .. from mission in missions
               where mission.ID < missionID
               from reward in mission.ResolveRewardItems()
               where mission.ID == missionID - 1 || reward.itemType == ItemType.UniqueEquipment
               select reward,
        ]);
        if (missionID > 1)
            Wallet.Add(CurrencyType.Gold, GoldPerMinuteAndLevel * (purse.FoeLevel + 1) * MinutesOfGold);
    }

    /// <summary>At least what earlier missions asked for, and less than this one does.</summary>
    private static void BuyUpgrades(List<MissionData> missions, int missionID, Purse purse)
    {
        foreach (var upgrade in Tables.GetAllGameData<UpgradeData>()!)
        {
            var asked = missions.FindAll(mission =>
                mission.GetMissionObjective() == MissionObjective.UpgradeSpecificStat && mission.DataID == upgrade.Key);
            var least = asked.FindLast(mission => mission.ID < missionID)?.TargetValue ?? 0;
            var most = asked.Find(mission => mission.ID == missionID)?.TargetValue - 1 ?? (upgrade.MaxLevel > 0 ? upgrade.MaxLevel : int.MaxValue);
            var level = Math.Min(Math.Max(purse.Ranks.ElementAtOrDefault(upgrade.ID), least), most);
            SaveHandler.Set(new UpgradeSaveData { KEY = $"{upgrade.ID}", ID = upgrade.ID, Level = level });
        }
    }

    private static void LearnSkills(HeroSaveData hero, int missionID, Purse purse)
    {
        foreach (var (_, key) in FoundSkills.Where(found => found.After < missionID))
        {
            var skill = SkillSaveData.Create(Tables.GetGameDataWithKey<SkillData>(key)!, cards: 0, isNew: false);
            SaveHandler.Set(skill);
            if (SkillSlots.GetFreeSlotIndex() is >= 0 and var slot)
                skill.SetToEquip(hero.ID, slot);
        }

        foreach (var skill in SaveHandler.GetAll<SkillSaveData>())
        {
            skill.Level = Math.Max(skill.Level, purse.Skills[skill.GetItemRarity()]);
            SaveHandler.Set(skill);
        }
    }

    /// <summary>The newest piece for each place, and of the weapons the newest sword.</summary>
    private static void Dress(HeroSaveData hero, int missionID, Purse purse)
    {
        foreach (var (_, key) in FoundPieces.Where(found => found.After < missionID))
            SaveHandler.Set(UniqueEquipmentSaveData.Create(Tables.GetGameDataWithKey<EquipmentData>(key)!.ID, tier: 0, isNew: false));

        foreach (var pieces in SaveHandler.GetAll<UniqueEquipmentSaveData>().GroupBy(piece => piece.Row!.GetEquipmentGroup()))
        {
            var isWeapon = pieces.Key == EquipmentGroup.Weapon;
            var (tier, level) = isWeapon ? (purse.Weapon[0], purse.Weapon[1]) : (purse.Pieces[0], purse.Pieces[1]);
            var fitting = pieces.Where(piece => !isWeapon || piece.Row!.GetEquipmentType() == EquipmentType.Sword);
            foreach (var piece in fitting.TakeLast(pieces.Key == EquipmentGroup.Rings ? 2 : 1))
            {
                piece.SetToNotNew();
                if (pieces.Key is not (EquipmentGroup.Pets or EquipmentGroup.Mounts))
                {
                    piece.SetTier(Math.Max(tier, piece.Tier));
                    piece.SetLevel(level, invoke: false);
                }

                piece.SetToEquip(piece.FindPositionOn(hero), hero.ID);
            }
        }
    }
}
