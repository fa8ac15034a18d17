/*
 * Turns the effect calls of a row into work that an ability plan can run. A handler first reads
 * and checks its arguments, while the plan is read, and then adds an effect through plan.Do or
 * plan.Effects. That effect finds its actors and resolves its amounts from the context of the
 * execution at hand, so nothing about a target is kept between executions. EndBuff, AddBuffStack
 * and ConsumeBuffHit also need the buff or the stack action that KivAbility.BindBuffAbility puts
 * on the plan before reading it.
 */
using QV.Abilities;
using Velmoor.Game.Actors;

namespace Velmoor.Game.Abilities.Calls;

/// <summary>What may stand in the column "Effects". An effect whose target is missing does nothing.</summary>
internal static class EffectCalls
{
    /// <summary>
    /// Built once and shared by all plans; what belongs to a single row lives in the closures that
    /// its handlers create.
    /// </summary>
    public static readonly AbilityBindingRegistry<AbilityPlan> Registry = Build();

    private static AbilityBindingRegistry<AbilityPlan> Build()
    {
        var registry = new AbilityBindingRegistry<AbilityPlan>();
        registry.Register("Spellweaver", (plan, call) => plan.Effects.Add(new SpellweaverGrant(call)));
        registry.Register("ApplyStatus", ApplyStatus);
        registry.Register("ReduceCooldown", ReduceCooldown);
        registry.Register("AOEDamageByPercent", AOEDamageByPercent);
        registry.Register("SpreadStatus", SpreadStatus);
        registry.Register("SpawnBullet", SpawnBullet);
        registry.Register("GrantBuff", (plan, call) => GrantBuff(plan, call, onEnter: false));
        registry.Register("GrantBuffOnEnter", (plan, call) => GrantBuff(plan, call, onEnter: true));
        registry.Register("GrantBuffForAttack", GrantBuffForAttack);
        registry.Register("RemoveBuff", RemoveBuff);
        registry.Register("EndBuff", EndBuff);
        registry.Register("EndAbility", EndAbility);
        registry.Register("AddBuffStack", AddBuffStack);
        registry.Register("ConsumeBuffHit", ConsumeBuffHit);
        registry.Register("ApplyBuffWhile", ApplyBuffWhile);
        registry.Register("Heal", Heal);
        registry.Register("Revive", Revive);
        registry.Register("RestoreHealthByRatio", RestoreHealthByRatio);
        return registry;
    }

    /// <summary>A share of the whole health, rounded to the nearest point; a half goes to the even one.</summary>
    public static void HealByPercent(CharacterActor character, float percent) =>
        character.Heal((int)MathF.Round(percent * character.GetMaxHealth() / 100f));

    private static void ApplyStatus(AbilityPlan plan, AbilityCall call)
    {
        var (find, status) = (call.BuffTarget(), call.Status(0));
        // With no target, the null check skips the whole call, so the second lookup runs only
        // after the first has found somebody.
        plan.Do(context => find(context)?.ApplyStatusEffect(status, context.Owner, find(context), context.Attack));
    }

    private static void ReduceCooldown(AbilityPlan plan, AbilityCall call)
    {
        // Takes at most one argument, the target; a target that is not a hero is passed over.
        var find = call.Args(0, 1).Target(0);
        plan.Do(context => (find(context) as HeroBase)?.ReduceSkillCooldown());
    }

    private static void AOEDamageByPercent(AbilityPlan plan, AbilityCall call)
    {
        // Takes two to four arguments: percent, radius, centre and effect. The percent stays
        // unresolved until the effect runs, because it is then worked out against the owner and
        // the current save.
        var (percent, radius, playFx) = (call.Args(2, 4).Value(0), call.PositiveNumber(1), ReadCenterAndEffect(call, 2));
        plan.Do(context => AbilityAreaEffects.DamageByPercent(
            context.Attack, AbilityValueResolver.ResolveInt(percent, context.Owner, context.Save, context.ValueKey), radius, playFx));
    }

    private static void SpreadStatus(AbilityPlan plan, AbilityCall call)
    {
        var (status, count, radius, playFx) = (call.Args(3, 5).Status(0), call.Count(1), call.PositiveNumber(2), ReadCenterAndEffect(call, 3));
        plan.Do(context => AbilityAreaEffects.SpreadStatus(context.Attack, context.Owner, status, count, radius, playFx));
    }

    /// <summary>
    /// The word at index is only checked: leaving it out, "Defender" and "Target" all mean the
    /// same. The name of the visual effect stands one place further, so index 2 reads it from
    /// argument 3, and it is looked up when the area effect supplies a point.
    /// </summary>
    private static Action<Vector3> ReadCenterAndEffect(AbilityCall call, int index)
    {
        call.Require(call.Optional(index) is null or "Defender" or "Target");
        return point => AbilityAreaEffects.PlayFx(call.Optional(index + 1), point);
    }

    private static void SpawnBullet(AbilityPlan plan, AbilityCall call)
    {
        // Only the path is required. The height falls back to 0 and the target to the defender.
        var (path, height, find) = (call.Args(1, 3).Text(0), call.Optional(1) is null ? 0f : call.Number(1), call.Target(2, "Defender"));
        plan.Do(context =>
        {
            // The template is looked up at each execution and not while the row is read, so a
            // wrong path passes validation and throws when the bullet is due.
            var template = Template.Find(path) ?? throw new InvalidOperationException("Missing ability projectile template: " + path);
            AbilityProjectileEffects.Spawn(context.Owner, find(context), template, height, context.Attack);
        });
    }

    private static void GrantBuff(AbilityPlan plan, AbilityCall call, bool onEnter)
    {
        var (find, key) = (call.BuffTarget(), call.Text(0));
        // The giver is the source actor of the context, not the owner as in ApplyStatus.
        // RebindSource can change it between executions, so it must be read anew each time.
        plan.Effects.Add(new PlainEffect(context => find(context)?.GrantBuff(key, context.SourceActor, plan.Data.Key, context.Save), onEnter));
    }

    private static void GrantBuffForAttack(AbilityPlan plan, AbilityCall call)
    {
        var (key, find, policy, scaling) = (call.Args(1, 4).Text(0), call.Target(1), call.Optional(2), call.Optional(3));
        // "PerSource" is accepted only together with "CurrentHitOnly"; "CarryAfterHit" with
        // "PerSource" is refused. Past this check any scaling text must be "PerSource", which is
        // why a null test is enough below.
        call.Require((policy, scaling) is (null or "CarryAfterHit" or "CurrentHitOnly", null) or ("CurrentHitOnly", "PerSource"));
        plan.Effects.Add(new AttackBuff(key, plan.Data.Key, find)
        {
            CarryAfterHit = policy == "CarryAfterHit",
            CurrentHitOnly = policy == "CurrentHitOnly",
            PerSource = scaling is not null,
        });
    }

    private static void RemoveBuff(AbilityPlan plan, AbilityCall call)
    {
        var (find, key) = (call.BuffTarget(), call.Text(0));
        plan.Do(context => find(context)?.RemoveBuff(key));
    }

    private static void EndBuff(AbilityPlan plan, AbilityCall call)
    {
        // Called only for its check that the row passes no arguments.
        call.Args(0);
        plan.RequireWhenBound(plan.BoundBuff is not null, "EndBuff requires a Buff lifetime binding.");
        // Removes the very instance that the plan is bound to, where RemoveBuff goes by key.
        // ValidateBuffAbilityDefinition insists that this effect comes last in a bound row.
        plan.Do(context => context.Owner.RemoveBuffInstance(plan.BoundBuff));
    }

    private static void EndAbility(AbilityPlan plan, AbilityCall call)
    {
        call.Args(0);
        plan.Do(context =>
        {
            // The using block disposes the ability after EndGrant has run, also when EndGrant is
            // null or throws. Disposing twice does no harm, so EndGrant may already have done it.
            using (context.Ability)
                plan.EndGrant?.Invoke();
        });
    }

    private static void AddBuffStack(AbilityPlan plan, AbilityCall call)
    {
        call.Args(0);
        plan.RequireWhenBound(plan.AddBoundStack is not null, "AddBuffStack requires a bound Buff stack group.");
        plan.Do(_ => plan.AddBoundStack!());
    }

    /// <summary>The buff counts its hits as stacks, and ends with the last.</summary>
    private static void ConsumeBuffHit(AbilityPlan plan, AbilityCall call)
    {
        var hits = call.Args(1).Count(0);
        plan.RequireWhenBound(plan.AddBoundStack is not null, "ConsumeBuffHit requires a bound Buff stack group.");
        // The last hit removes the buff instead of adding a stack, so 3 hits need room for only 2
        // stacks. A row that is merely validated has no owner and no bound capacity, so the check
        // is left out there.
        if (plan.Owner is not null && plan.BoundStackCapacity < hits - 1)
            throw new ArgumentException("ConsumeBuffHit exceeds the bound progress capacity.");

        plan.Do(context =>
        {
            // With 3 hits and a buff at 0 stacks, the first two hits raise it to 1 and 2, and the
            // third finds 2 < 2 false and ends it. With 1 hit, the first one ends it.
            if (plan.BoundBuff!.CurrentStacks < hits - 1)
                plan.AddBoundStack!();
            else
                context.Owner.RemoveBuffInstance(plan.BoundBuff);
        });
    }

    private static void ApplyBuffWhile(AbilityPlan plan, AbilityCall call)
    {
        // The target found here is dropped, because MaintainedBuff puts its buff on the owner;
        // that is why any other target is refused below.
        call.BuffTarget();
        if (call.Optional(1) is not (null or "Owner" or "Self"))
            throw new ArgumentException("ApplyBuffWhile requires an owner target.");
        plan.Effects.Add(new MaintainedBuff(call.Text(0), plan.Data.Key));
    }

    private static void Heal(AbilityPlan plan, AbilityCall call)
    {
        var (find, amount) = (call.BuffTarget(), call.Value(0));
        plan.Do(context =>
        {
            // The amount is resolved against the character being healed, not against the owner of
            // the ability.
            if (find(context) is CharacterActor character)
                character.Heal(AbilityValueResolver.ResolveInt(amount, character, context.Save, context.ValueKey));
        });
    }

    private static void Revive(AbilityPlan plan, AbilityCall call)
    {
        var (find, percent) = (call.BuffTarget(), call.Count(0, most: 100));
        plan.Do(context => find(context)?.Revive(percent));
    }

    private static void RestoreHealthByRatio(AbilityPlan plan, AbilityCall call)
    {
        // The value is a percentage, not a fraction: 25 on a maximum health of 250 gives 62.5,
        // which rounds to the even 62, while 35 gives 87.5 and so 88.
        var (find, percent) = (call.BuffTarget(), call.Value(0));
        plan.Do(context =>
        {
            if (find(context) is CharacterActor character)
                HealByPercent(character, AbilityValueResolver.ResolveNumber(percent, character, context.Save, context.ValueKey));
        });
    }
}
