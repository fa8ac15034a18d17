using System.Runtime.InteropServices;
using Velmoor.Engine.Sprites;
using Velmoor.Game.Actors.Rows;
using Velmoor.Game.Data;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Items.Records;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Save;

namespace Velmoor.Game.EndlessDungeon.Loadouts;

/// <summary>The hero of a run, for other players to look at. One that was read from a board may hold anything.</summary>
public sealed class LeaderboardLoadoutSnapshot
{
    private static readonly IReadOnlyList<string> BadgeTokens = ["top1", "top2", "top3"];

    public int HeroId;
    public string HeroKey = "";
    public int BadgeItemId;
    public string BadgeItemKey = "";
    public string BadgeIconPath = "";
    public LeaderboardCombatSnapshot CombatSnapshot = new();
    public LeaderboardClientSnapshot ClientSnapshot = new();

    // The database hands a list with gaps back with nulls in them.
    public List<LeaderboardSkillSnapshot?> EquippedSkills = [];
    public List<LeaderboardEquipmentSnapshot?> EquippedUniques = [];

    public IEnumerable<LeaderboardSkillSnapshot> Skills => EquippedSkills.OfType<LeaderboardSkillSnapshot>();
    public IEnumerable<LeaderboardEquipmentSnapshot> Equipment => EquippedUniques.OfType<LeaderboardEquipmentSnapshot>();

    /// <summary>-1 where the id is not that of a hero.</summary>
    public int ShownHeroId => GameDataManager.Instance.GetGameDataWithID<CharacterData>(HeroId) is { Equippables.Length: > 0 } ? HeroId : -1;

    public bool HasSkills => Skills.Any();
    public bool HasEquipment => Equipment.Any();
    public bool HasDisplayableContent => HasEquipment || HasSkills || CombatSnapshot.PlayerLevel > 0;

    /// <returns>Null for an account without a hero.</returns>
    public static LeaderboardLoadoutSnapshot? CaptureCurrent()
    {
        if (PartySaveData.GetExistingPartySaveData() is not { } party || HeroSaveData.GetHeroSaveData(party.LeaderHeroID) is not { } hero)
            return null;

        var badge = ResolveCurrentBadgeItem();
        var skills = hero.EquippedSkills.Where(skill => skill.SkillID > 0).OrderBy(skill => skill.SlotIndex);
        return new LeaderboardLoadoutSnapshot
        {
            HeroId = hero.ID,
            HeroKey = GameDataManager.Instance.GetGameDataWithID<CharacterData>(hero.ID)?.Key ?? "",
            BadgeItemId = badge?.ID ?? 0,
            BadgeItemKey = badge?.Key ?? "",
            BadgeIconPath = badge?.IconPath ?? "",
            CombatSnapshot = LeaderboardCombatSnapshot.CaptureCurrent(PartyManager.Instance?.LeaderHeroPlayer, party, hero),
            ClientSnapshot = LeaderboardClientSnapshot.CaptureCurrent(),
            EquippedSkills = [.. skills.Select(LeaderboardSkillSnapshot.Capture)],
            EquippedUniques = [.. hero.GetWornUniques().OrderBy(piece => piece.EquipmentPosition).Select(LeaderboardEquipmentSnapshot.Capture)],
        };
    }

    /// <summary>The best badge that the player has won in any season.</summary>
    public static RawItemData? ResolveCurrentBadgeItem() =>
        SaveHandler.GetAll<RawItemSaveData>().Where(owned => owned.amount > 0)
            .Select(owned => GameDataManager.Instance.GetGameDataWithID<RawItemData>(owned.ID)).OfType<RawItemData>()
            .Where(IsBadgeRawItem)
            .OrderByDescending(GetBadgePriority).ThenByDescending(row => row.Rarity).ThenBy(row => row.ID)
            .FirstOrDefault();

    /// <summary>4 for the badge of a first place, 2 for that of a third, 0 for any other material.</summary>
    public static int GetBadgePriority(RawItemData row) =>
        BadgeTokens.Select((token, place) => $"{row.Key}|{row.IconPath}".Contains(token, StringComparison.OrdinalIgnoreCase) ? 4 - place : 0).Max();

    public static bool IsBadgeRawItem(RawItemData row) => GetBadgePriority(row) > 0;

    public Sprite? ResolveBadgeSprite() => (BadgeItemId > 0
        ? GameDataManager.Instance.GetGameDataWithID<RawItemData>(BadgeItemId)
        : RawItemData.Find(BadgeItemKey))?.GetIcon();

    /// <summary>One piece for each slot, without those that this game doesn't know or that can't be worn there.</summary>
    public List<UniqueEquipmentSaveData> BuildWornPieces() =>
    [
        .. Equipment.Where(item => item.FitsItsSlot).Reverse().DistinctBy(item => item.EquipmentPosition).Select(item => item.BuildPreviewSaveData()),
    ];
}

/// <summary>The game that sent an entry.</summary>
public sealed class LeaderboardClientSnapshot
{
    public string AppVersion = "";
    public string Platform = "";
    public string DeviceModel = "";
    public string OperatingSystem = "";

    /// <summary>Everybody can read a board, so the kind of processor stands for the device, and not its name.</summary>
    public static LeaderboardClientSnapshot CaptureCurrent() => new()
    {
        AppVersion = App.Version,
        Platform = App.Platform,
        DeviceModel = RuntimeInformation.OSArchitecture.ToString(),
        OperatingSystem = RuntimeInformation.OSDescription,
    };
}
