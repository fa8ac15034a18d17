using Velmoor.Game.Actors;
using Velmoor.Game.Attacks.Hits;

namespace Velmoor.Game.Attacks.Actions;

/// <summary>An action that does the friends around its owner good: it heals them, or gives them a buff.</summary>
public sealed class Song : StylizedAnimationEffectListener
{
    private readonly List<GameActor> _listeners = [];

    public float Radius { get; set; }

    /// <summary>The share of its health that each one gets back.</summary>
    public float HealShare { get; set; }

    public string BuffKey { get; set; } = "";

    protected override void HandleActionPointEvent()
    {
        TargetQuery.Collect(HitArea.Ball(Transform.Position, Radius), sparedCamp: null, _listeners);
        foreach (var listener in _listeners)
        {
            if (listener is not CharacterActor friend || friend == Owner || friend.CampID != Owner?.CampID)
                continue;

            if (HealShare > 0f)
                friend.Heal((int)MathF.Ceiling(friend.GetMaxHealth() * HealShare));
            if (BuffKey.Length > 0 && !friend.HasBuff(BuffKey)) // two singers must not keep it up without a gap
                friend.GrantBuff(BuffKey, Owner);
        }

        _listeners.Clear();
    }
}
