/*
 * Lists the owned runes with the leader's worn rune set apart on top, and leads on to a rune's
 * details, to its reforge or to salvaging many at once. The _isManageMode flag decides what a tap
 * on a listed card does: open the details, or add the rune to _chosenKeys and take it out again.
 * Refresh rebuilds the list and the current rune from the service, and the button states follow
 * from them. Salvaging runs from ShowSalvageConfirmation through the player's consent to Salvage,
 * which checks the runes again before spending them.
 */
using Velmoor.Engine.Ui;
using Velmoor.Game.CoreRunes.Records;
using Velmoor.Game.Gear.Cards;
using Velmoor.Game.Items.Purchases;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.CoreRunes.Views;

/// <summary>The list at the reforge: the worn rune above all others. The player looks at one and reforges it, or salvages many.</summary>
public sealed class CoreRuneReforgeLauncherView : CoreRuneScreen
{
    /// <summary>
    /// The value differs from the class name, so open the view through this constant.
    /// </summary>
    public const string TemplateName = "CoreRuneRollSubAffixView";

    private const int ConfirmationColumns = 5;

    /// <summary>
    /// Holds keys instead of runes, so a choice outlasts the rebuilding of the list. It may contain
    /// keys of runes that are gone, which Chosen filters out.
    /// </summary>
    private readonly HashSet<string> _chosenKeys = [];
    private List<CoreRuneSaveData> _listed = [];
    /// <summary>
    /// The rune that the reforge button opens. It follows the last rune whose details were opened.
    /// </summary>
    private CoreRuneSaveData? _current;
    private bool _isManageMode;

    public required CoreRuneHandmadeCardView WornCard { get; init; }
    public required Label WornText { get; init; }
    public required CardGrid Cards { get; init; }
    public required KitButton ManageButton { get; init; }
    public required KitButton SelectAllButton { get; init; }
    public required KitButton SalvageButton { get; init; }
    public required KitButton ReforgeButton { get; init; }

    /// <summary>
    /// Favourites are left out, and so is the worn rune, because _listed does not contain it.
    /// </summary>
    private List<CoreRuneSaveData> Manageable => _listed.FindAll(static rune => !rune.Favourited);

    private List<CoreRuneSaveData> Chosen => Manageable.FindAll(rune => _chosenKeys.Contains(rune.KEY));

    /// <summary>
    /// The first test matters when nothing can be managed: 0 chosen of 0 would otherwise count as
    /// all.
    /// </summary>
    private bool AreAllChosen => Chosen.Count > 0 && Chosen.Count == Manageable.Count;

    protected override void Refresh()
    {
        var owned = Service.GetAllRunes();
        var worn = owned.Find(CoreRuneHandmadeUI.IsWornByLeader);
        // Finds the current rune again by key. If it is gone or none was set, the first equippable
        // rune takes its place, or null if there is none.
        _current = owned.Find(rune => rune.KEY == _current?.KEY) ?? owned.Find(static rune => rune.IsEquippable());
        // The sort is stable, so within favourites and within the rest the service's order
        // remains.
        _listed = [.. owned.Where(rune => rune != worn).OrderByDescending(static rune => rune.Favourited)];

        WornCard.BindRuneByMainAffix(worn, () => OpenRuneDetail(worn!));
        WornCard.Face.IsChosen = worn is not null && worn == _current;
        WornText.Text = worn is null ? Translate.T("HintMessage/CoreRuneSlotEmpty") : CoreRuneHandmadeUI.FormatAffix(worn.GetCoreAffix());
        // The empty text is for a player without any runes. If the only rune is worn, the list
        // stays blank.
        Cards.Fill(_listed.Count, BindCard, emptyTerm: owned.Count == 0 ? "CoreRune/UI/EmptyInventory" : "");

        SelectAllButton.Object.Active = SalvageButton.Object.Active = _isManageMode;
        ReforgeButton.Object.Active = !_isManageMode;
        // Stays usable in manage mode even with no runes left, so that the player can leave the
        // mode.
        ManageButton.Interactable = _isManageMode || owned.Count > 0;
        ReforgeButton.Interactable = _current?.HasValidAffixShape() == true;
        (SelectAllButton.Interactable, SalvageButton.Interactable) = (Manageable.Count > 0, Chosen.Count > 0);
        ReforgeButton.Note!.Text = _current is null ? "--" : CoreRuneHandmadeUI.FormatRuneDisplayName(_current);
        LocalizedText.Write(ManageButton.Caption!, _isManageMode ? "CoreRune/UI/LeaveManage" : "CoreRune/UI/Manage");
        LocalizedText.Write(SelectAllButton.Caption!, AreAllChosen ? "CoreRune/UI/DeselectAll" : "CoreRune/UI/SelectAll");
    }

    private void BindCard(Card card, int index)
    {
        var (rune, view) = (_listed[index], CoreRuneHandmadeCardView.On(card));
        // In manage mode the tap is taken up by choosing, so the details move to the card's second
        // action.
        view.BindRuneByMainAffix(rune, () => SelectRune(rune), _isManageMode ? () => OpenRuneDetail(rune) : null);
        view.SetState(!rune.Favourited && _chosenKeys.Contains(rune.KEY), isBlocked: _isManageMode && rune.Favourited);
        // Comes after SetState and adds to the state it left, so that the current rune is marked
        // outside manage mode too.
        card.IsChosen |= !_isManageMode && rune == _current;
        card.Item = card.Object.Name = rune.KEY;
    }

    private void SelectRune(CoreRuneSaveData rune)
    {
        if (!_isManageMode)
            OpenRuneDetail(rune);
        else if (!rune.Favourited && !_chosenKeys.Add(rune.KEY))
            _chosenKeys.Remove(rune.KEY);
        MarkStale();
    }

    private void OpenRuneDetail(CoreRuneSaveData rune)
    {
        // Set before the details open, so the rune becomes current even when OpenAbove returns
        // null.
        _current = rune;
        MarkStale();
        if (OpenAbove<CoreRuneHandmadeDetailView>(CoreRuneHandmadeDetailView.TemplateName) is { } detail)
            detail.Show(rune, equipSucceeded: detail.CloseView);
    }

    /// <summary>
    /// Relies on Refresh, which enables the button only for a current rune with a valid affix
    /// shape.
    /// </summary>
    private void OpenReforge() => OpenAbove<CoreRuneHandmadeReforgeView>(CoreRuneHandmadeReforgeView.TemplateName)?.Show(_current!);

    private void ToggleManageMode()
    {
        _isManageMode = !_isManageMode;
        // Cleared on entering and on leaving, so no choice carries over from one round to the
        // next.
        _chosenKeys.Clear();
        MarkStale();
    }

    private void ToggleSelectAll()
    {
        if (AreAllChosen)
            _chosenKeys.Clear();
        else
            _chosenKeys.UnionWith(Manageable.Select(static rune => rune.KEY));
        MarkStale();
    }

    private void ShowSalvageConfirmation()
    {
        // Chosen is computed anew on each read, so this list fixes what the player is asked about.
        // The same list goes to Salvage after the consent.
        var runes = Chosen;
        if (runes.Exists(static rune => rune.GetCoreAffix() is null))
        {
            Log.Error("[CoreRuneHandmadeSingleRerollView] Selected Rune data or icon is missing for the salvage confirmation popup.");
            Refuse(CoreRuneHandmadeUI.RetryText, SalvageButton);
            return;
        }

        if (PurchaseConfirmationView.Open(PurchaseConfirmationView.CoreRune, Object) is not { } question)
            return;

        question.SetConfirmation(
            "CoreRune/Status/ConfirmSalvagePopup", Translate.T("Common_Confirm"), () => Execute(() => Salvage(runes), SalvageButton), Meaning.Danger);
        question.ItemContainer.Active = true;
        var list = Kit.In(question.ItemContainer).Scroll("Runes");
        // The whole-number division rounds the rows up: 7 runes give (7 + 4) / 5 = 2 rows and a
        // height of 372. From 16 runes on there would be 4 rows, but the height stops at 3.5 rows,
        // which is 615, and the rest is reached by scrolling.
        list.View.Box.PreferredHeight = 48f + 162f * MathF.Min(3.5f, (runes.Count + ConfirmationColumns - 1) / ConfirmationColumns);
        var grid = list.Grid("Cards", ConfirmationColumns);
        foreach (var (index, rune) in runes.Index())
            CoreRuneHandmadeCardView.Add(grid, $"ItemCard_CoreRune_{index + 1}").BindRuneByMainAffix(rune);
    }

    private void Salvage(List<CoreRuneSaveData> confirmed)
    {
        // Runes may have changed while the question was open, so they are fetched again by key. If
        // any has gone or become a favourite, the count falls short and the exception stops the
        // salvage before a single rune is spent.
        var runes = Service.GetAllRunes().FindAll(rune => !rune.Favourited && confirmed.Exists(other => other.KEY == rune.KEY));
        if (runes.Count < confirmed.Count)
            throw new InvalidOperationException("One or more selected Core Runes are no longer available.");

        CoreRuneHandmadeUI.ShowSalvageRewards(Service.SalvageMany(runes));
        CoreRuneUIFeedback.PlayHaptic(HapticType.Heavy);
        // The salvage button shows only in manage mode, so this toggle leaves the mode, and it
        // also clears the keys of the spent runes.
        ToggleManageMode();
    }

    [Template(TemplateName)]
    private static void Build(SceneObject root)
    {
        var window = Kit.Window(root, "CoreRune/UI/ReforgeTitle", isFull: true, isBroad: true);
        var altar = Altar.Add(window);
        altar.Box.FlexibleHeight = 0f; // one rune needs no more; the list gets the rest
        var top = altar.Row(spacing: 30f);
        var worn = CoreRuneHandmadeCardView.AddSocket(top, "Worn", 240f, sign: "Rune");
        var words = top.Column("Words", alignment: Spot.Left);
        words.Box.Flexible(width: 1f);
        words.Text("CoreRune/UI/Equipped", "Caption", Letters.Heading, Palette.Gold);
        var (cards, buttons) = (window.Cards("Runes"), window.Row("Buttons"));
        var view = window.AsPopup(new CoreRuneReforgeLauncherView
        {
            WornCard = worn,
            WornText = words.Text("", "Effect", color: Palette.Cream),
            Cards = cards,
            ManageButton = AddButton("Manage", "CoreRune/UI/Manage", Meaning.Plain),
            SelectAllButton = AddButton("SelectAll", "CoreRune/UI/SelectAll", Meaning.Go),
            SalvageButton = AddButton("SalvageChosen", "CoreRune/UI/Salvage", Meaning.Danger),
            ReforgeButton = AddButton("Reforge", "CoreRune/UI/Reforge", Meaning.Magic, note: ""),
        });
        view.ManageButton.OnClick.Wire(view.ToggleManageMode);
        view.SelectAllButton.OnClick.Wire(view.ToggleSelectAll);
        view.SalvageButton.OnClick.Wire(view.ShowSalvageConfirmation);
        view.ReforgeButton.OnClick.Wire(view.OpenReforge);
        cards.OnCardEmptied.Wire(view.EmptyCard);

        // Only the reforge button is given a note, an empty one, because Refresh writes the
        // current rune's name there.
        KitButton AddButton(string name, string text, Meaning meaning, string? note = null) =>
            buttons.Button(name, text, meaning, note: note).Sized(height: 132f).Flexible(width: 1f);
    }
}
