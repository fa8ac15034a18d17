using Velmoor.Game.Actors;
using Velmoor.Game.Attacks;
using Velmoor.Game.Attacks.Deaths;
using Velmoor.Game.Heroes;
using Velmoor.Game.Items.Drops;
using Velmoor.Game.Items.FlyOuts;
using Velmoor.Game.Levels.Modes;
using Velmoor.Game.Levels.Spawns;
using Velmoor.Game.Missions;
using Velmoor.Game.Missions.Tutorial.Highlight;
using Velmoor.Game.Missions.Views;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Levels;

/// <summary>Whatever nobody needs at once waits for it, such as a result or an offer. <see cref="Turns"/> says who comes first.</summary>
public static class QuietMoment
{
    private const float InSight = 15f; // metres

    /// <summary>Nobody fights, nothing is open, nobody speaks, and no lesson holds the game.</summary>
    public static bool IsNow => IsPeaceful && IsScreenFree && !PopUPMenuUI_MissionObjectiveReached.IsOpen
        && Scene.InPlay<SharedButtonTutorialOverlay>() is not [.., { IsBlocking: true }];

    /// <summary>
    /// The hero stands in an area where no foe is after him, sees him, is within his reach or only just turns back, and what he has won has
    /// reached its counter. An arena is peaceful once it is won.
    /// </summary>
    public static bool IsPeaceful =>
        IsAreaReady && PartyManager.Instance?.LeaderHeroPlayer is { ActiveAndEnabled: true, IsDead: false } hero
        && hero.Target.OrNull() is null or Dummy && !IsHunted() && !IsRetreatInSight(hero) && !IsNoticed() && !IsShotAt() && !BossFall.IsUnderway
        && !DropItem.IsAnyOnItsWay() && !CoinBurstController.IsFlying
        && Scene.InPlay<GameModeBase>() is not [{ IsQuestResolved: false }, ..];

    /// <summary>Nothing is open, and nobody speaks.</summary>
    public static bool IsScreenFree =>
        IsAreaReady && !UIController.HasOpenUI() && !UIController.IsScreenCovered && !CoverView.IsAnyOpen
        && Scene.InPlay<TimedPopupBase>().Count == 0 && !TutorialManager.HasActiveOrQueuedDialogue;

    private static bool IsAreaReady => LevelManager.Instance is { IsReady: true, IsAreaTransitionPending: false };

    /// <summary>Somebody is after him. One who has just fallen counts until he is gone, so that nothing freezes him in the air.</summary>
    public static bool IsHunted()
    {
        var foes = Scene.InPlay<Enemy>();
        for (var i = 0; i < foes.Count; i++)
        {
            if (foes[i].IsHunting)
                return true;
        }

        return false;
    }

    /// <summary>Somebody has given up the chase, and still stands before him.</summary>
    private static bool IsRetreatInSight(HeroPlayer hero)
    {
        var foes = Scene.InPlay<Enemy>();
        for (var i = 0; i < foes.Count; i++)
        {
            if (foes[i].IsRetreating && Vector3.Distance(foes[i].Transform.Position, hero.Transform.Position) < InSight)
                return true;
        }

        return false;
    }

    private static bool IsNoticed()
    {
        var camps = Scene.InPlay<EnemySpawnPoint_ProjectBase>();
        for (var i = 0; i < camps.Count; i++)
        {
            if (camps[i].IsNoticingHero)
                return true;
        }

        return false;
    }

    /// <summary>A shot outlives whoever fired it.</summary>
    private static bool IsShotAt()
    {
        var shots = Scene.InPlay<Bullet>();
        for (var i = 0; i < shots.Count; i++)
        {
            if (shots[i] is { IsActive: true, Owner: Enemy })
                return true;
        }

        return false;
    }
}
