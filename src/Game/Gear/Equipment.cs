using QV.GameActors;
using Velmoor.Game.Abilities.Tables;
using Velmoor.Game.Actors;
using Velmoor.Game.Data;
using Velmoor.Game.Gear.Grants;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Gear.Rows;
using Velmoor.Game.Gear.Tables;

namespace Velmoor.Game.Gear;

/// <summary>
/// A piece while it is worn: it grants its owner what its rows and rolls say, and takes all of it back when it comes off.
/// It is never changed in place. When its record changes, the hero takes everything off and dresses anew.
/// </summary>
public class Equipment : GameActor, IAffixEquipable
{
    private readonly DirectAbilities _directAbilities;
    private readonly AffixRowGrants _rowGrants;
    private List<EquipmentAffixData> _rowsOfTier = [];
    private bool _isUnequipping;

    /// <summary>Carries what the piece does. That of a weapon moves to the hero, so that it doesn't swing with the hand.</summary>
    public Transform? actionContainer { get; set; }

    public Transform? projectileSpawnPoint { get; set; }

    /// <summary>What the piece does when an ability calls on it.</summary>
    public EventList Ability_EquipmentActions { get; } = new();

    /// <summary>Null until it is equipped, as is the record.</summary>
    public EquipmentDataBase? EquipmentData { get; private set; }

    public EquipmentSaveData? SaveDataBase { get; private set; }

    public Dictionary<string, GameActor> Equippped_Abilities { get; } = [];
    public List<StatModifier> Equipped_StatModifiers { get; } = [];

    public Equipment()
    {
        _directAbilities = new DirectAbilities(this);
        _rowGrants = new AffixRowGrants(this);
    }

    public override void Initialize(int level) => CombatUnit = new CombatUnit();

    public virtual void Equip(EquipmentSaveData save, EquipmentDataBase data, GameActor wearer)
    {
        _rowsOfTier = EquipmentAffixTable.Select(data, save.Tier);
        SetOwner(wearer);
        CampID = wearer.CampID;
        EquipmentData = data;
        SaveDataBase = save;
        PlaceActionContainer(data, wearer);
        SetSiblingActors();
        SetChildrenActors();

        ApplyAffixRows(wearer, IsGrantedAtOnce);
        _directAbilities.Apply(DirectAbilities.Select(save), wearer);
        foreach (var roll in save.SavedAffixes)
            EquipSavedAffix(roll);
        (wearer as HeroBase)?.InvokeRefreshUpgrades();
    }

    /// <summary>Takes back what it has granted, and destroys it.</summary>
    public virtual void UnEquip()
    {
        if (_isUnequipping)
            return;

        _isUnequipping = true;
        IAffixEquipable.UnEquipAffixes(this);
        Discard(actionContainer?.Object);
        actionContainer = null;
        Discard(Object);
    }

    public virtual void PlayAbilityEquipmentActions() => Ability_EquipmentActions.Invoke();

    public bool TryGetProjectileSpawnPosition(out Vector3 position)
    {
        position = projectileSpawnPoint?.Position ?? Vector3.Zero;
        return projectileSpawnPoint is not null;
    }

    /// <summary>Whether a row needs no rank group to be granted.</summary>
    protected virtual bool IsGrantedAtOnce(EquipmentAffixData row) => true;

    /// <summary>Grants some of the rows that the piece's tier opens.</summary>
    protected void ApplyAffixRows(GameActor recipient, Predicate<EquipmentAffixData> isDue) => _rowGrants.Apply(_rowsOfTier, recipient, isDue);

    /// <summary>Its last hooks run now and not at the end of the frame, when they would undo what its successor has done.</summary>
    private static void Discard(SceneObject? thing)
    {
        thing.OrNull()?.Active = false;
        thing?.Destroy();
    }

    private void PlaceActionContainer(EquipmentDataBase data, GameActor wearer)
    {
        if (actionContainer is not { } container)
            return;

        if (data.GetEquipmentGroup() == EquipmentGroup.Weapon)
            container.Object.SetParent((wearer as CharacterActor)?.ActionContainer.Object ?? wearer.Object);
        container.Object.Name = "ActionContainer_" + data.Key;
        container.LocalPosition = Vector3.Zero;
        container.LocalRotation = Quaternion.Identity;
    }

    private void EquipSavedAffix(AffixSave roll)
    {
        if (string.IsNullOrEmpty(roll.Key))
            Log.Warning("Invalid affix input format: " + roll.Key);
        else if (AffixData.GetAffixDataWithFallback(roll.Key, log: false) is { } affix)
            IAffixEquipable.EquipAffix(affix, this, owner, this, roll);
        else if (!AbilityTable.HasDefinition(GameDataManager.Instance, roll.Key))
            Log.Warning("Affix data not found for key: " + roll.Key);
    }
}
