using Velmoor.Engine.Sprites;
using Velmoor.Engine.Ui;
using Velmoor.Game.Gear;
using Velmoor.Game.Items.Cards;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Items.Crafting;

/// <summary>Narrows the list of recipes to one kind of result.</summary>
public sealed class RecipeFilterButton : TapButton
{
    public const string All = "All";

    /// <summary>"All", "RawItem", or the name of a group or type of equipment.</summary>
    public required string Token { get; set; }
    public required Panel Panel { get; set; }

    public void Show(bool isSelected) => Panel.Look = isSelected ? Palette.ChosenTab : Palette.Tab;

    public static bool Matches(string token, CraftingData recipe)
    {
        if (token == All)
            return true;
        if (ItemLook.PieceOf(CraftOrder.ResultOf(recipe)) is not { } piece)
            return Is(recipe.GetResultItemType());
        return GroupOf(token) is { } group ? piece.GetEquipmentGroup() == group : Is(piece.GetEquipmentType());

        bool Is(Enum kind) => token.Equals(kind.ToString(), StringComparison.OrdinalIgnoreCase);
    }

    private static EquipmentGroup? GroupOf(string token) => token.ToLowerInvariant() switch
    {
        "sword" => EquipmentGroup.Weapon,
        "ring" => EquipmentGroup.Rings,
        "helmet" => EquipmentGroup.HeadGear,
        _ => Enum.TryParse<EquipmentGroup>(token, ignoreCase: true, out var group) ? group : null,
    };

    private void Toggle() => FindInParents<CraftingView>()!.ToggleFilter(Token);

    internal static RecipeFilterButton Add(Pane row, string token, Sprite icon)
    {
        var panel = row.Object.AddChild("EquipmentGroupButton_" + token, new Panel { Look = Palette.Tab }).Sized(height: 96f).Flexible(width: 1f);
        Kit.Icon(panel.Object, "TypeIcon", icon, 66f, isOnPaper: true).At(Spot.Center);
        var button = panel.Object.Add(new RecipeFilterButton { Token = token, Panel = panel, TargetGraphic = panel, Sound = "interface/Tab" });
        button.OnClick.Wire(button.Toggle);
        return button;
    }
}
