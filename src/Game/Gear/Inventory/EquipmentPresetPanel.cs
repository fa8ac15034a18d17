/*
 * Lets a hero's outfits be saved, worn and deleted from a popup. Open sets the hero and fills the
 * list; until then the panel that Build made knows no hero. Saving, applying and deleting all pass
 * through Change, which looks the hero up, runs the change, rebuilds the rows and reports the
 * outcome. The panel keeps only the hero's ID, so each action works on the record as it is at that
 * moment.
 */
using Velmoor.Engine.Sound;
using Velmoor.Engine.Ui;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Items.Purchases;
using Velmoor.Game.Save;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Gear.Inventory;

/// <summary>Saves what a hero wears under a name, and lists such outfits to put on or delete.</summary>
public sealed class EquipmentPresetPanel : PopUpView
{
    private const string TranslationPrefix = "EquipmentPresets/";
    private const int LongestName = 32;

    private int _heroID;

    public required TextInput NameInput { get; init; }
    public required SceneObject Rows { get; init; }
    public required Label EmptyText { get; init; }
    public required Label StatusText { get; init; }

    public static void Open(SceneObject opener, int heroID)
    {
        // No popup means nothing to fill, and the call ends quietly.
        var popup = UIController.PopupOver(opener, Template.Named(nameof(EquipmentPresetPanel)), UILayers.Details);
        if (popup?.Get<EquipmentPresetPanel>() is not { } panel)
            return;
        panel._heroID = heroID;
        panel.RefreshView();
    }

    private static string NameOf(HeroEquipmentPreset preset) =>
        string.IsNullOrWhiteSpace(preset.Name) ? Translate.T(TranslationPrefix + "Unnamed") : preset.Name;

    private void RefreshView()
    {
        // Presets with a blank ID are left out, because wearing and deleting name a preset by its
        // ID. An unknown hero gives an empty list, and so the empty note.
        var presets = HeroSaveData.Find(_heroID)?.EquippedUniquePresets.FindAll(preset => !string.IsNullOrWhiteSpace(preset.Id)) ?? [];
        // The old rows go first, or each refresh would add the whole list again.
        Rows.DestroyChildren();
        presets.ForEach(CreatePresetRow);
        EmptyText.Object.Active = presets.Count == 0;
    }

    private void CreatePresetRow(HeroEquipmentPreset preset)
    {
        var panel = Kit.In(Rows).Panel("Preset_" + preset.Id, padding: 18f);
        var row = panel.Row(spacing: 12f);
        var lines = row.Column("Lines", spacing: 0f, Spot.Left);
        lines.Box.FlexibleWidth = 1f;
        // Rich text is off, so tags in a name that the player typed appear as plain characters.
        lines.Text("", "Name", Letters.Text with { Weight = 900, RichText = false }).Text = NameOf(preset);
        lines.Text(Translate.T(TranslationPrefix + "ItemCount", preset.EquippedItems.Count), "ItemCount", Letters.Small, Palette.FadedInk);
        row.Button("EquipButton", TranslationPrefix + "Equip", Meaning.Go).Sized(174f, 96f).OnClick.Add(() => ApplyPreset(preset.Id));
        row.Button("DeleteButton", TranslationPrefix + "Delete", Meaning.Danger).Sized(174f, 96f).OnClick.Add(() => AskToDelete(preset));

        var pieces = panel.Row("Pieces", spacing: 6f, Spot.Left);
        foreach (var entry in preset.EquippedItems)
        {
            var card = pieces.Card(entry.EquipmentPosition.ToString(), side: 72f);
            // These small cards only picture the outfit and take no presses.
            card.Enabled = false;
            card.Icon.Filling(9f);
            // A preset holds keys and not pieces. If the save has no piece for a key, an empty
            // card keeps its place, so the row still shows as many cards as the count above it
            // says.
            if (SaveHandler.GetWithKey<UniqueEquipmentSaveData>(entry.EquipmentKey) is { } piece)
                card.Show(piece.GetSpriteIcon(), piece.GetItemRarity());
            else
                card.ShowEmpty();
        }
    }

    /// <summary>
    /// The input is cleared only after the preset has taken its text. Without a hero this never
    /// runs, and the typed name stays.
    /// </summary>
    private void SaveCurrentPreset() => Change("interface/Reward", hero =>
    {
        var preset = hero.SaveCurrentEquipmentAsPreset(NameInput.Text);
        NameInput.Text = "";
        // The name is escaped here because, unlike in the row, it becomes part of a message.
        return Translate.T(TranslationPrefix + "Saved", preset.Name.EscapeRichText(), preset.EquippedItems.Count);
    });

    private void ApplyPreset(string presetId) => Change("interface/Equip", hero =>
    {
        hero.ApplyEquipmentPreset(presetId, out var message);
        return message;
    });

    /// <summary>
    /// Nothing is deleted until the player confirms. The callback carries the ID alone, and
    /// DeletePreset finds the hero anew.
    /// </summary>
    private void AskToDelete(HeroEquipmentPreset preset) => PurchaseConfirmationView.Open(over: Object)?.SetConfirmation(
        Translate.T(TranslationPrefix + "DeleteQuestion", NameOf(preset).EscapeRichText()), Translate.T(TranslationPrefix + "Delete"),
        () => DeletePreset(preset.Id), Meaning.Danger);

    private void DeletePreset(string presetId) => Change("interface/Back", hero =>
    {
        hero.DeleteEquipmentPreset(presetId, out var message);
        return message;
    });

    /// <param name="change">Gives back what the player is told.</param>
    private void Change(string sound, Func<HeroSaveData, string> change)
    {
        // The change comes before RefreshView, so that the rows show its result. The status is
        // held until then and goes both to the panel's own line, where it stays until the next
        // change, and to a passing hint.
        var status = HeroSaveData.Find(_heroID) is { } hero ? change(hero) : Translate.T(TranslationPrefix + "NoHero");
        Audio.Play(sound);
        RefreshView();
        StatusText.Text = status;
        HintViewManager.PlayRawMessage(status);
    }

    [Template(nameof(EquipmentPresetPanel))]
    private static void Build(SceneObject root)
    {
        var window = Kit.Window(root, TranslationPrefix + "Title");
        var naming = window.Column("Naming", spacing: 6f);
        naming.Text(TranslationPrefix + "NameLabel", "NameLabel", Letters.Small, Palette.FadedInk);
        var row = naming.Row(spacing: 12f);
        var input = row.Input("PresetNameInput", TranslationPrefix + "NamePlaceholder", LongestName).Flexible(width: 1f);
        var save = row.Button("SaveCurrentButton", TranslationPrefix + "SaveCurrent", Meaning.Spend).Sized(300f, 102f);
        window.Heading(TranslationPrefix + "SavedPresets", "ListHeader");
        var list = window.Scroll("Rows");
        list.View.Box.PreferredHeight = 720f;
        // This note is the label that RefreshView shows when there are no presets.
        LocalizedText.Write(list.Note, TranslationPrefix + "Empty");
        var panel = window.AsPopup(new EquipmentPresetPanel
        {
            NameInput = input,
            Rows = list.Object,
            EmptyText = list.Note,
            StatusText = window.Text(TranslationPrefix + "Ready", "Status", Letters.Centered with { Size = 28f }, Palette.FadedInk)
                .Sized(860f, 72f),
        });
        // The button and the input's OnEntered lead to the same save.
        save.OnClick.Wire(panel.SaveCurrentPreset);
        input.OnEntered.Wire(panel.SaveCurrentPreset);
    }
}
