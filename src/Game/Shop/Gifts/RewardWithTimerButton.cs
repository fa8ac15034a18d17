using Velmoor.Engine.Sprites;
using Velmoor.Engine.Tweens;
using Velmoor.Engine.Ui;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Cards;
using Velmoor.Game.Items.FlyOuts;
using Velmoor.Game.Shop.Shows;
using Velmoor.Game.Shop.Views;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Motion;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Shop.Gifts;

/// <summary>A gift that a kill has brought up. The show button beside it runs its time down, holds the pause and takes it away.</summary>
public sealed class RewardWithTimerButton : Component
{
    public required Image Icon { get; init; }
    public required Label AmountText { get; init; }

    /// <summary>Gold is what a minute brings when the gift comes up.</summary>
    public required GetItem Reward { get; init; }

    protected override void OnStarted()
    {
        if (Reward.itemType == ItemType.Gold)
            Reward.value = MinuteOfPlay.Gold();
        Icon.Sprite = ItemLook.Of(Reward).Icon;
        AmountText.Text = ItemCardReference.Times(Reward.value);
    }

    public void OnShown()
    {
        if (this.Exists())
            CoinBurstController.Instance?.PlayRewardBurst(Reward, Transform);
        GetItemHandler.GetItemsFromCodeSilently([Reward]);
    }

    public void OnFailed() => ShopKit.TellShowFailed();

    [TemplateFamily]
    private static IEnumerable<Template> All() =>
    [
        new(RewardWithTimerManager.GoldReward, static root => Build(root, new GetItem { itemType = ItemType.Gold })),
        new(RewardWithTimerManager.GemReward, static root => Build(root, new GetItem { itemType = ItemType.Gems, value = 3 })),
        new(RewardWithTimerManager.UniversalRawMaterialReward,
            static root => Build(root, new GetItem { itemType = ItemType.RawItem, itemKey = "UniversalRawMaterial", value = 1 })),
    ];

    private static void Build(SceneObject root, GetItem reward)
    {
        root.Add(new RowLayout());
        var tile = root.AddChild("Gift", new Panel { Look = Palette.Cards[4] }).Sized(216f, 114f);
        var thing = tile.Object;
        Kit.Icon(thing, "Show", "Ad", 42f).At(Spot.TopRight, -42f, -12f);
        var gift = root.Add(new RewardWithTimerButton
        {
            Reward = reward,
            Icon = Kit.Icon(thing, "Icon", null, 78f).At(Spot.TopLeft, 12f, -9f),
            AmountText = Kit.Label(thing, "Amount", "", Letters.Caption with { Size = 34f, Wrap = false }, Palette.Cream, outline: 3.5f)
                .Between(0.41f, 0.2f, 0.98f, 0.56f),
        });
        var bar = thing.AddChild("TimeLeft", new Image { Sprite = new PanelSprite(5f), Color = Palette.Cream })
            .Sized(174f, 10f).At(Spot.Bottom, 0f, 12f);
        var show = root.Add(new RewardVideoHandler_BioMassReward { KEY = "TimedReward", FillBar = bar, Root = thing });
        show.OnVideoCompleted.Wire(gift.OnShown);
        show.OnVideoFailed.Wire(gift.OnFailed);
        thing.Add(new TapButton { TargetGraphic = tile }).OnClick.Wire(show.PlayRewardedVideo);
        thing.Add(new UIScaleAlphaAnimation { StartScale = new Vector3(0.3f), StartAlpha = 1f, ScaleEase = Ease.OutBack, Duration = 0.35f });
    }
}
