/*
 * Two measurements run combat rules on Brawlers, who never die of their damage, so each round
 * finds the same conditions. The first sends numbered blows through AttackPipeline.Resolve, which
 * calls back into HitRules; the number alone decides how a blow ends. The second gives a thousand
 * actors their buffs before the timing and then only ticks the containers.
 */
using QV.Attacks;
using QV.Buffs;
using QV.GameActors;
using Velmoor.Engine.Hosting;
using Velmoor.Engine.Scenes;

namespace Velmoor.Bench;

/// <summary>The rules of a fight without its looks: blows through the pipeline, and buffs that wear on.</summary>
public static class CombatRules
{
    [Measurement("hits")]
    private static void Run()
    {
        using var game = new GameHost();
        var (attacker, defender) = (Brawler.New(), Brawler.New());
        attacker.CombatUnit!.AddStat("Attack", 10f);
        new StatModifier().AttachToCombatUnit(attacker.CombatUnit, "Attack", 20f, CalculationType.PercentIncrease);
        var rules = new HitRules();
        Meter.Print("1,000,000 hits", () =>
        {
            for (var i = 0; i < 1_000_000; i++)
                AttackPipeline.Resolve(new Blow(attacker, defender, i), rules);
        }, rounds: 10);
    }

    [Measurement("buffs")]
    private static void RunBuffs()
    {
        using var game = new GameHost();
        // A mix of buffs that tick and buffs that change a stat. The durations of 1e6 far outlast
        // the 33 seconds that 2,000 rounds of 1/60 s make up.
        BuffData[] rows =
        [
            new() { Key = "Poison", Duration = 1e6f, TickInterval = 500, TickValue = "2.5" },
            new() { Key = "Ignite", Duration = 1e6f, TickInterval = 500, TickValue = "0.5" },
            new() { Key = "Bleed", TickValue = "1", SecondaryValue = "1" },
            new() { Key = "Rage", Duration = 1e6f, StatTag = "Attack", Value = "5" },
            new() { Key = "Haste", StatTag = "MovementSpeed", Value = "20", CalculationType = "PercentIncrease" },
        ];
        var containers = Enumerable.Range(0, 1000).Select(_ =>
        {
            var actor = Brawler.New();
            var buffs = new BuffContainer(actor, key => Array.Find(rows, row => row.Key == key));
            // Ten grants over five rows: each actor gets every buff twice, with itself as the
            // source.
            for (var i = 0; i < 10; i++)
                buffs.Grant(rows[i % rows.Length].Key, actor);
            return buffs;
        }).ToArray();
        Meter.Print("1,000 actors with ten buffs each, one frame", () =>
        {
            foreach (var buffs in containers)
                buffs.Tick(1f / 60f);
        }, rounds: 2000);
    }

    private readonly record struct Blow(Brawler Attacker, Brawler Defender, int Number);

    private sealed class Outcome
    {
        public int Damage { get; set; }
    }

    /// <summary>Every eighth blow is dodged, every eighth blocked; a quarter of the rest meets a shield.</summary>
    private sealed class HitRules : IAttackHitBindings<Blow, Outcome>
    {
        /// <summary>
        /// One message serves all blows, so a hit allocates none. This holds only while one blow is
        /// finished before the next begins, and because CreateMessage sets Damage anew each time.
        /// </summary>
        private readonly Outcome _outcome = new();
        private int _told;

        public bool CanBegin(Blow context) => !context.Defender.IsDead;
        public bool CanContinue(Blow context) => context.Attacker.Exists() && context.Defender.Exists();

        public Outcome CreateMessage(Blow context)
        {
            _outcome.Damage = context.Attacker.CombatUnit!.GetStatByTag("Attack").GetFinalValueInt();
            return _outcome;
        }

        public bool TryDodge(Blow context, Outcome message) => context.Number % 8 == 0;
        public void TakeHit(Blow context, Outcome message) { }
        public bool TryBlock(Blow context, Outcome message) => context.Number % 8 == 1;
        public bool TryEvade(Blow context, Outcome message) => false;
        /// <summary>
        /// Of the numbers 0 to 7, 0 is dodged, 1 is blocked, 2 and 6 meet a shield, and 3, 4, 5 and
        /// 7 meet nothing.
        /// </summary>
        public bool HasShield(Blow context) => context.Number % 4 == 2;
        /// <summary>
        /// The shield swallows the whole blow, so any damage dealt from this message afterwards
        /// adds zero.
        /// </summary>
        public void TakeShieldDamage(ref Blow context, Outcome message) => message.Damage = 0;
        public void AfterShieldDamage(Blow context, Outcome message) { }
        public void TakeDamage(Blow context, Outcome message) => context.Defender.ApplyEffectDamage(message.Damage, context.Attacker, this);
        public void AfterDamage(Blow context, Outcome message) { }

        /// <summary>
        /// Counts each call and answers false for the three owner phases named here, true for any
        /// other.
        /// </summary>
        public bool Dispatch(Blow context, Outcome? message, AttackHitPhase phase)
        {
            _told++;
            return phase is not (AttackHitPhase.OwnerBeforeCreate or AttackHitPhase.OwnerBeforeHit or AttackHitPhase.OwnerAfterHit);
        }
    }
}
