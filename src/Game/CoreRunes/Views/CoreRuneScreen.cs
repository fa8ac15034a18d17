using Velmoor.Engine;
using Velmoor.Engine.Logging;
using Velmoor.Engine.Scenes;
using Velmoor.Game.CoreRunes.Records;
using Velmoor.Game.CoreRunes.Transactions;
using Velmoor.Game.Items.Records;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.CoreRunes.Views;

/// <summary>A screen of runes. It follows the account, and draws a change when the transaction that made it is over.</summary>
public abstract class CoreRuneScreen : PopUpView
{
    private bool _isStale;

    protected static CoreRuneTransactionService Service => CoreRuneTransactionService.Default;

    /// <summary>False until a screen that is about one thing has been told which.</summary>
    protected virtual bool HasSubject => true;

    /// <summary>Why the last operation failed; null when it did not.</summary>
    protected string? LastFailure { get; private set; }

    /// <summary>The screen that this one has opened last. It goes when this one does.</summary>
    private SceneObject? Above { get; set; }

    /// <returns>Null while runes are switched off.</returns>
    public static T? Open<T>(string template, SceneObject? over = null, int layer = UILayers.Screens) where T : CoreRuneScreen =>
        CoreRuneFeature.IsEnabled ? UIController.PopupOver(over, Template.Named(template), layer)?.Get<T>() : null;

    /// <summary>Closes it without motion, and all that it has opened.</summary>
    public void Hide()
    {
        if (!UIController.IsInitialized)
            return;

        if (Above.Exists() && Above.Find<CoreRuneScreen>() is { } screen)
            screen.Hide();
        UIController.CloseUIImmediately(Object);
    }

    protected abstract void Refresh();

    protected T? OpenAbove<T>(string template) where T : CoreRuneScreen
    {
        var screen = Open<T>(template, Object, UILayers.Details);
        Above = screen?.Object;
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
            Log.Warning($"[{GetType().Name}] {failure.Message}");
            LastFailure = CoreRuneHandmadeUI.ToPlayerMessage(failure);
            Refuse(LastFailure, feedbackTarget);
            return false;
        }
    }

    protected static void Refuse(string reason, Component feedbackTarget)
    {
        CoreRuneHandmadeUI.ShowNotice(reason);
        CoreRuneUIFeedback.PlayError(feedbackTarget);
    }

    protected void MarkStale() => _isStale = true;

    protected void EmptyCard(Card card)
    {
        card.Find<CoreRuneHandmadeCardView>()?.BindEmpty();
        card.Object.Name = "Card";
    }

    protected override void OnActivated()
    {
        base.OnActivated();
        CoreRuneTransactionService.OnInventoryChanged += MarkStale;
        CoreRuneSaveData.OnSaveDataChanged += MarkStale;
        RawItemSaveData.OnSaveDataChanged += MarkStale;
        CurrencySaveData.OnAmountChanged += MarkStale;
        Terms.OnLanguageChanged += MarkStale;
        MarkStale();
    }

    protected override void OnDeactivated()
    {
        CoreRuneTransactionService.OnInventoryChanged -= MarkStale;
        CoreRuneSaveData.OnSaveDataChanged -= MarkStale;
        RawItemSaveData.OnSaveDataChanged -= MarkStale;
        CurrencySaveData.OnAmountChanged -= MarkStale;
        Terms.OnLanguageChanged -= MarkStale;
        base.OnDeactivated();
    }

    protected override void OnLateFrameUpdate()
    {
        if (!_isStale || !HasSubject)
            return;

        _isStale = false;
        Refresh();
    }
}
