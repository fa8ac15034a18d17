using Velmoor.Game.Actors;

namespace Velmoor.Game.Gear.Companions;

/// <summary>A pet that follows, and fetches what lies around.</summary>
public sealed class Pet_Looter : Pet
{
    public required PetItemCollector itemCollector { get; init; }

    protected override void Accompany(HeroPlayer leader)
    {
        itemCollector.TryCollect(leader);
        base.Accompany(leader);
    }
}
