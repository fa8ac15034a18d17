using Velmoor.Game.Heroes;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Levels.Spawns;
using Velmoor.Game.Missions;
using Velmoor.Game.Missions.Rows;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Levels.Guidance;

/// <summary>Answers who taps on a poster or a daily mission to learn where that is: tells the place, and lets the arrow lead there.</summary>
internal static class Directions
{
    /// <summary>Closes the window when there is an arrow to follow. Missions that can be done anywhere have no place.</summary>
    public static void Give(MissionData? mission, Func<bool> isDone, PopUpView window)
    {
        if (mission is not { DataID.Length: > 0, AreaKey.Length: > 0 } || GpsManager.Instance is not { } guide)
            return;

        var (here, tier) = (LevelManager.Instance!.CurrentAreaData!.Key, mission.GetTier() ?? DifficultySystem.CurrentTier);
        var camp = FindCamp(mission);
        var area = AreaData.GetTranslatedAreaName(camp is null ? mission.AreaKey : here);
        var step = camp is null ? TravelStep.To(mission.AreaKey, tier) : null;
        if (camp is null && FindBarrier(mission.AreaKey, step, tier) is { } reason)
        {
            HintViewManager.PlayRawMessage($"{Translate.T("Missions/GoTo", area)}. {reason}");
            return;
        }

        var place = camp ?? FindPlace(mission, step);
        var isFar = place is not null && GpsManager.IsFar(place);
        if (tier != DifficultySystem.CurrentTier)
            HintViewManager.PlayRawMessage(Translate.T("Missions/GoToDifficulty", area, Translate.T("Difficulty_" + DifficultySystem.GetDisplayName(tier))));
        else
            HintViewManager.PlayRawMessage(Translate.T(isFar ? "Missions/FollowArrow" : place is null && step is not null ? "Missions/OpenMap" : "Missions/GoTo", area));

        if (place is null)
            return;
        if (isFar)
            guide.LeadOnce(place, isDone);
        window.CloseView();
    }

    /// <summary>Why one can't get there yet.</summary>
    private static string? FindBarrier(string areaKey, TravelStep? step, int tier) =>
        (step?.Way ?? [areaKey]).Select(area => ClosedPlaces.FindReason(area, tier)).LastOrDefault(static reason => reason is not null); // the last to open

    /// <summary>The nearest of those foes, for some live in many areas. Who has just beaten them is led to others.</summary>
    private static Transform? FindCamp(MissionData mission) =>
        mission.GetMissionObjective() == MissionObjective.DefeatSpecificEnemy && mission.CountsInCurrentTier()
        && PartyManager.Instance?.LeaderHeroPlayer is { } hero
            ? Scene.InPlay<EnemySpawnPoint_ProjectBase>().Where(camp => camp.SpawnsEnemy(mission.DataID))
                .MinBy(camp => (camp.SecondsEmpty, Vector3.Distance(camp.Transform.Position, hero.Transform.Position)))?.Transform
            : null;

    private static Transform? FindPlace(MissionData mission, TravelStep? step)
    {
        var level = LevelManager.Instance!;
        if (level is not { ClonedArea: { } area, CurrentGameMode: GameMode.None })
            return null;
        if (level.CurrentAreaData!.Key == mission.AreaKey && mission.CountsInCurrentTier())
            return area.GPSPoints.ElementAtOrDefault(mission.GPSPoint);
        return step is { IsOnFoot: true } ? area.GetAreaSwitchTriggers().Find(passage => passage.AreaKey == step.AreaKey)?.Transform : null;
    }
}
