/*
 * Lists newly identified runes and reports those that the player does not want. Show builds one
 * entry for each rune, and each entry calls MarkStale when its tick changes, so that Refresh can
 * enable or disable salvaging. Keep and Salvage read the same ticks in opposite senses and both
 * end in Finish, which hides the view and hands the unwanted runes to the caller. Nothing is
 * salvaged here; that is left to the callback.
 */
using Velmoor.Engine.Sound;
using Velmoor.Engine.Ui;
using Velmoor.Game.CoreRunes.Records;
using Velmoor.Game.CoreRunes.Texts;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.CoreRunes.Views;

/// <summary>The runes that were just identified. The player keeps the ticked ones or salvages them; closing keeps all.</summary>
public sealed class CoreRuneHandmadeResultView : CoreRuneScreen
{
    public const string TemplateName = "CoreRuneResultView";

    private const float RowHeight = 204f;

    private List<CoreRuneHandmadeResultEntryView> _entries = [];
    private Action<IReadOnlyList<CoreRuneSaveData>>? _onSalvaged;

    public required Label TitleText { get; init; }
    public required Box Hollow { get; init; }
    public required SceneObject ResultContainer { get; init; }
    public required KitButton SalvageButton { get; init; }

    protected override bool UsePopupOpenBounce => true;

    public void Show(IReadOnlyList<CoreRuneSaveData> runes, Action<IReadOnlyList<CoreRuneSaveData>> salvaged)
    {
        // Checked before anything is changed, so an empty list leaves the former entries and
        // callback as they were.
        if (runes.Count == 0)
            throw new ArgumentException("At least one crafted Core Rune is required.", nameof(runes));

        _onSalvaged = salvaged;
        var title = CoreRuneLocalization.Ui("IdentificationResultTitle", "Core Rune Identified");
        LocalizedText.Write(TitleText, runes.Count > 1 ? $"{title} x{runes.Count}" : title);
        // The height grows with the rows up to four and a half, and beyond that the list scrolls.
        // Two runes give 36 + 408 = 444; five or more give 36 + 918 = 954.
        Hollow.PreferredHeight = 36f + RowHeight * MathF.Min(4.5f, runes.Count);
        // The rows of an earlier Show have to go, or they would stand above the new ones without
        // being in _entries.
        ResultContainer.DestroyChildren();
        var list = Kit.In(ResultContainer);
        _entries = [.. runes.Select((rune, i) => CoreRuneHandmadeResultEntryView.Add(list, $"CoreRuneResultPanel_{i + 1}", rune, MarkStale))];
        Audio.Play("interface/Merge");
    }

    /// <summary>
    /// Salvaging needs at least one tick, so the button does not send an empty choice.
    /// </summary>
    protected override void Refresh() => SalvageButton.Interactable = _entries.Exists(static entry => entry.IsTicked);

    /// <summary>
    /// Keeps the order in which the runes were given to Show.
    /// </summary>
    private List<CoreRuneSaveData> Runes(bool ticked) =>
        [.. _entries.Where(entry => entry.IsTicked == ticked).Select(static entry => entry.Rune)];

    /// <summary>With no tick at all, nothing is thrown away.</summary>
    private void KeepSelected() => Finish(Runes(ticked: true).Count == 0 ? [] : Runes(ticked: false));

    /// <summary>
    /// The ticked runes go, where KeepSelected lets the unticked ones go. With one of three ticked,
    /// salvaging gives up one rune and keeping gives up two.
    /// </summary>
    private void Salvage() => Finish(Runes(ticked: true));

    private void Finish(List<CoreRuneSaveData> unwanted)
    {
        CoreRuneUIFeedback.PlayHaptic(HapticType.Medium);
        Hide();
        // An empty list means that all are kept, and the caller is not called at all.
        if (unwanted.Count > 0)
            _onSalvaged?.Invoke(unwanted);
    }

    [Template(TemplateName)]
    private static void Build(SceneObject root)
    {
        var window = Kit.Window(root, "CoreRune/UI/IdentificationResultTitle");
        var results = window.Scroll("Results");
        window.Text("CoreRune/UI/KeepRule", "Rule", Letters.Centered with { Size = 28f }, Palette.FadedInk);
        var buttons = window.Row("Buttons");
        var view = window.AsPopup(new CoreRuneHandmadeResultView
        {
            TitleText = window.Title,
            Hollow = results.View.Box,
            ResultContainer = results.Object,
            SalvageButton = buttons.Button("Salvage", "CoreRune/UI/Salvage", Meaning.Danger),
        });
        view.SalvageButton.OnClick.Wire(view.Salvage);
        buttons.Button("Keep", "CoreRune/UI/Keep", Meaning.Go).OnClick.Wire(view.KeepSelected);
    }
}
