using QV.GameActors;

namespace Velmoor.Game.Heroes;

/// <summary>Knows the hero that the player leads.</summary>
public sealed class PartyManager : Component
{
    [ThreadStatic] private static PartyManager? _instance;

    public static PartyManager? Instance => _instance.OrNull();

    public GameActorBase? LeaderHeroPlayer { get; set; }

    protected override void OnCreated() => _instance = this;
}
