/*
 * Lays out a hero's frame between two columns of five slots and fills them from the pieces he
 * wears. Add builds the parts once; Show may then be called for any hero, and hands the pieces to
 * the preview and to the slots. It changes no record, and the taps on the slots are wired by the
 * screen that owns the panel.
 */
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Text;
using Velmoor.Engine.Ui;
using Velmoor.Game.Actors.Rows;
using Velmoor.Game.Data;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Items;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;
using static Velmoor.Game.Gear.EquipmentPosition;

namespace Velmoor.Game.Gear.Inventory;

/// <summary>A hero in a frame, with his name above and his ten slots at the sides.</summary>
public sealed class WornPanel : Component
{
    /// <summary>Screens put their own things into its corners.</summary>
    public required SceneObject Frame { get; init; }
    public required HeroPreview Preview { get; init; }
    public required Image PortraitImage { get; init; }
    public required Label HeroNameText { get; init; }
    public required List<EquipmentSlot> EquipmentSlots { get; init; }

    public void Show(int heroID, List<UniqueEquipmentSaveData> worn)
    {
        // Without a row for this ID the portrait, name and preview stay as they were, while the
        // slots below are still filled.
        if (GameDataManager.Instance.GetGameDataWithID<CharacterData>(heroID) is { } hero)
        {
            PortraitImage.Sprite = UIController.GetHeroIcon(heroID) ?? Sprite.None;
            HeroNameText.Text = Translate.T("CharacterNames/" + hero.Key);
            Preview.Show(hero, worn);
        }

        // Finding no piece gives null, which empties the slot. If two pieces claim one position,
        // the later in the list is shown.
        foreach (var slot in EquipmentSlots)
            slot.Show(worn.FindLast(piece => piece.EquipmentPosition == slot.EquipmentPosition), heroID);
        // Such a piece is worn but has no place here, so it is only logged.
        foreach (var piece in worn.Where(piece => !EquipmentSlots.Exists(slot => slot.EquipmentPosition == piece.EquipmentPosition)))
            Log.Warning($"No EquipmentSlot found for EquipmentPosition: {piece.EquipmentPosition}");
    }

    public static WornPanel Add(Pane parent)
    {
        var row = parent.Row("Worn", spacing: 24f);
        // The order counts twice: it is the order down the column, and it carries over into
        // EquipmentSlots, where the equipment screen takes the first empty slot of a group. Ring1
        // thus has to stand before Ring2.
        var left = AddSlots(row, MainHand, Head, Body, Hands, Feet);
        var frame = row.Panel("Frame", Palette.Frame).Fill().Object;
        var right = AddSlots(row, Necklace, Ring1, Ring2, EquipmentPosition.Pet, EquipmentPosition.Mount);

        // Cuts off the rays, which at 1300 are made larger than the frame, and rounds the corners.
        var window = frame.AddChild("Window", new Mask { Shape = new PanelSprite(30f) }).Filling(9f).Object;
        var rays = window.AddChild("Rays", new Image { Sprite = "Sunburst", Color = Color.White.WithAlpha(0.22f), CatchesPointer = false });
        rays.Sized(1300f, 1300f).At(Spot.Center);
        var preview = HeroPreview.Add(window);

        var top = frame.AddChild("Top", new RowLayout { Alignment = Spot.Left }).Between(0f, 1f, 1f, 1f, new Margins(21f, 21f, 126f, -90f)).Object;
        var plate = top.AddChild("Name", new Panel { Look = Palette.Chip }).Object;
        plate.Add(new RowLayout { Padding = new Margins(6f, 0f, 27f, 0f), Spacing = 9f, Alignment = Spot.Left });
        var name = Letters.Caption with { Size = 38f, Wrap = false, Overflow = TextOverflow.Ellipsis }; // a player may have written it
        return row.Object.Add(new WornPanel
        {
            Frame = frame,
            Preview = preview,
            PortraitImage = Kit.Icon(plate, "Portrait", null, 63f),
            HeroNameText = Kit.Label(plate, "Text", "", name, Palette.Gold, outline: 3f),
            EquipmentSlots = [.. left, .. right],
        });
    }

    private static List<EquipmentSlot> AddSlots(Pane row, params EquipmentPosition[] positions)
    {
        var column = row.Column("Slots", alignment: Spot.Center);
        return [.. positions.Select(position => EquipmentSlot.Add(column, position))];
    }
}
