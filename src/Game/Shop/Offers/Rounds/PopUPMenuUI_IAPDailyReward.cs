using Velmoor.Engine.Sprites;
using Velmoor.Engine.Ui;
using Velmoor.Game.Data;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Cards;
using Velmoor.Game.Items.FlyOuts;
using Velmoor.Game.Shop.Products;
using Velmoor.Game.Shop.Rows;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Shop.Offers.Rounds;

/// <summary>Shows today's gift of a round, and how long the round goes on. <see cref="DailyRounds"/> brings it.</summary>
public sealed class PopUPMenuUI_IAPDailyReward : TimedPopupBase
{
    public required RoundNotice Notice { get; init; }
    public required Image MiddleIcon { get; init; }
    public required Label RewardAmountText { get; init; }

    public void Initialize(IAPData round, List<GetItem> gift)
    {
        var days = Checkout.RemainingSeconds(round) / TimeSpan.SecondsPerDay;
        var timeLeft = days > 0 ? Translate.T("RequestBoardView_RefreshTime", $"{days}d") : Translate.T("Offers/RoundEnds");
        Notice.Show(round, Translate.T("Offers/DailyGift"), timeLeft);
        MiddleIcon.Sprite = gift.Select(static item => ItemLook.Of(item).Icon).FirstOrDefault() ?? Sprite.None;
        RewardAmountText.Text = gift is [var only] ? ItemCardReference.Times(only.value) : "";
        RoundNotice.Land(MiddleIcon, fromScale: 2f, seconds: 0.25f);
        CoinBurstController.Instance?.PlayRewardBurst(gift, RewardAmountText.Transform);
    }

    [TemplateFamily]
    private static IEnumerable<Template> All() =>
        from round in ShippedTables.RowsOf<IAPData>(nameof(IAPData))
        where round.DailyRewardPopUpPath.Length > 0
        select new Template(round.DailyRewardPopUpPath, Build);

    private static void Build(SceneObject root)
    {
        var notice = RoundNotice.Add(root);
        notice.PassIcon.At(Spot.Center, -150f, 60f);
        root.Add(new PopUPMenuUI_IAPDailyReward
        {
            VisibleDurationSeconds = 2.2f,
            CanvasGroup = root.Add(new CanvasGroup()),
            CloseButton = notice.CloseButton,
            Notice = notice,
            MiddleIcon = Kit.Icon(notice.Object, "Gift", null, 220f).At(Spot.Center, 140f, 60f),
            RewardAmountText = Kit.Label(notice.Object, "Amount", "", Letters.Title with { Size = 72f }, Palette.Cream, outline: 5f)
                .Sized(200f, 90f).At(Spot.Center, 250f, -10f),
        });
    }
}
