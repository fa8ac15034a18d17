/*
 * Builds one row of the result list, with a rune card, the text of its core affix and a tick box.
 * A tap anywhere on the row flips the tick and then tells the owner, which reads IsTicked from its
 * rows to learn what is chosen.
 */
using Velmoor.Engine.Ui;
using Velmoor.Game.CoreRunes.Records;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.CoreRunes.Views;

/// <summary>One new rune with its core, and a tick.</summary>
public sealed class CoreRuneHandmadeResultEntryView : Component
{
    public required CoreRuneHandmadeCardView ResultCard { get; init; }
    public required CoreRuneSaveData Rune { get; init; }
    public required SceneObject CheckedIcon { get; init; }
    public required Action SelectionChanged { get; init; }

    /// <summary>
    /// The icon's own visibility is the only record of the tick, so hiding it for another reason
    /// would also untick the rune.
    /// </summary>
    public bool IsTicked => CheckedIcon.Active;

    /// <summary>
    /// No haptic here, since the result view builds all its rows in one go.
    /// </summary>
    public void PlayRevealEffect() => ResultCard.Celebrate(HapticType.None);

    private void ToggleSelection()
    {
        CheckedIcon.Active = !IsTicked;
        CoreRuneUIFeedback.PlaySelection(ResultCard);
        // Called after the flip, so the owner already reads the new state.
        SelectionChanged();
    }

    internal static CoreRuneHandmadeResultEntryView Add(Pane list, string name, CoreRuneSaveData rune, Action selectionChanged)
    {
        var panel = list.Panel(name, Palette.Chip, padding: 18f);
        var row = panel.Row();
        var card = CoreRuneHandmadeCardView.Add(row, "Rune");
        row.Text(CoreRuneHandmadeUI.FormatAffix(rune.GetCoreAffix()), "CoreAffix", Letters.Small, Palette.Cream).Flexible(width: 1f);
        var box = row.Object.AddChild("Box", new Panel { Look = Palette.Panel, CatchesPointer = false }).Sized(78f, 78f);
        var entry = panel.Object.Add(new CoreRuneHandmadeResultEntryView
        {
            ResultCard = card,
            Rune = rune,
            CheckedIcon = Kit.Icon(box.Object, "Checked", "Check", 60f, isOnPaper: true).At(Spot.Center).Object,
            SelectionChanged = selectionChanged,
        });
        panel.AsButton().OnClick.Add(entry.ToggleSelection);
        // BindRune gives the card no tap handler, so it does not catch the pointer. The box does
        // not either, which leaves the tap to the panel.
        card.BindRune(rune);
        entry.PlayRevealEffect();
        return entry;
    }
}
