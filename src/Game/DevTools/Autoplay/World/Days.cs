using Velmoor.Game.Actors;
using Velmoor.Game.DevTools.Autoplay.Screens;
using Velmoor.Game.EndlessDungeon;
using Velmoor.Game.EndlessDungeon.Leaderboards;
using Velmoor.Game.EndlessDungeon.Props;
using Velmoor.Game.EndlessDungeon.Records;
using Velmoor.Game.EndlessDungeon.Rows;
using Velmoor.Game.EndlessDungeon.Runs;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Items.Trade.Views;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.Props;
using static Velmoor.Game.DevTools.Autoplay.Glance;

namespace Velmoor.Game.DevTools.Autoplay.World;

/// <summary>
/// The test player's days. It plays for an hour and sleeps. A new day begins with a round through Mossgate, to the trade board and
/// the dungeon, and back.
/// </summary>
internal sealed class Days(Walker walker, Pursuit pursuit)
{
    private const string Mossgate = LevelManager.FirstPlayableAreaKey;
    private const float MostSecondsForRound = 20f * 60f;

    private static readonly TimeSpan Night = TimeSpan.FromHours(23);

    private float _wokeAt;
    private bool _wasInDungeon; // today; a run without a cleared floor is not used up
    private (string AreaKey, int Tier)? _bed;

    public float SecondsOfPlay { get; set; } = 3600f;

    public bool IsOnRound => _bed is not null;
    public bool HasTimeForRound => IsOnRound && Time.UnscaledNow < _wokeAt + MostSecondsForRound;

    /// <summary>Only a stepped clock lets a night pass, and the map has to lead back.</summary>
    public bool IsBedtime => Time.UnscaledNow > _wokeAt + SecondsOfPlay && !IsOnRound && GameHost.Current.Clock.IsStepped
        && MissionID > EndlessDungeonFeature.UnlockMissionId
        && DifficultySystem.CanTeleportToWaystone(Level.CurrentTier, Level.CurrentAreaData!.Key);

    /// <summary>It leaves when the foes outgrow it: who goes deeper every day outgrows the story, and proves nothing about that.</summary>
    public bool IsDoneWithDungeon => EndlessDungeonFeature.IsInEndlessDungeon
        && (!HasTimeForRound || See<Enemy>()?.level > PartySaveData.GetPartySaveData().currentLevel);

    public bool WantsRun => HasTimeForRound && FreeEntries.Amount > 0 && !_wasInDungeon;

    public void Arrive() => _wasInDungeon |= EndlessDungeonFeature.IsInEndlessDungeon;

    public async Task SleepAsync()
    {
        GameHost.Current.Clock.Sleep(Night);
        Log.Info($"[TestPlayer] {Time.UnscaledNow:0.0} sleeps until {Time.UtcNow:yyyy-MM-dd HH:mm}");
        (_wokeAt, _wasInDungeon, _bed) = (Time.UnscaledNow, false, (Level.CurrentAreaData!.Key, Level.CurrentTier));
        await Hands.Pause(2f);
    }

    public void MakeRound()
    {
        var (areaKey, tier) = _bed!.Value;
        var hasDeals = Trader.HasDeals(Mossgate);
        if (WantsRun || (HasTimeForRound && (hasDeals || HasFloorPrize())))
            GoToMossgate(toBoard: hasDeals);
        else if (!IsIn(areaKey, tier))
            pursuit.Travel(areaKey, tier);
        else
            _bed = null;
    }

    private static bool HasFloorPrize()
    {
        var save = EndlessDungeonProgressSaveData.GetCurrentSeasonSave();
        return EndlessDungeonFirstClearRewardSheetData.GetRewards(LeaderboardConstants.GetCurrentEndlessDungeonBoardId())
            .Exists(row => save.CanClaimFirstClearReward(row.ClearStageLevel));
    }

    private static bool IsBoard(MapProp_PopUpUI prop) => prop.UIName == nameof(AuctionHouseView);

    /// <summary>In Normal: a run goes on from its checkpoint, whatever levels the difficulty adds.</summary>
    private void GoToMossgate(bool toBoard)
    {
        if (!IsIn(Mossgate, tier: 0))
            pursuit.Travel(Mossgate, tier: 0);
        else if (toBoard)
            walker.LetGoAt(Scene.InPlay<MapProp_PopUpUI>().FirstOrDefault(IsBoard)?.Find<MouseUpRingTrigger>(), "reading the trade board");
        else
            walker.WalkTo(Scene.InPlay<MapProp_EndlessDungeonEntrance>()[0].Transform.Position, "walking to the dungeon");
    }
}
