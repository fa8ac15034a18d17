namespace Velmoor.Game.Ui;

/// <summary>Puts its object into a group that <see cref="UIController.SetUIVisibility"/> shows and hides.</summary>
public sealed class UITag : Component
{
    public required string Tag { get; set; }

    protected override void OnActivated() => UIController.AddUIToDictionary(Tag, Object);
}
