/*
 * Shows one support affix as a list row and reports taps on its button and its lock. Build makes
 * the widgets and wires both handlers once for the template. Bind can then run again and again,
 * because the handlers read the index and the callbacks from fields that Bind replaces.
 */
using Velmoor.Engine.Ui;
using Velmoor.Game.CoreRunes.Texts;
using Velmoor.Game.Gear;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.CoreRunes.Views;

/// <summary>A support as a row of a list: its number, what it does, its roll and its lock.</summary>
public sealed class CoreRuneSupportAffixRow : Component
{
    public const string TemplateName = "CoreRuneSupportAffixRow";

    private int _supportIndex;
    private Action<int>? _onSelected;
    private Action<int>? _onLockChanged;

    public required TapButton SelectButton { get; init; }
    public required SceneObject SelectionBar { get; init; }
    public required Label IndexText { get; init; }
    public required Label AffixText { get; init; }
    public required Label RollText { get; init; }
    public required Toggle LockToggle { get; init; }

    /// <param name="canChangeLock">A lock that is set can always be opened.</param>
    public void Bind(
        int supportIndex, AffixSave? affix, string description, bool selected, bool canChangeLock,
        Action<int> onSelected, Action<int> onLockChanged)
    {
        (_supportIndex, _onSelected, _onLockChanged) = (supportIndex, onSelected, onLockChanged);
        // A blank description falls back to the affix's display name, and to "--" when the place
        // has no affix.
        if (string.IsNullOrWhiteSpace(description))
            description = affix is null ? "--" : CoreRuneDisplayText.GetDisplayName(affix.Key);

        // The index counts from 0 and is shown from 1, so support 0 reads "1". The callbacks still
        // get 0.
        IndexText.Text = $"{supportIndex + 1}";
        AffixText.Text = CoreRuneDisplayText.ColorizeNumbers(description);
        RollText.Text = affix is null
            ? "--"
            : CoreRuneDisplayText.ColorizeNumbers(CoreRuneLocalization.Ui("RollFormat", "Roll {0}%", affix.rolledValue));
        SelectionBar.Active = selected;
        SelectButton.Interactable = affix is not null;
        // Binding is not a tap: a set that raised OnChanged would call onLockChanged from inside
        // Bind.
        LockToggle.SetQuietly(affix is { isLocked: true });
        // With canChangeLock false, an unlocked affix can't be locked, but a locked one still
        // answers. A row without an affix does not answer in either case.
        LockToggle.Interactable = affix is not null && (canChangeLock || affix.isLocked);
    }

    private void HandleSelected() => _onSelected?.Invoke(_supportIndex);

    /// <summary>
    /// The new state is not passed on. The receiver hears only the index and has to work out the
    /// change from its own data.
    /// </summary>
    private void HandleLockChanged(bool isOn) => _onLockChanged?.Invoke(_supportIndex);

    [Template(TemplateName)]
    private static void Build(SceneObject root)
    {
        root.Add(new ColumnLayout());
        var panel = new Pane(root).Panel("Row", Palette.Chip);
        var line = panel.Row("Line");
        var view = root.Add(new CoreRuneSupportAffixRow
        {
            SelectButton = panel.AsButton(),
            SelectionBar = CoreRuneListItemView.AddSelectionBar(panel),
            IndexText = line.Text("", "Index", Letters.Heading, Palette.Gold),
            AffixText = line.Text("", "Affix", color: Palette.Cream).Flexible(width: 1f),
            RollText = line.Text("", "Roll", Letters.Small with { Wrap = false }, Palette.Cream),
            LockToggle = AddLock(line),
        });
        view.SelectButton.OnClick.Wire(view.HandleSelected);
        view.LockToggle.OnChanged.Wire(view.HandleLockChanged);
    }

    private static Toggle AddLock(Pane line)
    {
        var box = line.Object.AddChild("Lock", new Panel { Look = Palette.Panel }).Sized(96f, 96f).Object;
        return box.Add(new Toggle { Mark = Kit.Icon(box, "Mark", "Lock", 66f, isOnPaper: true).At(Spot.Center) });
    }
}
