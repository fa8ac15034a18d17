/*
 * Lets the player choose three matching runes, see the outcome in advance and merge them, with or
 * without a catalyst. The order of _selected carries meaning: its first rune is the main one,
 * which sets the family and rarity for the rest and supplies the preview and the chance.
 * ToggleRune, ClearSelection and ToggleRekindlingCatalyst change the state and mark the screen
 * stale, and Refresh matches that state against the owned runes before drawing. MergeSelectedRunes
 * passes the choice to the service, and Announce clears it and shows the outcome.
 */
using Velmoor.Engine.Sound;
using Velmoor.Engine.Ui;
using Velmoor.Game.CoreRunes.Records;
using Velmoor.Game.CoreRunes.Rolls;
using Velmoor.Game.CoreRunes.Texts;
using Velmoor.Game.CoreRunes.Transactions;
using Velmoor.Game.Gear;
using Velmoor.Game.Gear.Cards;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.CoreRunes.Views;

/// <summary>Three runes of one family and rarity: the first may rise, the others are used up.</summary>
public sealed class CoreRuneMergeView : CoreRuneScreen
{
    public const string TemplateName = "CoreRuneMergeView";
    public const int RequiredRuneCount = 3;

    private const string Catalyst = CoreRuneTransactionService.RekindlingCatalystKey;
    private const string Mismatch = "Select three Core Runes of the same family and rarity.";

    /// <summary>
    /// In order of choice. Removing the first rune makes the second one the main rune.
    /// </summary>
    private List<CoreRuneSaveData> _selected = [];
    /// <summary>
    /// The sorted list as last drawn. BindCard looks runes up in it by card index.
    /// </summary>
    private List<CoreRuneSaveData> _listed = [];
    /// <summary>
    /// The main rune of the last merge, shown on the result card while nothing is selected. Any
    /// call to ToggleRune or ClearSelection forgets it.
    /// </summary>
    private CoreRuneSaveData? _lastMerged;
    private bool _usesCatalyst;

    public required CoreRuneHandmadeCardView ResultCard { get; init; }
    public required List<CoreRuneHandmadeCardView> InputCards { get; init; }
    public required Label ResultText { get; init; }
    public required Label ChanceText { get; init; }
    public required CoreRuneHandmadeCardView CatalystCard { get; init; }
    public required Label CatalystAmountText { get; init; }
    public required CardGrid Cards { get; init; }
    public required KitButton ResetButton { get; init; }
    public required KitButton MergeButton { get; init; }

    public void ToggleRune(CoreRuneSaveData rune)
    {
        _lastMerged = null;
        MarkStale();
        // A rune that was already chosen is taken out again, and this needs no check by
        // CanSelectRune.
        if (_selected.Remove(rune))
            return;

        if (!CanSelectRune(rune))
        {
            Refuse(rune.Favourited ? "Favourited core runes cannot be merged." : Mismatch, ResultCard);
            return;
        }

        // Must run before the rune is added, because the count is then the index of the slot it
        // will fill: with two chosen, slot 2 is the third card. After the addition the third rune
        // would point past the last card.
        CoreRuneUIFeedback.PlaySelection(InputCards[_selected.Count], HapticType.Light);
        _selected.Add(rune);
    }

    protected override void Refresh()
    {
        // The key is the last tie-break, compared ordinally, so equal runes keep their places
        // between redraws.
        _listed =
        [
            .. Service.GetAllRunes().OrderByDescending(static rune => rune.GetRarity()).ThenByDescending(static rune => rune.Favourited)
                .ThenBy(static rune => rune.Family).ThenBy(static rune => rune.KEY, StringComparer.Ordinal),
        ];
        // Swaps each chosen rune for the listed one with the same key and drops those no longer
        // owned, keeping the order of choice. The taps and highlights then compare against the
        // same list the cards show.
        _selected = [.. _selected.Select(chosen => _listed.Find(rune => rune.KEY == chosen.KEY)).OfType<CoreRuneSaveData>()];
        foreach (var (index, card) in InputCards.Index())
            card.BindRuneByMainAffix(_selected.ElementAtOrDefault(index), () => ToggleRune(_selected[index]));
        Cards.Fill(_listed.Count, BindCard, emptyTerm: "CoreRune/UI/EmptyInventory");

        var main = _selected.FirstOrDefault();
        // With a main rune chosen this is a preview of it risen; otherwise it is the last merged
        // rune, or null when there is none.
        var result = main is null ? _lastMerged : Service.CreateMergePreview(main);
        var chance = main is null ? "--" : $"{CoreRuneRollService.GetMergeSuccessRate(main.GetRarity())}";
        ResultCard.BindRuneByMainAffix(result);
        ResultText.Text = result is null ? Translate.T("CoreRune/UI/MergeRule") : CoreRuneHandmadeUI.FormatAffix(result.GetCoreAffix());
        ChanceText.Text = CoreRuneLocalization.Ui("MergeSuccessChance", "Success Rate: {0}%", chance);
        (ResetButton.Interactable, MergeButton.Interactable) = (main is not null, Service.CanMerge(_selected));

        var catalysts = Owned(Catalyst);
        // Switches the catalyst off once none are left, but never switches it on.
        _usesCatalyst &= catalysts > 0;
        CatalystCard.BindMaterial(Catalyst, "");
        CatalystCard.SetState(_usesCatalyst, isBlocked: catalysts == 0);
        CatalystAmountText.Text = CoreRuneLocalization.Ui("RekindlingCatalystOwned", "Owned: {0}", catalysts);
    }

    /// <summary>
    /// The order of the arms matters: a success after a retry is told as such even if a catalyst
    /// was consumed. A plain success gives null, so Announce shows no notice for it.
    /// </summary>
    private static string? Describe(CoreRuneMergeResult result) => result switch
    {
        { Succeeded: true, Retried: true } => "CoreRune/Status/MergeRetrySucceeded",
        { Succeeded: true, RekindlingCatalystConsumed: true } => "CoreRune/Status/MergeSucceededCatalystConsumed",
        { Succeeded: true } => null,
        { Retried: true } => "CoreRune/Status/MergeRetryFailedMainKept",
        _ => "CoreRune/Status/MergeFailedMainKept",
    };

    /// <summary>
    /// Every rune must be able to rise and have a valid affix shape. The first needs nothing more,
    /// so it may be favourited or outside the bag. Later ones are used up, so they must lie in the
    /// bag, not be favourited, and match the first in rarity and family, up to three in total.
    /// </summary>
    private bool CanSelectRune(CoreRuneSaveData rune)
    {
        if (!rune.CanIncreaseRarity() || !rune.HasValidAffixShape())
            return false;
        if (_selected is not [var main, ..])
            return true;
        return _selected.Count < RequiredRuneCount && rune is { EquipmentPosition: EquipmentPosition.Bag, Favourited: false }
            && rune.GetRarity() == main.GetRarity() && rune.Family == main.Family;
    }

    private void BindCard(Card card, int index)
    {
        var (rune, view) = (_listed[index], CoreRuneHandmadeCardView.On(card));
        view.BindRuneByMainAffix(rune, () => ToggleRune(rune));
        // A chosen rune is never shown as blocked, since a tap must still be able to take it out,
        // even when the selection is full.
        view.SetState(_selected.Contains(rune), isBlocked: !_selected.Contains(rune) && !CanSelectRune(rune));
        card.Item = card.Object.Name = rune.KEY;
    }

    private void ClearSelection()
    {
        (_selected, _lastMerged) = ([], null);
        MarkStale();
    }

    /// <summary>
    /// Only records the wish to use a catalyst. The choice reaches the service with the next merge.
    /// </summary>
    private void ToggleRekindlingCatalyst()
    {
        if (Owned(Catalyst) == 0)
        {
            Refuse(Translate.T("CoreRune/Error/NotEnoughRekindlingCatalyst"), CatalystCard);
            return;
        }

        _usesCatalyst = !_usesCatalyst;
        CoreRuneUIFeedback.PlaySelection(CatalystCard, HapticType.Light);
        MarkStale();
    }

    /// <summary>
    /// The service gets a copy of the selection. Announce runs only after Merge has returned, so a
    /// merge that throws leaves the selection and the catalyst choice as they were.
    /// </summary>
    private void MergeSelectedRunes() => Execute(() => Announce(Service.Merge([.. _selected], _usesCatalyst)), ResultCard);

    /// <summary>
    /// Clears the selection and the catalyst choice after success and failure alike, so a catalyst
    /// must be chosen anew for each merge. The main rune is kept for the result card in both cases.
    /// </summary>
    private void Announce(CoreRuneMergeResult result)
    {
        (_selected, _lastMerged, _usesCatalyst) = ([], result.MainRune, false);
        if (Describe(result) is { } term)
            CoreRuneHandmadeUI.ShowNotice(Translate.T(term));
        Audio.Play(result.Succeeded ? "interface/Merge" : "interface/Refused");
        if (result.Succeeded)
            ResultCard.Celebrate(HapticType.Heavy);
        else
            CoreRuneUIFeedback.PlayWarning(ResultCard, HapticType.Heavy);
    }

    /// <summary>
    /// Wired to the merge button's OnRefused, to explain what a valid selection needs.
    /// </summary>
    private void TellWhatIsMissing() => CoreRuneHandmadeUI.ShowNotice(Mismatch);

    [Template(TemplateName)]
    private static void Build(SceneObject root)
    {
        var window = Kit.Window(root, "CoreRune/UI/Merge", isFull: true, isBroad: true);
        var (first, second) = window.Halves();
        var altar = Altar.Add(first);
        var above = altar.Row("Above", spacing: 30f);
        // Created ahead of the view so that it enters its row before the effect text, which the
        // initializer below adds. The catalyst card likewise precedes its words and amount.
        var result = CoreRuneHandmadeCardView.AddSocket(above, "Result", 210f, sign: "Rune");
        var inputs = altar.Row("Below");
        var catalyst = first.Panel("Catalyst", padding: 18f);
        var line = catalyst.Row();
        var catalystCard = CoreRuneHandmadeCardView.Add(line, "Item", 120f);
        var words = line.Column("Words", 0f, Spot.Left);
        words.Box.Flexible(width: 1f);
        words.Text("CoreRune/UI/UseRekindlingCatalyst", "Title", Letters.Heading with { Size = 34f });
        words.Text("CoreRune/UI/RekindlingCatalystDescription", "Description", Letters.Small, Palette.FadedInk);
        var (cards, buttons) = (second.Fill().Cards("Runes"), window.Row("Buttons"));
        var view = window.AsPopup(new CoreRuneMergeView
        {
            ResultCard = result,
            ResultText = above.Text("", "Effect", color: Palette.Cream).Flexible(width: 1f),
            InputCards = [AddInput("Input1", 180f), AddInput("Input2", 150f), AddInput("Input3", 150f)],
            ChanceText = altar.Text("", "Chance", Letters.Centered, Palette.Cream),
            CatalystCard = catalystCard,
            CatalystAmountText = line.Text("", "Amount", Letters.Small with { Wrap = false }),
            Cards = cards,
            ResetButton = Kit.Button(buttons.Object, "Reset", "", Meaning.Plain, "Refresh").Sized(120f, 108f),
            MergeButton = buttons.Button("Merge", "CoreRune/UI/Merge", Meaning.Magic, "Merge"),
        });
        // The whole panel acts as the switch, not just the card in it.
        catalyst.AsButton().OnClick.Wire(view.ToggleRekindlingCatalyst);
        cards.OnCardEmptied.Wire(view.EmptyCard);
        view.ResetButton.OnClick.Wire(view.ClearSelection);
        view.MergeButton.OnClick.Wire(view.MergeSelectedRunes);
        view.MergeButton.OnRefused.Wire(view.TellWhatIsMissing);

        CoreRuneHandmadeCardView AddInput(string name, float side) => CoreRuneHandmadeCardView.AddSocket(inputs, name, side, sign: "Plus");
    }
}
