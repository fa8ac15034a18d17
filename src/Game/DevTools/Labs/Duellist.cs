/*
 * Joins a body, its swing, a buff container and floating words into an actor that can strike and
 * be struck. Attack stores a callback and starts the swing, and the swing's action point runs it.
 * In a duel the callback calls Hit, which enters the attack pipeline, and the rules there answer
 * through ApplyEffectDamage, Flinch, Show and Say. Buffs advance each frame and, with the stun
 * flag, settle whether the actor can act.
 */
using QV.Attacks;
using QV.Buffs;
using QV.BuffViews;
using QV.CharacterViews;
using QV.GameActors;
using QV.NormalizedTimeEvents;
using QV.StylizedAnimation;
using Velmoor.Engine.Animation;
using Velmoor.Engine.Drawing.Models;
using Velmoor.Engine.Tweens;
using Velmoor.Game.Actors;

namespace Velmoor.Game.DevTools.Labs;

/// <summary>Somebody of the cast who fights by the framework's rules and never falls.</summary>
public sealed class Duellist : GameActorBase, IBuffViewOwner, IStylizedAnimationActor
{
    private static readonly DuelRules Rules = new();

    private Duellist? _target;
    private Action? _strike;
    /// <summary>
    /// Set and cleared through SetToStun and ClearStun, whereas freezing is read straight from the
    /// buffs.
    /// </summary>
    private bool _isStunned;

    public event Action? OnAboutToAttack;
    public event Action? OnAboutToAttackCleared;
    public event Action<Buff>? OnBuffAdded { add => Buffs.OnBuffAdded += value; remove => Buffs.OnBuffAdded -= value; }
    public event Action<Buff>? OnBuffRemoved { add => Buffs.OnBuffRemoved += value; remove => Buffs.OnBuffRemoved -= value; }
    /// <summary>
    /// The interface asks for this event, but it is not raised here, so handlers are not kept.
    /// </summary>
    event Action<bool>? IBuffViewOwner.OnVisibilityChanged { add { } remove { } }

    public required CharacterViewBase View { get; init; }
    public required StylizedAnimationState Swing { get; init; }
    public required Words Words { get; init; }

    public BuffContainer Buffs { get; }
    public IReadOnlyList<Buff> ActiveBuffs => Buffs.ActiveBuffs;
    public EventList OnGameActorInitialize { get; } = new();
    public EventList OnTakeDamage { get; } = new();
    public EventList OnDestroyed { get; } = new();

    public override CombatUnit? CombatUnit { get; protected set; } = new();
    public override bool IsDead { get; protected set; }
    public override GameActorBase? RuntimeOwner => null;

    public Animator? AnimationAnimator => View.Animator;
    public IAnimationSpeedTarget AnimationPresentation => View;
    public Transform ActorTransform => Transform;
    public Transform? TargetTransform => _target.OrNull()?.Transform;

    /// <summary>Neither frozen nor stunned.</summary>
    public bool CanAct => !_isStunned && !Buffs.HasBuff("Freeze");

    public Duellist()
    {
        // Keys are looked up in Statuses, so a buff needs a row there to have any data.
        Buffs = new BuffContainer(this, Statuses.Find);
        Buffs.OnBuffAdded += _ => HoldStillWhileFrozen();
        Buffs.OnBuffRemoved += _ => HoldStillWhileFrozen();
    }

    /// <summary>A body with its weapons, and all that makes it fight.</summary>
    public static Duellist Add(SceneObject parent, Words words, string person, params string[] gear)
    {
        var root = parent.AddChild(person);
        // The model, view and swing sit on a child, so a sidestep or a punch of scale moves the
        // look while the root keeps its place.
        var look = root.AddChild("Look");
        People.AddBody(look, person);
        look.Get<Model>().Worn = gear;
        var duellist = new Duellist
        {
            View = look.Add(new LabCharacterView()),
            Swing = look.Add(new StylizedAnimationState { AnimationData = new StylizedAnimationInfo { AnticipationDuration = 0.3f, FollowThroughDuration = 0.15f } }),
            Words = words,
        };
        // The constructor has already made Buffs, so the buff events can be subscribed to before
        // the duellist is added to the scene.
        look.Add(new BuffEffectView { AttackColorWarningTweenDuration = 0.3f }).Initialize(duellist);
        return root.Add(duellist);
    }

    protected override void OnStarted()
    {
        Initialize(level: 1);
        Swing.BindActor(this);
        // The warning goes up when the wind-up begins and is taken down in Strike, at the action
        // point.
        Swing.SetEventAction(AnimationEventType.AnticipationEnter, () => OnAboutToAttack?.Invoke());
        Swing.SetEventAction(AnimationEventType.ActionPoint, Strike);
    }

    protected override void OnFrameUpdate() => Buffs.Tick(Time.Delta);

    public override void Initialize(int level)
    {
        CombatUnit!.GetStatByTag("Attack").SetBaseValue(24f + level);
        CombatUnit.GetStatByTag("DamageBoostFire").SetBaseValue(10f);
        OnGameActorInitialize.Invoke();
    }

    /// <param name="strike">What happens when the blow lands.</param>
    public void Attack(Duellist target, Action strike)
    {
        // Kept until the action point. Another Attack before then replaces both, and the first
        // blow does not land.
        _target = target;
        _strike = strike;
        Swing.Play();
    }

    /// <summary>
    /// Resolves at once, without a swing; timing it is up to the caller.
    /// </summary>
    public void Hit(Duellist target, Lesson lesson) => AttackPipeline.Resolve(new Blow(this, target, lesson), Rules);

    public override int GetMaxHealth() => 500;

    public override void SetToStun()
    {
        _isStunned = true;
        AnimationAnimator!.CrossFadeInSeconds("Stun", 0.1f);
    }

    public override void ClearStun()
    {
        _isStunned = false;
        AnimationAnimator!.CrossFadeInSeconds(AnimatorController.DefaultState, 0.2f);
    }

    /// <summary>
    /// Flashes, tells the listeners and shows the number, but subtracts no health, which is why a
    /// duellist does not fall.
    /// </summary>
    public override void ApplyEffectDamage(int amount, GameActorBase? sourceActor, object effect)
    {
        View.PlayDamageFlash();
        OnTakeDamage.Invoke();
        // Damage from a buff takes the status colour of its row. Alpha is forced to 255, so a
        // translucent tint still gives a solid number.
        Say($"{amount}", effect is Buff { RootBuffData: { } row } && row.TryGetStatusEffectColor(out var color) ? color with { A = 255 } : Color.White);
    }

    public void Flinch()
    {
        Show("HitFX");
        View.Transform.PunchScale(new Vector3(0.12f, -0.16f, 0.12f), 0.25f, swings: 8);
        // Someone frozen or stunned keeps his pose; the flinch would otherwise replace the stun
        // animation.
        if (CanAct)
            AnimationAnimator!.CrossFadeInSeconds("TakeDamage", 0.05f);
    }

    /// <summary>
    /// Half a sine wave: 0 at the start, 0.8 to the side at the middle and 0 again after 0.45
    /// seconds, so the look ends where it began.
    /// </summary>
    public void StepAside() =>
        Tween.Value(0f, 1f, 0.45f, share => View.Transform.LocalPosition = Vector3.UnitX * (0.8f * MathF.Sin(share * MathF.PI))).On(View);

    public void Show(string effect)
    {
        var pool = QV.Pooling.PoolingSystem.Instance!;
        var shown = pool.GetObjectFromPoolAtPosition(Template.Named(effect), childOfPoolingSystem: true, Transform.PointToWorld(new Vector3(0f, 0.8f, 0.3f)), Quaternion.Identity);
        // Goes back to the pool after 1.2 seconds, with the same childOfPoolingSystem value it was
        // taken with.
        pool.ReturnObjectToPool(shown, 1.2f, childOfPoolingSystem: true);
    }

    /// <summary>
    /// The random sideways shift keeps words said together from covering each other; higher lifts
    /// one line above another, as a status name above its damage.
    /// </summary>
    public void Say(string text, Color color, float higher = 0f) =>
        Words.Say(Transform.Position + new Vector3(Dice.Range(-0.3f, 0.3f), View.Get<Model>().Plan.Height + 0.2f + higher, 0f), text, color);

    public void LookDirection(Vector3 direction, float speed) =>
        Transform.Rotation = Angle.Toward(Transform.Rotation, Angle.Look(direction), speed * Time.Delta);

    private void Strike()
    {
        // Cleared first, so the warning is gone before the blow's own effects begin.
        OnAboutToAttackCleared?.Invoke();
        _strike?.Invoke();
    }

    /// <summary>
    /// Called on any buff change and worked out afresh from the container, so it does not matter
    /// which buff came or went.
    /// </summary>
    private void HoldStillWhileFrozen() => View.SetAbsoluteAnimationSpeed(Buffs.HasBuff("Freeze") ? 0f : 1f);
}
