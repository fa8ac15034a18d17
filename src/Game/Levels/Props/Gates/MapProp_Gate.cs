using Velmoor.Engine.Collisions;
using Velmoor.Engine.Drawing;
using Velmoor.Engine.Drawing.Models;
using Velmoor.Engine.Sound;
using Velmoor.Engine.Tweens;
using Velmoor.Game.Items;
using Velmoor.Game.Levels.Guidance;
using Velmoor.Game.Levels.Props.Labels;
using Velmoor.Game.Levels.Records;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Startup;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Levels.Props.Gates;

/// <summary>Takes gold from the hero who stands at it, faster and faster, and opens for good once it has its price.</summary>
public sealed class MapProp_Gate : MapPropBase
{
    private const int BaseDepositAmount = 1;
    private const int DepositGrowthPerSecond = 20;
    private const float SecondsToStepBack = 1.5f; // where nothing but the hero's way leads into the ring
    private const string NotEnoughGoldHintKey = "NotEnoughGold";
    private const float CloudSeconds = 1f;
    private const float MarkerSeconds = 0.6f;
    private const float Reach = 1.85f; // a roof may hide the ring
    private const float RingRadius = 1.3f; // whoever comes from below hides its rim from the player, and stops there
    private const int HowSize = 36;

    private float _lastUpdateTime;
    private float _triggeredTime;
    private bool _hasShownNotEnoughGoldHint;
    private bool _isOpened;

    /// <summary>Its number within its area.</summary>
    public int GateID { get; set; }

    /// <summary>The main mission before which it takes nothing; below 1 for none.</summary>
    public int UnlockAtMission { get; set; }

    /// <summary>The least seconds between two deposits.</summary>
    public float UpdateInterval { get; set; } = 0.05f;

    public required SceneObject LockedObject { get; init; }

    /// <summary>Shows where to stand, once gold is taken.</summary>
    public required SceneObject UnlockedObject { get; init; }

    /// <summary>Its children shrink away when the gate opens.</summary>
    public required SceneObject CloudContainer { get; init; }

    /// <summary>Looked up each time: a reload of the account replaces the records.</summary>
    private GateSave? Save => LevelSaveData.OfCurrentArea()?.gateSaves.Find(gate => gate.GateID == GateID);

    public int RestToPay => GetUnlockCost(GateID) - (Save?.AmountDeposited ?? 0);

    /// <summary>What it has got, and what it asks.</summary>
    public string PriceText => $"{CurrencyItem.GoldTag}{Save?.AmountDeposited ?? 0}/{GetUnlockCost(GateID)}";

    public static int GetUnlockCost(int gateID) => GateData.GetUnlockCost(LevelManager.Instance?.CurrentAreaData?.Key ?? "", gateID);

    public static int GetDepositAmountForElapsedTime(float elapsedSeconds)
    {
        long amount = BaseDepositAmount;
        for (var second = 1; second <= elapsedSeconds && float.IsFinite(elapsedSeconds) && amount < int.MaxValue; second++)
            amount *= DepositGrowthPerSecond;
        return int.CreateSaturating(amount);
    }

    public static bool ShouldShowNotEnoughGoldHint(bool isGateUnlocked, long availableGold, bool hasShownHint) =>
        availableGold < 1 && !isGateUnlocked && !hasShownHint;

    protected override void OnActivated()
    {
        base.OnActivated();
        MainMissionSaveData.OnMainMissionProgressChanged += RefreshMissionLockState;
        GameManager.OnAllSaveLoadedCompleted += RefreshMissionLockState;
        RefreshMissionLockState();
    }

    protected override void OnStarted()
    {
        base.OnStarted();
        if (Save is { Unlocked: true })
            HideGate();
        else
            SetLabelText();
    }

    protected override void OnFrameUpdate()
    {
        if (!IsTrigger || _isOpened || Time.Now <= _lastUpdateTime + UpdateInterval || Save is not { } save)
            return;

        _lastUpdateTime = Time.Now;
        Deposit(save);
        SetLabelText();
        if (save.Unlocked)
            OpenGate();
        else
            TryShowNotEnoughGoldHint();
    }

    protected override void OnDeactivated()
    {
        MainMissionSaveData.OnMainMissionProgressChanged -= RefreshMissionLockState;
        GameManager.OnAllSaveLoadedCompleted -= RefreshMissionLockState;
        base.OnDeactivated();
    }

    public override bool CanPlayerTrigger() => IsMissionUnlocked();

    public override void OnPlayerEnter()
    {
        _hasShownNotEnoughGoldHint = false;
        _triggeredTime = Time.Now + (IsOnTheWay() ? 0f : SecondsToStepBack);
        if (Save is not null || LevelSaveData.OfCurrentArea() is not { } area)
            return;

        area.gateSaves.Add(new GateSave { GateID = GateID });
        LevelSaveData.SaveAtCurrentTier();
    }

    public override void OnPlayerExit() => LevelSaveData.SaveAtCurrentTier();

    public bool IsMissionUnlocked() => UnlockAtMission < 1
        || (GameManager.HasCompletedSaveLoad && MainMissionSaveData.GetSave()?.GetObjectiveUnlockMissionId() >= UnlockAtMission);

    /// <summary>The mission asks for it, or lies behind it.</summary>
    private bool IsOnTheWay() => UnlockAtMission > 0 || GpsManager.Instance?.Toll == this
        || (MainMissionSaveData.GetSave()?.GetMissionData() is { } mission && mission.TryGetGateID(out var gate) && gate == GateID
            && mission.AreaKey == LevelManager.Instance?.CurrentAreaData?.Key);

    private void RefreshMissionLockState()
    {
        var isUnlocked = IsMissionUnlocked();
        LockedObject.Active = !isUnlocked;
        UnlockedObject.Active = isUnlocked;
        SetLabelText();
        TryTriggerOverlappingPlayer();
    }

    private void Deposit(GateSave save)
    {
        var before = save.AmountDeposited;
        save.ChangeAmount(GetDepositAmountForElapsedTime(Time.Now - _triggeredTime));
        if (save.AmountDeposited > before)
            Audio.Play("finds/Coin", Transform.Position, volume: 0.5f);
    }

    private void SetLabelText()
    {
        if (ClonedMapPropLabel is not { } label || LevelManager.Instance is null)
            return;

        label.SetLabelText(
            !IsMissionUnlocked() ? Translate.T("MenuButtonTitle_UnlockAtQuest", UnlockAtMission) // counted from 1, this is the mission before it
            : Save is { Unlocked: true } ? PriceText
            : PriceText + "\n" + Translate.T("Levels/GateHow").SizeChange(HowSize));
    }

    private void TryShowNotEnoughGoldHint()
    {
        if (!ShouldShowNotEnoughGoldHint(_isOpened, Wallet.Amount(CurrencyType.Gold), _hasShownNotEnoughGoldHint))
            return;

        _hasShownNotEnoughGoldHint = true;
        HintViewManager.PlayMessage(NotEnoughGoldHintKey);
    }

    private void OpenGate()
    {
        _isOpened = true;
        foreach (var cloud in CloudContainer.Children)
            cloud.Transform.ScaleTo(Vector3.Zero, CloudSeconds).With(Ease.OutCirc);
        UnlockedObject.Transform.ScaleTo(Vector3.Zero, MarkerSeconds).With(Ease.OutCirc);
        Template.Named("GateOpenFX").Instantiate(Transform.Position).DestroyAfter(2f);
        Audio.Play("places/Gate", Transform.Position);
        HintViewManager.PlayMessage("GateOpen"); // its frame stands on, and may hide that the barrier is gone
        CallAfter(CloudSeconds, HideGate);
    }

    private void HideGate() => Object.Destroy();

    /// <summary>
    /// For area files: <c>"template": "Gate/LogGate", "set": { "MapProp_Gate.GateID": 1, "Roadblock.Width": 5 }</c>. The frame is one of
    /// content/props/gates and stays when the gate is gone; "Gate" has none. A gate is turned toward those who come to it.
    /// </summary>
    [TemplateFamily]
    private static IEnumerable<Template> WithFrames() =>
        from frame in RecipeBook.NamesIn("props/gates")
        select new Template("Gate/" + frame, root =>
        {
            Template.Named("Prop/" + frame).Instantiate(root);
            Build(root);
        });

    [Template("Gate")]
    private static void Build(SceneObject root)
    {
        var gate = root.AddChild("Gate", new SphereCollider { Radius = Reach, IsTrigger = true }).Object;
        var marker = gate.AddChild("DepositPoint", new Model { Recipe = "GateCoin" }).Object;
        marker.AddChild("Ring", new GroundMark { Form = MarkForm.Ring, Radius = RingRadius, Color = Color.Hex(0xFFD24A) });
        gate.Add(new MapProp_Gate
        {
            LockedObject = gate.AddChild("Padlock", new Model { Recipe = "Padlock" }).Object,
            UnlockedObject = marker,
            CloudContainer = Roadblock.Add(gate).Object,
            MapPropLabelTemplate = Template.Named("GateLabel"),
        });
    }

    [Template("GateLabel")]
    private static void BuildLabel(SceneObject root) =>
        root.Add(new MapPropLabel { LabelText = MapPropLabel.AddText(MapPropLabel.AsColumn(root), size: 48f), Offset = Vector3.UnitY * 2.4f });
}
