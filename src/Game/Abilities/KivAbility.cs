using QV.Abilities;
using QV.Buffs;
using Velmoor.Game.Abilities.Calls;
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks;
using Velmoor.Game.Gear;

namespace Velmoor.Game.Abilities;

/// <summary>One row of calls at work for one actor: when a trigger fires and all conditions hold, its effects run in order.</summary>
public sealed class KivAbility : IDisposable
{
    private readonly AbilityPlan _plan;
    private readonly AbilityRuntime<AbilityContext> _runtime;
    private readonly TriggerListener _listener;
    private AbilityContext? _spareContext;
    private GameActor _sourceActor;
    private AffixSave? _sourceSave;

    public QvAbilityData Data => _plan.Data;
    public GameActor Owner { get; }
    public bool IsDisposed { get; private set; }

    /// <param name="endAbility">Takes it off its owner, when it ends itself.</param>
    public KivAbility(QvAbilityData data, GameActor owner, GameActor? sourceActor, AffixSave? save, Action? endAbility = null)
        : this(new AbilityPlan(data, owner) { EndGrant = endAbility }, sourceActor, save)
    {
    }

    private KivAbility(AbilityPlan plan, GameActor? sourceActor, AffixSave? save)
    {
        _plan = plan.Read();
        Owner = plan.Owner!;
        _sourceActor = sourceActor.OrNull() ?? Owner;
        _sourceSave = save;
        if (plan.BoundBuff is null) // a buff tells of itself
            plan.Effects.Insert(0, new ExecutionNotice(plan.Effects.Count > 0 && plan.Effects.TrueForAll(effect => effect.IsStateful)));
        _runtime = new AbilityRuntime<AbilityContext>(Owner, [new AbilityContext.Verdict()], plan.Effects);
        _listener = new TriggerListener(OnAttack, (attacker, defender) => Execute(null, attacker, defender), () => Execute(), _ => Execute());
        Begin();
    }

    /// <summary>Throws for a call that nobody understands, and for wrong arguments.</summary>
    public static void ValidateDefinition(QvAbilityData row) => new AbilityPlan(row, owner: null).Read();

    /// <summary>Throws unless the row can say how a buff lives and ends.</summary>
    public static void ValidateBuffAbilityDefinition(QvAbilityData row)
    {
        var effects = row.GetEffectCalls();
        Require(Rows.KivAbilityData.BuffScopeKey(row) is not null, "Buff lifetime rule requires WhileBuffActive.");
        Require(effects.Count > 0, "Bound Buff ability requires an effect.");
        for (var i = 0; i < effects.Count; i++)
        {
            var name = effects[i].Name;
            Require(name is "EndBuff" or "AddBuffStack" or "ConsumeBuffHit" or "ApplyStatus", "Unsupported bound Buff effect: " + name);
            Require(name is not ("EndBuff" or "ConsumeBuffHit") || i == effects.Count - 1, "A terminating Buff effect must be last.");
        }

        Require(row.GetTriggerCalls().Count > 0, "Buff end ability requires a trigger.");
        Require(
            row.GetTriggerCalls().All(call => QvAbilityData.NormalizeTriggerName(call.Name) != "OnAbilityInit"),
            "Buff end ability cannot run before its Buff is registered.");

        static void Require(bool condition, string fault)
        {
            if (!condition)
                throw new ArgumentException(fault);
        }
    }

    /// <summary>Runs a row for as long as a buff lasts.</summary>
    /// <param name="addStack">Adds a stack to the buff, if it is a window.</param>
    public static KivAbility BindBuffAbility(QvAbilityData data, Buff buff, Action? addStack, int stackCapacity)
    {
        var receiver = buff.Receiver as GameActor ?? throw new ArgumentException("Buff requires a KIV receiver.");
        ValidateBuffAbilityDefinition(data);
        var plan = new AbilityPlan(data, receiver) { BoundBuff = buff, AddBoundStack = addStack, BoundStackCapacity = stackCapacity };
        return new KivAbility(plan, buff.SourceActor as GameActor, (buff.RootBuffData as Rows.KivBuffData)?.GrantSave);
    }

    public void Tick()
    {
        if (IsDisposed || !Owner.Exists())
            return;
        if (Owner.IsTimeStopped)
            ResetMovementProgress();
        else if (_plan.OnUpdate)
            Execute();
    }

    public void RepeatInitialization()
    {
        if (_plan.OnInit)
            Execute(isRepeat: true);
    }

    /// <summary>For while time stands still. A pause of the owner costs the way so far, but each hit stops time for a moment.</summary>
    public void ResetMovementProgress()
    {
        foreach (var odometer in _plan.Odometers)
        {
            if (Owner.isPaused)
                odometer.Reset(Owner);
            else
                odometer.Skip(Owner);
        }
    }

    /// <summary>Somebody else grants it now. Buffs that it holds follow.</summary>
    public void RebindSource(GameActor? source, AffixSave? save)
    {
        source = source.OrNull() ?? Owner;
        if (source == _sourceActor && save == _sourceSave)
            return;

        (_sourceActor, _sourceSave) = (source, save);
        foreach (var effect in _plan.Effects)
            effect.Rebind(source, save);
    }

    public void Dispose()
    {
        if (IsDisposed)
            return;

        IsDisposed = true;
        _listener.StopListening();
        _runtime.Cleanup();
    }

    private void Begin()
    {
        try
        {
            ResetMovementProgress();
            foreach (var trigger in _plan.Triggers)
                _listener.Listen(Owner, trigger);
            foreach (var effect in _plan.Effects)
                effect.Bind(Owner);
            if (_plan.OnInit)
                Execute();
        }
        catch
        {
            Dispose();
            throw;
        }
    }

    private void OnAttack(AttackMessage? message)
    {
        if (message?.attackData is { CanProcAbility: true })
            Execute(message);
    }

    private void Execute(AttackMessage? message = null, GameActor? attacker = null, GameActor? defender = null, bool isRepeat = false)
    {
        if (IsDisposed || !Owner.Exists() || _plan.Cooldown is { IsCooling: true } || !AbilityChain.TryEnter(Data.Key))
            return;

        try
        {
            ExecuteOnce(message, attacker, defender, isRepeat);
        }
        finally
        {
            AbilityChain.Leave();
        }
    }

    private void ExecuteOnce(AttackMessage? message, GameActor? attacker, GameActor? defender, bool isRepeat)
    {
        var context = _spareContext ?? new AbilityContext(this);
        _spareContext = null; // an effect may bring us back here, and that execution needs one of its own
        context.Begin(_sourceActor, _sourceSave, message, attacker, defender, isRepeat);
        context.ConditionsHold = _plan.ConditionsHold(context);
        if (context.ConditionsHold)
            _plan.Cooldown?.Start();
        _runtime.UpdateStatefulEffects(context);
        _runtime.Execute(context);
        _spareContext = context;
    }
}
