using Velmoor.Engine.Sprites;
using Velmoor.Engine.Ui;
using Velmoor.Game.Data;
using Velmoor.Game.Gear.Cards;
using Velmoor.Game.Gear.Details;
using Velmoor.Game.Gear.Rows;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Items.Grants;
using Velmoor.Game.Items.Inventory;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Items.Cards;

/// <summary>
/// The card of an item on any screen: <c>row.ItemCard("Prize").Show(reward)</c>. A tap tells what it is for, or
/// previews a piece of equipment.
/// </summary>
public sealed class ItemCardReference : Component
{
    private (EquipmentData Data, int Tier, int Level)? _piece;
    private SceneObject? _fitsNobodyMark; // made when first needed: few cards ever are
    private Action? _clickAction;

    public required Card Card { get; set; }

    /// <summary>The badge of the material that stands in for what is missing.</summary>
    public required SceneObject Supplement { get; set; }
    public required Image SupplementIcon { get; set; }
    public required Label SupplementCount { get; set; }

    /// <summary>A tap shows the piece of equipment in full.</summary>
    public bool HasPreview { get; set; }

    /// <summary>The row and tier of a piece that the template wants previewed.</summary>
    public int UniqueEquipmentDataNo { get; set; }
    public int UniqueEquipmentDataTier { get; set; }

    public Image ItemIcon => Card.Icon;
    public Label AmountText => Card.Foot;

    protected override void OnStarted()
    {
        if (_piece is null && UniqueEquipmentDataNo != 0
            && GameDataManager.Instance.GetGameDataWithID<EquipmentData>(UniqueEquipmentDataNo) is { } row)
        {
            SetUniqueEquipmentData(row, UniqueEquipmentDataTier, level: 0);
        }

        RefreshButton();
    }

    /// <summary>"x5", and "x12.5k" where the number would not fit.</summary>
    public static string Times(long amount) => "x" + (amount < 10_000 ? $"{amount}" : StringExtension.CompactAbbreviate(amount, 1));

    /// <summary>"3/5", with what is owned in red when it is too little.</summary>
    public static string OwnedOfNeeded(long owned, long needed, bool isShort)
    {
        var text = owned < Math.Max(1000, needed * 2) ? $"{owned}" : owned.CompactAbbreviate(0); // "2k/2500" would hide whether it is enough
        return $"{text.RedIf(isShort)}/{needed}";
    }

    /// <summary>Shows something anew, and does nothing on a tap.</summary>
    public void Show(ItemLook look, string amountText = "")
    {
        Card.Show(look.Icon, look.Rarity);
        if (look.FitsNobody)
            _fitsNobodyMark ??= EquipmentCardBase.AddMark(Card, "FitsNobody", "Lock", Palette.Cream, Spot.Right);
        _fitsNobodyMark?.Active = look.FitsNobody;
        SetAmountText(amountText);
        (_piece, HasPreview) = (null, false);
        SetSupplementalMaterial(null, 0);
        SetClickAction(null);
    }

    public void Show(GetItem reward)
    {
        var amount = Times(GetItemsData.ResolveRewardAmount(reward));
        if (ItemLook.PieceOf(reward) is { } piece)
        {
            Show(piece, reward.tier, amount);
            return;
        }

        Show(ItemLook.Of(reward), amount);
        SetClickAction(() => ItemInfoView.Show(reward, Object));
    }

    public void Show(RawItemData material, long amount, string? amountText = null)
    {
        Show(ItemLook.Of(material), amountText ?? Times(amount));
        ItemInfoView.BindRawItemCard(this, material, amount);
    }

    public void Show(EquipmentData piece, int tier, string amountText = "")
    {
        Show(ItemLook.Of(piece, tier), amountText);
        SetUniqueEquipmentData(piece, tier, level: 0);
        HasPreview = true;
        RefreshButton();
    }

    public void SetSprite(Sprite? sprite) => ItemIcon.Sprite = sprite ?? Sprite.None;

    public void SetAmountText(string text) => AmountLabel.Write(AmountText, text);

    public void SetFrameColorByRarity(int rarity) => Card.Panel.Look = Palette.Cards[Math.Clamp(rarity, 0, Palette.Cards.Count - 1)];

    public void RestoreDefaultFrameColor() => SetFrameColorByRarity(0);

    public void SetUniqueEquipmentData(EquipmentData? data, int tier, int level) => _piece = data is null ? null : (data, tier, level);

    /// <summary>What a tap does in place of the preview; null for nothing.</summary>
    public void SetClickAction(Action? action)
    {
        _clickAction = action;
        RefreshButton();
    }

    public void SetSupplementalMaterial(Sprite? sprite, int amount)
    {
        Supplement.Active = sprite is not null && amount > 0;
        SupplementIcon.Sprite = sprite ?? Sprite.None;
        SupplementCount.Text = Supplement.Active ? $"+{amount}" : "";
    }

    public void OnClick()
    {
        if (_clickAction is not null)
            _clickAction();
        else if (_piece is { } piece)
            Preview(piece.Data, piece.Tier, piece.Level);
    }

    private void Preview(EquipmentData data, int tier, int level) =>
        UniqueEquipmentCard_DetailView.Open(Object)?.BindPreview(data, PartySaveData.LeaderID, tier, level);

    /// <summary>A card that does nothing lets the tap through to the row or tile that it lies on.</summary>
    private void RefreshButton() => Card.Enabled = _clickAction is not null || HasPreview;

    internal static ItemCardReference Add(SceneObject parent, string name, float side)
    {
        var card = Card.Add(parent, name, side);
        card.Foot.Style = card.Foot.Style with { Size = MathF.Max(29f, side * 0.2f) };
        var chip = new Panel { Look = Palette.Chip with { Radius = 24f }, CatchesPointer = false };
        var badge = card.Object.AddChild("UniversalReplacementIconBackground", chip).Sized(height: 48f).At(Spot.TopRight, 12f, 15f).Object;
        badge.Add(new RowLayout { Padding = new Margins(6f, 0f, 12f, 0f), Alignment = Spot.Center });
        var reference = card.Object.Add(new ItemCardReference
        {
            Card = card,
            Supplement = badge,
            SupplementIcon = Kit.Icon(badge, "UniversalReplacementIcon", null, 42f),
            SupplementCount = Kit.Label(badge, "ReplacedCount", "", Letters.Small with { Weight = 900, Wrap = false }, Palette.Cream),
        });
        badge.Active = false;
        card.OnClick.Wire(reference.OnClick);
        return reference;
    }
}
