/*
 * Holds one character's state and leaves its movement to a motor, which reads and sets the flags
 * here through the host interface and reports back by the Notify methods. Creation looks up the
 * agent and view and, unless Bind has already given stats, makes a unit with a speed stat. Each
 * frame then lets the motor apply pulls and stuns, while walks and dashes are asked of Motor
 * directly.
 */
using QV.CharacterViews;
using QV.GameActors;
using Velmoor.Engine.Animation;
using Velmoor.Engine.Pathfinding;

namespace QV.CharacterActors;

/// <summary>A character that needs nothing but itself to be moved about.</summary>
public class CharacterActorController : Component, ICharacterActorHost
{
    private CharacterActorMotor? _motor;
    private ICharacterMotionDriver? _driver;

    /// <summary>Left out, it is the object itself.</summary>
    public Transform? VisualRoot { get; set; }

    public Transform? FacingRoot { get; set; }
    public Transform? Target { get; set; }

    /// <summary>Metres a second.</summary>
    public float MovementSpeed { get; set; } = 3f;

    /// <summary>Left out, it is the first one on or below the visual root.</summary>
    public CharacterViewBase? View { get; set; }

    public EventList Moving { get; } = new();
    public EventList Standing { get; } = new();
    public EventList Warped { get; } = new();

    public CharacterActorMotor Motor => _motor ??= CreateMotor();
    public Transform Root => VisualRoot.OrNull() ?? Transform;
    public NavAgent? Agent { get; private set; }
    public Animator? Animator => View.Exists() ? View.Animator : FindInChildren<Animator>();
    public CombatUnit? CombatUnit { get; private set; }
    /// <summary>
    /// In hundredths like the stat, so the motor's leg speed comes to 1 at normal pace: 3 gives
    /// 300, and 3 / 300 * 100 = 1.
    /// </summary>
    public float BaseMovementSpeed => MathF.Max(MovementSpeed * 100f, 0.01f);
    public ICharacterMotionDriver MotionDriver => _driver ??= new RoutineCharacterMotionDriver(this);

    public bool IsPaused { get; set; }
    public bool IsDead { get; set; }
    public bool IsStunned { get; set; }
    public bool IsRooted { get; set; }
    public bool IsRotationLocked { get; set; }
    public bool IsDashing { get; set; }
    public bool IsJumping { get; set; }
    public bool IsMoving { get; set; }
    public bool IsStanding { get; set; }
    public bool IsAttackLocked { get; set; }

    protected override void OnCreated()
    {
        Agent = Find<NavAgent>();
        View ??= Root.Object.FindInChildren<CharacterViewBase>(includeInactive: true);
        if (CombatUnit is not null)
            return;
        CombatUnit = new CombatUnit();
        CombatUnit.AddStat("MovementSpeed", MovementSpeed * 100f);
    }

    protected override void OnFrameUpdate()
    {
        // A pause holds back stun handling as well as pulls, so a stun that ends meanwhile is
        // noticed here only afterwards.
        if (!IsPaused)
            Motor.ApplyExternalForceOnAgent();
    }

    /// <summary>
    /// Uses the field, as the property would create a motor just to cancel nothing.
    /// </summary>
    protected override void OnDeactivated() => _motor?.KillDash();

    /// <summary>Gives it stats and a motion driver from elsewhere instead of its own.</summary>
    public void Bind(CombatUnit? stats, ICharacterMotionDriver? motionDriver)
    {
        // Null stats given after creation stay null, and the motor then has no speed; a null
        // driver is replaced when MotionDriver is next read.
        CombatUnit = stats;
        _driver = motionDriver;
    }

    public void NotifyMoving() => Moving.Invoke();
    public void NotifyStanding() => Standing.Invoke();
    public void NotifyWarped() => Warped.Invoke();
    public void SetWalkSmokeActive(bool active) { }

    protected virtual CharacterActorMotor CreateMotor() => new(this);
}
