using Velmoor.Game.Actors;
using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Items;
using Velmoor.Game.Levels;
using Velmoor.Game.Missions;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Missions.Rows;

namespace Velmoor.Game.DevTools.Autoplay;

/// <summary>What a player knows at a glance. All parts of the test player read it.</summary>
internal static class Glance
{
    public static HeroPlayer Hero => PartyManager.Instance!.LeaderHeroPlayer!;
    public static HeroSaveData HeroRecord => HeroSaveData.Find(PartySaveData.LeaderID)!;
    public static Vector3 Here => Hero.Transform.Position;
    public static LevelManager Level => LevelManager.Instance!;
    public static long Gold => Wallet.Amount(CurrencyType.Gold);
    public static int MissionID => MainMissionSaveData.CurrentMissionId;

    /// <summary>Null while a reached mission waits for its reward.</summary>
    public static MissionData? Mission =>
        MainMissionSaveData.GetSave() is { ObjectiveReached: false } record ? record.GetMissionData() : null;

    public static MissionObjective Objective => Mission?.GetMissionObjective() ?? MissionObjective.None;

    public static bool IsIn(string areaKey, int tier) => areaKey == Level.CurrentAreaData!.Key && tier == Level.CurrentTier;

    public static float DistanceTo(Component thing) => (thing.Transform.Position - Here).Flat().Length();

    /// <summary>The newest of its kind that is in play.</summary>
    public static T? See<T>() where T : Component => Scene.InPlay<T>() is [.., var newest] ? newest : null;
}
