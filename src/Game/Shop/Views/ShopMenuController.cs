using Velmoor.Engine.Ui;
using Velmoor.Game.Clock;
using Velmoor.Game.Levels;
using Velmoor.Game.Shop.Products;

namespace Velmoor.Game.Shop.Views;

/// <summary>A section of a page. It shows once the player has come far enough, and while anything in it is on offer.</summary>
public sealed class ShopMenuController : Component
{
    private List<IAPHandler> _products = [];

    /// <summary>All that is seen of it.</summary>
    public required SceneObject Body { get; init; }

    /// <summary>Blank asks for none.</summary>
    public string RequiredAreaKey { get; set; } = "";
    public ChapterDifficulty RequiredDifficulty { get; set; }

    public bool IsProgressionUnlocked =>
        string.IsNullOrWhiteSpace(RequiredAreaKey) || DifficultySystem.HasEnteredArea(RequiredDifficulty, RequiredAreaKey);

    protected override void OnActivated()
    {
        _products = Object.FindAllInChildren<IAPHandler>(includeInactive: true);
        GameTimerManager.OnTicked += RefreshVisibility;
        LevelManager.OnDungeonCreated += RefreshVisibility;
        RefreshVisibility();
    }

    protected override void OnDeactivated()
    {
        GameTimerManager.OnTicked -= RefreshVisibility;
        LevelManager.OnDungeonCreated -= RefreshVisibility;
    }

    public void RefreshVisibility()
    {
        Body.Active = IsProgressionUnlocked && (_products.Count == 0 || _products.Exists(static product => product.IsAvailableForCurrentOffer()));
        Get<Box>().IgnoresLayout = !Body.Active;
    }
}
