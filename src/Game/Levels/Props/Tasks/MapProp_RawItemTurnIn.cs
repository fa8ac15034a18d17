/*
 * Runs a delivery task whose progress lives in a save record of the current area. A press of the
 * label's button moves what the hero owns into the record; when the target is reached,
 * CompleteTurnIn pays and ApplyCompletedState retires the point. Refresh leads to that same last
 * step when the record is already complete, so a finished task closes again after a reload without
 * paying. Label, event and save changes all go through the record, which is null where no level
 * runs.
 */
using Velmoor.Engine.Collisions;
using Velmoor.Engine.Sound;
using Velmoor.Engine.Tweens;
using Velmoor.Engine.Ui;
using Velmoor.Game.Data;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Records;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Levels.Props.Labels;
using Velmoor.Game.Levels.Records;
using Velmoor.Game.Missions.Npcs;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Levels.Props.Tasks;

/// <summary>Asks for so much of one material, takes it bit by bit, and pays once when it has all.</summary>
public sealed class MapProp_RawItemTurnIn : MapPropBase, ISubmissionPoint
{
    private const float DepositScaleOutDuration = 0.6f;

    /// <summary>
    /// Set once, so that a later Refresh does not start the closing steps a second time.
    /// </summary>
    private Routine? _finish;

    /// <summary>The name of its object when blank.</summary>
    public string SubmissionID { get; set; } = "";

    /// <summary>The key of the material, or its ID.</summary>
    public string RawItemKey { get; set; } = "";

    public int TargetAmount { get; set; } = 1;
    public string RewardGetItemsDataKey { get; set; } = "";
    public NPC? LinkedNPC { get; set; }

    /// <summary>Comes once for its record, even across restarts.</summary>
    public EventList OnFinishMission { get; } = new();

    /// <summary>Without it, a finished point is only switched off.</summary>
    public bool HideObjectOnFinish { get; set; }

    /// <summary>Shrinks away before the point goes.</summary>
    public Transform? DepositPoint { get; set; }

    private MapPropLabel_RawItemTurnIn? Label => ClonedMapPropLabel as MapPropLabel_RawItemTurnIn;
    /// <summary>
    /// Zero as well when the key names no known material.
    /// </summary>
    private int Owned => ResolveRawItemData() is { } material ? RawItemSaveData.GetAmount(material.Key) : 0;

    protected override void OnActivated()
    {
        base.OnActivated();
        // The label shows the owned amount, which can change away from this point, so it follows
        // each change of the saved materials.
        RawItemSaveData.OnSaveDataChanged += RefreshLabel;
    }

    protected override void OnStarted()
    {
        base.OnStarted();
        Label?.SetPanelState(IsTrigger);
        Label?.BindClaimRewardButton(HandleClaimRewardButtonPressed, interactable: true);
        // Comes at the start and not on activation, since SetSubmissionID may still choose the
        // record before the first frame.
        Refresh();
    }

    protected override void OnDeactivated()
    {
        RawItemSaveData.OnSaveDataChanged -= RefreshLabel;
        base.OnDeactivated();
    }

    public void SetSubmissionID(string? id) => SubmissionID = id?.Trim() ?? "";

    public override void OnPlayerEnter()
    {
        Label?.ShowClosePanel();
        Refresh();
    }

    public override void OnPlayerExit()
    {
        Label?.ShowFarPanel();
        LevelSaveData.SaveAtCurrentTier();
    }

    public void HandleClaimRewardButtonPressed()
    {
        if (GetOrCreateSave() is not { Completed: false } save)
            return;

        // Takes what is there, up to what is missing. With a target of 10, 4 handed over and 3
        // owned, it takes 3 and the record stands at 7; with 8 owned next time, it takes only the
        // last 3.
        var take = Math.Min(Owned, TargetAmount - save.AmountSubmitted);
        if (take < 1)
        {
            PlayNotEnoughRawItemHint();
            return;
        }

        // The material cannot be null here: without one Owned is 0, and the method has returned
        // above.
        Wallet.TakeMaterials((ResolveRawItemData()!.Key, take));
        save.AmountSubmitted += take;
        LevelSaveData.SaveAtCurrentTier();
        if (save.AmountSubmitted >= TargetAmount)
            CompleteTurnIn(save);
        else
            RefreshLabel();
    }

    /// <summary>Returns what was handed over in part.</summary>
    public void GiveBack(MapPropRawItemTurnInSave save)
    {
        if (ResolveRawItemData() is not { } material)
            return;

        RawItemSaveData.Find(material.Key)?.ChangeAmount(save.AmountSubmitted, invoke: true);
        // Zeroed so that a second call has nothing more to return.
        save.AmountSubmitted = 0;
    }

    /// <summary>
    /// Looked up at each call and not kept, so it follows the list of the current area. The first
    /// call for an id creates the record and saves it.
    /// </summary>
    private MapPropRawItemTurnInSave? GetOrCreateSave() =>
        SubmissionSaves.GetOrCreate(LevelSaveData.OfCurrentArea()?.rawItemTurnInSaves, SubmissionID, Object);

    /// <summary>
    /// A number is tried as an ID first. If no row has that ID, the same text is still tried as a
    /// key.
    /// </summary>
    private RawItemData? ResolveRawItemData() =>
        (int.TryParse(RawItemKey, out var id) ? GameDataManager.Instance.GetGameDataWithID<RawItemData>(id) : null)
        ?? RawItemData.Find(RawItemKey);

    private void Refresh()
    {
        if (GetOrCreateSave() is { Completed: true } save)
            ApplyCompletedState(save);
        else
            RefreshLabel();
    }

    private void RefreshLabel()
    {
        if (Label is not { } label || GetOrCreateSave() is not { Completed: false } save)
            return;

        TaskReward.Show(label, ResolveRawItemData()?.GetIcon(), RewardGetItemsDataKey);
        label.SetRequiredAmountText(Owned, TargetAmount);
        label.SetHandedOver(save.AmountSubmitted, TargetAmount);
    }

    private void PlayNotEnoughRawItemHint()
    {
        if (ResolveRawItemData() is { } material)
            HintViewManager.PlayMessage("NotEnough", Translate.T("Items/" + material.Key));
        else
            HintViewManager.PlayMessage("MissingRecipeItems");
    }

    private void CompleteTurnIn(MapPropRawItemTurnInSave save)
    {
        // Marked and saved before the reward is granted, so neither another press nor a restart in
        // between can pay twice.
        save.Completed = true;
        LevelSaveData.SaveAtCurrentTier();
        if (TaskReward.ResolveRewardData(RewardGetItemsDataKey) is { } reward)
            TaskReward.Grant(reward, Transform);
        Area0NpcMissionTelemetry.TrackCompleted(RewardGetItemsDataKey);
        Template.Named("GateOpenFX").Instantiate(Transform.Position).DestroyAfter(2f);
        Audio.Play("moments/MissionDone");
        ApplyCompletedState(save);
    }

    private void InvokeFinishMissionEventIfNeeded(MapPropRawItemTurnInSave save)
    {
        if (save.FinishEventInvoked)
            return;

        OnFinishMission.Invoke();
        // Kept apart from Completed and set after the event: a point that stopped between the two
        // raises it the next time its completed state is applied.
        save.FinishEventInvoked = true;
        LevelSaveData.SaveAtCurrentTier();
    }

    private void ApplyCompletedState(MapPropRawItemTurnInSave save)
    {
        InvokeFinishMissionEventIfNeeded(save);
        ClonedMapPropLabel?.Object.Active = false;
        // The label goes at once, while the object stays until the routine ends.
        _finish ??= Start(FinalizeCompletedStateAfterDelay());
    }

    private IEnumerator<Wait> FinalizeCompletedStateAfterDelay()
    {
        TaskReward.ApplyCompletedPresentation(LinkedNPC);
        // The two waits add up to CompletedDisableDelaySeconds. The last 0.6 seconds are split off
        // so that the shrinking ends just as the point goes.
        yield return Wait.Seconds(TaskReward.CompletedDisableDelaySeconds - DepositScaleOutDuration);
        if (HideObjectOnFinish)
            DepositPoint?.ScaleTo(Vector3.Zero, DepositScaleOutDuration).With(Ease.OutCirc);
        yield return Wait.Seconds(DepositScaleOutDuration);

        if (HideObjectOnFinish)
            Object.Destroy();
        else
            Enabled = false;
    }

    /// <summary>Stands on the same spot as the person who asks.</summary>
    [Template("TurnIn")]
    private static void Build(SceneObject root)
    {
        root.Add(new SphereCollider { Radius = 2.4f, IsTrigger = true });
        root.Add(new MapProp_RawItemTurnIn { MapPropLabelTemplate = Template.Named("TurnInLabel") });
    }
}
