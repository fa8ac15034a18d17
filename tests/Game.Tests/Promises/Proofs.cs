using Velmoor.Game.Actors;
using Velmoor.Game.Attacks;
using Velmoor.Game.CoreRunes;
using Velmoor.Game.Data;
using Velmoor.Game.DevTools;
using Velmoor.Game.Gear;
using Velmoor.Game.Heroes.Rows;
using Velmoor.Game.Heroes.Skills.Weaving;
using Velmoor.Game.Items;

namespace Velmoor.Game.Tests.Promises;

/// <summary>By stat, ability, buff or skill: what comes of it, in the order in which its text has the numbers.</summary>
internal static class Proofs
{
    private static readonly Dictionary<string, Func<Trial, float[]>> Quick = new()
    {
        ["Attack"] = t => [t.Gain(t.Hit)],
        ["MATK"] = t => [t.Gain(t.Hit)],
        ["WeaponDamage"] = t => [t.Gain(t.Hit)],
        ["SkillDamage"] = t => [t.Gain(() => t.HitWith("Stomp"))],
        ["CriticalDamage"] = t => [t.Difference(() => 100f * Critical(t) / t.Hit())],
        ["EliteDamage"] = t => [t.Gain(() => OnElite(t))],
        ["FireDamage"] = t => [t.Gain(() => t.HitWith("HotCoal"))],
        ["IceDamage"] = t => [t.Gain(() => t.HitWith("ForstBall"))],
        ["LightningDamage"] = t => [t.Gain(() => t.HitWith("Thunderclap"))],
        ["PoisonDamage"] = t => [t.Gain(() => t.Tick("Poison"))],
        ["DamageAgainstDebuff"] = t => [t.Gain(() => Against(t, "Slow"))],
        ["DamageAgainstStun"] = t => [t.Gain(() => Against(t, "Freeze"))],
        ["MaxHealth"] = t => [t.Difference(() => t.Hero.GetMaxHealth())],
        ["Armor"] = t => [-t.Difference(() => t.Suffer().damage)],
        ["ThickSkin"] = t => [-t.Gain(() => t.Suffer().damage)],
        ["LifeLeech"] = t => [Leech(t)],
        ["PickUpRadius"] = t => [t.Difference(() => t.Hero.PickUpRadius.LocalScale.X)],
        ["MovementSpeedBoost"] = t => [t.Gain(t.Run)],
        ["MountSpeed"] = t => [t.Gain(() => Ride(t))],
        ["ExpGain"] = t => [t.Gain(t.Experience)],
        ["CooldownRecoveryRate"] = t => [t.Gain(() => 1f / Recharge(t))],
        ["ElbowRoom"] = t => [Splash(t)],
        ["SecondBreakfast"] = t => t.HealsAtMostEvery(t.Kill),
        ["CoinSnack"] = t => t.HealsAtMostEvery(t.Hero.OnGoldPickUp.Invoke),
        ["NotToday"] = LastMoment,
        ["EmberCrown"] = t => [InFlames(t)],
        ["ChainLightningCount"] = t => [t.Difference(() => Jumps(t))],
        ["HappyStomach"] = t => [t.Gain(t.Hit), t.Gain(() => t.Hero.GetMaxHealth())],
        ["Set_SpecialDelivery"] = t => [Splash(t, "Express")],
        ["Set_TeaTime"] = t => [t.HealsAtMostEvery(() => Block(t))[0]],
        ["Set_Clang"] = t => After(t, () => Block(t), t.Hit),
        ["Set_Mend"] = t => t.HealsAtMostEvery(() => t.Strike()),
        ["Innate_Grudge"] = Grudge,
        ["Innate_LateBloomer"] = Regrow,
        ["DoubleSlam"] = DoubleBlows,
        ["Flashpoint"] = Explode,
        ["IgniteCombustionAffix"] = Explode,
        ["Set_Swarm"] = t => [Infect(t)],
        ["MaxHealth%"] = t => [t.Gain(() => t.Hero.GetMaxHealth())],
        ["Armor%"] = t => [t.Gain(() => Absorb(t))],
        ["PhysicalDamage"] = t => [t.Gain(t.Hit)],
        ["MeleeWeaponDamage"] = t => [t.Gain(t.Hit)],
        ["RangeWeaponDamage"] = t => [t.Gain(t.Hit)],
        ["SpellDamage"] = t => [t.Gain(() => t.HitWith("ForstBall"))],
        ["IgniteDamage"] = t => [t.Gain(() => t.Tick("Ignite"))],
        ["IncreaseDebuffDuration"] = t => [t.Gain(() => Lasts(t, "Ignite"))],
        ["PoisonDuration"] = t => [t.Gain(() => Lasts(t, "Poison"))],
        ["FreezeDuration"] = t => [t.Gain(() => Lasts(t, "Freeze"))],
        ["DamageReduction"] = t => [-t.Gain(() => t.Suffer().damage)],
        ["ElementalResistance"] = t => [-t.Gain(() => t.Suffer("Pet_Pumpkin").damage)],
        ["CriticalHitResistance"] = t => [-t.Difference(() => 100f * SufferCritical(t) / t.Suffer().damage)],
        ["KillRecoverHpPercent"] = t => t.HealsAtMostEvery(t.Kill)[..1],
        ["PotionRecovery"] = t => [t.Gain(() => t.Heals(() => Drink(t)))],
        ["HealthGeneration"] = t => [Regenerate(t)],
        ["ExecutionThreshold"] = t => [Execute(t)],
        ["SummonDamage"] = t => [GainOfSummon(t, () => t.Strike(t.Near, t.Foe).damage)],
        ["SummonHealth%"] = t => [GainOfSummon(t, () => t.Near.GetMaxHealth())],
        ["SummonDamageReduction"] = t => [-GainOfSummon(t, () => t.Strike(t.Foe, t.Near).damage)],
        ["SummonAttackSpeed"] = t => [GainOfSummon(t, () => GameValue.AttackSpeed(t.Near.CombatUnit!))],
        ["SummonCooldownRecovery"] = t => [GainOfSummon(t, () => 100f + t.Near.OwnStat("CooldownRecoveryRate"))],
        ["SummonCriticalChance"] = t => [GainOfSummon(t, () => 100f + t.Near.OwnStat("CriticalChance") / 10f)],
        ["SecondWind"] = t => [Threshold("SecondWind"), t.Heals(() => t.CastOnce("SecondWind"))],
        ["DoubleShot"] = t => [CountHits(t, "DoubleShot"), .. Share(t, "DoubleShot")],
        ["SecondOpinion"] = t => [CountHits(t, "SecondOpinion"), .. Share(t, "SecondOpinion")],
        ["IceBreaker"] = t => [CountHits(t, "IceBreaker"), .. Share(t, "IceBreaker")],
        ["BladeTempest"] = t => [CountMissiles(t, "BladeTempest"), .. Share(t, "BladeTempest")],
        ["MerryGoRound"] = t => Share(t, "MerryGoRound") is [var share, var hit] ? [share, PerSecond(t, "MerryGoRound"), hit] : [],
        ["Gatecrash"] = t => Share(t, "Gatecrash") is [var share, var hit] ? [share, CountRushes(t), hit] : [],
        ["HotCoal"] = t => Share(t, "HotCoal") is [var share, var hit] ? [share, Leaves(t, "HotCoal", "Ignite"), hit] : [],
        ["ChainLightning"] = t => ((float[])[CountHits(t, "ChainLightning", seconds: 5f), Jumps(t), .. Share(t, "ChainLightning")])[..t.Said.Length],
        ["BladeGuard"] = t => Guard(t, "BladeGuard") is var (less, seconds) ? [seconds, less] : [],
        ["Barkskin"] = t => Guard(t, "Barkskin") is var (less, seconds) ? [Threshold("Barkskin"), less, seconds] : [],
    };

    private static readonly Dictionary<string, Func<Trial, float[]>> Slow = new()
    {
        ["CriticalChance"] = t => [t.Chance(() => t.Strike().isCritical)],
        ["DodgeChance"] = t => [t.Chance(() => t.Suffer().isDodge)],
        ["BlockChance"] = t => [t.Chance(() => Blocks(t))],
        ["PierceChance"] = t => [Pierce(t)],
        ["CrushingBlow"] = t => [t.Chance(() => t.Strike().isCrushingBlow)],
        ["IncreaseDebuffChance"] = t => [MoreOften(t)],
        ["AttackSpeed"] = t => [t.Gain(() => t.Pace())],
        ["CastSpeed"] = t => [t.Gain(() => t.Pace())],
        ["IncreaseAnimSpeed"] = t => [t.Gain(() => t.Pace())],
        ["IgniteChance"] = t => [t.ChanceOf("Ignite")],
        ["PoisonChance"] = t => [t.ChanceOf("Poison")],
        ["FreezeChance"] = t => new[] { t.ChanceOf("Freeze", rest: 6f), Again(t, "FreezeChance", "Freeze") }[..t.Said.Length], // runes are briefer
        ["Kindle"] = t => [t.ChanceOf("Ignite")],
        ["KindleChance"] = t => [t.ChanceOf("Ignite")],
        ["Sting"] = t => [t.ChanceOf("Poison")],
        ["StingChance"] = t => [t.ChanceOf("Poison")],
        ["Nick"] = t => [t.ChanceOf("Bleed")],
        ["Bonk"] = t => [t.ChanceOf("Stun")],
        ["ColdHands"] = t => [t.ChanceOf("Freeze", rest: 6f), Again(t, "ColdHandsChance", "Freeze")],
        ["MissedMe"] = AfterDodge,
        ["Momentum"] = t => [t.Gain(() => t.Pace()) / 8f, CountStacks(t, "MomentumHands", () => t.Strike()), t.SecondsUntil(() => !t.Hero.HasBuff("MomentumHands"))],
        ["Set_Express"] = Express,
        ["Set_Glint"] = Glint,
        ["Set_Tune"] = t => [t.Gain(() => t.Cast("Stomp"))],
        ["Set_Chorus"] = t => [t.Gain(() => t.Cast("Stomp", "WeavingSong")), HurryInSong(t)],
        ["Encore"] = t => [Hurry(t, t.Kill)],
        ["Innate_BeginnersLuck"] = t => [Hurry(t, t.Kill)],
        ["SnowballRider"] = t => [Freeze(t)],
        ["ForstBall"] = t => Share(t, "ForstBall") is [var share, var hit] ? [share, Leaves(t, "ForstBall", "Frost"), Freeze(t), hit] : [],
        ["Innate_LightFeet"] = OnTheRun,
        ["LastPage"] = t => [LastPage(t)],
        ["WeavingSong"] = Song,
        ["ArcaneVolley"] = t => [CountHits(t, "ArcaneVolley"), .. Share(t, "ArcaneVolley")],
        ["Multishot"] = t => [CountMissiles(t, "Multishot"), .. Share(t, "Multishot")],
        ["RicochetShot"] = t => Share(t, "RicochetShot") is [var share, var hit] ? [share, CountBounces(t), hit] : [],
    };

    private static readonly Dictionary<string, string> Weapons = new()
    {
        ["MATK"] = "HazelStaff",
        ["CastSpeed"] = "HazelStaff",
        ["RangeWeaponDamage"] = "Clothesline",
        ["PierceChance"] = "Clothesline",
        ["Set_Tune"] = "HazelStaff",
        ["Set_Mend"] = "HazelStaff",
        ["Set_Chorus"] = "HazelStaff",
        ["SnowballRider"] = "HazelStaff",
        ["DoubleSlam"] = "SoupLadle",
    };

    public static bool IsSlow(Promise promise) => Slow.ContainsKey(promise.Effect);

    public static Func<Trial, float[]>? Find(Promise promise) =>
        Quick.GetValueOrDefault(promise.Effect) ?? Slow.GetValueOrDefault(promise.Effect)
        ?? (FindSkill(promise.Effect) is { AttackData.Length: > 0 } skill ? t => Share(t, skill.Key) : null);

    public static string WeaponFor(string effect) => Weapons.GetValueOrDefault(effect) ?? FindSkill(effect)?.GetRequiredEquipmentType() switch
    {
        EquipmentType.Bow => "Clothesline",
        EquipmentType.Hammer => "SoupLadle",
        EquipmentType.Staff => "HazelStaff",
        _ => "WoodenSword",
    };

    private static SkillData? FindSkill(string key) => ShippedTables.RowsOf<SkillData>("SkillData").FirstOrDefault(row => row.Key == key);

    // Blows

    private static float Critical(Trial t)
    {
        var chance = t.Hero.GetStat("CriticalChance");
        chance.SetBaseValue(1000f);
        var damage = t.Hit();
        chance.SetBaseValue(0f);
        return damage;
    }

    private static float OnElite(Trial t)
    {
        t.Foe.SetEliteStatus(true);
        return t.Hit();
    }

    private static float Against(Trial t, string status)
    {
        t.Foe.ApplyStatusEffect(status, t.Hero, t.Foe);
        return t.Hit();
    }

    private static float Leech(Trial t)
    {
        using (t.PutOn())
        {
            var damage = 0f;
            return t.Heals(() => damage = t.Hit()) * Trial.Health / damage;
        }
    }

    private static float Splash(Trial t, string? buff = null)
    {
        var splash = 0f;
        if (buff is not null)
            t.Hero.GrantBuff(buff);
        t.Near.OnDamageTaken.Add(hit => splash = hit.damage);
        using (t.PutOn())
            return 100f / t.Hit() * splash;
    }

    /// <summary>After how many seconds a status comes again that is sure to.</summary>
    private static float Again(Trial t, string chance, string status)
    {
        using (t.PutOn())
        {
            t.Hero.GetStat(chance).SetBaseValue(100f);
            t.Game.Run(7f);
            t.Strike();
            t.Foe.RemoveStatus(status);
            return t.SecondsUntil(() =>
            {
                t.Strike();
                return t.Foe.HasStatus(status);
            });
        }
    }

    private static float Pierce(Trial t)
    {
        var (first, second) = (0, 0);
        var behind = Arena.AddFoe("TrainingScarecrow", new Vector3(0f, 0f, 4f));
        t.Near.ForceDestroy();
        t.Foe.OnDamageTaken.Add(_ => first++);
        behind.OnDamageTaken.Add(_ => second++);
        t.Hero.WarpTo(Vector3.Zero);
        using (t.PutOn())
        {
            for (var i = 0; i < t.Tries; i++)
            {
                t.Hero.uniqueWeapon!.DamagePointEvents.Invoke();
                t.Game.Step();
            }

            t.Game.Run(1f);
        }

        return 100f * second / first;
    }

    private static float InFlames(Trial t)
    {
        using (t.PutOn())
        {
            Critical(t);
            return t.SecondsUntil(() => t.Strike().elementalType != ElementalType.Fire);
        }
    }

    /// <summary>How many foes the first bolt reaches besides the one who was struck.</summary>
    private static float Jumps(Trial t)
    {
        var reached = new List<GameActor>();
        var crowd = AddCrowd();
        var skill = SkillBook.Teach(t.Hero, SkillBook.RowOf("ChainLightning"));
        crowd.Append(t.Near).ToList().ForEach(foe => foe.OnDamageTaken.Add(hit => reached.Add(hit.defender!)));
        skill.StartSkill();
        t.Strike();
        crowd.ForEach(foe => foe.ForceDestroy());
        return reached.Distinct().Count();
    }

    /// <summary>How many seconds a status stays.</summary>
    private static float Lasts(Trial t, string status)
    {
        t.Foe.ApplyStatusEffect(status, t.Hero, t.Foe);
        var start = Time.Now;
        while (t.Foe.HasStatus(status))
            t.Game.Step(0.002f);
        return Time.Now - start;
    }

    /// <summary>By how much likelier a chance of a fifth becomes.</summary>
    private static float MoreOften(Trial t)
    {
        t.Hero.GetStat("KindleChance").SetBaseValue(20f);
        using (t.Hero.GrantAbility("Kindle", t.Hero, t.Hero))
            return t.ChanceOf("Ignite") - 20f;
    }

    /// <summary>Below how much of its health, in per cent, a blow finishes a foe off.</summary>
    private static float Execute(Trial t)
    {
        using (t.PutOn())
        {
            var falls = 0;
            t.Foe.OnDeathEvent.Add(_ => falls++);
            for (var percent = 20f; percent > 0f; percent -= 0.5f)
            {
                t.Foe.GetStat("MaxHealth").SetBaseValue(100_000_000f);
                t.Foe.GetStat("Health").SetBaseValue(percent * 1_000_000f + 100_001f);
                t.StrikeOnce();
                if (falls > 0)
                    return percent;
            }

            return 0f;
        }
    }

    private static float GainOfSummon(Trial t, Func<float> figure)
    {
        t.Near.SetOwner(t.Hero);
        var before = figure();
        using (t.PutOn())
        {
            CoreRuneEffectController.NotifyOwnedActorSpawned(t.Hero, t.Near);
            return 100f * (figure() / before - 1f);
        }
    }

    // Running and resting

    private static float Ride(Trial t)
    {
        t.Hero.isMounted = true;
        return t.Hero.EffectiveMovementSpeed;
    }

    private static float Recharge(Trial t)
    {
        var row = SkillBook.RowOf("SecondWind"); // the slowest
        var skill = t.Hero.GetSkillControllerBySkillID(row.ID) ?? SkillBook.Teach(t.Hero, row);
        skill.ConsumeCharge();
        return t.SecondsUntil(() => !skill.IsRecharging());
    }

    private static float[] OnTheRun(Trial t)
    {
        var plain = t.Hit();
        using (t.PutOn())
        {
            t.Hero.DragStart(Vector3.UnitZ);
            t.Hero.Dragging(Vector3.UnitZ);
            t.Game.Step();
            return [100f * (t.Hit() / plain - 1f), t.Share(() => t.Suffer().isDodge)];
        }
    }

    private static float[] Express(Trial t)
    {
        using (t.PutOn())
        {
            var (plain, metres) = (t.Hit(), 0);
            for (; !t.Hero.HasBuff("Express") && metres < 100; metres++)
            {
                t.Hero.Agent.Warp(t.Hero.Transform.Position + Vector3.UnitZ);
                t.Game.Step();
            }

            var stronger = 100f * (t.Hit() / plain - 1f);
            return [metres, stronger, t.Share(() => t.Strike().isCritical), t.SecondsUntil(() => !t.Hero.HasBuff("Express"))];
        }
    }

    private static float[] Regrow(Trial t)
    {
        var heals = new List<(float Time, int Amount)>();
        using (t.PutOn())
        {
            t.Hero.SetHealthByRatio(20);
            t.Hero.OnHeal.Add(amount => heals.Add((Time.Now, amount)));
            t.Game.Run(9f);
            return [HealthToGrow(t), 100f * heals[1].Amount / Trial.Health, heals[2].Time - heals[1].Time];
        }
    }

    /// <summary>From how many per cent of his health down the hero grows some back by himself.</summary>
    private static float HealthToGrow(Trial t) => Enumerable.Range(0, 20).Select(step => 60 - step).First(percent =>
    {
        t.Hero.SetHealthByRatio(percent);
        t.Game.Run(2.1f);
        return t.Hero.GetHealthRatio() > percent / 100f + 0.01f;
    }) + 1;

    private static float Regenerate(Trial t)
    {
        var healed = 0;
        using (t.PutOn())
        {
            t.Hero.OnHeal.Add(amount => healed = amount);
            t.Game.Run(6f);
            return healed;
        }
    }

    // Being hit

    /// <summary>What armour of ten thousand takes off a blow.</summary>
    private static float Absorb(Trial t)
    {
        var armor = t.Hero.GetStat("Armor");
        armor.SetBaseValue(0f);
        var plain = t.Suffer().damage;
        armor.SetBaseValue(10_000f);
        return plain - t.Suffer().damage;
    }

    private static void Drink(Trial t)
    {
        var potion = DropItemManager.DropPotion(t.Hero.Transform.Position + Vector3.UnitX * 5f);
        t.SecondsUntil(() => potion.IsDropItemLanded);
        potion.PickUpAction(t.Hero);
    }

    private static float SufferCritical(Trial t)
    {
        var chance = t.Foe.GetStat("CriticalChance");
        chance.SetBaseValue(1000f);
        var damage = t.Suffer().damage;
        chance.SetBaseValue(0f);
        return damage;
    }

    private static void Block(Trial t)
    {
        t.Hero.GetStat("BlockChance").SetBaseValue(100f);
        t.Suffer();
    }

    private static bool Blocks(Trial t)
    {
        var hasBlocked = false;
        void Note(AttackMessage hit) => hasBlocked = true;
        t.Hero.OnBlock.Add(Note);
        t.Suffer();
        t.Hero.OnBlock.Remove(Note);
        return hasBlocked;
    }

    private static float[] AfterDodge(Trial t)
    {
        t.Hero.GetStat("DodgeChance").SetBaseValue(1000f);
        using (t.PutOn())
        {
            t.Suffer();
            return [t.Share(() => t.Strike().isCritical), t.SecondsUntil(() => t.Hero.ActiveBuffs.Count == 0)];
        }
    }

    private static float[] Grudge(Trial t)
    {
        using (t.PutOn())
        {
            var plain = t.Hit();
            t.Suffer();
            var (once, seconds) = (t.Hit(), t.SecondsUntil(() => t.Hero.ActiveBuffs.Count == 0));
            for (var i = 0; i < 20; i++)
                t.Suffer();
            return [100f * (once / plain - 1f), seconds, 100f * (t.Hit() / plain - 1f)];
        }
    }

    /// <summary>Saved once, lost a second before the time is up, and as another hero saved again a second after it.</summary>
    private static float[] LastMoment(Trial t)
    {
        var saved = 0f;
        using (t.PutOn())
        {
            saved = t.Slay();
            t.Game.Run(t.Said[1] - 1f);
            if (t.Slay() > 0f)
                return [saved, float.NaN];
        }

        t.Arm("WoodenSword");
        t.Game.Run(2f); // he takes over what is left of the rest
        using (t.PutOn())
        {
            t.Slay();
            t.Game.Run(t.Said[1] + 1f);
            return [saved, t.Slay() > 0f ? t.Said[1] : float.NaN];
        }
    }

    // Others than the one who is struck

    private static List<Enemy> AddCrowd() => [.. Enumerable.Range(0, 14).Select(i => Trial.AddFoe(i - 7f, 4f))];

    /// <summary>After how many burns a foe explodes, and how many others it lights.</summary>
    private static float[] Explode(Trial t)
    {
        var crowd = AddCrowd();
        using (t.PutOn())
        {
            for (var burns = 1; burns < 20; burns++)
            {
                t.Foe.ApplyStatusEffect("Ignite", t.Hero, t.Foe);
                t.Game.Run(0.1f);
                if (crowd.Append(t.Near).Count(foe => foe.HasStatus("Ignite")) is > 0 and var lit)
                    return [burns, lit];
            }
        }

        return [];
    }

    private static float Infect(Trial t)
    {
        var crowd = AddCrowd();
        using (t.PutOn())
        {
            t.Foe.ApplyStatusEffect("Poison", t.Hero, t.Foe);
            t.Kill();
            t.Game.Run(0.1f);
            return crowd.Append(t.Near).Count(foe => foe.HasStatus("Poison"));
        }
    }

    /// <summary>Every how many blows one lands more often, and how often.</summary>
    private static float[] DoubleBlows(Trial t)
    {
        var hits = new List<float>();
        t.Foe.OnDamageTaken.Add(_ => hits.Add(Time.Now));
        t.Hero.WarpTo(Vector3.Zero);
        using (t.PutOn())
            t.Game.Run(20f);
        var blows = hits.GroupBy(time => time).Select(blow => blow.Count()).ToList();
        var first = blows.IndexOf(blows.Max());
        return [blows.IndexOf(blows.Max(), first + 1) - first, blows.Max()];
    }

    // Buffs

    private static int StacksOf(GameActor actor, string buff) => actor.ActiveBuffs.FirstOrDefault(active => active.BuffKey == buff)?.CurrentStacks ?? 0;

    private static float CountStacks(Trial t, string buff, Action act)
    {
        using (t.PutOn())
        {
            for (var i = 0; i < 20; i++)
                act();
            return StacksOf(t.Hero, buff);
        }
    }

    /// <summary>By how many per cent an act raises a figure, and for how many seconds.</summary>
    private static float[] After(Trial t, Action act, Func<float> figure)
    {
        using (t.PutOn())
        {
            var (before, buffs) = (figure(), t.Hero.ActiveBuffs.Count);
            act();
            return [100f * (figure() / before - 1f), t.SecondsUntil(() => t.Hero.ActiveBuffs.Count <= buffs)];
        }
    }

    private static float[] Glint(Trial t)
    {
        using (t.PutOn())
        {
            t.Hero.OnGoldPickUp.Invoke();
            var (likelier, seconds) = (t.Share(() => t.Strike().isCritical), t.SecondsUntil(() => !t.Hero.HasBuff("Glint")));
            return [likelier, seconds, CountStacks(t, "Glint", t.Hero.OnGoldPickUp.Invoke)];
        }
    }

    // Skills

    /// <summary>Of a plain blow in per cent, and in points.</summary>
    private static float[] Share(Trial t, string skill)
    {
        var (plain, hit) = (t.Hit(), t.HitWith(skill));
        return [100f * hit / plain, hit];
    }

    /// <summary>Below how many per cent of his health a hero casts it.</summary>
    private static float Threshold(string skill) =>
        Enumerable.Range(1, 100).First(percent => !FindSkill(skill)!.ConditionCheck((percent * 1000, 100_000), target: null));

    private static (float Less, float Seconds) Guard(Trial t, string skill)
    {
        var plain = t.Suffer().damage;
        t.CastOnce(skill);
        return (100f - 100f * t.Suffer().damage / plain, t.SecondsUntil(() => t.Hero.OwnStat("DamageReduction") == 0f));
    }

    /// <summary>A foe with a little less health is over, one with a little more is not.</summary>
    private static float LastPage(Trial t)
    {
        var falls = 0;
        t.Foe.OnDeathEvent.Add(_ => falls++);
        t.Near.ForceDestroy();
        t.Foe.GetStat("DamageReduction").SetBaseValue(1000f); // it must not be the blows
        t.Foe.SetHealthByRatio((int)t.Said[0] + 1);
        t.Learn("LastPage");
        t.Hero.WarpTo(Vector3.Zero);
        t.Game.Run(15f);
        var early = falls;
        t.Foe.SetHealthByRatio((int)t.Said[0] - 1);
        t.Game.Run(15f);
        return (early, falls) == (0, 1) ? t.Said[0] : float.NaN;
    }

    /// <summary>How often, in per cent, a staff hit takes a second off another skill while the song lasts. That happens at most once a second.</summary>
    private static float HurryInSong(Trial t)
    {
        t.Learn("WeavingSong", "SecondWind");
        t.Hero.WarpTo(Vector3.Zero);
        var (other, song) = (t.Hero.GetSkillControllerBySkillID(SkillBook.RowOf("SecondWind").ID)!, SpellweaverRuntime.Of(t.Hero)!);
        t.Hero.GetStat("AttackSpeed").SetBaseValue(300f); // it takes many blows
        var hasHit = false;
        t.Foe.OnDamageTaken.Add(_ => hasHit = song.SongActive);
        return t.Chance(() =>
        {
            other.RestoreCooldownState(20f);
            hasHit = false;
            var seconds = t.SecondsUntil(() => hasHit);
            var isHurried = other.GetCooldownRemaining() < 19.5f - seconds;
            if (isHurried)
                t.Game.Run(1f);
            return isHurried;
        });
    }

    private static float[] Song(Trial t)
    {
        var plain = t.Pace(blows: 5);
        t.Learn("WeavingSong");
        var faster = 100f * (t.Pace(blows: 5) / plain - 1f);
        t.Hero.WarpTo(Vector3.Zero);
        var weaver = SpellweaverRuntime.Of(t.Hero)!;
        t.SecondsUntil(() => !weaver.SongActive);
        t.SecondsUntil(() => weaver.SongActive);
        return [faster, t.SecondsUntil(() => !weaver.SongActive)];
    }

    private static float CountMissiles(Trial t, string skill)
    {
        t.CastOnce(skill);
        var missiles = new HashSet<Bullet>();
        for (var i = 0; i < 30; i++, t.Game.Step())
            missiles.UnionWith(Scene.FindAll<Bullet>().Where(missile => missile.Owner.IsHeroSkill()));
        return missiles.Count;
    }

    /// <summary>How many of a crowd one arrow finds after the first.</summary>
    private static float CountBounces(Trial t)
    {
        AddCrowd();
        var hits = new HashSet<GameActor?>();
        t.CastOnce("RicochetShot", hit => hits.Add(hit.defender));
        t.Game.Run(3f);
        return hits.Count - 1;
    }

    private static float CountHits(Trial t, string skill, float seconds = 2f)
    {
        var hits = 0;
        t.CastOnce(skill, _ => hits++);
        t.Game.Run(seconds);
        return hits;
    }

    /// <summary>How often a cast hits the same foe in a second.</summary>
    private static float PerSecond(Trial t, string skill)
    {
        var hits = new List<float>();
        t.CastOnce(skill, hit => hits.AddRange(hit.defender == t.Foe ? [Time.Now] : []));
        t.Game.Run(2f);
        return (hits.Count - 1) / (hits[^1] - hits[0]);
    }

    /// <summary>How often he rushes at a foe before he must wait.</summary>
    private static float CountRushes(Trial t)
    {
        var rushes = 0;
        var foe = Arena.AddFoe("OrcRecruit", t.Foe.Transform.Position - Vector3.UnitZ);
        SkillBook.MakeTarget(foe, health: 1_000_000_000);
        foe.OnDamageTaken.Add(hit => rushes += hit.attackData!.Key == "Skill_Gatecrash" ? 1 : 0);
        t.Learn("Gatecrash");
        for (var i = 0; i < 3; i++)
        {
            t.Hero.WarpTo(Vector3.UnitZ * -5f);
            t.Game.Run(2f);
        }

        return rushes;
    }

    /// <summary>How many stacks of a status a cast leaves.</summary>
    private static float Leaves(Trial t, string skill, string status)
    {
        t.Foe.RemoveStatus(status);
        t.CastOnce(skill);
        t.Game.Run(1f);
        return StacksOf(t.Foe, status);
    }

    /// <summary>How often, in per cent, a snowball freezes.</summary>
    private static float Freeze(Trial t) => t.Chance(() =>
    {
        t.HitWith("ForstBall");
        var isFrozen = t.Foe.HasStatus("Freeze");
        t.Foe.RemoveStatus("Freeze");
        return isFrozen;
    });

    /// <summary>How often, in per cent, an act takes a second off a skill that is recharging.</summary>
    private static float Hurry(Trial t, Action act)
    {
        var skill = SkillBook.Teach(t.Hero, SkillBook.RowOf("SecondWind"));
        return t.Chance(() =>
        {
            skill.RestoreCooldownState(20f);
            act();
            return skill.GetCooldownRemaining() is > 18.9f and < 19.1f;
        });
    }
}
