using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Save;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Gear.Inventory;

/// <summary>A screen that shows the belongings of one hero at a time, the leader to begin with.</summary>
public abstract class InventoryControllerBase : PopUpView
{
    /// <summary>Empty on a screen whose bag is a grid without an end.</summary>
    public List<InventorySlot> InventorySlots { get; init; } = [];

    public int CurrentViewHero { get; private set; }

    protected static List<int> OwnedHeroes => [.. SaveHandler.GetAll<HeroSaveData>().Select(hero => hero.ID).Order()];

    protected override void OnActivated()
    {
        base.OnActivated();
        CurrentViewHero = PartySaveData.LeaderID;
        PartySaveData.OnPartySaveChanged += SetHeroViewOnHeroChanged;
    }

    protected override void OnStarted()
    {
        base.OnStarted();
        RefreshView();
    }

    protected override void OnDeactivated()
    {
        base.OnDeactivated();
        PartySaveData.OnPartySaveChanged -= SetHeroViewOnHeroChanged;
    }

    /// <summary>Whoever grants equipment asks first. The bag has no bottom.</summary>
    public static bool UniqueInventoryIsFull() => false;

    /// <summary>The keys of the older kind of equipment, which only old saves hold, hero by hero.</summary>
    public static List<string> GetAllHeroesEquippedGUIDs() =>
        [.. SaveHandler.GetAll<HeroSaveData>().OrderBy(hero => hero.ID).SelectMany(hero => hero.EquippedEquipmentKeys)];

    /// <summary>Shows the next hero that the player owns. The leader stays who he is.</summary>
    public void CycleHeroView()
    {
        var heroes = OwnedHeroes;
        CurrentViewHero = heroes[(heroes.IndexOf(CurrentViewHero) + 1) % heroes.Count];
        RefreshView();
    }

    protected abstract void RefreshView();

    protected void ResetInventorySlots() => InventorySlots.ForEach(static slot => slot.SetToFree());

    private void SetHeroViewOnHeroChanged()
    {
        CurrentViewHero = PartySaveData.LeaderID;
        RefreshView();
    }
}
