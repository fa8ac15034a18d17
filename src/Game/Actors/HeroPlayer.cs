using Velmoor.Game.Abilities.Views;
using Velmoor.Game.Actors.Control;
using Velmoor.Game.Actors.Movement;
using Velmoor.Game.Actors.Templates;
using Velmoor.Game.Attacks;
using Velmoor.Game.CoreRunes.Records;
using Velmoor.Game.CoreRunes.Transactions;
using Velmoor.Game.Gear.Inventory;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Heroes.Views.Skills;
using Velmoor.Game.Heroes.Views.Upgrades;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.Views;
using Velmoor.Game.Save;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Steering;

namespace Velmoor.Game.Actors;

/// <summary>The hero whom the player steers. He picks his targets and attacks by himself, and wears what the account says.</summary>
public sealed class HeroPlayer : HeroBase, IControllable
{
    private static readonly string[] SpeedStats = ["MovementSpeed", "MovementSpeedBoost", "MountSpeed"];

    private readonly UpperBodyTwist _twist;
    private readonly AutoAttack _attack;
    private readonly Riding _riding;
    private readonly CornerSlip _cornerSlip;
    private readonly BodySlip _bodySlip;
    private readonly FirstSteps _firstSteps = new();
    private readonly Trail _trail;
    private AbilityCardPanel? _cards;
    private float _publishedSpeed = float.NaN;
    private bool _isRefreshingUniques;
    private string? _outfit;

    [field: ThreadStatic]
    public static event Action? OnEquipmentRefreshed;

    [field: ThreadStatic]
    public static event Action? OnSkillRefreshed;

    /// <summary>Not while he is immune.</summary>
    [field: ThreadStatic]
    public static event Action? OnHeroTakeDamage;

    [field: ThreadStatic]
    public static event Action? OnHeroRevived;

    public event Action<float>? OnEffectiveMovementSpeedChanged;

    public EventList ReviveVFX { get; } = new();

    public required TouchMarks Marks { get; init; }

    /// <summary>A metre across at its own size.</summary>
    public required SceneObject AttackRangeRing { get; init; }

    public required SceneObject LightRadius { get; init; }
    public required Transform MiniMapRing { get; init; }
    public float ReviveImmuneDuration { get; set; } = 2f;

    public bool IsMouseDown { get; private set; }
    public float MovementUpperBodyYaw => _twist.Yaw;

    /// <summary>Metres a second, on foot or riding.</summary>
    public float EffectiveMovementSpeed => GetMovementSpeed(CombatUnit) * MovementMultiplier;

    private float MovementMultiplier => isMounted ? MathF.Max(0f, this.OwnStat("MountSpeed") / 100f + 1f) : 1f;

    public HeroPlayer()
    {
        _twist = new UpperBodyTwist(this);
        _attack = new AutoAttack(this, _twist);
        _riding = new Riding(this);
        _cornerSlip = new CornerSlip(this);
        _bodySlip = new BodySlip(this);
        _trail = new Trail(this);
    }

    protected override void OnActivated()
    {
        base.OnActivated();
        UniqueEquipmentSaveData.OnEquipPositionChanged += DressWhenChanged;
        UniqueEquipmentSaveData.OnSaveDataChanged += DressWhenChanged;
        CoreRuneSaveData.OnSaveDataChanged += DressWhenChanged;
        CoreRuneTransactionService.OnInventoryChanged += DressWhenChanged;
        SkillInventoryView.OnSkillInventoryGameplayChanged += InvokeRefreshSkills;
        InventoryController_Unique.OnUnEquipAll += DressWhenChanged;
        UpgradeView.OnUpgradeViewClosed += InvokeRefreshUpgrades;
    }

    protected override void OnFrameUpdate()
    {
        base.OnFrameUpdate();
        _attack.ChooseTarget();
        Agent.MakesRoom = !isMoving && !isCastingSkill; // a runner is led round a boss, and a skill carries him through
        if (PartyManager.Instance?.LeaderHeroPlayer is { } leader && leader != this)
            MoveAgentWithDestionation(leader.Transform.Position, 1f);
    }

    protected override void OnLateFrameUpdate()
    {
        base.OnLateFrameUpdate();
        _trail.Follow();
        RefreshActionFacingDirection();
        _twist.Apply();
    }

    protected override void OnDeactivated()
    {
        base.OnDeactivated();
        _attack.Aim(null);
        _twist.Clear();
        UniqueEquipmentSaveData.OnEquipPositionChanged -= DressWhenChanged;
        UniqueEquipmentSaveData.OnSaveDataChanged -= DressWhenChanged;
        CoreRuneSaveData.OnSaveDataChanged -= DressWhenChanged;
        CoreRuneTransactionService.OnInventoryChanged -= DressWhenChanged;
        SkillInventoryView.OnSkillInventoryGameplayChanged -= InvokeRefreshSkills;
        InventoryController_Unique.OnUnEquipAll -= DressWhenChanged;
        UpgradeView.OnUpgradeViewClosed -= InvokeRefreshUpgrades;
    }

    protected override void OnTeardown()
    {
        base.OnTeardown();
        _cards.OrNull()?.Object.Destroy();
    }

    public override void Initialize(int level)
    {
        _cards = _cards.OrNull() ?? CreateCardPanel();
        _cards.SetOwner(this);
        base.Initialize(level);
        foreach (var tag in SpeedStats)
            GetStat(tag).UnRegister(PublishSpeed).Register(PublishSpeed);
        PublishSpeed();
    }

    /// <summary>As wounded as he was when he left the last area, but alive.</summary>
    public void RestoreSavedHealth()
    {
        GetStat("Health").SetBaseValue(Math.Max(1L, (long)GetMaxHealth() * PartySaveData.GetPartySaveData().HeroHealth / 100));
        RefreshStatsBar();
    }

    public void SetLightRadiusActive(bool isActive) => LightRadius.Active = isActive;

    public void SetMiniMapRing(float scale) => MiniMapRing.LocalScale = new Vector3(scale);

    // Loadout

    public override void InvokeRefreshUpgrades() => RefreshUpgrades(SaveHandler.GetAll<UpgradeSaveData>());

    public override void InvokeRefreshUniques()
    {
        // Reading the equipped pieces may repair their records, whose events call this again.
        if (_isRefreshingUniques || !this.Exists() || CombatUnit is null || HeroSaveData.Find(CharacterData!.ID) is not { } record)
            return;

        _isRefreshingUniques = true;
        try
        {
            WearEquippedUniques(record);
        }
        finally
        {
            _isRefreshingUniques = false;
        }

        OnEquipmentRefreshed?.Invoke();
    }

    public override void InvokeRefreshSkills() => RefreshSkills(HeroSaveData.Find(CharacterData!.ID)?.GetEquippedSkills() ?? []);

    public override void RefreshSkills(IEnumerable<SkillSaveData> records)
    {
        base.RefreshSkills(records);
        OnSkillRefreshed?.Invoke();
    }

    // Damage, death and revival

    public override void TakeDamage(AttackMessage? message)
    {
        if (IsDamageImmune)
            return;

        base.TakeDamage(message);
        if (message is not null)
            OnHeroTakeDamage?.Invoke();
    }

    /// <summary>Without a hit, as when a boss's time is up, the game is over but he does not count as dead.</summary>
    public override void KillGameActor(AttackMessage? message)
    {
        if (!IsDead && Object.Active)
        {
            LevelManager.Instance?.ShowGameOverView(GameOverView.CanReviveToday);
            MouseUp();
            Object.Active = false;
        }

        if (message is not null)
            base.KillGameActor(message);
    }

    public override void Revive(int ratio)
    {
        var hadFallen = !Object.Active; // an ability may also save him before he falls
        base.Revive(ratio);
        EnableReviveImmunity();
        Object.Active = true;
        if (hadFallen)
            RenewGrants(ratio);
        ReviveVFX.Invoke();
        OnHeroRevived?.Invoke();
    }

    public void EnableReviveImmunity() => SetDamageImmunity(ReviveImmuneDuration);

    // Input

    public void MouseDown(float time)
    {
        IsMouseDown = true;
        Marks.Press();
    }

    public void HoldStart() => Marks.Hold();

    public void DragStart(Vector3 direction)
    {
        isMoving = true;
        if (!isStunned && !HasMovementCastingSkillActive())
            InterruptAllButAttack();
        SetWalkingBottomAnimation(true);
    }

    public void Dragging(Vector3 direction)
    {
        if (!Agent.IsOnMesh || isRooted || isStunned)
        {
            _riding.Steer(Vector3.Zero); // or his mount would gallop on the spot
            return;
        }

        isMoving = true; // a refresh of his gear stops him in the middle of a drag
        if (isStanding)
        {
            isStanding = false;
            _firstSteps.Report();
            _bodySlip.Forget();
            OnStartMoving.Invoke();
            _riding.StartMoving();
        }

        _riding.AttempMount();
        dragDirection = direction;
        direction = _bodySlip.Bend(direction);
        LookMovementDirection(direction, KivCharacterMotor.AtOnce);
        _cornerSlip.Move(direction, MovementMultiplier);
        SetDirectionalMovementAnimation(direction, Transform.Forward, direction.Length());
        Marks.Point(dragDirection);
        _attack.TryAttackCurrentTarget(direction);
        _riding.Steer(direction);
    }

    public void MouseUp()
    {
        IsMouseDown = false;
        Marks.Release();
        if (isMoving)
        {
            StopMovementPreservingAttackState();
            if (!isAttacking)
                ReleaseAttackState();
        }

        (isStanding, isMoving) = (true, false);
        SetWalkingBottomAnimation(false);
        _twist.Clear();
        _riding.Dismount();
    }

    public void MouseFree()
    {
        if (ActiveAndEnabled && !isStunned)
            _attack.TryAttackCurrentTarget(Vector3.Zero);
    }

    /// <summary>A stick that comes to rest under the thumb must not leave him running on the spot.</summary>
    public void MouseStill() => SetDirectionalMovementAnimation(Vector3.Zero, Transform.Forward, 0f);

    void IControllable.Holding() { }
    void IControllable.Tap() { }
    void IControllable.DragEnd(Vector3 direction) { }
    void IControllable.Swipe(Vector3 way) { }

    public override void StopMovement()
    {
        base.StopMovement();
        _twist.Clear();
    }

    public override void SetAttackState(bool attacking)
    {
        base.SetAttackState(attacking);
        if (!attacking)
            ClearActionFacingDirection();
    }

    public static Vector2 GetDirectionalMovementBlend(Vector3 movement, Vector3 facing, float amount) =>
        amount > 0f ? KivCharacterMotor.GetStrafeBlend(movement, facing) : Vector2.Zero;

    /// <inheritdoc cref="Trail.PlaceIn"/>
    internal Vector3 PlaceIn(float seconds) => _trail.PlaceIn(seconds);

    internal void SetDirectionalMovementAnimation(Vector3 movement, Vector3 facing, float amount)
    {
        var legs = GetDirectionalMovementBlend(movement, facing, amount);
        animator.SetFloat(anim_x, legs.X);
        animator.SetFloat(anim_y, legs.Y);
    }

    internal void PublishSpeed()
    {
        var speed = EffectiveMovementSpeed;
        if (speed == _publishedSpeed)
            return;

        _publishedSpeed = speed;
        OnEffectiveMovementSpeedChanged?.Invoke(speed);
    }

    private static AbilityCardPanel CreateCardPanel()
    {
        var hud = UIController.GetRectTransformWithLayer(UILayers.Hud);
        if (hud is null)
            Log.Warning("HeroPlayer.Initialize: failed to resolve ability card parent. Continuing without UI parent. There is no HUD.");
        return Template.Named("AbilityCardPanel(Hero)").Instantiate(hud).Get<AbilityCardPanel>();
    }

    /// <summary>Death removes all abilities and buffs, also the innate ones and those of gear and skills.</summary>
    private void RenewGrants(int healthPercent)
    {
        ClearBuffs(); // the status that came with the killing blow
        RenewBaseAffixes();
        InvokeRefreshUniques();
        RefreshSkills([]);
        InvokeRefreshSkills();
        SetHealthByRatio(healthPercent);
    }

    /// <summary>Most events are about a piece in the bag, and who dresses anew drops what he is doing.</summary>
    private void DressWhenChanged()
    {
        if (_isRefreshingUniques || CombatUnit is null)
            return;
        if (HeroSaveData.Find(CharacterData!.ID) is { } record && DescribeOutfit(record) != _outfit)
            InvokeRefreshUniques();
    }

    private static string DescribeOutfit(HeroSaveData record) => string.Join('|', record.GetEquippedUniques()
        .Append<EquipmentSaveData?>(record.GetEquippedCoreRune()).Select(piece => piece?.WornSignature).Order(StringComparer.Ordinal));

    private void WearEquippedUniques(HeroSaveData record)
    {
        _outfit = DescribeOutfit(record);
        _riding.Dismount(); // his body hangs on the mount, which is about to go
        RefreshUniques(record.GetEquippedUniques());
        RefreshCoreRune(record.GetEquippedCoreRune());
        AttackRangeRing.Active = _attack.Range is not null;
        AttackRangeRing.Transform.LocalScale = new Vector3(2f * ((_attack.Range ?? 1f) - Figure.RingMargin));
    }

    private void InterruptAllButAttack()
    {
        if (!isAttacking)
        {
            animator.Play(ANIMSTATENAME_DEFAULT);
            SetRidingAnimation(false);
            ReleaseAttackState();
        }

        SetCastingState(false);
    }
}
