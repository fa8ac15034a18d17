using QV.Bullets;
using QV.NormalizedTimeEvents;
using QV.StylizedAnimation;
using Velmoor.Engine.Collisions;
using Velmoor.Game.Actors.Templates;
using Velmoor.Game.Attacks;
using Velmoor.Game.Attacks.Actions;
using Velmoor.Game.Attacks.Launchers;
using Velmoor.Game.Attacks.Looks;
using Velmoor.Game.Attacks.Telegraphs;

namespace Velmoor.Game.Actors.Foes;

/// <summary>Puts one action of a foe together from states, attacks, launchers and warnings: each kind is built here, once.</summary>
internal sealed class FoeActionBuilder(Figure figure, Enemy foe, string name, FoeAction action)
{
    /// <summary>Attacks find a hero by the edge of the hurt box, so they are this much smaller than their warnings.</summary>
    private const float HeroRadius = 0.4f;

    private const float ShotHeight = 0.9f;
    private const float ShotSpeed = 11f;
    private const float TongueSpeed = 24f;
    private const float DashSpeed = 15f;
    private const float FieldCreep = 0.1f; // a warning that kept up with the hero could not be left
    private const float BossShake = 0.12f;
    private const float SongCueRadius = 1.8f;

    private readonly SceneObject _root = figure.Actions.Object.AddChild(name);

    private string AttackKey => $"{foe.SourceKey}_{name}";
    private bool Pulls => action.Kind == FoeActionKind.Pull;
    private float Ahead => action.Kind == FoeActionKind.Jump ? figure.Agent.Radius + HeroRadius : action.Ahead;
    private LookFamily HitLook => Pulls ? LookFamily.Whirl : action.Ahead > 0f ? LookFamily.SlashArc : LookFamily.ShockRing;
    private float Shake => foe is Boss ? BossShake : 0f;

    /// <summary>A ring over all of a song's reach would look like a blow, and hide the warnings.</summary>
    private float CueRadius => action.Kind == FoeActionKind.Song ? SongCueRadius : action.Radius;

    public void Build()
    {
        Action build = action.Kind switch
        {
            FoeActionKind.Hit => BuildHit,
            FoeActionKind.Pull when action.Length == 0f => BuildHit,
            FoeActionKind.Shot or FoeActionKind.Pull => BuildShot,
            FoeActionKind.Lob => BuildLob,
            FoeActionKind.Field => BuildField,
            FoeActionKind.Dash => BuildDash,
            FoeActionKind.Jump => BuildJump,
            FoeActionKind.Call => BuildCall,
            FoeActionKind.Song => BuildSong,
            FoeActionKind.Show => BuildShow,
        };
        build();
    }

    private void BuildHit() => _root.Add(new StylizedAnimationState_MeleeAttack
    {
        AiActionId = name,
        AnimationData = ActionTiming.WindUp(name, action),
        Attack = AddBlow(HitLook, action.Radius < 1.5f ? "swings/Light" : "swings/Heavy"),
        AttackIndicator = DynamicAttackIndicataor_Sphere.Add(_root, action.Radius),
    });

    private void BuildJump() => _root.Add(new StylizedAnimationState_JumpAttack
    {
        AiActionId = name,
        AnimationData = ActionTiming.Unslowed(name, actionPoint: 1f) with { Warning = action.Warning },
        HoldState = AddState(_root.AddChild("Hold"), ActionTiming.Unslowed(name + "Hold", turns: false)),
        LandingState = AddState(_root.AddChild("Landing"), ActionTiming.Landing(name + "Landing")),
        JumpVisualRoot = figure.Root,
        JumpHeight = 1f + action.Radius * 0.7f,
        StandOff = Ahead,
        ChaseTarget = false,
        ChaseSpeed = ActionTiming.JumpSpeed(action),
        Attack = AddBlow(LookFamily.ShockRing, "hits/Stone"),
        AttackIndicator = DynamicAttackIndicataor_Sphere.Add(_root, action.Radius),
    });

    private void BuildDash()
    {
        var hitBox = _root.AddChild("HitBox");
        hitBox.Add(new SphereCollider { Radius = action.Radius - HeroRadius, Center = Vector3.UnitY * ShotHeight, IsTrigger = true });
        hitBox.Active = false;
        Arm(hitBox.Add<AttackOnOverlapBegin>());
        var seconds = action.Length / DashSpeed;
        _root.Add(new StylizedAnimationState_DashAttack
        {
            AiActionId = name,
            Animation = AddState(_root, ActionTiming.WindUp(name, action, holdSeconds: seconds)),
            AnimationEventBindings = [AnimationEventBinding.At(AnimationEventType.ActionPoint, AddCue("swings/Dash", LookFamily.ShockRing).Play)],
            AttackIndicator = DynamicAttackIndicataor_Line.Add(_root, 2f * action.Radius),
            AttackIndicatorFillDuration = action.Warning,
            DashHitBox = hitBox,
            DashDistance = action.Length,
            DashDuration = seconds,
            KeepsSpeed = true, // or at a wall it would go on hitting where its warning is gone
            CanBeInterruptedByDamage = false, // the hero strikes all the time
        });
    }

    private void BuildShot()
    {
        var shot = Plan(FlightKind.Shot, action.Prop.Length > 0 ? LookFamily.Thrown : LookFamily.Bolt) with
        {
            Range = action.Length,
            ShowsWay = true,
            Speed = Pulls ? TongueSpeed : ShotSpeed,
            Pierces = foe is Boss && !Pulls, // the hero stands close to a boss, where a shot that stopped at him would never be seen
        };
        var state = AddLauncher(new BulletLauncherScatter(), shot, Volley(KivBulletAimMode.FirepointForward), "swings/Throw");
        state.FirePoint = _root.AddChild("FirePoint").Transform;
        state.FirePoint.LocalPosition = Vector3.UnitY * ShotHeight;
        state.LockLaunchDirection = true;
        state.LinePreviewLength = action.Length;
        state.LineAttackIndicator = DynamicAttackIndicataor_Line.Add(_root, 2f * action.Radius);
        if (action.Count > 1)
        {
            state.LineAttackIndicator.SpreadOver(action.Count, action.Arc);
            _root.Add(new OneHitAWave { Launcher = state.Launcher });
        }
    }

    private void BuildLob()
    {
        var lob = Plan(FlightKind.Lob, action.Prop.Length > 0 ? LookFamily.Thrown : LookFamily.Bolt) with { Seconds = action.Warning };
        var state = AddLauncher(new BulletLauncherProjectile(), lob, Volley(KivBulletAimMode.OwnerTarget), "swings/Throw");
        state.Launcher.Transform.LocalPosition = Vector3.UnitY * figure.Height;
    }

    private void BuildField()
    {
        var field = Plan(FlightKind.Field, LookFamily.Puddle) with { Seconds = action.Lasts };
        var layout = Volley(KivBulletAimMode.OwnerTarget) with { FirePointType = SpawnPointType.Target };
        var state = AddLauncher(new BulletLauncherProjectile { SpreadTargetPositionsByArc = true }, field, layout, "casts/Poison");
        state.AttackIndicator = DynamicAttackIndicataor_Sphere.Add(_root, action.Radius);
        state.AttackIndicatorFollowSpeed = FieldCreep;
        if (action.Count > 1)
            _root.Add(new OneHitAWave { Launcher = state.Launcher });
    }

    private void BuildCall()
    {
        var call = _root.Add(new SkillController_CallEnemy
        {
            AiActionId = name,
            Animation = AddState(_root, ActionTiming.WindUp(name, action)),
            EnemyEntries = [new(action.Calls)],
            SpawnCount = action.Count,
            OwnerIsDamageImmuneWhileCalledEnemiesAlive = false, // the hero picks his own targets, and would waste his blows
            Offset = Vector3.UnitZ * figure.Agent.Radius,
            PositionErrorRadius = 3.5f,
        });
        call.OnEnemyCalled.Wire(AddCue("casts/Summon", LookFamily.Summoning).PlayAt);
    }

    private void BuildSong() => _root.Add(new Song
    {
        AiActionId = name,
        Animation = AddState(_root, ActionTiming.WindUp(name, action)),
        AnimationEventBindings = [AnimationEventBinding.At(AnimationEventType.ActionPoint, AddCue("casts/Heal", LookFamily.Summoning).Play)],
        Radius = action.Radius,
        HealShare = action.Heals,
        BuffKey = action.Status,
    });

    private void BuildShow()
    {
        var cue = AddCue("swings/Heavy", LookFamily.Summoning, 2f * Shake);
        cue.PulsesCamera = foe is Boss;
        var show = _root.Add(new StylizedAnimationEffectListener
        {
            AiActionId = name,
            Animation = AddState(_root, ActionTiming.Unslowed(name)),
            AnimationEventBindings = [AnimationEventBinding.At(AnimationEventType.ActionPoint, cue.Play)],
        });
        if (action.Becomes.Length == 0)
            return;

        var look = _root.Add(new ChangeOfLook { Body = figure.Model, FirstRecipe = figure.Model.Recipe, Recipe = action.Becomes });
        show.AnimationEventBindings.Add(AnimationEventBinding.At(AnimationEventType.ActionPoint, look.Change));
        show.AnimationEventBindings.Add(AnimationEventBinding.At(AnimationEventType.EndPoint, look.Change)); // a freeze may cut the show short
    }

    private static StylizedAnimationState_CharacterActorBase AddState(SceneObject holder, StylizedAnimationInfo timing) =>
        holder.Add(new StylizedAnimationState_CharacterActorBase { AnimationData = timing });

    private ActionCue AddCue(string sound, LookFamily? look = null, float shake = 0f) => _root.Add(new ActionCue
    {
        Sound = action.Sound ?? sound,
        Look = look is { } usual ? new AttackLook(action.Look ?? usual, action.Colour, CueRadius) : null,
        Ahead = Ahead,
        Shake = shake,
    });

    private AttackAOE AddBlow(LookFamily look, string sound)
    {
        var blow = _root.Add(new AttackAOE { SphereRadius = action.Radius - HeroRadius, Offset = Vector3.UnitZ * Ahead });
        blow.AttackInitEvents.Wire(AddCue(sound, look, Shake).Play);
        Arm(blow);
        return blow;
    }

    private void Arm(Attack attack)
    {
        (attack.SourceKey, attack.AttackMultiplier) = (AttackKey, action.Strength);
        attack.AddAftereffects(action.Status, Pulls);
    }

    private ProjectilePlan Plan(FlightKind flight, LookFamily look) =>
        new(flight, AttackKey, new AttackLook(action.Look ?? look, action.Colour, action.Size, action.Prop))
        {
            Radius = action.Radius,
            Margin = HeroRadius,
            Multiplier = action.Strength,
            Status = action.Status,
            Pulls = Pulls,
        };

    private BulletLauncherData Volley(KivBulletAimMode aim) => new()
    {
        AimMode = aim,
        UseAuthoredPatternForEnemies = true,
        LaunchCount = action.Waves,
        LaunchInterval = ActionTiming.SecondsBetweenWaves,
        FireInterval = 0f,
        BasicPattern = new()
        {
            Kind = BulletLaunchPattern.Fan,
            Count = action.Count,
            MinArc = 90f - action.Arc / 2f,
            MaxArc = 90f + action.Arc / 2f,
        },
    };

    private StylizedAnimationState_BulletLauncher AddLauncher(
        BulletLauncher launcher, ProjectilePlan plan, BulletLauncherData layout, string sound)
    {
        _root.AddChild("Launcher", launcher);
        (launcher.BulletTemplate, launcher.BulletLauncherData) = (plan.Template, layout);
        launcher.LaunchVisuals.Wire(AddCue(sound).Play);
        _root.Add(new NormalizedTimeEventHandler_ExecuteAction { Action = launcher, NormalizedTime = ActionTiming.Strike });
        return _root.Add(new StylizedAnimationState_BulletLauncher
        {
            AiActionId = name,
            AnimationData = ActionTiming.WindUp(name, action, holdSeconds: (action.Waves - 1) * ActionTiming.SecondsBetweenWaves),
            Launcher = launcher,
        });
    }
}
