namespace Velmoor.Game.Ui;

/// <summary>A component anywhere in a popup that may keep the back key from closing it.</summary>
public interface IUIBackNavigationGuard
{
    bool CanCloseWithBackNavigation();
}
