using Velmoor.Engine.Collisions;
using Velmoor.Game.Items.Drops;
using Velmoor.Game.Levels.Props.Labels;

namespace Velmoor.Game.Levels.Props;

/// <summary>Something in an area that answers when the hero walks into the trigger on its object.</summary>
public abstract class MapPropBase : Component
{
    private const string PlayerTag = "Player";

    private int _playerTriggerOverlapCount; // a hero may bring several colliders
    private (string Text, Color Color)? _labelBeforeMouseUpHint;

    /// <summary>The label that floats over it, if any.</summary>
    public Template? MapPropLabelTemplate { get; set; }

    /// <summary>Null before the prop's first frame.</summary>
    public MapPropLabel? ClonedMapPropLabel { get => field.OrNull(); private set; }

    /// <summary>What its label says while the hero stands in its ring; null keeps the label as it is.</summary>
    public virtual string? MouseUpHintTerm => "PortalHint_ReleaseToOpen";

    /// <summary>Comes right after <see cref="OnPlayerEnter"/>.</summary>
    public EventList TriggerEvents { get; } = new();

    /// <summary>The hero is inside, and the prop has answered.</summary>
    public bool IsTrigger { get; private set; }

    /// <summary>Whether it is a part of the hero that the player leads.</summary>
    public static bool IsPlayerCollider(Collider collider)
    {
        if (collider.Find<PickUpTrigger>() is not null) // the reach for drops grows with gear, and would touch passages through barriers
            return false;

        for (var part = collider.Object; part is not null; part = part.Parent)
        {
            if (part.Tag == PlayerTag)
                return true;
        }

        return false;
    }

    protected override void OnActivated() => ClonedMapPropLabel?.Object.Active = true;

    protected override void OnStarted()
    {
        if (MapPropLabelTemplate is not null)
            ClonedMapPropLabel = MapPropLabel.Show(MapPropLabelTemplate, Transform);
    }

    protected override void OnOverlapBegin(Collider other)
    {
        if (!IsPlayerCollider(other))
            return;

        _playerTriggerOverlapCount++;
        TryTriggerOverlappingPlayer();
    }

    protected override void OnOverlapEnd(Collider other)
    {
        if (!IsPlayerCollider(other) || _playerTriggerOverlapCount == 0)
            return;

        _playerTriggerOverlapCount--;
        if (_playerTriggerOverlapCount > 0 || !IsTrigger)
            return;

        IsTrigger = false;
        OnPlayerExit();
    }

    protected override void OnDeactivated() => ClonedMapPropLabel?.Object.Active = false;

    protected override void OnTeardown() => ClonedMapPropLabel?.Object.Destroy();

    public void ShowMouseUpHint(string text, Color color)
    {
        if (ClonedMapPropLabel is not { } label || _labelBeforeMouseUpHint is not null)
            return;

        _labelBeforeMouseUpHint = (label.GetLabelText(), label.GetLabelColor());
        label.SetLabelText(text);
        label.SetLabelColor(color);
        label.PlayBounceAnimation();
    }

    public void HideMouseUpHint()
    {
        if (ClonedMapPropLabel is not { } label || _labelBeforeMouseUpHint is not var (text, color))
            return;

        _labelBeforeMouseUpHint = null;
        label.ResetBounceAnimation();
        label.SetLabelText(text);
        label.SetLabelColor(color);
    }

    public virtual bool CanPlayerTrigger() => true;

    /// <summary>The player has let go inside the prop's ring.</summary>
    public virtual void OnButtonClicked() { }

    public virtual void OnPlayerEnter() { }

    public virtual void OnPlayerExit() { }

    /// <summary>For a prop that becomes ready while the hero stands in it already.</summary>
    protected bool TryTriggerOverlappingPlayer()
    {
        if (_playerTriggerOverlapCount == 0 || IsTrigger || !CanPlayerTrigger())
            return false;

        IsTrigger = true;
        OnPlayerEnter();
        TriggerEvents.Invoke();
        return true;
    }
}
