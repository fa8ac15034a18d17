using Velmoor.Game.CoreRunes.Records;
using Velmoor.Game.CoreRunes.Transactions;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Items.Records;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.CoreRunes.Views;

/// <summary>A screen of runes. It follows the account, and draws a change when the transaction that made it is over.</summary>
public abstract class CoreRuneScreen : PopUpView
{
    private readonly List<CoreRuneScreen> _opened = [];
    private bool _isStale;

    /// <summary>Takes the screen's refusals in place of the toasts.</summary>
    public Action<string>? NoticeRequested { get; set; }

    protected static CoreRuneTransactionService Service => CoreRuneTransactionService.Default;

    /// <summary>Why the last operation failed; null when it did not.</summary>
    protected string? LastFailure { get; private set; }

    protected override void OnActivated()
    {
        base.OnActivated();
        SubscribeEvents();
    }

    protected override void OnLateFrameUpdate()
    {
        if (!_isStale)
            return;

        _isStale = false;
        Refresh();
    }

    protected override void OnDeactivated()
    {
        UnsubscribeEvents();
        base.OnDeactivated();
    }

    /// <summary>A screen that is about one thing must be told which in the same frame.</summary>
    /// <returns>Null while runes are switched off.</returns>
    public static T? Open<T>(string template, SceneObject? over = null, int layer = UILayers.Screens) where T : CoreRuneScreen
    {
        var screen = CoreRuneFeature.IsEnabled ? UIController.PopupOver(over, Template.Named(template), layer)?.Get<T>() : null;
        screen?.MarkStale();
        return screen;
    }

    /// <summary>A station also asks when the whole game ends, and the interface may be gone by then.</summary>
    public void RequestCloseFromMapProp()
    {
        if (UIController.IsInitialized)
            Hide();
    }

    /// <summary>Closes it without motion, and all that it has opened.</summary>
    protected void Hide()
    {
        for (var i = _opened.Count - 1; i >= 0; i--)
            _opened[i].OrNull()?.Hide();
        UIController.CloseUIImmediately(Object);
    }

    protected abstract void Refresh();

    protected T? OpenAbove<T>(string template) where T : CoreRuneScreen
    {
        var screen = Open<T>(template, Object, UILayers.Details);
        _opened.RemoveAll(static earlier => !earlier.Exists());
        if (screen is not null)
            _opened.Add(screen);
        return screen;
    }

    /// <summary>Runs a change of the account. When it fails, the player is told why.</summary>
    protected bool Execute(Action operation, Component feedbackTarget)
    {
        MarkStale();
        LastFailure = null;
        try
        {
            operation();
            return true;
        }
        catch (Exception failure)
        {
            LastFailure = CoreRuneHandmadeUI.ToPlayerMessage(failure);
            Log.Warning($"[{GetType().Name}] {LastFailure}");
            Refuse(LastFailure, feedbackTarget);
            return false;
        }
    }

    /// <summary>0 for a material without a row.</summary>
    protected static int Owned(string materialKey) => Service.TryGetRawItemAmount(materialKey, out var amount) ? amount : 0;

    protected void Refuse(string reason, Component feedbackTarget)
    {
        (NoticeRequested ?? CoreRuneHandmadeUI.ShowNotice)(reason);
        CoreRuneUIFeedback.PlayError(feedbackTarget);
    }

    protected void MarkStale() => _isStale = true;

    protected void EmptyCard(Card card)
    {
        card.Find<CoreRuneHandmadeCardView>()?.BindEmpty();
        card.Object.Name = "Card";
    }

    private void SubscribeEvents()
    {
        CoreRuneTransactionService.OnInventoryChanged += MarkStale;
        CoreRuneSaveData.OnSaveDataChanged += MarkStale;
        RawItemSaveData.OnSaveDataChanged += MarkStale;
        CurrencySaveData.OnAmountChanged += MarkStale;
        PartySaveData.OnPartySaveChanged += MarkStale;
        Terms.OnLanguageChanged += MarkStale;
    }

    private void UnsubscribeEvents()
    {
        CoreRuneTransactionService.OnInventoryChanged -= MarkStale;
        CoreRuneSaveData.OnSaveDataChanged -= MarkStale;
        RawItemSaveData.OnSaveDataChanged -= MarkStale;
        CurrencySaveData.OnAmountChanged -= MarkStale;
        PartySaveData.OnPartySaveChanged -= MarkStale;
        Terms.OnLanguageChanged -= MarkStale;
    }
}
