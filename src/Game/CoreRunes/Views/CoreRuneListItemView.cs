/*
 * Shows one rune as a tappable list row and reports the tap to whoever bound it. Build makes the
 * row and wires the button once to HandleSelected. Bind may then be called again for another rune,
 * since HandleSelected reads the rune and callback from the fields when the tap comes.
 */
using Velmoor.Engine.Ui;
using Velmoor.Game.CoreRunes.Records;
using Velmoor.Game.CoreRunes.Texts;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.CoreRunes.Views;

/// <summary>A rune as a row of a list: its family, how it was made, and its core.</summary>
public sealed class CoreRuneListItemView : Component
{
    public const string TemplateName = "CoreRuneListItemView";

    private CoreRuneSaveData? _boundRune;
    private Action<CoreRuneSaveData>? _onSelected;

    public required TapButton SelectButton { get; init; }
    public required SceneObject SelectionBar { get; init; }
    public required Label TitleText { get; init; }
    public required Label CoreAffixText { get; init; }
    public required Label EquippedText { get; init; }

    /// <summary>
    /// Replaces everything the row shows, so nothing of the former rune remains. A null rune leaves
    /// a "--" title, the text for a missing core affix and a button that cannot be pressed.
    /// </summary>
    public void Bind(CoreRuneSaveData? rune, bool selected, bool equipped, Action<CoreRuneSaveData> onSelected)
    {
        (_boundRune, _onSelected) = (rune, onSelected);
        TitleText.Text = rune is null ? "--" : FormatTitle(rune);
        CoreAffixText.Text = CoreRuneHandmadeUI.FormatRuneDisplayName(rune);
        EquippedText.Text = CoreRuneLocalization.Ui("Equipped", "EQUIPPED");
        EquippedText.Object.Active = equipped;
        SelectionBar.Active = selected;
        SelectButton.Interactable = rune is not null;
    }

    /// <summary>The golden bar at the left edge of a chosen row.</summary>
    internal static SceneObject AddSelectionBar(Pane row) =>
        row.Object.AddChild("SelectionBar", new Panel { Look = Palette.ChosenTab with { Radius = 6f }, CatchesPointer = false })
            .Sized(12f, 66f).At(Spot.Left, 3f).Object;

    /// <summary>
    /// Puts the family first and the way of crafting after it in smaller type, "Focused" if the
    /// craft was limited to a family and "Random" otherwise.
    /// </summary>
    private static string FormatTitle(CoreRuneSaveData rune)
    {
        var craft = rune.IsFamilyLimitedCraft
            ? CoreRuneLocalization.Ui("FocusedCraftType", "Focused")
            : CoreRuneLocalization.Ui("RandomCraftType", "Random");
        var family = CoreRuneLocalization.GetFamilyName(rune.Family);
        return CoreRuneLocalization.Ui("ListItemFormat", "{0} Core Rune  <size=70%>{1}</size>", family, craft);
    }

    private void HandleSelected()
    {
        // Bind accepts a null rune, but the callback takes a real one, so an empty row reports
        // nothing.
        if (_boundRune is not null)
            _onSelected?.Invoke(_boundRune);
    }

    [Template(TemplateName)]
    private static void Build(SceneObject root)
    {
        root.Add(new ColumnLayout());
        // Title and note start as empty strings because Bind fills them later. The view takes
        // row.Note as present.
        var row = new Pane(root).ListRow("Row", icon: null, title: "", note: "");
        var view = root.Add(new CoreRuneListItemView
        {
            SelectButton = row.AsButton(),
            SelectionBar = AddSelectionBar(row),
            TitleText = row.Title,
            CoreAffixText = row.Note!,
            EquippedText = row.Text("", "Equipped", Letters.Small),
        });
        view.SelectButton.OnClick.Wire(view.HandleSelected);
    }
}
