using Velmoor.Game.Heroes.Records;

namespace Velmoor.Game.Heroes;

/// <summary>A save begins with one of two heroes, and never meets the other.</summary>
public static class StarterHeroABTest
{
    public const int HeroHumanId = 0;
    public const int HeroHumanYoungId = 2;
    public const int WoodenSwordEquipmentId = 11;

    public static bool IsStarterHeroExperimentHero(int heroID) => heroID is HeroHumanId or HeroHumanYoungId;

    /// <summary>The weapon of a later hero has the hero's own ID.</summary>
    public static int GetStarterEquipmentIDForHero(int heroID) => IsStarterHeroExperimentHero(heroID) ? WoodenSwordEquipmentId : heroID;

    public static bool HasRuntimeHeroSave(int heroID) => HeroSaveData.Find(heroID) is not null;

    public static int GetAssignedStarterHeroID() => PartySaveData.GetExistingPartySaveData() switch
    {
        { StarterHeroABTestHeroID: var assigned } when IsStarterHeroExperimentHero(assigned) => assigned,
        { LeaderHeroID: var leader } when IsStarterHeroExperimentHero(leader) => leader,
        _ => HasRuntimeHeroSave(HeroHumanYoungId) && !HasRuntimeHeroSave(HeroHumanId) ? HeroHumanYoungId : HeroHumanId,
    };

    public static bool ShouldShowHeroInPartyView(int heroID) => !IsStarterHeroExperimentHero(heroID) || heroID == GetAssignedStarterHeroID();
}
