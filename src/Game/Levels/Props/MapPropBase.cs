using Velmoor.Engine.Collisions;

namespace Velmoor.Game.Levels.Props;

/// <summary>Something in an area that answers when the hero walks into the trigger on its object.</summary>
public abstract class MapPropBase : Component
{
    private const string PlayerTag = "Player";

    private int _playerTriggerOverlapCount; // a hero may bring several colliders

    /// <summary>Comes right after <see cref="OnPlayerEnter"/>.</summary>
    public EventList TriggerEvents { get; } = new();

    /// <summary>The hero is inside, and the prop has answered.</summary>
    public bool IsTrigger { get; private set; }

    /// <summary>Whether it is a part of the hero that the player leads.</summary>
    public static bool IsPlayerCollider(Collider collider)
    {
        for (var part = collider.Object; part is not null; part = part.Parent)
        {
            if (part.Tag == PlayerTag)
                return true;
        }

        return false;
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
        if (!IsPlayerCollider(other) || _playerTriggerOverlapCount == 0 || --_playerTriggerOverlapCount > 0 || !IsTrigger)
            return;

        IsTrigger = false;
        OnPlayerExit();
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
