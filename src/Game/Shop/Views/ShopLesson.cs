using Velmoor.Engine.Ui;
using Velmoor.Game.Actors.Bars;
using Velmoor.Game.Analytics;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Purchases;
using Velmoor.Game.Items.RewardViews;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Missions.Tutorial;
using Velmoor.Game.Missions.Tutorial.Highlight;
using Velmoor.Game.Save;
using Velmoor.Game.Startup.Views;
using Velmoor.Game.Ui;
using static Velmoor.Game.Missions.Tutorial.SkillShopTutorialStage;

namespace Velmoor.Game.Shop.Views;

/// <summary>
/// The two guided visits: the hand points at a chest that stands in for the usual one, then at the way out. Whatever fails
/// lets the player go, and the next visit takes up where this one stopped.
/// </summary>
public sealed class ShopLesson : Component
{
    private TutorialChestReplacement? _chest; // null when this visit is no lesson
    private bool _isPurchasePending;
    private bool _isSuspended;
    private Routine? _guidance;
    private SharedButtonTutorialOverlay? _overlay;

    public required Button CloseButton { get; init; }
    public required List<TutorialChestReplacement> Chests { get; init; }

    public bool IsLeading => _chest is not null && Tour.IsActive;

    /// <summary>In a boss fight the hand is hidden, and nothing would say how to get out.</summary>
    public bool AllowsClosing => _isSuspended
        || (!_isPurchasePending && (!IsLeading || Tour.CurrentStage == LuckyDrawClosed || StatsBarBoss.IsBossFightActive));

    private ShopTour Tour => new(_chest!.Kind);

    protected override void OnActivated()
    {
        GetItemView_Chest.OnClose += Refresh;
        TutorialSaveData.SkillShopTutorialProgressChanged += Refresh;
        TutorialSaveData.EquipmentShopTutorialProgressChanged += Refresh;
    }

    protected override void OnFrameUpdate()
    {
        // A tab that was tapped before the hand came would leave it nothing to point at, in a shop that can't be closed.
        if (_overlay is not null && Tour.CurrentStage == ShopOpened && !_chest!.TutorialChest.ActiveInHierarchy)
            TurnToChest();
    }

    protected override void OnDeactivated()
    {
        GetItemView_Chest.OnClose -= Refresh;
        TutorialSaveData.SkillShopTutorialProgressChanged -= Refresh;
        TutorialSaveData.EquipmentShopTutorialProgressChanged -= Refresh;
        StopGuidance();
        if (IsLeading)
            _ = Tour.IsEquipment ? TutorialSaveData.TryRecordEquipmentShopClosed() : TutorialSaveData.TryRecordSkillShopClosed();
    }

    internal void Begin()
    {
        _chest = Chests.Find(static chest => new ShopTour(chest.Kind).MissionId == MainMissionSaveData.CurrentMissionId);
        if (_chest is null)
            return;

        Tour.RepairStage();
        _ = Tour.IsEquipment ? TutorialSaveData.TryRecordEquipmentShopOpened() : TutorialSaveData.TryRecordSkillShopOpened();
        _chest.Purchase.SetPurchaseOverride(() => PurchaseAsync().Forget());
        Refresh();
        if (Tour.IsActive)
            TurnToChest();
        if (Tour.CurrentStage == ShopOpened)
            CheckRecovery();
    }

    private void TurnToChest() => Get<ShopView>().JumpToScrollTarget(Tour.IsEquipment ? ShopView.ChestsTarget : ShopView.SkillsTarget);

    private void CheckRecovery()
    {
        TutorialChestPurchase.ResumeGuidance(Tour.Kind);
        try
        {
            var plan = TutorialChestPurchase.Prepare(Tour.Kind);
            if (plan.RecoveredExistingReward)
                PurchaseAsync().Forget();
            else
                _chest!.Purchase.Get<PurchaseButton>().SetCost(TutorialChestPurchase.Currency(Tour.Kind), plan.UsedFreeRecovery ? 0 : 1);
        }
        catch (InvalidOperationException failure)
        {
            Suspend(failure.Message);
        }
    }

    private async Task PurchaseAsync()
    {
        if (_isPurchasePending)
            return;

        (_isPurchasePending, _isSuspended) = (true, false);
        StopGuidance();
        var account = SaveHandler.UserGuid;
        var timeout = Start(SuspendWhenSlow());
        try
        {
            var purchase = TutorialChestPurchase.PurchaseAsync(Tour.Kind);
            WaitingNote.TellOfAsync(purchase).Forget();
            var plan = await purchase;
            if (IsOpen() && SaveHandler.UserGuid == account)
                Present(plan);
        }
        catch (Exception failure)
        {
            if (IsOpen())
                Suspend(failure.Message);
        }

        timeout?.Stop();
        _isPurchasePending = false;
        if (IsOpen())
            Refresh();

        bool IsOpen() => this.Exists() && ActiveAndEnabled;
    }

    private IEnumerator<Wait> SuspendWhenSlow()
    {
        yield return Wait.RealSeconds(TutorialChestPurchase.WaitTimeoutSeconds);
        Suspend("Save confirmation is pending. The shop can be closed and retried later.");
    }

    private void Present(TutorialChestPurchasePlan plan)
    {
        _isSuspended = false;
        if (plan.Reward is GameItem reward)
        {
            ItemSystem.NotifyTutorialChestAcquired(reward);
            LuckyChestView.TellChestOpened();
            GetItemHandler.ShowItemsInView([reward], GetItemHandler.ChestView);
        }

        if (plan.Records.Count > 0)
            GameAnalyticEventHandler.SendDesignEvent(Tour.IsEquipment ? "EquipTutorialLuckyDrawPurchased" : "SkillTutorialLuckyDrawPurchased");
    }

    private void Suspend(string reason)
    {
        _isSuspended = true;
        TutorialChestPurchase.DeferGuidance(Tour.Kind);
        StopGuidance();
        HintViewManager.PlayMessage("PurchaseFailed");
        Log.Warning("[ShopView] Tutorial chest deferred: " + reason);
    }

    private void Refresh()
    {
        if (_chest is null)
            return;

        // Nobody has to see the reveal: the game may have ended then, or an earlier visit didn't wait for the answer of the database.
        if (!_isPurchasePending && !GetItemView_Chest.IsOpen)
            _ = Tour.IsEquipment ? TutorialSaveData.TryRecordEquipmentShopLuckyDrawClosed() : TutorialSaveData.TryRecordSkillShopLuckyDrawClosed();

        var stage = IsLeading ? Tour.CurrentStage : NotStarted;
        _chest.SetTutorialChestActive(stage == ShopOpened);
        StopGuidance();
        if (!_isSuspended && !_isPurchasePending && stage is ShopOpened or LuckyDrawClosed)
            _guidance = Start(stage == ShopOpened ? PointAt(_chest.Purchase.Get<Button>(), _chest.TutorialChest) : PointAt(CloseButton, CloseButton.Object));
    }

    /// <param name="lit">All of it takes the click: the hand above the price lies on the picture.</param>
    private IEnumerator<Wait> PointAt(Button target, SceneObject lit)
    {
        var deadline = Time.UnscaledNow + TutorialChestPurchase.WaitTimeoutSeconds;
        do
        {
            yield return Wait.Frame;
            if (Time.UnscaledNow > deadline)
            {
                Suspend("Tutorial button did not become available.");
                yield break;
            }
        }
        while (!target.ActiveAndEnabled || !target.IsInteractable);

        _overlay = SharedButtonTutorialOverlay.Create(UILayers.Overlays);
        _overlay.BindToTarget(Box.Of(lit), target, TutorialPointerMode.AboveTarget);
        _overlay.SetBackgroundBlockerEnabled(target != CloseButton); // who has keys left may use them first
    }

    private void StopGuidance()
    {
        _guidance?.Stop();
        _overlay.OrNull()?.Object.Destroy();
        (_guidance, _overlay) = (null, null);
    }
}

/// <summary>A lesson's chest, its button, and the usual chest whose place it takes.</summary>
public sealed record TutorialChestReplacement(
    TutorialChestKind Kind, SceneObject TutorialChest, PurchaseWithCurrency Purchase, SceneObject ReplacementChest)
{
    public void SetTutorialChestActive(bool active) => (TutorialChest.Active, ReplacementChest.Active) = (active, !active);
}
