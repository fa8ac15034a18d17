using Velmoor.Engine.Ui;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Gear.Rows;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Gear.Details;

/// <summary>The dark slate of the detail view, with all that a piece does. It is as high as its lines, and scrolls when they are many.</summary>
public sealed class EquipmentInfo : UiComponent, IContent
{
    private const float MostHeight = 990f;
    private const float Rims = 12f;

    private float _height;

    public required Box Content { get; init; }
    public required Label PrimaryStatText { get; init; }

    /// <summary>Compares it with the piece that the hero would take off for it.</summary>
    public required Label WornStatText { get; init; }
    public required Label AffixText { get; init; }
    public required List<AffixPanel> AffixPanels { get; init; }
    public required Label ExtraInfoText { get; init; }
    public required SceneObject SetAbility { get; init; }
    public required Label SetAbilityText { get; init; }

    /// <param name="worn">By which the set's bonuses are lit.</param>
    /// <param name="displaced">What the hero would take off for it, if anything.</param>
    public void Show(
        UniqueEquipmentSaveData piece, EquipmentData row, int heroID, IReadOnlyList<UniqueEquipmentSaveData> worn,
        UniqueEquipmentSaveData? displaced, bool withDetails)
    {
        Write(PrimaryStatText, EquipmentTexts.GetPrimaryStatLine(piece, row));
        Write(WornStatText, displaced is null ? "" : EquipmentTexts.GetWornStatLine(displaced, piece, heroID));
        Write(AffixText, string.Join('\n', EquipmentTexts.GetAffixLines(piece, AffixSaveType.Implicit, withDetails)));
        for (var rank = 0; rank < AffixPanels.Count; rank++)
            AffixPanels[rank].Bind(rank, piece.Tier, row);
        ExtraInfoText.Object.Active = row.GetEquipmentGroup() == EquipmentGroup.Pets;
        Write(SetAbilityText, SetBonusText.BuildSetAbilityPanelText(row, worn));
        SetAbility.Active = SetAbilityText.Object.Active;
    }

    public Extent Width => default;

    public Extent HeightFor(float width) => new(0f, MathF.Min(MostHeight, Content.Get<ColumnLayout>().HeightFor(width - Rims).Preferred + Rims));

    protected override void OnLateFrameUpdate() => Ask(ref _height, Content.Height); // from inside a scroll view no change gets out

    private static void Write(Label label, string text) => (label.Text, label.Object.Active) = (text, text.Length > 0);

    internal static EquipmentInfo Add(Pane parent)
    {
        var lines = parent.Scroll("Info");
        lines.View.Get<Panel>().Look = Palette.Slate;
        lines.View.Box.PreferredHeight = null;
        lines.Object.Get<ColumnLayout>().Padding = new Margins(30f, 24f);
        var (own, set) = lines.Halves(spacing: 12f);
        set.Object.AddChild("Rule", new Image { Color = Palette.Slate.Edge }).Sized(height: 3f).Flexible(width: 1f);
        return lines.View.Object.Add(new EquipmentInfo
        {
            Content = lines.Box,
            PrimaryStatText = own.Text("", "PrimaryStat", Letters.Heading, Palette.Cream),
            WornStatText = own.Text("", "WornStat", Letters.Small, Palette.Cream),
            AffixText = own.Text("", "Affixes", color: TextColors.Affix.GetColorFromHex()),
            AffixPanels = AffixPanel.AddAll(own),
            ExtraInfoText = own.Text("Equipments/ExtraInfo_Pets", "ExtraInfo", Letters.Small, Palette.Gold),
            SetAbility = set.Object,
            SetAbilityText = set.Text("", "Set", Letters.Text with { Size = 32f }),
        });
    }
}
