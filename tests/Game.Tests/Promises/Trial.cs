using System.Text.RegularExpressions;
using Velmoor.Engine.Assets;
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks;
using Velmoor.Game.Attacks.Damage;
using Velmoor.Game.Attacks.Rows;
using Velmoor.Game.Data;
using Velmoor.Game.DevTools;
using Velmoor.Game.Gear;
using Velmoor.Game.Gear.Rows;
using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Levels;
using Velmoor.Game.Save;
using Velmoor.Game.Tests.Data;

namespace Velmoor.Game.Tests.Promises;

/// <summary>A hero with nothing but a weapon, and a promise that he can put on. Whatever he does, it is measured.</summary>
internal sealed partial class Trial : IDisposable
{
    public const int Health = 1_000_000;

    private static readonly Vector3 Away = Vector3.UnitZ * -30f;

    private readonly Promise _promise;
    private readonly int _chanceTrials;
    private bool _isByChance;
    private readonly Dictionary<string, Attack> _attacks = [];

    public GameHost Game { get; } = new(new GameOptions { Seed = 7 });
    public HeroPlayer Hero { get; private set; } = null!;
    public Enemy Foe { get; }

    /// <summary>Stands a metre beside the foe.</summary>
    public Enemy Near { get; }

    /// <summary>How often to try what happens by chance. Who asks for it may miss the number by a little more.</summary>
    public int Tries
    {
        get
        {
            _isByChance = true;
            return _chanceTrials;
        }
    }

    /// <summary>What the text says when the hero holds the weapon that he begins with.</summary>
    public float[] Said { get; }

    /// <param name="chanceTrials">How often something is tried that happens by chance.</param>
    public Trial(Promise promise, string weapon, int chanceTrials)
    {
        (_promise, _chanceTrials) = (promise, chanceTrials);
        Arena.Open();
        MakeWeaponsHeavy();
        Arm(weapon);
        (Foe, Near) = (AddFoe(0f, 1.5f), AddFoe(1f, 1.5f));
        Said = promise.ReadNumbers();
    }

    public void Dispose() => Game.Dispose();

    public IDisposable PutOn()
    {
        var worn = _promise.PutOn(Hero) ?? throw new InvalidOperationException(_promise.Name + " gives nothing");
        Hero.GetStat("MATK").SetBaseValue(0f); // a rune brings his own magic back
        return worn;
    }

    /// <summary>Another weapon, and the hero who can hold it. He stands too far away to fight by himself.</summary>
    public Trial Arm(string weapon)
    {
        Hero = Arena.AddHero(Wardrobe.HeroFor(Wardrobe.RowOf(weapon).GetEquipmentType()), isUnlocked: true);
        Wardrobe.Wear(weapon);
        Hero.RefreshSkills([]);
        Hero.CharacterData!.GetInnateAbilities().ForEach(Hero.RemoveAbility);
        IAffixEquipable.UnEquipAffixes(Hero.uniqueWeapon!);
        foreach (var stat in new[] { "Attack", "MATK", "CriticalChance" })
            Hero.GetStat(stat).SetBaseValue(0f);
        Hero.GetStat("MaxHealth").SetBaseValue(Health);
        Hero.SetHealthByRatio(50);
        Hero.WarpTo(Away);
        return this;
    }

    // What happens

    /// <summary>A blow of the weapon, with all that comes of it.</summary>
    public AttackMessage Strike()
    {
        var weapon = Hero.uniqueWeapon!;
        return Strike(weapon, HeldWeapon.Of(weapon)!.Value.FindAttack()!.Key, Foe);
    }

    public float HitWith(string key)
    {
        var skill = Hero.FindAllInChildren<SkillControllerBase>(includeInactive: true).Find(skill => skill.SkillKey == key)
            ?? SkillBook.Lend(Hero, SkillBook.RowOf(key));
        return Strike(skill, skill.SkillData!.AttackData, Foe).damage;
    }

    /// <summary>The foe strikes the hero.</summary>
    public AttackMessage Suffer(string attack = "Default") => Strike(Foe, attack, Hero);

    public AttackMessage Strike(GameActor attacker, GameActor defender) => Strike(attacker, "Default", defender);

    /// <summary>A blow that is too much for the hero.</summary>
    /// <returns>What is left of his health, in per cent.</returns>
    public float Slay()
    {
        Hero.GetStat("Health").SetBaseValue(1f);
        GetAttack("Default").AttackHit(Foe, Hero, Hero.Transform.Position);
        return 100f * Hero.GetHealthRatio();
    }

    public void Kill()
    {
        Foe.GetStat("Health").SetBaseValue(1f);
        StrikeOnce();
    }

    /// <summary>A blow on the foe as he is, with no health given back before.</summary>
    public void StrikeOnce() => GetAttack("Weapon_Sword").AttackHit(Hero.uniqueWeapon, Foe, Foe.Transform.Position);

    // What is measured

    public float Hit() => Strike().damage;

    public float Tick(string status) =>
        Attack.CreateAttackMessage(Hero, Foe, GameDataManager.Instance.GetGameDataWithKey<AttackData>(status), default)!.damage;

    /// <summary>By how many per cent the promise raises a figure.</summary>
    public float Gain(Func<float> figure)
    {
        var before = figure();
        using (PutOn())
            return 100f * (figure() / before - 1f);
    }

    public float Difference(Func<float> figure)
    {
        var before = figure();
        using (PutOn())
            return figure() - before;
    }

    /// <summary>How often something happens, in per cent.</summary>
    public float Chance(Func<bool> happens)
    {
        using (PutOn())
            return Share(happens);
    }

    /// <summary>As <see cref="Chance"/>, with what the hero has on.</summary>
    public float Share(Func<bool> happens) => 100f * Enumerable.Range(0, Tries).Count(_ => happens()) / Tries;

    /// <summary>How often a blow leaves a status.</summary>
    /// <param name="rest">Seconds until it may happen again.</param>
    public float ChanceOf(string status, float rest = 0f) => Chance(() =>
    {
        Strike();
        var hasIt = Foe.HasStatus(status);
        Foe.RemoveStatus(status);
        for (var end = Time.Now + rest; hasIt && Time.Now <= end;)
            Game.Step(0.5f);
        return hasIt;
    });

    /// <summary>Seconds until something is so; at most two minutes.</summary>
    public float SecondsUntil(Func<bool> isSo)
    {
        var start = Time.Now;
        while (!isSo() && Time.Now < start + 120f)
            Game.Step();
        return Time.Now - start;
    }

    /// <summary>By how many per cent of his health something heals the hero.</summary>
    public float Heals(Action act)
    {
        Hero.SetHealthByRatio(50);
        act();
        return 100f * (Hero.GetHealthRatio() - 0.5f);
    }

    /// <summary>Metres in a second.</summary>
    public float Run()
    {
        var start = Vector3.Zero;
        for (var i = 0; i < 90; i++)
        {
            if (i == 30) // he needs a moment to reach his speed
                start = Hero.Transform.Position;
            Hero.MoveInDirection(-Vector3.UnitZ, 1f, lookForward: true);
            Game.Step();
        }

        var way = Vector3.Distance(start, Hero.Transform.Position);
        Hero.WarpTo(Away);
        return way;
    }

    /// <summary>What a kill brings.</summary>
    public float Experience()
    {
        const int level = 300; // it fills no level, and rounding does not matter
        var party = PartySaveData.GetPartySaveData();
        (party.currentLevel, party.currentExperience) = (level, 0);
        var wolf = Arena.AddFoe("Wolf", Vector3.UnitZ * 8f, level);
        wolf.GetStat("Health").SetBaseValue(1f);
        Strike(Hero.uniqueWeapon!, "Weapon_Sword", wolf);
        return party.currentExperience;
    }

    /// <summary>He has these skills and no others, and casts them by himself whenever he is near a foe.</summary>
    public void Learn(params string[] skills)
    {
        if (LevelManager.Instance is null)
            Arena.LetSkillsCast();
        var records = skills.Select(skill => SkillSaveData.Create(SkillBook.RowOf(skill), cards: 0, isNew: false)).ToList();
        records.ForEach(SaveHandler.Set);
        Hero.RefreshSkills(records);
    }

    /// <param name="onHit">Hears of all its hits, also of late ones.</param>
    public void CastOnce(string key, Action<AttackMessage>? onHit = null)
    {
        Learn(key);
        var skill = Hero.GetSkillControllerBySkillID(SkillBook.RowOf(key).ID)!;
        if (onHit is not null)
            skill.OnAttackAfterHit.Add(onHit);
        Hero.WarpTo(Vector3.Zero);
        Game.RunUntil(skill.IsRecharging, withinSeconds: 5f, "A cast of " + key);
    }

    /// <summary>The hardest hit of a skill that the hero casts by himself between his blows.</summary>
    /// <param name="others">Skills that he has besides.</param>
    public float Cast(string key, params string[] others)
    {
        Learn([key, .. others]);
        var hardest = 0;
        void Note(AttackMessage hit) => hardest = hit.attackData!.Key == SkillBook.RowOf(key).AttackData ? Math.Max(hardest, hit.damage) : hardest;
        Foe.OnDamageTaken.Add(Note);
        Hero.WarpTo(Vector3.Zero);
        Game.Run(20f);
        Foe.OnDamageTaken.Remove(Note);
        Hero.WarpTo(Away);
        return hardest;
    }

    /// <summary>What an act heals, and after how many seconds it does so again.</summary>
    public float[] HealsAtMostEvery(Action act)
    {
        using (PutOn())
        {
            Game.Run(3f);
            var share = Heals(act);
            return [share, SecondsUntil(() => Heals(act) > 0.1f)];
        }
    }

    /// <summary>Blows in a second, when the hero fights by himself.</summary>
    /// <param name="blows">Only the quickest of so many in a row count; 0 for all.</param>
    public float Pace(int blows = 0)
    {
        var times = new List<float>();
        void Count(AttackMessage hit) => times.Add(Time.Now);
        Hero.WarpTo(Vector3.Zero);
        Game.Run(8f);
        Foe.OnDamageTaken.Add(Count);
        Game.Run(40f);
        Foe.OnDamageTaken.Remove(Count);
        Hero.WarpTo(Away);
        var length = blows > 0 ? blows : times.Count - 1;
        return Enumerable.Range(0, times.Count - length).Max(first => length / (times[first + length] - times[first]));
    }

    /// <summary>By how much the happening may miss its number: little, and more for what is left to chance.</summary>
    public float Margin(float said)
    {
        var share = Math.Clamp(said / 100f, 0f, 1f);
        return 0.15f + 0.02f * said + (_isByChance ? 400f * MathF.Sqrt(share * (1f - share) / _chanceTrials) : 0f);
    }

    /// <summary>One who outlives every blow.</summary>
    public static Enemy AddFoe(float x, float z)
    {
        var foe = Arena.AddFoe("TrainingScarecrow", new Vector3(x, 0f, z), PartySaveData.PlayerLevel);
        foe.GetStat("MaxHealth").SetBaseValue(1_000_000_000f);
        foe.GetStat("Attack").SetBaseValue(100_000f);
        foe.GetStat("CriticalChance").SetBaseValue(0f);
        foe.SetHealthByRatio(100);
        return foe;
    }

    /// <summary>Every blow deals 100,001, so that nothing is lost in rounding.</summary>
    private static void MakeWeaponsHeavy()
    {
        var table = Damage.Replace(Content.Text("tables/EquipmentData.json")!, "\"MinValue\": 100000, \"MaxValue\": 100000, \"AttackRange\"");
        GameDataManager.Instance.Source = new OverShipped(("EquipmentData", table));
        GameDataManager.Instance.LoadOptionalGameData<EquipmentData>("EquipmentData");
    }

    private Attack GetAttack(string key) =>
        _attacks.TryGetValue(key, out var attack) ? attack : _attacks[key] = new SceneObject(key).Add(new Attack { SourceKey = key });

    private AttackMessage Strike(GameActor attacker, string attack, GameActor defender)
    {
        defender.SetHealthByRatio(50);
        return GetAttack(attack).AttackHit(attacker, defender, defender.Transform.Position)!;
    }

    [GeneratedRegex("\"MinValue\": \\d+, \"MaxValue\": \\d+, \"AttackRange\"")]
    private static partial Regex Damage { get; }
}
