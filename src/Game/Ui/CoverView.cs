namespace Velmoor.Game.Ui;

/// <summary>Covers the game without being a popup of <see cref="UIController"/>: it pauses the game and keeps the back key to itself.</summary>
public abstract class CoverView : Component
{
    public static bool IsAnyOpen => Scene.InPlay<CoverView>().Count > 0;

    protected override void OnActivated()
    {
        UIPauseManager.AcquirePause(this);
        UIController.SetBackNavigationBlocked(this, true);
    }

    protected override void OnDeactivated()
    {
        UIPauseManager.ReleasePause(this);
        UIController.SetBackNavigationBlocked(this, false);
    }
}
