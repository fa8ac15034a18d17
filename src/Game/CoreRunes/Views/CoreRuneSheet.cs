/*
 * Lays out and fills a pane that shows one rune. Add builds the widgets in the two halves of the
 * parent pane and hands them to the component; Show then writes a rune into them. Show overwrites
 * the card, the texts and each support slot, so the same sheet can be given another rune later.
 */
using Velmoor.Engine.Ui;
using Velmoor.Game.CoreRunes.Records;
using Velmoor.Game.Gear.Cards;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.CoreRunes.Views;

/// <summary>A rune in full: its card, its names, its core and its five supports.</summary>
public sealed class CoreRuneSheet : Component
{
    public required CoreRuneHandmadeCardView RuneCard { get; init; }
    public required Label NameText { get; init; }
    public required Label TypeText { get; init; }
    public required CoreRuneHandmadeAffixSlot Core { get; init; }
    public required List<CoreRuneHandmadeAffixSlot> Supports { get; init; }

    /// <param name="toggleLock">Hears the place of a support. Without it no locks show.</param>
    public void Show(CoreRuneSaveData rune, Action<int>? toggleLock = null)
    {
        RuneCard.BindRuneByMainAffix(rune);
        RuneCard.Face.Foot.Text = string.Concat(Enumerable.Repeat("<sprite name=\"GoldStar\">", rune.GetRarity()));
        (NameText.Text, TypeText.Text) = (CoreRuneHandmadeUI.FormatRuneDisplayName(rune), CoreRuneHandmadeUI.FormatRuneTypeName(rune));
        Core.Bind(rune.GetCoreAffix());
        var supports = rune.GetSupportAffixes();
        // The loop goes over the slots and not over the supports, so a slot without a support is
        // bound to null instead of keeping its last content. Each callback captures its own index,
        // counted from 0.
        foreach (var (index, slot) in Supports.Index())
            slot.Bind(supports.ElementAtOrDefault(index), toggleLock is null ? null : () => toggleLock(index));
    }

    /// <summary>
    /// The component sits on the head row, although the supports lie in the other half. Their
    /// object names count from 1, while toggleLock hears 0 for "Support1".
    /// </summary>
    internal static CoreRuneSheet Add(Pane parent)
    {
        var (first, second) = parent.Halves();
        var altar = Altar.Add(first);
        var head = altar.Row("Head", spacing: 30f);
        var card = CoreRuneHandmadeCardView.Add(head, "Rune", 210f);
        var names = head.Column("Names", alignment: Spot.Left);
        names.Box.Flexible(width: 1f);
        var supports = second.Panel("Supports", Palette.Slate);
        return head.Object.Add(new CoreRuneSheet
        {
            RuneCard = card,
            NameText = names.Text("", "Name", Letters.Heading with { Size = 52f }, Palette.Gold),
            TypeText = names.Text("", "Type", color: Palette.Cream),
            Core = CoreRuneHandmadeAffixSlot.Add(altar, "CoreAffix", "Rune"),
            Supports = [.. Enumerable.Range(1, CoreRuneSaveData.RequiredSupportAffixCount)
                .Select(n => CoreRuneHandmadeAffixSlot.Add(supports, "Support" + n, "Spark"))],
        });
    }
}
