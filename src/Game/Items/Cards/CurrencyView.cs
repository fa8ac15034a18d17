using Velmoor.Engine.Text;
using Velmoor.Engine.Tweens;
using Velmoor.Engine.Ui;
using Velmoor.Game.Items.Drops.Kinds;
using Velmoor.Game.Items.Records;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Missions;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Shop.Views;
using Velmoor.Game.Startup;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Items.Cards;

/// <summary>Counts one currency of the wallet. Once the shop is open, a tap may lead there.</summary>
public sealed class CurrencyView : Component
{
    private const float RollSeconds = 0.4f;

    private long _amount;
    private long _shown;
    private Tween? _roll;

    public CurrencyType CurrencyType { get; set; }
    public required Label AmountText { get; set; }

    /// <summary>Leaves out the icon before the number.</summary>
    public bool HideStringIcon { get; set; }
    public bool Abbreviate { get; set; }

    /// <summary>Despite its name, it is written before the icon and the number.</summary>
    public string Suffix { get; set; } = "";

    /// <summary>Counts won gold only as its coins reach the hero, so long as they can be seen to fly.</summary>
    public bool WaitsForCoins { get; set; }

    public int ShopUnlockMissionId { get; set; } = 4;

    /// <summary>Opens the shop; null on a counter that leads nowhere, like <see cref="ToShopButton"/>.</summary>
    public Button? ShopButton { get; set; }
    public SceneObject? ToShopButton { get; set; }

    /// <summary>Behind a popup the coins stand still, and nobody should wait for them. What was counted then stays counted.</summary>
    private long Counted
    {
        get
        {
            var owned = Wallet.Amount(CurrencyType);
            return WaitsForCoins && !UIController.HasOpenPopup() ? Math.Max(owned - DropItemCurrency_Gold.OnTheWay, Math.Min(owned, _amount)) : owned;
        }
    }

    protected override void OnActivated()
    {
        CurrencySaveData.OnAmountChanged += RefreshView;
        MainMissionSaveData.OnMainMissionProgressChanged += RefreshShopMissionLock;
        GameManager.OnAllSaveLoadedCompleted += RefreshShopMissionLock;
        Show(_amount = Wallet.Amount(CurrencyType));
        RefreshShopMissionLock();
    }

    protected override void OnFrameUpdate()
    {
        if (WaitsForCoins)
            RefreshView();
    }

    protected override void OnDeactivated()
    {
        CurrencySaveData.OnAmountChanged -= RefreshView;
        MainMissionSaveData.OnMainMissionProgressChanged -= RefreshShopMissionLock;
        GameManager.OnAllSaveLoadedCompleted -= RefreshShopMissionLock;
        _roll?.Kill();
    }

    public static string GetCurrencyAmountString(CurrencyType type, long amount, bool abbreviate = false, bool includeIcon = true) =>
        (includeIcon ? CurrencyItem.GetSpriteTag(type) : "") + (abbreviate ? $"{amount}".Abbreviate() : $"{amount}");

    public void RefreshView()
    {
        var (from, to) = (_shown, Counted);
        if (to == _amount)
            return;

        _amount = to;
        _roll?.Kill();
        _roll = new Tween(RollSeconds, part => Show(to - (long)((to - from) * (1.0 - part)))).Unscaled().On(this);
    }

    public void RefreshShopMissionLock()
    {
        var isOpen = MainMissionSequence.HasStartedMission(MainMissionSaveData.CurrentMissionId, ShopUnlockMissionId);
        ShopButton?.Enabled = isOpen;
        ToShopButton?.Active = isOpen;
    }

    private void Show(long amount)
    {
        _shown = amount;
        var limit = CurrencyType == CurrencyType.Stamina ? $"/{CurrencySaveData.StaminaMaxAmount}" : "";
        AmountText.Text = Suffix + GetCurrencyAmountString(CurrencyType, amount, Abbreviate, !HideStringIcon) + limit;
    }

    internal static CurrencyView Add(SceneObject parent, CurrencyType currency, float width, bool leadsToShop = false)
    {
        var chip = parent.AddChild($"{currency}Counter", new Panel { Look = Palette.Chip }).Sized(width, 66f);
        var icon = Kit.Icon(chip.Object, "CurrencyIcon", GetItemsData.GetCurrencyIcon(currency), 66f).At(Spot.Left, -3f);
        var style = Letters.Caption with { Size = 36f, Wrap = false, Align = TextAlign.Right };
        var number = Kit.Label(chip.Object, "Amount", "", style, Palette.Cream, outline: 3f).Filling(new Margins(66f, 0f, 21f, 0f));
        var view = new CurrencyView { CurrencyType = currency, AmountText = number, HideStringIcon = true, Abbreviate = true };
        if (leadsToShop)
        {
            var plus = icon.Object.AddChild("ToShopButton", new Panel { Look = Palette.TrackOn with { Radius = 16f, EdgeWidth = 3f } });
            Kit.Icon(plus.Sized(33f, 33f).At(Spot.BottomRight, 9f, -3f).Object, "Plus", "Plus", 21f);
            view.ToShopButton = plus.Object;
            view.ShopButton = chip.Object.Add(new TapButton { TargetGraphic = chip });
            var section = currency == CurrencyType.Gem ? ShopView.GemsTarget : ShopView.GoldTarget;
            chip.Object.Add(new ShopViewPopupUIHandler { ScrollTargetId = section });
        }

        return chip.Object.Add(view);
    }
}
