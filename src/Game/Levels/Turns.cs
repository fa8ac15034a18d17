using Velmoor.Game.Actors;
using Velmoor.Game.Attacks.Deaths;
using Velmoor.Game.CampCombat;
using Velmoor.Game.EndlessDungeon;
using Velmoor.Game.Heroes;
using Velmoor.Game.Hud;
using Velmoor.Game.Items.RewardViews;
using Velmoor.Game.Missions;
using Velmoor.Game.Missions.Views;
using Velmoor.Game.Shop.Offers;
using Velmoor.Game.Shop.Offers.Rounds;
using Velmoor.Game.Startup.Announcements;

namespace Velmoor.Game.Levels;

/// <summary>Says what comes next of all that opens by itself. In each frame one thing has its turn at most.</summary>
[HookOrder(1000)] // last, when the frame has brought what it brings
public sealed class Turns : Component
{
    private const float SecondsOfPlay = 8f; // the game's time stands still behind a window
    private const int MostInARow = 3;
    private const float SecondsOfRest = 0.5f; // a new direction is no rest
    private const float LongestRun = 30f; // seconds, for those who never let go
    private const float FarFromFoes = 20f; // metres

    /// <summary>Whoever stands higher comes first. While he waits for his moment, those who need less may pass him.</summary>
    private static readonly Turn[] Order =
    [
        // Words that fit only now, such as a foe's last.
        new(static () => TutorialManager.HasTalk(isUrgent: true), AtAnyMoment, static () => TutorialManager.BeginTalk(isUrgent: true)),

        new(CampCombatFeature.MustChoose, CampCombatFeature.CanChoose, CampCombatFeature.Choose), // no gold counts before
        new(DailyRounds.HasGift, static () => WhenQuiet() || EndlessDungeonFeature.IsBetweenFloors, DailyRounds.BringGift) { IsPrize = true },

        // It comes before the reward of the mission that asked for the foe, and in an arena it has to wait for the way out.
        new(MainObjectiveFeature.HasPosterToStamp, WhenPosterFits, MainObjectiveFeature.StampPosters)
        {
            HoldsOthers = true,
            IsPrize = true,
        },

        // It is paid already, and after a quest the next has begun.
        new(UnseenRewards.HasAny, AfterLastPrize, UnseenRewards.ShowNext) { IsPrize = true },

        // People speak into the cheer for a mission, and before its reward.
        new(static () => TutorialManager.HasTalk(isUrgent: false), WhenPeaceful, static () => TutorialManager.BeginTalk(isUrgent: false)),
        new(TutorialManager.HasDragToMoveLesson, WhenQuiet, TutorialManager.BeginDragToMoveLesson),
        new(MainMissionChain.HasReward, WhenCheered, MainMissionChain.ClaimReward),

        // First the news that a button has opened, then the hand that points at it.
        new(MenuButtonsManager.HasNews, WhenNewsFits, MenuButtonsManager.ShowNews)
        {
            HoldsOthers = true,
        },

        new(AnnouncementView.IsFetched, AfterSomePlay, AnnouncementView.ShowFetched),
        new(RatingPrompts.IsDue, AfterSomePlay, RatingPrompts.Ask),
        new(PopupBundleManager.HasOffer, AfterSomePlay, PopupBundleManager.ShowNextOffer),
        new(MenuButtonsManager.HasLesson, static () => HasSeenRewards() && WhenQuiet(), MenuButtonsManager.ShowLesson),
        new(MenuButtonsManager.HasHint, WhenFree, MenuButtonsManager.ShowHint),
    ];

    [ThreadStatic] private static float _nextPrizeAt;
    [ThreadStatic] private static float _nextRequestAt; // of what only asks for something, such as an offer
    [ThreadStatic] private static float _runBeganAt;
    [ThreadStatic] private static float _restsAt; // unless the hero runs on
    [ThreadStatic] private static int _inARow; // have opened since the hero last walked on

    /// <summary>He runs, or has only just let go.</summary>
    public static bool IsHeroOnHisWay => Time.Now < _restsAt;

    /// <summary>For accounts that begin in the middle: nothing that comes once in a life greets them.</summary>
    public static void RememberAll() => Array.ForEach(Order, static turn => turn.Remember?.Invoke());

    protected override void OnFrameUpdate()
    {
        FollowRun();
        foreach (var turn in Order)
        {
            if (!turn.IsDue())
                continue;

            var hasMoment = turn.HasMoment();
            if (hasMoment)
            {
                turn.Remember?.Invoke();
                turn.Take();
                if (!QuietMoment.IsScreenFree) // an offer may have kept away
                    LetHeroWalkOn(turn);
            }

            if (hasMoment || turn.HoldsOthers)
                return;
        }
    }

    private static bool AtAnyMoment() => true;
    private static bool WhenFree() => QuietMoment.IsScreenFree;
    private static bool WhenCheered() => QuietMoment.IsScreenFree && !PopUPMenuUI_MissionObjectiveReached.IsOpen && !BossFall.IsUnderway; // in a fight, too
    private static bool WhenPeaceful() => QuietMoment.IsPeaceful && QuietMoment.IsScreenFree && !PopUPMenuUI_MissionObjectiveReached.IsOpen;
    private static bool WhenQuiet() => QuietMoment.IsNow && MayStopHero();

    /// <summary>A quest whose reward or words wait behind it goes on at once.</summary>
    private static bool WhenPosterFits() =>
        MainObjectiveFeature.CanStamp() && (MayStopHero() || MainMissionChain.HasReward() || TutorialManager.HasTalk(isUrgent: false));

    private static bool AfterLastPrize() => WhenQuiet() && Time.Now >= _nextPrizeAt && !HasReadEnough();
    private static bool AfterSomePlay() => WhenQuiet() && Time.Now >= _nextRequestAt;
    private static bool HasSeenRewards() => !UnseenRewards.HasAny(); // what was won comes before what it is for
    private static bool WhenNewsFits() =>
        HasSeenRewards() && MayStopHero() && MenuButtonsManager.CanShowNews() && (!HasReadEnough() || MenuButtonsManager.HasLesson());

    /// <summary>
    /// No window stops a hero in the middle of his run, least of all on the way to a fight. But a lesson can't wait, nor what comes before
    /// it: the foes of its quest count only afterwards.
    /// </summary>
    private static bool MayStopHero() =>
        !IsHeroOnHisWay || (Time.Now >= _runBeganAt + LongestRun && !IsNearFoe()) || MenuButtonsManager.HasLesson();

    private static bool IsNearFoe() => PartyManager.Instance?.LeaderHeroPlayer is { } hero
        && GameActorContainer.GetClosestCharacterActor(hero.Transform.Position, FarFromFoes, hero) is not (null or Dummy);

    private static void FollowRun()
    {
        if (PartyManager.Instance?.LeaderHeroPlayer is not { isMoving: true })
            return;
        if (!IsHeroOnHisWay)
            _runBeganAt = Time.Now;
        _restsAt = Time.Now + SecondsOfRest;
    }

    /// <summary>Good news loses nothing by a little walk.</summary>
    private static bool HasReadEnough() => _inARow >= MostInARow && Time.Now < _nextRequestAt;

    private static void LetHeroWalkOn(Turn turn)
    {
        _inARow = Time.Now < _nextRequestAt ? _inARow + 1 : 1;
        _nextRequestAt = Time.Now + SecondsOfPlay;
        _runBeganAt = Time.Now; // whoever still holds the key isn't stopped again at once
        if (turn.IsPrize)
            _nextPrizeAt = _nextRequestAt;
    }

    /// <param name="HasMoment">What it needs: a quiet moment, a free screen, or nothing.</param>
    private sealed record Turn(Func<bool> IsDue, Func<bool> HasMoment, Action Take)
    {
        /// <summary>It shows what was won. The player enjoys it for a while before the rewards of quests.</summary>
        public bool IsPrize { get; init; }

        /// <summary>Nobody below passes it.</summary>
        public bool HoldsOthers { get; init; }

        /// <summary>For what comes once: from now on it is not due.</summary>
        public Action? Remember { get; init; }
    }
}
