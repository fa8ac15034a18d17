/*
 * Produces one template for each row of the shipped equipment table and sends its building to the
 * right place. Weapons get the whole row, since their type and range matter; pets and mounts need
 * just the key.
 */
using Velmoor.Game.Data;
using Velmoor.Game.Gear.Rows;

namespace Velmoor.Game.Gear.Templates;

/// <summary>Each row of the equipment table gets its template, "Equipment/" and its key, by the group that it belongs to.</summary>
internal static class EquipmentTemplates
{
    [TemplateFamily]
    private static IEnumerable<Template> All() =>
        ShippedTables.RowsOf<EquipmentData>("EquipmentData").Select(row => new Template("Equipment/" + row.Key, root => Build(root, row)));

    private static void Build(SceneObject root, EquipmentData row)
    {
        switch (row.GetEquipmentGroup())
        {
            case EquipmentGroup.Weapon:
                WeaponTemplate.Build(root, row);
                break;
            case EquipmentGroup.Pets:
                CompanionTemplates.BuildPet(root, row.Key);
                break;
            case EquipmentGroup.Mounts:
                CompanionTemplates.BuildMount(root, row.Key);
                break;
            // Whatever is neither weapon, pet nor mount is only worn: a look and the wearable
            // component are enough.
            default:
                root.Add(new GearLook { Piece = row.Key });
                root.Add<UniqueWearables>();
                break;
        }
    }
}
