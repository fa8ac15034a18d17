/*
 * Lets the player pick one support affix of a rune and pay dust and gold to roll just that one
 * again. Show must come first, because it stores the rune that Refresh and Reroll both read. A tap
 * on a support card or a call to Show goes through SelectSupport, which stores the index and marks
 * the screen stale, and Refresh then redraws the cards, the chosen text and the price. Build
 * creates the widgets and wires the button to Reroll.
 */
using Velmoor.Engine.Sound;
using Velmoor.Engine.Ui;
using Velmoor.Game.CoreRunes.Records;
using Velmoor.Game.CoreRunes.Rolls;
using Velmoor.Game.CoreRunes.Texts;
using Velmoor.Game.CoreRunes.Transactions;
using Velmoor.Game.Gear.Cards;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.CoreRunes.Views;

/// <summary>Rolls one chosen support of a rune again, for a fixed price.</summary>
public sealed class CoreRuneHandmadeSingleRerollView : CoreRuneScreen
{
    public const string TemplateName = "CoreRuneSingleRerollView";

    /// <summary>
    /// Null until Show sets it, and Refresh dereferences it without a check.
    /// </summary>
    private CoreRuneSaveData _rune = null!;
    private int _chosen;

    public required CoreRuneHandmadeCardView RuneCard { get; init; }
    public required List<CoreRuneHandmadeCardView> SupportCards { get; init; }
    public required Label ChosenText { get; init; }
    public required KitButton RerollButton { get; init; }

    public void Show(CoreRuneSaveData rune, int supportIndex)
    {
        _rune = rune;
        SelectSupport(supportIndex);
    }

    protected override void Refresh()
    {
        RuneCard.BindRuneByMainAffix(_rune);
        var supports = _rune.GetSupportAffixes();
        foreach (var (index, support) in supports.Index())
        {
            var name = CoreRuneDisplayText.GetDisplayName(support.Key);
            var card = SupportCards[index];
            // A locked support gets no tap action, so it cannot be picked from its card. The card
            // receives the rarity less one, so rarity 1 is passed as 0.
            card.Bind(_rune.Family.GetFamilyIcon(), name, support.Rarity - 1, support.isLocked ? null : () => SelectSupport(index));
            card.ShowFamily(_rune.Family);
            card.SetState(index == _chosen, support.isLocked);
        }

        ChosenText.Text = CoreRuneHandmadeUI.FormatAffix(supports[_chosen]);
        var cost = CoreRunePrices.GetSingleSupportRerollCost();
        var dust = CoreRuneHandmadeUI.FormatNeededCost(cost.RuneDust, Owned(CoreRuneTransactionService.RuneDustKey));
        var gold = CoreRuneHandmadeUI.FormatNeededCost(cost.Gold, Service.GetGold());
        var caption = CoreRuneLocalization.Ui("RerollSelected", "Reroll Selected | {0} Dust\n<size=70%>{1:N0} Gold</size>", dust, gold);
        LocalizedText.Write(RerollButton.Caption!, caption);
        // Show can open on a locked support, so the lock is tested here as well as the price.
        RerollButton.Interactable = !supports[_chosen].isLocked && Service.CanAffordSingleReroll();
    }

    private void SelectSupport(int index)
    {
        // Clamping uses the number of cards, not of affixes: -1 becomes 0, and an index past the
        // last card becomes the last card. The rune must have an affix at that index, since
        // Refresh reads it directly.
        _chosen = Math.Clamp(index, 0, SupportCards.Count - 1);
        MarkStale();
    }

    private void Reroll()
    {
        // When Execute reports false, the sound, notice and celebration are skipped.
        if (!Execute(() => Service.RerollSingle(_rune, _chosen), RerollButton))
            return;

        Audio.Play("interface/Merge");
        // Indexes start at 0 but players count from 1, so index 0 is announced as 1.
        CoreRuneHandmadeUI.ShowNotice(CoreRuneLocalization.Status("SupportRerolled", "Support affix {0} rerolled.", _chosen + 1));
        SupportCards[_chosen].Celebrate(HapticType.Heavy);
    }

    [Template(TemplateName)]
    private static void Build(SceneObject root)
    {
        var window = Kit.Window(root, "CoreRune/UI/RerollSelectedTitle");
        var altar = Altar.Add(window);
        var (supports, buttons) = (window.Row("Supports"), window.Row("Buttons"));
        var back = Kit.Button(buttons.Object, "Back", "CoreRune/UI/Back", Meaning.Plain).Sized(210f, 138f);
        var view = window.AsPopup(new CoreRuneHandmadeSingleRerollView
        {
            RuneCard = CoreRuneHandmadeCardView.Add(altar.Row(), "Rune", 210f),
            ChosenText = altar.Text("", "Chosen", Letters.Centered, Palette.Cream),
            SupportCards = [.. Enumerable.Range(1, CoreRuneSaveData.RequiredSupportAffixCount)
                .Select(n => CoreRuneHandmadeCardView.Add(supports, "Support" + n))],
            RerollButton = buttons.Button("Reroll", "CoreRune/UI/Reforge", Meaning.Spend).Sized(height: 138f).Flexible(width: 1f),
        });
        view.CloseButtons.Add(back);
        view.RerollButton.OnClick.Wire(view.Reroll);
    }
}
