using Velmoor.Game.Attacks.Deaths;
using Velmoor.Game.CampCombat;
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
    /// <summary>Whoever stands higher comes first. While he waits for his moment, those who need less may pass him.</summary>
    private static readonly Turn[] Order =
    [
        // Words that fit only now, such as a foe's last.
        new(static () => TutorialManager.HasTalk(isUrgent: true), AtAnyMoment, static () => TutorialManager.BeginTalk(isUrgent: true)),

        new(CampCombatFeature.MustChoose, CampCombatFeature.CanChoose, CampCombatFeature.Choose), // no gold counts before
        new(DailyRounds.HasGift, WhenQuiet, DailyRounds.BringGift),

        // It comes before the reward of the mission that asked for the foe, and in an arena it has to wait for the way out.
        new(MainObjectiveFeature.HasPosterToStamp, MainObjectiveFeature.CanStamp, MainObjectiveFeature.StampPosters) { HoldsOthers = true },

        // It is paid already, and after a quest the next has begun.
        new(UnseenRewards.HasAny, WhenQuiet, UnseenRewards.ShowNext),

        // People speak into the cheer for a mission, and before its reward.
        new(static () => TutorialManager.HasTalk(isUrgent: false), WhenPeaceful, static () => TutorialManager.BeginTalk(isUrgent: false)),
        new(TutorialManager.HasDragToMoveLesson, WhenQuiet, TutorialManager.BeginDragToMoveLesson),
        new(MainMissionChain.HasReward, WhenCheered, MainMissionChain.ClaimReward),

        // First the news that a button has opened, then the hand that points at it.
        new(MenuButtonsManager.HasNews, MenuButtonsManager.CanShowNews, MenuButtonsManager.ShowNews) { HoldsOthers = true },

        new(AnnouncementView.IsFetched, WhenQuiet, AnnouncementView.ShowFetched),
        new(RatingPrompts.IsDue, WhenQuiet, RatingPrompts.Ask),
        new(PopupBundleManager.HasOffer, WhenQuiet, PopupBundleManager.ShowNextOffer),
        new(MenuButtonsManager.HasLesson, WhenQuiet, MenuButtonsManager.ShowLesson),
        new(MenuButtonsManager.HasHint, WhenFree, MenuButtonsManager.ShowHint),
    ];

    /// <summary>For accounts that begin in the middle: nothing that comes once in a life greets them.</summary>
    public static void RememberAll() => Array.ForEach(Order, static turn => turn.Remember?.Invoke());

    protected override void OnFrameUpdate()
    {
        foreach (var turn in Order)
        {
            if (!turn.IsDue())
                continue;

            var hasMoment = turn.HasMoment();
            if (hasMoment)
            {
                turn.Remember?.Invoke();
                turn.Take();
            }

            if (hasMoment || turn.HoldsOthers)
                return;
        }
    }

    private static bool AtAnyMoment() => true;
    private static bool WhenFree() => QuietMoment.IsScreenFree;
    private static bool WhenCheered() => QuietMoment.IsScreenFree && !PopUPMenuUI_MissionObjectiveReached.IsOpen && !BossFall.IsUnderway; // in a fight, too
    private static bool WhenPeaceful() => QuietMoment.IsPeaceful && QuietMoment.IsScreenFree && !PopUPMenuUI_MissionObjectiveReached.IsOpen;
    private static bool WhenQuiet() => QuietMoment.IsNow;

    /// <param name="HasMoment">What it needs: a quiet moment, a free screen, or nothing.</param>
    private sealed record Turn(Func<bool> IsDue, Func<bool> HasMoment, Action Take)
    {
        /// <summary>Nobody below passes it.</summary>
        public bool HoldsOthers { get; init; }

        /// <summary>For what comes once: from now on it is not due.</summary>
        public Action? Remember { get; init; }
    }
}
