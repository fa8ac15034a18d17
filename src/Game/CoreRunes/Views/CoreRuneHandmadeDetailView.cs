/*
 * Shows one rune in a popup and carries out what the player decides about it. Show and
 * ShowReadOnly both store the rune and draw it through Refresh; the read-only way hides the whole
 * row of buttons. Each action runs through Execute and goes on only if that returns true.
 * Salvaging takes two taps: the first arms the button for a few seconds, and OnFrameUpdate disarms
 * it when the time is up.
 */
using Velmoor.Engine.Sound;
using Velmoor.Engine.Ui;
using Velmoor.Game.CoreRunes.Records;
using Velmoor.Game.CoreRunes.Rolls;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.CoreRunes.Views;

/// <summary>One rune, to be worn, taken off, marked as a favourite or salvaged; or only to be looked at.</summary>
public sealed class CoreRuneHandmadeDetailView : CoreRuneScreen
{
    public const string TemplateName = "CoreRuneDetailView";

    private const float ConfirmSeconds = 4f;

    private CoreRuneSaveData _rune = null!;
    private Action? _onEquipSucceeded;
    /// <summary>
    /// The unscaled time until which a second tap salvages; null while the button is not armed.
    /// Refresh picks the caption from it, so a change needs MarkStale.
    /// </summary>
    private float? _salvageConfirmUntil;

    public required CoreRuneSheet Sheet { get; init; }
    public required SceneObject Actions { get; init; }
    public required KitButton EquipButton { get; init; }
    public required KitButton UnequipButton { get; init; }
    public required KitButton SalvageButton { get; init; }
    public required KitButton FavouriteButton { get; init; }

    /// <summary>
    /// Looked up at each use, inside the lambda given to Execute, so a missing leader throws there
    /// and not when the view opens.
    /// </summary>
    private static int LeaderID =>
        CoreRuneHandmadeUI.GetLeaderHeroSave()?.ID ?? throw new InvalidOperationException("The current leader hero could not be found.");

    public void Show(CoreRuneSaveData rune, Action? equipSucceeded = null) => ShowInternal(rune, equipSucceeded, isReadOnly: false);

    public void ShowReadOnly(CoreRuneSaveData rune) => ShowInternal(rune, equipSucceeded: null, isReadOnly: true);

    protected override void Refresh()
    {
        Sheet.Show(_rune);
        // Just one of the two buttons is shown, depending on whether the current leader wears the
        // rune.
        var isWorn = CoreRuneHandmadeUI.IsWornByLeader(_rune);
        (EquipButton.Object.Active, UnequipButton.Object.Active) = (!isWorn, isWorn);
        // A favourite cannot be salvaged from here until its mark is taken off.
        SalvageButton.Interactable = !_rune.Favourited;
        LocalizedText.Write(SalvageButton.Caption!, _salvageConfirmUntil is null ? "CoreRune/UI/Salvage" : "CoreRune/UI/SalvageConfirm");
    }

    protected override void OnFrameUpdate()
    {
        // A comparison with null is false, so nothing happens while the button is not armed.
        if (Time.UnscaledNow > _salvageConfirmUntil)
        {
            _salvageConfirmUntil = null;
            MarkStale();
        }
    }

    private void ShowInternal(CoreRuneSaveData rune, Action? equipSucceeded, bool isReadOnly)
    {
        (_rune, _onEquipSucceeded) = (rune, equipSucceeded);
        Actions.Active = !isReadOnly;
        Refresh();
    }

    private void Equip()
    {
        // On failure the view stays as it is, with no sound and no callback. On success it stays
        // open too, whereas taking a rune off closes it.
        if (!Execute(() => _rune.SetToEquip(LeaderID), EquipButton))
            return;

        Audio.Play("interface/Equip");
        Sheet.RuneCard.Celebrate(HapticType.Medium);
        _onEquipSucceeded?.Invoke();
    }

    private void Unequip()
    {
        if (Execute(() => _rune.SetToUnEquip(LeaderID), UnequipButton))
            CloseView();
    }

    private void ToggleFavourite()
    {
        // The mark is flipped first because PersistChanges is called on the rune itself and takes
        // no new value. If the call fails it is flipped back, so that the rune in memory does not
        // show a mark that was not stored.
        _rune.Favourited = !_rune.Favourited;
        if (Execute(_rune.PersistChanges, FavouriteButton))
            CoreRuneUIFeedback.PlaySuccess(Sheet.RuneCard, HapticType.Medium);
        else
            _rune.Favourited = !_rune.Favourited;
    }

    private void Salvage()
    {
        // The first tap only arms the button: at 20.0 seconds it sets the limit to 24.0, and a tap
        // before the limit runs out goes on to salvage.
        if (_salvageConfirmUntil is null)
        {
            _salvageConfirmUntil = Time.UnscaledNow + ConfirmSeconds;
            CoreRuneUIFeedback.PlayWarning(Sheet.RuneCard, HapticType.Medium);
            MarkStale();
            return;
        }

        // Disarmed before the attempt, so after a failure the player has to tap twice again.
        _salvageConfirmUntil = null;
        CoreRuneDisenchantResult? yield = null;
        // The lambda fills yield, which is therefore read only after Execute has returned true.
        if (!Execute(() => yield = Service.Salvage(_rune), SalvageButton))
            return;

        CoreRuneUIFeedback.PlayHaptic(HapticType.Heavy);
        // The view goes away first, as its rune has been salvaged, and the rewards are shown after
        // it.
        Hide();
        CoreRuneHandmadeUI.ShowSalvageRewards(yield!);
    }

    [Template(TemplateName)]
    private static void Build(SceneObject root)
    {
        var window = Kit.Window(root, "CoreRune/UI/CoreRunes");
        var sheet = CoreRuneSheet.Add(window);
        var buttons = window.Row("Buttons");
        var view = window.AsPopup(new CoreRuneHandmadeDetailView
        {
            Sheet = sheet,
            Actions = buttons.Object,
            FavouriteButton = Kit.Button(buttons.Object, "Favourite", "", Meaning.Plain, "Favourite").Sized(120f, 108f),
            SalvageButton = buttons.Button("Salvage", "CoreRune/UI/Salvage", Meaning.Danger),
            EquipButton = buttons.Button("Equip", "CoreRune/UI/Equip", Meaning.Go),
            UnequipButton = buttons.Button("Unequip", "CoreRune/UI/Unequip", Meaning.Plain),
        });
        view.FavouriteButton.OnClick.Wire(view.ToggleFavourite);
        view.SalvageButton.OnClick.Wire(view.Salvage);
        view.EquipButton.OnClick.Wire(view.Equip);
        view.UnequipButton.OnClick.Wire(view.Unequip);
    }
}
