using Velmoor.Engine.Ui;
using Velmoor.Game.Actors.Rows;
using Velmoor.Game.Data;
using Velmoor.Game.Gear.Details;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Heroes.Views.Skills;
using Velmoor.Game.Items.Cards;
using Velmoor.Game.Items.Grants;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Items.Inventory;

/// <summary>Tells what a thing is for, whether it is owned or only promised, and of a material where it comes from.</summary>
public sealed class ItemInfoView : PopUpView
{
    private const string PopupPath = "PopUPMenuUI_itemInfoView";

    public required ItemCardReference ItemCard { get; set; }
    public required Label ItemNameText { get; set; }
    public required Label ItemRarityText { get; set; }
    public required Label PurposeText { get; set; }
    public required SceneObject SourcesHeading { get; set; }
    public required ScrollView Sources { get; set; }

    protected override bool UsePopupOpenBounce => true;

    public static void Show(RawItemData material, long amount, SceneObject? over = null) => Open(over)?.Bind(material, amount);

    public static void Show(CurrencyType currency, long amount, SceneObject? over = null) =>
        Open(over)?.Bind(ItemLook.Of(currency), amount.CompactAbbreviate(), ItemPurpose.Of(currency), sources: []);

    /// <summary>What somebody would get: a piece and a skill show themselves in full.</summary>
    public static void Show(GetItem reward, SceneObject over)
    {
        var amount = GetItemsData.ResolveRewardAmount(reward);
        if (ItemLook.PieceOf(reward) is { } piece)
            UniqueEquipmentCard_DetailView.Open(over)?.BindPreview(piece, PartySaveData.LeaderID, reward.tier, level: 0);
        else if (reward.itemType == ItemType.Skills)
            SkillInventoryView.ShowPreview(RewardRows.Skill(reward), over);
        else if (reward.itemType == ItemType.RawItem && RewardRows.Material(reward) is { } material)
            Show(material, amount, over);
        else
            Open(over)?.Bind(ItemLook.Of(reward), ((long)amount).CompactAbbreviate(), ItemPurpose.Of(reward), sources: []);
    }

    /// <summary>Lets a tap on a card open this; without a material the tap does nothing.</summary>
    public static void BindRawItemCard(ItemCardReference card, RawItemData? item, long amount) =>
        card.SetClickAction(item is null ? null : () => Show(item, amount, card.Object));

    private static ItemInfoView? Open(SceneObject? over) =>
        UIController.PopupOver(over, Template.Named(PopupPath), UILayers.Overlays)?.Get<ItemInfoView>();

    private void Bind(RawItemData material, long amount)
    {
        var tables = GameDataManager.Instance;
        var (areas, characters) = (tables.GetAllGameData<AreaData>() ?? [], tables.GetAllGameData<CharacterData>() ?? []);
        Bind(ItemLook.Of(material), $"{amount}", ItemPurpose.Of(material), ItemDropSourceResolver.Resolve(material, areas, characters));
        ItemRarityText.Text = GameValue.GetRarityTextFromTier(GameValue.GetLowestTier(material.Rarity));
        ItemRarityText.Color = Palette.RarityInk(material.Rarity);
    }

    private void Bind(ItemLook look, string amount, string purpose, List<ItemDropSource> sources)
    {
        ItemCard.Show(look, $"x {amount}");
        (ItemNameText.Text, PurposeText.Text) = (look.Name, purpose);
        SourcesHeading.Active = Sources.Object.Active = sources.Count > 0;
        foreach (var source in sources)
            ItemDropInfoPanel.Add(Kit.In(Sources.Content!.Object), source);
        Sources.Box.PreferredHeight = Sources.Content!.Height + 12f;
    }

    [Template(PopupPath)]
    private static void Build(SceneObject root)
    {
        var window = Kit.Window(root, "Inventory/Material");
        var head = window.Row("Head", spacing: 30f, alignment: Spot.Left);
        var card = head.ItemCard("Item", 195f);
        var lines = head.Column("Lines", spacing: 3f, alignment: Spot.Left);
        lines.Box.FlexibleWidth = 1f;
        window.AsPopup(new ItemInfoView
        {
            ItemCard = card,
            ItemNameText = lines.Text("", "Name", Letters.Heading with { Size = 52f }),
            ItemRarityText = lines.Heading("", "Rarity"),
            PurposeText = window.Text("", "Purpose"),
            SourcesHeading = window.Heading("Inventory/Sources").Object,
            Sources = window.Scroll("Sources").View,
        });
    }
}
