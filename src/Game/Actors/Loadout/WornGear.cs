using Velmoor.Game.Gear;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Gear.Rows;

namespace Velmoor.Game.Actors.Loadout;

/// <summary>The pieces that a hero wears, each an actor of its own.</summary>
internal sealed class WornGear(HeroBase hero)
{
    private readonly List<UniqueEquipment> _pieces = [];

    public IReadOnlyList<UniqueEquipment> Pieces => _pieces;

    /// <summary>A piece that fails is logged and left off; he wears the others.</summary>
    public void PutOn(IEnumerable<UniqueEquipmentSaveData> records)
    {
        foreach (var record in records)
        {
            if (record.Row is not { Available: true } row)
                Log.Warning($"Unique:{record.ID} data is null or not available");
            else if (!record.EquipmentBalancedUpdated(row).NeedsReset && record.EquipmentPosition != EquipmentPosition.Bag)
                SpawnUnique(record, row);
        }
    }

    public void TakeOff()
    {
        var worn = _pieces.ToList();
        _pieces.Clear();
        foreach (var piece in worn)
            piece.UnEquip();
    }

    private void SpawnUnique(UniqueEquipmentSaveData record, EquipmentData row)
    {
        if (Template.Find(row.PrefabPath) is not { } template)
        {
            Log.Error($"Unique_{row.Key} was left off: there is no template \"{row.PrefabPath}\"");
            return;
        }

        UniqueEquipment? piece = null;
        try
        {
            piece = template.Instantiate(hero.Transform.Position).Get<UniqueEquipment>();
            piece.Object.Name = "Unique_" + row.Key;
            piece.SetOwner(hero);
            piece.Initialize(0);
            piece.Equip(record, row, hero);
            Place(piece.Object, row.GetEquipmentGroup());
            _pieces.Add(piece);
        }
        catch (Exception failure)
        {
            piece?.UnEquip();
            Log.Error($"Unique_{row.Key} was left off: {failure.Message}");
        }
    }

    /// <summary>Pets stay free, and a weapon has found its hand by itself.</summary>
    private void Place(SceneObject piece, EquipmentGroup group)
    {
        if (group == EquipmentGroup.Pets || (group is EquipmentGroup.Weapon or EquipmentGroup.HeadGear && piece.Parent is not null))
            return;

        piece.SetParent(group == EquipmentGroup.Mounts ? hero.Root.Object : hero.EquipmentContainer);
        piece.Transform.LocalPosition = Vector3.Zero;
        piece.Transform.LocalRotation = Quaternion.Identity;
    }
}
