using Velmoor.Engine.Sprites;
using Velmoor.Game.Data;
using Velmoor.Game.Gear.Rows;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Save;

namespace Velmoor.Game.Gear.Records;

/// <summary>One weapon, piece of clothing, pet or mount that the player owns. The hero dresses anew at each of its events.</summary>
[SavedIn("UniqueEquipments")]
public sealed class UniqueEquipmentSaveData : EquipmentSaveData
{
    /// <summary>In place of a hero's ID: whoever wears it.</summary>
    public const int AnyHero = -1;

    [field: ThreadStatic]
    public static event Action? OnEquipPositionChanged;

    [field: ThreadStatic]
    public static event Action? OnSaveDataChanged;

    [field: ThreadStatic]
    public static event Action? OnSalvaged;

    public EquipmentData? Row => GameDataManager.Instance.GetGameDataWithID<EquipmentData>(ID);

    public bool IsWorn => EquipmentPosition != EquipmentPosition.Bag;

    /// <summary>Without it somebody could not fight, so it is never used up.</summary>
    public bool IsEquippedWeapon => IsWorn && Row?.GetEquipmentGroup() == EquipmentGroup.Weapon;

    /// <summary>A new piece for the bag, with its affixes rolled. It is not saved yet.</summary>
    public static UniqueEquipmentSaveData Create(int id, int tier, bool isNew)
    {
        var piece = new UniqueEquipmentSaveData { KEY = Guid.NewGuid().ToString(), ID = id, amount = 1, Tier = tier, isNew = isNew };
        foreach (var affix in piece.Row?.GetImplicitAffixes() ?? [])
            piece.SavedAffixes.Add(GetNewAffixSave(affix.Key, AffixSaveType.Implicit));
        return piece;
    }

    public static AffixSave GetNewAffixSave(string key, AffixSaveType affixSaveType) =>
        new() { Key = key, rolledValue = Dice.Range(1, 101), AffixSaveType = affixSaveType };

    public static int GetMaxLevelForTier(int tier) => Math.Max(tier, 0) * 10 + 9;

    /// <summary>Whether the player owns no piece of this row.</summary>
    public static bool UniqueNotFound(int id) => !SaveHandler.GetAll<UniqueEquipmentSaveData>().Exists(piece => piece.ID == id);

    public static void NotifyEquipPositionChanged() => OnEquipPositionChanged?.Invoke();

    /// <summary>After the load: a piece that lies in no bag and that no hero lists would never be seen again.</summary>
    public static void ReturnStrayPiecesToBag()
    {
        var worn = SaveHandler.GetAll<HeroSaveData>().SelectMany(hero => hero.EquippedUniqueKeys).ToHashSet();
        foreach (var piece in SaveHandler.GetAll<UniqueEquipmentSaveData>())
        {
            if (piece.IsWorn && !worn.Contains(piece.KEY))
                piece.SetToUnEquip(AnyHero, invoke: false);
        }
    }

    public override int GetItemRarity() => GameValue.ConvertTierToRarityIndex(Tier);

    public override Sprite? GetSpriteIcon() => Row?.GetIcon();

    public void SetTier(int tier)
    {
        Tier = tier;
        SaveHandler.Set(this);
        OnSaveDataChanged?.Invoke();
    }

    public void SetLevel(int level, bool invoke)
    {
        Level = Math.Clamp(level, 0, GetMaxLevelForTier(Tier));
        SaveHandler.Set(this);
        if (invoke)
            OnSaveDataChanged?.Invoke();
    }

    /// <summary>The caller has charged the price.</summary>
    public void LevelUp() => SetLevel(Level + 1, invoke: true);

    public void SetFavourited(bool favourited)
    {
        if (Favourited == favourited)
            return;
        if (!SaveHandler.IsInitialized || KEY.Length == 0)
            throw new InvalidOperationException("Equipment save data is not ready.");

        Favourited = favourited;
        SaveHandler.Set(this);
        OnSaveDataChanged?.Invoke();
    }

    public override void SetToNotNew()
    {
        if (!isNew)
            return;
        isNew = false;
        if (SaveHandler.IsInitialized)
            SaveHandler.Set(this);
        OnSaveDataChanged?.Invoke();
    }

    public HeroSaveData? FindWearer() => SaveHandler.GetAll<HeroSaveData>().Find(hero => hero.EquippedUniqueKeys.Contains(KEY));

    /// <summary>The first free slot of its group, or else the first. A piece that belongs to no group stays in the bag.</summary>
    public EquipmentPosition FindPositionOn(HeroSaveData hero)
    {
        var group = Row?.GetEquipmentGroup();
        var slots = EquipmentPositions.Slots.Where(slot => slot.GetEquipmentGroupForSlot() == group).ToList();
        return slots.FirstOrDefault(slot => WornAt(hero, slot).Count == 0, slots.FirstOrDefault(EquipmentPosition.Bag));
    }

    /// <summary>
    /// What the hero wore there goes to the bag. Each piece that moves is told, but only once all is stored, so he dresses a single time.
    /// </summary>
    public void SetToEquip(EquipmentPosition position, int heroId)
    {
        var hero = HeroSaveData.Find(heroId) ?? throw new InvalidOperationException($"The player does not own hero {heroId}.");
        var displaced = WornAt(hero, position);
        displaced.ForEach(piece => piece.SetToUnEquip(heroId, invoke: false));

        LeaveHeroes(AnyHero); // no piece is ever worn by two
        hero.EquipUnique(this);
        EquipmentPosition = position;
        SaveHandler.Set(this);
        displaced.ForEach(_ => OnEquipPositionChanged?.Invoke());
        OnEquipPositionChanged?.Invoke();
    }

    public void SetToUnEquip(int heroId, bool invoke)
    {
        LeaveHeroes(heroId);
        EquipmentPosition = EquipmentPosition.Bag;
        SaveHandler.Set(this);
        if (invoke)
            OnEquipPositionChanged?.Invoke();
    }

    /// <summary>Destroys it, unless it is a favourite. Nothing is paid for it.</summary>
    public override void Salvage()
    {
        if (Favourited)
            return;
        SetToUnEquip(AnyHero, invoke: IsWorn);
        SaveHandler.Remove(this);
        OnSalvaged?.Invoke();
    }

    /// <inheritdoc/>
    /// <param name="data">Not used: the row is read anew.</param>
    public override (bool NeedsReset, string Reason) EquipmentBalancedUpdated(EquipmentDataBase? data = null) => Row switch
    {
        null => (true, $"( {ID} )Unique Equipment Data Not Longer Exists."),
        { Available: false } row => (true, $"( {row.Key} )Unique Equipment Data Not Longer Available."),
        var row when !CrossCheckAffixDataAndSaveData(row.GetImplicitAffixes()) => (true, "Implicit Affix Data Mismatch."),
        var row => base.EquipmentBalancedUpdated(row),
    };

    private static List<UniqueEquipmentSaveData> WornAt(HeroSaveData hero, EquipmentPosition position) =>
        hero.GetEquippedUniques().FindAll(piece => piece.EquipmentPosition == position);

    private void LeaveHeroes(int heroId)
    {
        foreach (var hero in SaveHandler.GetAll<HeroSaveData>().Where(hero => heroId < 0 || hero.ID == heroId))
            hero.UnEquipUnique(this);
    }

    /// <summary>Whether its row still has every implicit affix that it has rolled.</summary>
    private bool CrossCheckAffixDataAndSaveData(List<AffixData> implicitAffixes)
    {
        var lost = SavedAffixes.Find(saved =>
            saved.AffixSaveType == AffixSaveType.Implicit && !implicitAffixes.Exists(row => row.Key == saved.Key));
        if (lost is not null)
            Log.Warning("Affix Key Not Found in Specified Affixes: " + lost.Key);
        return lost is null;
    }
}
