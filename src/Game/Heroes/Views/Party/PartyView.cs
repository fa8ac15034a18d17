using Velmoor.Engine.Drawing.Effects;
using Velmoor.Engine.Sound;
using Velmoor.Engine.Text;
using Velmoor.Engine.Ui;
using Velmoor.Game.Abilities;
using Velmoor.Game.Actors;
using Velmoor.Game.Actors.Rows;
using Velmoor.Game.Data;
using Velmoor.Game.Gear;
using Velmoor.Game.Gear.Rows;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Heroes.Views.Skills;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Purchases;
using Velmoor.Game.Items.Records;
using Velmoor.Game.Missions.Views;
using Velmoor.Game.Shop;
using Velmoor.Game.Shop.Products;
using Velmoor.Game.Shop.Rows;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Heroes.Views.Party;

/// <summary>Shows the heroes one by one. A tap lets an owned one lead; the others join for gold or gems.</summary>
public sealed class PartyView : PopUpView
{
    /// <summary>So much gold, or what so many minutes of play bring if that is more: late on the road a hero is no small change either.</summary>
    private static readonly (int HeroID, int LeastGold, float Minutes)[] Prices = [(1, 15_000, 10f), (3, 30_000, 20f)];

    private readonly Dictionary<int, HeroCard> _cards = [];
    private int _currentHeroViewID;
    private HeroPlayer? _leaderAtOpening;

    public required SceneObject BagContainer { get; init; }
    public required List<PurchaseButton_UnlockHero> HeroPurchaseButtons { get; init; }

    /// <summary>The same hero's price in the shop.</summary>
    public required IAPHandler ShopOffer { get; init; }
    public required HeroScreenSpaceView HeroScreenSpaceView { get; init; }
    public required ParticleSystem Sparks { get; init; }
    public required Label RaceText { get; init; }
    public required List<(HeroFigure Figure, Label Text)> Figures { get; init; }
    public required SceneObject BaseAffixPanel { get; init; }
    public required Label BaseAffixDescText { get; init; }
    public required Image BaseAffixIconImage { get; init; }
    public required SceneObject AvailableWeaponsContainer { get; init; }

    /// <summary>Stands in place of the price while the leader lacks nothing that another hero could give him.</summary>
    public required SceneObject LeadsText { get; init; }

    /// <summary>Lets an owned hero lead, and the leader put on what another wears.</summary>
    public required KitButton ReadyButton { get; init; }

    /// <summary>Null while another than the leader is shown, or nobody has anything for him.</summary>
    private HeroSaveData? Lender => IsLeaderShown && HeroSaveData.Find(_currentHeroViewID) is { } leader ? Outfits.FindLender(leader) : null;

    private bool IsLeaderShown => _currentHeroViewID == PartySaveData.LeaderID;

    protected override void OnActivated()
    {
        base.OnActivated();
        _currentHeroViewID = PartySaveData.LeaderID;
        _leaderAtOpening = PartyManager.Instance?.LeaderHeroPlayer;
        PartySaveData.OnPartySaveChanged += RefreshView;
        PartyManager.OnHeroBuilt += RefreshView;
        HeroPlayer.OnEquipmentRefreshed += RefreshView;
        HeroSaveData.OnHeroUnlocked += HandleHeroUnlocked;
        CurrencySaveData.OnAmountChanged += RefreshPurchaseButtons;
    }

    protected override void OnStarted()
    {
        base.OnStarted();
        RefreshView();
    }

    protected override void OnDeactivated()
    {
        base.OnDeactivated();
        PartySaveData.OnPartySaveChanged -= RefreshView;
        PartyManager.OnHeroBuilt -= RefreshView;
        HeroPlayer.OnEquipmentRefreshed -= RefreshView;
        HeroSaveData.OnHeroUnlocked -= HandleHeroUnlocked;
        CurrencySaveData.OnAmountChanged -= RefreshPurchaseButtons;
    }

    /// <returns>Null when it is open already.</returns>
    public static PartyView? Open(int layer = UILayers.Overlays) => UIController.IsShowing(nameof(PartyView))
        ? null
        : UIController.PopupUI(Template.Named(nameof(PartyView)), layer, fadeOtherUIs: true)?.Get<PartyView>();

    /// <summary>Whom it shows first in place of the leader. Call it straight after opening.</summary>
    public void ConfigureInitialPreviewHero(int heroID) => _currentHeroViewID = heroID;

    /// <summary>Shows who has joined elsewhere, and lets the player choose.</summary>
    public static void Welcome(int heroID)
    {
        if (Open() is not { } view)
            return;
        view.ConfigureInitialPreviewHero(heroID);
        view.Cheer();
    }

    public override void CloseView()
    {
        if (!IsClosing && PartyManager.Instance?.LeaderHeroPlayer is { IsDead: false, IsHeld: false } leader && leader != _leaderAtOpening)
            Pose(leader);
        base.CloseView();
    }

    public void RefreshView()
    {
        if (FindRow(_currentHeroViewID) is null || !StarterHeroABTest.ShouldShowHeroInPartyView(_currentHeroViewID))
            _currentHeroViewID = StarterHeroABTest.GetAssignedStarterHeroID();
        SetCharacterData(FindRow(_currentHeroViewID)!);
        HeroScreenSpaceView.SetView(_currentHeroViewID);
        RefreshPurchaseButtons();
        foreach (var row in GameDataManager.Instance.GetAllGameData<CharacterData>()!)
        {
            if (row.TargetTag == "Player" && StarterHeroABTest.ShouldShowHeroInPartyView(row.ID))
                (_cards.GetValueOrDefault(row.ID) ?? AddCard(row)).Initialize(row.ID, isShown: row.ID == _currentHeroViewID);
        }
    }

    private static CharacterData? FindRow(int heroID) => GameDataManager.Instance.GetGameDataWithID<CharacterData>(heroID);

    /// <summary>A new leader keeps the pose of this screen until his first step.</summary>
    private static void Pose(HeroPlayer hero)
    {
        hero.animator.Play(CharacterActor.ANIMSTATENAME_INVENTORYVIEW);
        hero.OnStartMoving.Add(EndPose);

        void EndPose()
        {
            hero.OnStartMoving.Remove(EndPose);
            if (hero.animator.CurrentState().IsName(CharacterActor.ANIMSTATENAME_INVENTORYVIEW))
                hero.animator.CrossFadeInSeconds(CharacterActor.ANIMSTATENAME_DEFAULT, 0.1f);
        }
    }

    private void RefreshPurchaseButtons()
    {
        var isOwned = HeroSaveData.Find(_currentHeroViewID) is not null;
        foreach (var button in HeroPurchaseButtons)
        {
            button.Object.Active = !isOwned && button.HeroID == _currentHeroViewID;
            button.SetCost(CurrencyType.Gold, 0);
        }

        var offer = isOwned ? null : GameDataManager.Instance.GetAllGameData<IAPData>()!
            .FirstOrDefault(row => row.GetContentType() == ContentType.Hero && row.ItemID == _currentHeroViewID && Checkout.CanTake(row));
        ShopOffer.Object.Active = offer is not null;
        if (offer is not null)
            ShopOffer.ConfigureIAPDataKey(offer.Key);

        var lender = Lender;
        LeadsText.Active = IsLeaderShown && lender is null;
        ReadyButton.Object.Active = isOwned && !LeadsText.Active;
        ReadyButton.Caption!.Text = lender is null
            ? Translate.T("PartyView/Lead")
            : Translate.T("PartyView/TakeOver", PartyManager.GetHeroName(lender.ID));
    }

    private void MakeReady()
    {
        if (Lender is { } lender)
        {
            Outfits.TakeOver(HeroSaveData.Find(_currentHeroViewID)!, lender);
            Audio.Play("interface/Equip");
        }
        else
        {
            SwitchOrPreviewHero(_currentHeroViewID);
        }
    }

    private void SetCharacterData(CharacterData row)
    {
        RaceText.Text = PartyManager.GetHeroName(row.ID);
        var stats = HeroSaveData.Find(row.ID) is null ? StatsSnapshot.OfNewcomer(row) : StatsSnapshot.Of(row.ID);
        Figures.ForEach(line => line.Text.Text = line.Figure.Format(stats));
        SetBaseAffixData(row);
        SetAvailableWeapons(row);
    }

    private void SetAvailableWeapons(CharacterData row)
    {
        AvailableWeaponsContainer.DestroyChildren();
        foreach (var kind in row.GetEquippablesList())
            Kit.Icon(AvailableWeaponsContainer, kind, SkillInventoryView.GetWeaponIcon(Names.Parse<EquipmentType>(kind)), 72f, isOnPaper: true);
    }

    /// <summary>What only this hero can do: an innate ability, or else an affix.</summary>
    private void SetBaseAffixData(CharacterData row)
    {
        var (ability, affix) = (row.GetInnateAbilities().FirstOrDefault(), row.GetBaseAffixList().FirstOrDefault());
        BaseAffixPanel.Active = (ability ?? affix) is not null;
        if (!BaseAffixPanel.Active)
            return;

        BaseAffixDescText.Text = ability is null ? AffixData.GetAffixDesc(affix) : row.GetInnateDescription();
        var iconKey = ability ?? AffixData.GetAffixDataWithFallback(affix, log: false)?.AbilityKey;
        BaseAffixIconImage.Sprite = (iconKey is null ? null : AbilityPresentation.GetIcon(iconKey)) ?? "GoldStar";
    }

    private HeroCard AddCard(CharacterData row)
    {
        var card = _cards[row.ID] = HeroCard.Add(BagContainer, row.Key);
        card.Card.OnClick.Add(() => SwitchOrPreviewHero(card.SelectedHeroID));
        return card;
    }

    private void SwitchOrPreviewHero(int heroID)
    {
        _currentHeroViewID = heroID;
        if (heroID != PartySaveData.LeaderID && HeroSaveData.Find(heroID) is not null)
            PartyManager.Instance!.ChangeHero(heroID);
        else
            RefreshView();
    }

    private void UnlockHero()
    {
        var button = HeroPurchaseButtons.Find(button => button.HeroID == _currentHeroViewID)!;
        if (Wallet.Amount(CurrencyType.Gold) < button.UnlockValue)
        {
            button.PurchaseHero(); // which tells what is missing
            return;
        }

        PurchaseConfirmationView.Open(PurchaseConfirmationView.Shop, over: Object)
            ?.SetConfirmation(
                Translate.T("PartyView/Question", RaceText.Text),
                PurchaseButton.GetCostText(CurrencyType.Gold, button.UnlockValue),
                button.PurchaseHero);
    }

    private void HandleHeroUnlocked(int heroID)
    {
        _currentHeroViewID = heroID;
        Cheer();
        RefreshView();
    }

    private void Cheer()
    {
        Audio.Play("moments/NewFunction");
        Sparks.Play();
    }

    [Template(nameof(PartyView))]
    private static void Build(SceneObject root)
    {
        var window = Kit.Window(root, "Hud/Heroes");
        var (first, second) = window.Halves();
        var top = first.Row("Top", spacing: 27f, Spot.Top).Fill();
        var preview = HeroScreenSpaceView.Add(top, 450f, 570f).Flexible(height: 1f);
        var facts = top.Column("Facts", spacing: 12f).Fill();
        var name = facts.Text("", "Name", Letters.Title);
        List<(HeroFigure, Label)> figures = [.. new[] { "MaxHealth", "Attack", "MATK", "MovementSpeedBoost" }.Select(AddFigure)];
        var weapons = facts.Row("Weapons", spacing: 15f);

        var gift = second.Panel("Gift", Palette.Chip).Row(alignment: Spot.Left);
        gift.Box.MinHeight = 132f;
        var giftIcon = Kit.Icon(gift.Object, "Icon", null, 96f);
        var giftText = gift.Text("", color: Palette.Cream).Flexible(width: 1f);
        var heroes = second.Panel("Heroes", Palette.Hollow, padding: 33f).Row(spacing: 36f);

        var foot = second.Row("Foot");
        foot.Counter(CurrencyType.Gold, 270f);
        var view = window.AsPopup(new PartyView
        {
            BagContainer = heroes.Object,
            HeroPurchaseButtons = [.. Prices.Select(price => AddPrice(price.HeroID, Math.Max(price.LeastGold, MinuteOfPlay.Gold(price.Minutes))))],
            ShopOffer = AddShopOffer(),
            LeadsText = foot.Text("PartyView/Leads", "Leads", Letters.Heading with { Align = TextAlign.Center }).Sized(570f, 126f).Object,
            ReadyButton = foot.Button("Ready", "PartyView/Lead", Meaning.Go).Sized(570f, 126f),
            HeroScreenSpaceView = preview,
            Sparks = MissionSparks.Add(preview.Object, playsAtOnce: false),
            RaceText = name,
            Figures = figures,
            BaseAffixPanel = gift.Object.Parent!,
            BaseAffixDescText = giftText,
            BaseAffixIconImage = giftIcon,
            AvailableWeaponsContainer = weapons.Object,
        });
        view.HeroPurchaseButtons.ForEach(button => button.OnClick.Wire(view.UnlockHero));
        view.ReadyButton.OnClick.Wire(view.MakeReady);

        (HeroFigure, Label) AddFigure(string statTag)
        {
            var figure = HeroFigure.Of(statTag);
            var row = facts.Panel(figure.Term, padding: 15f).Row(spacing: 12f);
            row.Icon(figure.Icon, 54f);
            row.Text("StatTag/" + figure.Term, "Name", Letters.Small with { Wrap = false }, Palette.FadedInk).Flexible(width: 1f);
            return (figure, row.Heading("", "Value"));
        }

        PurchaseButton_UnlockHero AddPrice(int heroID, long gold)
        {
            var button = PurchaseButton.AddTo<PurchaseButton_UnlockHero>(foot, $"Unlock{heroID}", "PartyView/Unlock").Sized(351f, 126f);
            (button.HeroID, button.HeroUnlockCondition, button.UnlockValue) = (heroID, HeroUnlockCondition.Gold, gold);
            return button;
        }

        IAPHandler AddShopOffer()
        {
            var offer = IAPHandler.Add(foot, name: "ShopOffer");
            offer.Button.Sized(201f, 126f);
            return offer;
        }
    }
}
