using QV.Attacks;
using QV.GameActors;
using Velmoor.Game.Abilities;
using Velmoor.Game.Abilities.Givers;
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks.Hits;
using Velmoor.Game.Attacks.Rows;
using Velmoor.Game.Data;
using Velmoor.Game.Startup.Settings;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Attacks;

/// <summary>Turns a contact into a resolved hit. Its subclasses decide whom to hit, and when.</summary>
public class Attack : Component, IOwnerSettable
{
    private const float HitFXSeconds = 0.5f;
    private const float HitFXScaleOfHero = 0.5f; // a pack hits him several times a second: he must stay in sight

    [ThreadStatic] private static Dictionary<string, List<string>>? _multiplierTags;

    [field: ThreadStatic]
    public static event Action<HapticType>? AttackHaptic;

    public EventList AttackInitEvents { get; } = new();
    public EventList<AttackMessage> Attack_OnAttackBeforeHit { get; } = new();

    /// <summary>After a hit that landed or was blocked; not after a dodge or an evade.</summary>
    public EventList<AttackMessage> AttackHitEvents { get; } = new();

    /// <summary>The attack has struck at somebody, whatever came of it.</summary>
    public EventList OnAttackHitEvent { get; } = new();

    /// <summary>After an area attack, with its last hit.</summary>
    public EventList<AttackMessage?> AttackInfoHitEvent { get; } = new();

    /// <summary>For templates to raise and to wire; no attack raises it by itself.</summary>
    public EventList AttackEndEvents { get; } = new();

    /// <summary>The key of its row in AttackData.</summary>
    public string SourceKey { get; set; } = "Default";

    /// <summary>Shown where the hit lands, in place of the row's effect.</summary>
    public Template? HitFXTemplateOverride { get; set; }

    public bool ShowDamageText { get; set; } = true;

    /// <summary>Multiplies what the damage formula gives.</summary>
    public float AttackMultiplier { get; set; } = 1f;

    /// <summary>Whom this attack or another of its wave has hit, and when; null when each strikes for itself.</summary>
    internal Dictionary<GameActor, float>? WaveVictims { get; set; }

    public GameActor? Attacker { get; private set; }
    public GameActor? Defender { get; private set; }
    public Bullet? ContextBullet { get; private set; }
    public int ContextCombatMessageChainId { get; private set; }

    /// <summary>Kept once it is found: a later change of the key does not count.</summary>
    public AttackData? AttackData => field ??= GameDataManager.Instance.GetGameDataWithKey<AttackData>(SourceKey);

    /// <inheritdoc cref="AttackCalculation_ProjectBase.GetAttackMessage"/>
    public static AttackMessage? CreateAttackMessage(
        GameActor? attacker, GameActor? defender, AttackData? attackData, Vector3 attackPoint, Bullet? bullet = null, int contextChainId = 0) =>
        AttackCalculation_ProjectBase.GetAttackMessage(attacker, defender, attackData, attackPoint, bullet, contextChainId);

    public static bool RollCriticalChance(GameActor attacker) => Dice.Value < attacker.CombinedStat("CriticalChance") / 1000f;

    /// <summary>The factor of the stats that a text lists, each in percent.</summary>
    public static float ApplyMutiplier(string? damageMutliplierGroup, GameActor attacker) =>
        ApplyMutiplier(damageMutliplierGroup, attacker.OrNull()?.CombatUnit, attacker.owner.OrNull()?.CombatUnit);

    /// <inheritdoc cref="ApplyMutiplier(string?, GameActor)"/>
    internal static float ApplyMutiplier(string? damageMutliplierGroup, CombatUnit? striker, CombatUnit? owner)
    {
        if (string.IsNullOrWhiteSpace(damageMutliplierGroup))
            return 1f;

        _multiplierTags ??= [];
        if (!_multiplierTags.TryGetValue(damageMutliplierGroup, out var tags))
            _multiplierTags[damageMutliplierGroup] = tags = DelimitedStringParser.SplitEntries(damageMutliplierGroup);

        var multiplier = 1f;
        foreach (var tag in tags)
            multiplier += (Final(striker, tag) + Final(owner, tag)) / 100f;
        return multiplier;

        static float Final(CombatUnit? unit, string tag) => unit?.GetStatByTag(tag).GetFinalValueFloat() ?? 0f;
    }

    /// <summary>Rolls whether the hit does double damage. Damage over time never does.</summary>
    public static void ApplyCrushingBlow(GameActor? attacker, AttackMessage? attackMessage)
    {
        if (attacker.OrNull()?.CombatUnit is null || attackMessage is null || attackMessage.UsesDamageOverTimeCombatMessage())
            return;

        var chance = attacker.CombinedStat("CrushingBlow");
        if (chance <= 0f || Dice.Value >= chance / 100f)
            return;

        attackMessage.isCrushingBlow = true;
        attackMessage.damage = (int)Math.Clamp(2L * attackMessage.damage, 1L, int.MaxValue);
    }

    /// <summary>Percent.</summary>
    public static float ResolveLifeLeech(GameActor attacker) => attacker.CombinedStat("LifeLeech");

    public static void ApplyLifeLeech(GameActor? attacker, int dealtDamage, float lifeLeechPercent)
    {
        if (lifeLeechPercent <= 0f || dealtDamage < 1 || !attacker.Exists())
            return;

        var healed = attacker.owner.OrNull() as CharacterActor ?? attacker as CharacterActor;
        healed?.Heal((int)MathF.Ceiling(lifeLeechPercent / 100f * dealtDamage), isLifeLeech: true);
    }

    /// <summary>The living actors of other camps within a radius, each once.</summary>
    public static List<GameActor> SphereCastAttackHit(GameActor? attacker, Vector3 attackPoint, float radius) =>
        CollectAreaTargets(attacker, box: false, attackPoint, Vector3.Zero, radius);

    /// <summary>The living actors of other camps in a ball, or in a box that is turned as the attacker is.</summary>
    public static List<GameActor> CollectAreaTargets(GameActor? attacker, bool box, Vector3 center, Vector3 size, float radius)
    {
        var targets = new List<GameActor>();
        if (attacker.Exists())
            TargetQuery.Collect(new HitArea(box, center, attacker.Transform.Rotation, size, radius), attacker.CampID, targets);
        return targets;
    }

    /// <summary>Also starts clean: the chain and the projectile of an earlier use are forgotten.</summary>
    public virtual void SetOwner(GameActor? actor)
    {
        Attacker = actor;
        ContextBullet = FindInParents<Bullet>(includeInactive: true);
        ContextCombatMessageChainId = Math.Max(0, ContextBullet?.CombatMessageChainId ?? 0);
    }

    public void SetDefender(GameActor? defender) => Defender = defender;
    public void SetContextBullet(Bullet? bullet) => ContextBullet = bullet;
    public void SetCombatMessageChainId(int chainId) => ContextCombatMessageChainId = Math.Max(0, chainId);
    public float GetAttackMultiplier() => AttackMultiplier;

    /// <summary>Called right before a hit. Area and single-target attacks strike in it.</summary>
    public virtual void InitAttack() => AttackInitEvents.Invoke();

    /// <summary>Resolves one hit. Null when it did not happen; a dodged, blocked or evaded one has its record.</summary>
    public AttackMessage? AttackHit(GameActor? attacker, GameActor? defender, Vector3 attackPoint, Bullet? bullet = null)
    {
        var context = new HitContext(this, attacker!, defender!, attackPoint, bullet); // CanBegin turns missing actors away
        using var scope = AttackBuffScope.OpenIfNeeded(attacker, defender, AttackData);
        var message = AttackPipeline.Resolve(context, KivHitBindings.Shared);
        if (message is not null)
            scope?.CompleteReturnedHit();
        return message;
    }

    public void SpawnHitFX(GameActor? defender, AttackData attackData, Vector3? impactPoint = null)
    {
        if (!defender.Exists() || defender.IsBlocking)
            return;

        if (HitFXTemplateOverride is { } effect)
            PoolingSystem.PlayEffect(effect, impactPoint ?? Above(defender), HitFXSeconds);
        else
            SpawnCombatFX(attackData.HitFXPrefab, Above(defender), HitFXSeconds, scale: defender is HeroPlayer ? HitFXScaleOfHero : 1f);
    }

    public void EmitHitHaptic()
    {
        var areHapticsOn = HapticPreference.AreHapticsEnabled();
        if (areHapticsOn && AttackData?.GetHapticType() is { } haptic and not HapticType.None)
            AttackHaptic?.Invoke(haptic);
    }

    /// <summary>For templates: lets each hit leave a status, if one is named, and drag its victim in.</summary>
    internal void AddAftereffects(string status, bool pulls)
    {
        if (status.Length > 0)
            Object.Add(new GiveAbilityToDefender_OnAttackHit { sourceKey = status, attack = this });
        if (pulls)
            Object.Add<PullOnHit>();
    }

    internal static Vector3 Above(GameActor actor) => actor.Transform.Position + Vector3.UnitY;

    /// <summary>Null when the path names no effect.</summary>
    internal static SceneObject? SpawnCombatFX(string path, Vector3 position, float seconds = 1f, float scale = 1f) =>
        Template.Find(path) is { } effect ? PoolingSystem.PlayEffect(effect, position, seconds, scale: scale) : null;

    /// <summary>Sees every new record of this attack before anybody else does.</summary>
    protected internal virtual void PrepareAttackMessage(AttackMessage message) { }
}
