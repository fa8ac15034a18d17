using System.Runtime.CompilerServices;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Drops.Kinds;
using Velmoor.Game.Levels.Props.Treasure;
using Velmoor.Game.Levels.Spawns;
using Velmoor.Game.Missions.Npcs;
using Velmoor.Game.Missions.Wanted;
using static Velmoor.Game.DevTools.Autoplay.Glance;

namespace Velmoor.Game.DevTools.Autoplay.World;

/// <summary>
/// What lures the test player off its way. It gives up on what it has not got after a while, or it would swing between that and its
/// way for ever.
/// </summary>
internal sealed class Finds(Walker walker)
{
    private const float LootDistance = 9f;
    private const float DetourDistance = 26f;
    private const float MetresForStamina = 3f;
    private const float TalkDistance = 2.2f;
    private const int MostStepsToLoot = 60;
    private const int MostStepsOfDetour = 300;

    private readonly ConditionalWeakTable<Component, StrongBox<int>> _steps = [];
    private readonly HashSet<string> _met = [];

    public void Remember(Finds before) => _met.UnionWith(before._met);

    public Vector3? FindLoot(bool potion) => Choose(
        DropItemManager.AllDropItems
            .Where(drop => drop.Exists() && drop.IsDropItemLanded && drop is DropItem_Potion == potion && DistanceTo(drop) > 0.4f),
        LootDistance, reach: 1f, MostStepsToLoot);

    /// <summary>The more stamina waits, the farther it walks for one.</summary>
    public Vector3? FindChest() => Choose(
        Scene.InPlay<InteractiveProp_TreasureChest>().Where(chest => !chest.IsUsed && CanPay(chest)),
        MathF.Max(DetourDistance, Wallet.Amount(CurrencyType.Stamina) * MetresForStamina), reach: 1.7f, MostStepsOfDetour);

    /// <summary>The home of an elite whose poster still hangs.</summary>
    public Vector3? FindWantedFoe() => Hero.GetHealthRemainRatio() < 0.8f ? null : Choose(
        Scene.InPlay<EnemySpawnPoint_Elite>().Where(IsWanted), DetourDistance * 1.5f, reach: 2f, MostStepsOfDetour);

    /// <summary>Somebody by the wayside whom it has not heard yet.</summary>
    public Vector3? FindStranger() => Choose(
        Scene.InPlay<NPC>().Where(person => !_met.Contains(person.NpcName)), LootDistance, reach: 2f, MostStepsToLoot);

    /// <returns>Whether the hero stands with somebody for the first time.</returns>
    public bool TryMeet() => Scene.InPlay<NPC>().Any(person => DistanceTo(person) < TalkDistance && _met.Add(person.NpcName));

    private static bool CanPay(InteractiveProp chest) =>
        chest.InteractiveButtonTemplate.Sample.Find<InteractiveButton_UseCurrency>() is not { } price
        || Wallet.Amount(price.CurrencyType) >= price.AmountNeed;

    private static bool IsWanted(EnemySpawnPoint_Elite home) =>
        home.SpawnedEnemy?.CharacterData is { } row && WantedList.IsWanted(row) && WantedList.GetProgress(row) is not { Defeated: true };

    private Vector3? Choose(IEnumerable<Component> things, float within, float reach, int mostSteps)
    {
        var nearest = things.Where(thing => DistanceTo(thing) < within && _steps.GetOrCreateValue(thing).Value < mostSteps)
            .OrderBy(DistanceTo)
            .FirstOrDefault(thing => walker.WayTo(thing.Transform.Position, reach) < within * 1.5f);
        if (nearest is not null)
            _steps.GetOrCreateValue(nearest).Value++;
        return nearest?.Transform.Position;
    }
}
