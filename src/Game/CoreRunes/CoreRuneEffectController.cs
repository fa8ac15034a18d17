/*
 * Links a worn core to the fight. Initialize builds an ActiveCore with its rules, progress, buffs
 * and summons, and events then arrive through the static Notify methods, which find the hero's
 * controller along the chain of owners, or through the Handle methods. They come together in
 * Notify, which matches the rules, advances their counters and builds a CoreEffects for each rule
 * that fires. That effect runs at once, except after a kill, when it goes to the kill chain. While
 * _core is null, Notify does nothing.
 */
using Velmoor.Game.Abilities;
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks;
using Velmoor.Game.CoreRunes.Catalog;
using Velmoor.Game.CoreRunes.Effects;
using Velmoor.Game.Gear;
using Velmoor.Game.Heroes;
using static Velmoor.Game.CoreRunes.Effects.CoreRuneRuntimeTrigger;

namespace Velmoor.Game.CoreRunes;

/// <summary>Brings the core of a worn rune to life: it hears what happens in the fight, counts by the core's rules and fires its effect.</summary>
public sealed class CoreRuneEffectController : Component
{
    private const int MostOwnersAbove = 3;

    private readonly KillChain _kills = new();
    private ActiveCore? _core;
    /// <summary>
    /// The frame of the wearer's last reported skill; -1 stands for none yet.
    /// </summary>
    private int _castFrame = -1;

    [field: ThreadStatic]
    public static event Action<CoreRuneTemporaryBuffSignal>? TemporaryBuffChanged;

    /// <summary>Before the effect runs.</summary>
    public event Action<CoreRuneEffectSignal>? EffectTriggered;

    public event Action<GameActor, int>? IgniteStackChanged;
    public event Action<GameActor?, CoreRuneEffectSignal>? CombustionRequested;

    public bool IsInitialized => _core is not null;
    public CharacterActor? OwnerActor => _core?.Wearer;

    /// <summary>As the catalog spells it.</summary>
    public string? ActiveCoreKey => _core?.Rules[0].CoreKey;

    public int RolledValue => _core?.Magnitude ?? 0;

    protected override void OnFrameUpdate()
    {
        // Buffs are checked in each frame, but the kill chain moves on only when game time does,
        // so a paused game does not advance it.
        _core?.Buffs.EndExpired();
        if (Time.Delta > 0f)
            _kills.BeginFrame();
    }

    protected override void OnDeactivated()
    {
        // _core stays, so the rune is still initialized when the component is activated again;
        // only teardown or Clear drops it.
        _kills.Clear();
        _core?.Buffs.EndAll();
    }

    protected override void OnTeardown() => Clear();

    public static bool HasRuntimeRule(string? coreKey) => EffectRules.Of(coreKey).Length > 0;

    /// <summary>That of the hero for whom the source acts.</summary>
    public static CoreRuneEffectController? FindForSource(GameActor? source)
    {
        // Looks at the source itself and at up to three owners above it, four actors in all. For a
        // weapon that a summon of the hero owns, the hero is found in the third round. A hero
        // without an initialized controller does not end the search.
        for (var above = 0; above <= MostOwnersAbove && source.Exists(); above++, source = source.owner)
        {
            if (source is HeroBase { CoreRune.EffectController: { IsInitialized: true } controller })
                return controller;
        }

        return null;
    }

    /// <summary>For every hit. A rune's own damage is no tick, or it would set itself off.</summary>
    public static void NotifyStatusDamage(AttackMessage hit)
    {
        if (FindForSource(hit.attacker) is not { } controller || hit.isCoreRuneProc || !hit.UsesDamageOverTimeCombatMessage())
            return;

        // The first key that is not null names the status, so a hit without attack data but with
        // the status key "Poison" is tagged "Poison".
        var statusKey = hit.attackData?.Key ?? hit.statusEffectKey ?? hit.combatMessageGroupKey;
        controller.Notify(new(StatusTick, hit.defender, hit) { Tag = statusKey });
    }

    public static void NotifySkillUsed(GameActor? caster, string? skillKey)
    {
        // The search also succeeds for a summon that casts, so the second test keeps its skills
        // from counting as the wearer's.
        if (FindForSource(caster) is not { } controller || controller.OwnerActor != caster)
            return;

        controller._castFrame = Time.Frame;
        controller.Notify(new(SkillUsed, caster?.Target) { Tag = skillKey });
    }

    public static void NotifyOwnedActorSpawned(GameActor? owner, GameActor summon) => FindForSource(owner)?.RegisterSummon(summon);

    /// <summary>With a core that has no rule it stays idle.</summary>
    public void Initialize(string? coreKey, int coreRolledValue, CharacterActor newOwner, IReadOnlyList<AffixSave> supportAffixes)
    {
        Clear();
        if (!HasRuntimeRule(coreKey))
            return;

        // WearerEvents gets this controller before _core is assigned, so an event raised during
        // the construction would be ignored. The family lookup relies on a core with rules being
        // in the catalog as well.
        _core = new ActiveCore(
            newOwner, EffectRules.Of(coreKey), CoreRuneContentCatalog.ClampRolledValue(coreKey, coreRolledValue), new RuleProgress(),
            new TemporaryBuffs(newOwner), new SummonPack(supportAffixes, HandleSummonDeath), new WearerEvents(newOwner, this),
            new RuneSparks(CoreRuneContentCatalog.FindCandidate(coreKey)!.Family));
    }

    public void Clear()
    {
        // _core is emptied last, because its parts are reached through it. With no core, a
        // repeated call only clears the kill chain again.
        _kills.Clear();
        _core?.Events.Dispose();
        _core?.Buffs.EndAll();
        _core?.Pack.ReleaseAll();
        _core = null;
    }

    public void NotifyStatusApplied(string statusKey, GameActor target, int stacks, AttackMessage? triggeringAttack) =>
        Notify(new(StatusStackChanged, target, triggeringAttack) { Tag = statusKey, StackCount = stacks });

    public void NotifyIgniteApplied(GameActor target, int stacks, AttackMessage? triggeringAttack)
    {
        // The rules run first, so listeners of IgniteStackChanged get the reported number of
        // stacks even when a rule has just consumed them all.
        NotifyStatusApplied("Ignite", target, stacks, triggeringAttack);
        IgniteStackChanged?.Invoke(target, stacks);
    }

    public void NotifySummonHit(AttackMessage hit) => Notify(new(SummonHit, hit.defender, hit));

    /// <summary>The target has lost its stacks of a status, so a core that counts them may fire again.</summary>
    public void ResetTrackedStatus(string statusKey, GameActor target) => _core?.Progress.ForgetStatus(statusKey, target);

    /// <summary>The stacks that were last reported, which may have run out since.</summary>
    public int GetTrackedStatusStacks(string statusKey, GameActor target) => _core?.Progress.StacksOf(statusKey, target) ?? 0;

    /// <summary>The events that an effect has counted since it last fired.</summary>
    /// <param name="target">Null unless the effect counts for each target.</param>
    public int GetTriggerProgress(string effectKey, GameActor? target) =>
        _core is { } core && core.Rules[0].EffectKey.Equals(effectKey, StringComparison.OrdinalIgnoreCase) ? core.Progress.CountOf(target) : 0;

    public void Notify(in CoreRuneTriggerContext context)
    {
        if (_core is not { } core)
            return;

        // Must come before the rules: one that consumes all stacks forgets this count further
        // down, and tracking it afterwards would bring it back.
        if (context is { Trigger: StatusStackChanged, Tag: { Length: > 0 } status, Target: { } bearer })
            core.Progress.TrackStatus(status, bearer, context.StackCount);

        // The loop keeps to the core it started with, even if an effect leads to another one being
        // set. Advance is asked only for rules that match, so other events do not move a counter.
        foreach (var rule in core.Rules)
        {
            if (!rule.Matches(context) || !core.Progress.Advance(rule, context, out var count))
                continue;

            // With 5 stacks on the target, a rule that consumes all reports 5; any other reports
            // its own fixed number.
            var stacks = rule.ConsumesAllStatusStacks ? context.StackCount : rule.ConsumedStacks;
            var cause = context with { Source = context.Source ?? core.Wearer };
            var signal = new CoreRuneEffectSignal(rule.CoreKey, rule.EffectKey, core.Magnitude, count, stacks, cause);
            EffectTriggered?.Invoke(signal);
            var effect = new CoreEffects(core.Wearer, core.Buffs, core.Pack, core.Sparks, signal);
            // The effect is built now, while its victim's position can still be read, but runs
            // later, so that a blast which kills does not set off the next blast from within
            // itself.
            if (context.Trigger == Kill)
                _kills.Add(effect);
            else
                effect.Execute();
            if (rule is { ConsumesAllStatusStacks: true, RequiredTag: { } consumed } && context.Target is { } target)
                ResetTrackedStatus(consumed, target);
            if (rule.CoreKey == CoreKeys.FireCombustion)
                CombustionRequested?.Invoke(context.Target, signal);
        }
    }

    internal static void Publish(CoreRuneTemporaryBuffSignal signal) => TemporaryBuffChanged?.Invoke(signal);

    internal void HandleAbilityUsed(Ability ability) => NotifyAbilityUsed(ability.abilityData.Key, ability);

    internal void HandleNativeAbilityUsed(string key) => NotifyAbilityUsed(key, ability: null);

    internal void HandleAttackHit(AttackMessage hit)
    {
        Notify(new(AttackHit, hit.defender, hit));
        // Read again after Notify, since an effect may have changed the core.
        if (_core is { } core && hit.attacker is { } attacker)
        {
            if (IsOwnerAttackSource(attacker))
            {
                ConsumeCounterforceOnPhysicalHit(core, attacker, hit);
                FinishOff(hit);
            }
            else if (attacker.owner == core.Wearer)
            {
                // Registered before its hit is reported, so that a summon the pack has not met
                // yet, such as one older than the rune, is counted by effects that add up the
                // pack.
                RegisterSummon(attacker);
                NotifySummonHit(hit);
            }
        }

        if (hit.defender is { IsElite: true })
            Notify(new(EliteHit, hit.defender, hit));
    }

    /// <summary>An ability that a skill grants as it is cast is the same use, not a second one.</summary>
    private void NotifyAbilityUsed(string key, Ability? ability)
    {
        // A skill reported in frame 500 and an ability used in frame 500 count once; an ability
        // used in frame 501 counts anew.
        if (_castFrame != Time.Frame)
            Notify(new(SkillUsed, OwnerActor?.Target) { Tag = key, Ability = ability });
    }

    /// <summary>The wearer's weapon and skills are actors that he owns, but no summons.</summary>
    private bool IsOwnerAttackSource(GameActor attacker) =>
        attacker == OwnerActor || (attacker is UniqueWeapon or SkillControllerBase && attacker.owner == OwnerActor);

    private void ConsumeCounterforceOnPhysicalHit(ActiveCore core, GameActor attacker, AttackMessage hit)
    {
        // The armed boost lasts for one physical hit. HandleAttackHit reports the hit to the rules
        // first, and only then is the buff ended here.
        if (ActiveCoreKey == CoreKeys.PhysicalCounterforce && hit.attackData is { } attack
            && AttackCalculation_ProjectBase.IsPhysicalDamageAttack(attacker, hit.elementalType, attack))
            core.Buffs.EndFor(core.Wearer);
    }

    /// <summary>Whom a hit leaves with less health than the execution threshold, that hit has killed.</summary>
    private static void FinishOff(AttackMessage hit)
    {
        // Cheap tests go first: a wearer without any execution threshold never gets to the full
        // check, and a target that is already dead is not killed twice.
        if (hit.attacker.CombinedStat("ExecutionThreshold") <= 0f || hit.defender is not { IsDead: false } weak || !DynamicFunctions.DoExecutionCheck(hit))
            return;

        weak.SetHealthByRatio(0);
        weak.KillGameActor(hit);
    }

    private void RegisterSummon(GameActor summon)
    {
        if (_core is { } core && summon != core.Wearer && !summon.IsDead && core.Pack.TryRegister(summon))
            Notify(new(SummonSpawned, summon) { Tag = "Summon" });
    }

    private void HandleSummonDeath(GameActor summon, AttackMessage? hit)
    {
        // The death is reported under the wearer's name, and only afterwards does the summon lose
        // its own buffs.
        Notify(new(SummonDied, summon, hit) { Source = OwnerActor, Tag = "Summon" });
        _core?.Buffs.EndFor(summon);
    }

    /// <summary>
    /// All that belongs to one worn core is replaced as a whole, so no counter, buff or summon of
    /// the last rune carries over to the next.
    /// </summary>
    private sealed record ActiveCore(
        CharacterActor Wearer, EffectRule[] Rules, int Magnitude, RuleProgress Progress, TemporaryBuffs Buffs, SummonPack Pack,
        WearerEvents Events, RuneSparks Sparks);
}
