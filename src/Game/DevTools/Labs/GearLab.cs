/*
 * Shows one piece of equipment in use, with a scene template for each row of the equipment table.
 * On start it opens the arena, adds the hero who suits the piece and puts it on him. A mount is
 * then ridden in a circle by imitated dragging, while any other piece is tried on two scarecrows.
 */
using Velmoor.Game.Actors;
using Velmoor.Game.Data;
using Velmoor.Game.Gear;
using Velmoor.Game.Gear.Rows;
using Velmoor.Game.Ui.Steering;

namespace Velmoor.Game.DevTools.Labs;

/// <summary>A piece at work: <c>./play --scene gear:SoupLadle</c>. A hero wears it against scarecrows, or rides it in a circle.</summary>
internal sealed class GearLab : Component
{
    private const float DegreesPerSecond = 70f;

    /// <summary>
    /// Stays null unless the piece is a mount, which leaves the frame update idle.
    /// </summary>
    private HeroPlayer? _rider;

    public required EquipmentData Piece { get; init; }

    protected override void OnStarted()
    {
        Arena.Open("CombatLab");
        var hero = Arena.AddHero(Wardrobe.HeroFor(Piece.GetEquipmentType()), isUnlocked: true);
        Wardrobe.Wear(Piece.Key, tier: 2);
        if (Piece.GetEquipmentGroup() == EquipmentGroup.Mounts)
        {
            // Takes the controls from the player, whose input would compete with the imitated
            // drag.
            InputManager.Instance!.SetIControllable(null);
            _rider = hero;
            hero.DragStart(Vector3.UnitX);
            return;
        }

        // Read after the piece is put on. A range of 8 gives 4.5, a range of 1.5 stays 1.5.
        var distance = MathF.Min(4.5f, hero.uniqueWeapon!.EquipmentData!.GetAttackRange());
        Arena.AddFoe("TrainingScarecrow", new Vector3(-distance, 0f, 0f));
        Arena.AddFoe("TrainingScarecrow", new Vector3(-distance, 0f, 1.2f));
    }

    protected override void OnFrameUpdate() => _rider?.Dragging(Vector3.Transform(Vector3.UnitX, Angle.AroundUp(Time.Now * DegreesPerSecond)));

    [TemplateFamily]
    private static IEnumerable<Template> All() =>
        ShippedTables.RowsOf<EquipmentData>("EquipmentData")
            .Select(row => new Template("gear:" + row.Key, root => root.Add(new GearLab { Piece = row })));
}
