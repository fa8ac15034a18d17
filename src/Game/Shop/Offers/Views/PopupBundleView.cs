/*
 * Shows one offer in a popup and closes it when the offer is bought, runs out or is dismissed.
 * RefreshView picks the offer, by the assigned key or else the first active one, and Bind hands it
 * to the content, the price button and the amount texts. Events drive the rest: a change of the
 * active offers refreshes the view, the clock's tick updates or ends it, and a purchase starts the
 * closing animation. Two flags record why it closes, so that only a dismissal by the player is
 * reported as one.
 */
using Velmoor.Engine.Assets;
using Velmoor.Engine.Sound;
using Velmoor.Engine.Text;
using Velmoor.Engine.Ui;
using Velmoor.Game.Clock;
using Velmoor.Game.Shop.Products;
using Velmoor.Game.Shop.Rows;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Shop.Offers.Views;

/// <summary>Shows one offer with its price. It closes by itself when the offer is taken or its time is up.</summary>
public sealed class PopupBundleView : PopUpView, IOfferGrant
{
    public const string DefaultPopupViewPath = "BasePopupBundle";
    public const string WelcomePopupViewPath = "Chapter_0_WelcomeBundle";

    /// <summary>
    /// Null until the first Bind, and never set back to null afterwards.
    /// </summary>
    private PopupBundleData? _current;
    /// <summary>
    /// Set once and never cleared. From then on refreshes, further close requests and the clock's
    /// closing are ignored while the animation plays.
    /// </summary>
    private bool _isClosingAfterPurchase;
    private bool _isDismissalRequested;

    public required PopupBundleContentBinder Content { get; init; }
    public required IAPHandler Product { get; init; }
    public required Label TimerText { get; init; }

    /// <summary>Empty until it is told its offer, which is after it has opened. Meanwhile it shows the first active one.</summary>
    public string AssignedBundleKey { get; private set; } = "";

    public string CurrentBundleKey => _current?.Key ?? "";

    protected override bool UsePopupOpenBounce => true;

    /// <summary>
    /// Each of these subscriptions has its counterpart in OnDeactivated. The events outlive the
    /// view, so one that is left over would keep calling a closed popup.
    /// </summary>
    protected override void OnActivated()
    {
        base.OnActivated();
        UIController.OnUIClosing += TrackDismissal;
        PopupBundleManager.OnActiveBundlesChanged += RefreshView;
        PopupBundleManager.OnBundlePurchasedSuccess += CloseAfterPurchase;
        GameTimerManager.OnTicked += Tick;
    }

    protected override void OnStarted()
    {
        base.OnStarted();
        RefreshView(); // an offer's time begins only after its popup has opened
        Audio.Play("interface/Letter");
    }

    protected override void OnDeactivated()
    {
        base.OnDeactivated();
        UIController.OnUIClosing -= TrackDismissal;
        PopupBundleManager.OnActiveBundlesChanged -= RefreshView;
        PopupBundleManager.OnBundlePurchasedSuccess -= CloseAfterPurchase;
        GameTimerManager.OnTicked -= Tick;
    }

    /// <summary>
    /// Goes by the offer that is bound, not by the assigned key, so a view that is still empty
    /// matches none.
    /// </summary>
    public static bool IsOpenFor(PopupBundleData data) => Scene.FindAll<PopupBundleView>().Exists(view => view._current == data);

    /// <summary>
    /// Upper and lower case don't matter. A blank path shares with nothing, not even with another
    /// blank one.
    /// </summary>
    public static bool SharesPopupView(PopupBundleData first, PopupBundleData second) =>
        !string.IsNullOrWhiteSpace(first.PopupViewPath) && first.PopupViewPath.Equals(second.PopupViewPath, StringComparison.OrdinalIgnoreCase);

    /// <summary>
    /// A blank path is normal and gives the default quietly. A path whose template can't be loaded
    /// gives the default too, but with a warning.
    /// </summary>
    public static string ResolvePopupViewPath(PopupBundleData data)
    {
        if (string.IsNullOrWhiteSpace(data.PopupViewPath))
            return DefaultPopupViewPath;
        if (Assets.Load<Template>(data.PopupViewPath) is not null)
            return data.PopupViewPath;

        Log.Warning($"[PopupBundleManager] Offer '{data.Key}' names the missing popup '{data.PopupViewPath}'. "
            + $"\"{DefaultPopupViewPath}\" is used instead.");
        return DefaultPopupViewPath;
    }

    /// <summary>
    /// The key has to be set before the refresh, which would otherwise pick the first active offer.
    /// </summary>
    public void OpenForBundle(string key)
    {
        AssignedBundleKey = key;
        RefreshView();
    }

    public void RefreshView()
    {
        // A purchase can change the active offers. Without this return the view might switch to
        // another offer, or close at once, in the middle of its animation.
        if (_isClosingAfterPurchase)
            return;

        var offers = PopupBundleManager.Instance;
        var isAssigned = !string.IsNullOrWhiteSpace(AssignedBundleKey);
        // An assigned offer is looked up by key alone and need not be active. That matters because
        // a proactive popup opens before its offer is activated.
        var data = isAssigned ? offers?.GetBundleByKey(AssignedBundleKey) : offers?.GetActiveBundles().FirstOrDefault();
        if (data is null)
        {
            // An assigned key that leads nowhere closes the view, and so does the end of the last
            // active offer after one was shown. With neither a key nor an offer so far, it stays
            // open and empty.
            if (isAssigned || _current is not null) // else it still waits for its key
                UIController.CloseUIImmediately(Object);
            return;
        }

        // Refreshes come with every change of the active offers, so the contents are rebuilt only
        // for a different offer. The time is written anew in any case.
        if (data != _current)
            Bind(data);
        RefreshTimerText();
    }

    public override void CloseView()
    {
        if (_isClosingAfterPurchase)
            return;

        // Has to be set before the base call, as the closing event that TrackDismissal hears may
        // be raised inside it.
        _isDismissalRequested = true;
        base.CloseView();
    }

    /// <summary>
    /// Needs a bound offer. If OrNull yields nothing, the content is still granted, only without a
    /// picture for it to start from.
    /// </summary>
    void IOfferGrant.GrantOffer(IAPData offer) =>
        PopupBundleManager.GrantPurchaseContent(_current!, from: this.OrNull()?.Content.RewardImage.Transform);

    /// <summary>
    /// The current offer and the product key change together. GrantOffer hands out _current, so a
    /// key left from another offer would sell one thing and give another.
    /// </summary>
    private void Bind(PopupBundleData data)
    {
        _current = data;
        Content.Bind(data);
        Product.ConfigureIAPDataKey(data.ProductKey);
        foreach (var amounts in Object.FindAllInChildren<IAPRewardTextBinder>(includeInactive: true))
            amounts.SetIAPDataKey(data.ProductKey);
    }

    private void RefreshTimerText()
    {
        // No offer and no time left both end as 0, which hides the label.
        var seconds = _current?.SecondsLeft ?? 0;
        TimerText.Object.Active = seconds > 0;
        TimerText.Text = Translate.T("Offers/Stays", GameTimeUtlity.SecondToTimeSpanString(seconds).TrimEnd());
    }

    /// <summary>Only the clock closes it: an offer that comes again opens while its record is still that of the last time.</summary>
    private void Tick()
    {
        RefreshTimerText();
        // The pattern lets only a number of 0 or less through to the closing. With 5 seconds left
        // it returns, and also with null, which means there is no time that could run out.
        if (_isClosingAfterPurchase || _current?.SecondsLeft is not <= 0)
            return;

        UIController.CloseUIImmediately(Object);
        PopupBundleManager.Instance?.Active.RestoreActiveBundles();
    }

    private void CloseAfterPurchase(string bundleKey)
    {
        // Each open view hears of each purchase, so it first has to find out whether this one
        // concerns it.
        if (_current is null || PopupBundleManager.Instance?.GetBundleByKey(bundleKey) is not { } taken)
            return;
        // The purchase of another offer closes this view too if both use the same popup path.
        if (taken != _current && !SharesPopupView(_current, taken))
            return;

        // Set before the animation starts, because events and ticks go on arriving while it plays.
        _isClosingAfterPurchase = true;
        PlayPopupCloseAnimation(() => UIController.CloseUIImmediately(Object));
    }

    private void TrackDismissal(SceneObject closing, UICloseSource source)
    {
        // The event reports any popup that closes, hence the comparison with Object below. Going
        // back or calling CloseView counts as a dismissal; a purchase never does, and the clock's
        // closing does not set the request flag.
        var isDismissed = !_isClosingAfterPurchase && (source == UICloseSource.BackNavigation || _isDismissalRequested);
        if (closing == Object && isDismissed && _current is not null)
            PopupBundleManager.Instance?.TrackContextualPopupDismissed(_current.Key);
    }

    [Template(DefaultPopupViewPath)]
    private static void BuildUsual(SceneObject root) => Build(root, Palette.Frame, pictureSide: 270f);

    /// <summary>The first offer that a player sees is a present, and looks like one.</summary>
    [Template(WelcomePopupViewPath)]
    private static void BuildWelcome(SceneObject root) =>
        Build(root, new PanelLook(0xFFD76A, 0xF08A2E, 0x8A4410) { Radius = 39f, EdgeWidth = 6f }, pictureSide: 380f);

    /// <summary>
    /// Both templates get the same parts, so the rest of the view need not know which one it runs
    /// in. They differ only in the look of the frame and the side of the picture, 270 or 380.
    /// </summary>
    private static void Build(SceneObject root, PanelLook stage, float pictureSide)
    {
        var window = Kit.Window(root, "");
        window.AsPopup(new PopupBundleView
        {
            Content = PopupBundleContentBinder.Add(window, stage, pictureSide),
            Product = IAPHandler.Add(window.Row("Price"), name: "Take"),
            TimerText = window.Text("", "TimeLeft", Letters.Small with { Align = TextAlign.Center }, Palette.FadedInk),
        });
    }
}
