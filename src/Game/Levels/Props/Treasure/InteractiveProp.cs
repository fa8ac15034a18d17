namespace Velmoor.Game.Levels.Props.Treasure;

/// <summary>Offers a floating button to the hero who stands at it, until that was pressed with success.</summary>
public class InteractiveProp : MapPropBase
{
    private InteractiveButton? _clonedInteractiveButton;

    public required Template InteractiveButtonTemplate { get; set; }

    /// <summary>It was used, and offers nothing more.</summary>
    public bool IsUsed { get; private set; }

    protected override void OnTeardown()
    {
        OnPlayerExit();
        base.OnTeardown();
    }

    public override bool CanPlayerTrigger() => !IsUsed;

    public override void OnPlayerEnter()
    {
        _clonedInteractiveButton = InteractiveButtonTemplate.Instantiate().Get<InteractiveButton>();
        _clonedInteractiveButton.SetTarget(Transform);
        _clonedInteractiveButton.OnSuccess.Add(DoInteraction);
    }

    public override void OnPlayerExit() => RemoveButton();

    public virtual void DoInteraction()
    {
        IsUsed = true;
        RemoveButton();
    }

    private void RemoveButton()
    {
        if (_clonedInteractiveButton.OrNull()?.Object is not { } button)
            return;

        button.Active = false; // a second press in this frame must not pay again
        button.Destroy();
    }
}
