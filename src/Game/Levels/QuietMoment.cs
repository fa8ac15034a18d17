using Velmoor.Game.Actors;
using Velmoor.Game.Attacks.Deaths;
using Velmoor.Game.Heroes;
using Velmoor.Game.Hud;
using Velmoor.Game.Levels.Modes;
using Velmoor.Game.Missions.Views;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Levels;

/// <summary>Whatever nobody needs at once waits for it, such as a talk, a result or an offer.</summary>
public static class QuietMoment
{
    /// <summary>Nobody fights, nothing is open, and nobody speaks.</summary>
    public static bool IsNow => IsPeaceful && MenuButtonsManager.IsScreenFree
        && Scene.InPlay<TimedPopupBase>().Count == 0 && !PopUPMenuUI_MissionObjectiveReached.IsOpen;

    /// <summary>The hero stands in an area where no foe is after him or within his reach. An arena is peaceful once it is won.</summary>
    public static bool IsPeaceful =>
        LevelManager.Instance is { IsReady: true, IsAreaTransitionPending: false }
        && PartyManager.Instance?.LeaderHeroPlayer is { ActiveAndEnabled: true, IsDead: false } hero
        && hero.Target.OrNull() is null or Dummy && !IsHunted() && !BossFall.IsUnderway && Scene.InPlay<GameModeBase>() is not [{ IsQuestResolved: false }, ..];

    /// <summary>One who has just fallen counts until he is gone, so that nothing freezes him in the air.</summary>
    private static bool IsHunted()
    {
        var foes = Scene.InPlay<Enemy>();
        for (var i = 0; i < foes.Count; i++)
        {
            if (foes[i] is { isAlerted: true, IsRetreating: false } and not Dummy)
                return true;
        }

        return false;
    }
}
