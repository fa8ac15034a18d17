namespace Velmoor.Game.Items.Cards;

/// <summary>A part of a screen that shows records of the account, and follows their changes.</summary>
public abstract class SaveView : Component
{
    public abstract void InitView();

    public abstract void Subscribe();

    public abstract void Unsubscribe();
}

/// <summary>Starts several <see cref="SaveView"/>s in their order, once the account is there.</summary>
public sealed class SaveViewManager : Component
{
    public List<SaveView> Views { get; set; } = [];

    public void Initialize()
    {
        foreach (var view in Views)
        {
            view.InitView();
            view.Subscribe();
        }
    }
}
