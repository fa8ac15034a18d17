using Velmoor.Engine.Collisions;
using Velmoor.Game.Attacks;
using Velmoor.Game.DevTools;
using Velmoor.Game.Gear;
using Velmoor.Game.Tests.Attacks;
using Velmoor.Game.Tests.Foes;

namespace Velmoor.Game.Tests.Gear;

/// <summary>How often blows fall must not depend on how many frames a machine draws.</summary>
public sealed class PaceTests
{
    private const float Tolerance = 0.01f;

    public static TheoryData<int> FrameRates => [30, 60, 144];

    [Theory]
    [MemberData(nameof(FrameRates))]
    public void A_hero_strikes_as_often_as_his_gear_says(int framesPerSecond)
    {
        Assert.Equal(1f, Pace("Aldren", "WoodenSword"), Tolerance);
        Assert.Equal(1.06f, Pace("Aldren", "WoodenSword", ability: "QuickHands_3"), Tolerance);
        Assert.Equal(1.12f, Pace("Aldren", "SoupLadle", "AttackSpeed=12"), Tolerance);
        Assert.Equal(1.12f, Pace("Ysolde", "DuskBow", "AttackSpeed=12"), Tolerance);
        Assert.Equal(1.12f, Pace("Pim", "HazelStaff", "CastSpeed=12"), Tolerance);

        // Against the pace of the weapon's card
        float Pace(string heroKey, string weaponKey, string stats = "", string? ability = null)
        {
            using var game = Open(framesPerSecond);
            Arena.Open();
            var hero = Arena.AddHero(heroKey, isUnlocked: true);
            var weapon = Wardrobe.Wear(weaponKey).Row!;
            Striker.SetStats(hero, stats);
            if (ability is not null)
                hero.AddAbility(ability, hero, hero, null);
            return weapon.GetEquipmentCooldown() / SecondsPerHit(game, Posts.HitsOn(Posts.Add(new Vector3(0f, 0f, 1.5f))));
        }
    }

    [Theory]
    [MemberData(nameof(FrameRates))]
    public void A_foe_strikes_as_often_as_its_script_says(int framesPerSecond)
    {
        const float biteSeconds = 0.88f;
        using var duel = new Duel("Wolf", distance: 1.5f, framesPerSecond);
        duel.Script("PlayAction(\"Bite\", 0)\nAttackCooldown(0.7)");
        var hits = new List<float>();
        duel.Hero.OnDamageTaken.Add(_ => hits.Add(Time.Now));

        Assert.Equal(1f, (biteSeconds + 0.7f) / SecondsPerHit(duel.Game, hits), Tolerance);
    }

    [Theory]
    [InlineData("ClockCrab")] // leaps, and steps back
    [InlineData("ScrapHound")] // runs
    [InlineData("Wolf")] // pounces, and circles its prey
    public void A_foe_strikes_as_often_at_30_frames_as_at_144(string key)
    {
        Assert.Equal(1f, SecondsPerBlow(30) / SecondsPerBlow(144), Tolerance);

        float SecondsPerBlow(int framesPerSecond)
        {
            using var duel = new Duel(key, distance: 3f, framesPerSecond);
            var hits = new List<float>();
            duel.Hero.OnDamageTaken.Add(_ => hits.Add(Time.Now));
            duel.Foe.SetToAlert(invokeOthers: false);
            return SecondsPerHit(duel.Game, hits);
        }
    }

    [Theory]
    [MemberData(nameof(FrameRates))]
    public void A_pet_bites_as_often_as_its_row_and_its_runes_say(int framesPerSecond)
    {
        using var game = Open(framesPerSecond);
        Arena.Open();
        Arena.AddHero(isUnlocked: true);
        var secondsPerBite = Wardrobe.Wear("Tax").Row!.GetEquipmentCooldown() / 1.2f;
        game.Step();
        Striker.SetStats(game.Get<Pet>(), "AttackSpeed=20");

        Assert.Equal(1f, secondsPerBite / SecondsPerHit(game, Posts.HitsOn(Posts.Add(new Vector3(0f, 0f, 7f)))), Tolerance);
    }

    [Theory]
    [MemberData(nameof(FrameRates))]
    public void A_whirl_hits_as_often_as_its_row_says(int framesPerSecond)
    {
        using var game = Open(framesPerSecond);
        Arena.Open();
        var hits = Posts.HitsOn(Posts.Add(new Vector3(0f, 0f, 1.5f)));
        var whirl = Striker.Enter().Arm(new AttackDamageOverTime { SourceKey = "Skill_DustDevil" });
        whirl.Object.Add(new SphereCollider { Radius = 3f, IsTrigger = true });

        Assert.Equal(0.5f, SecondsPerHit(game, hits), 0.5f * Tolerance);
    }

    private static GameHost Open(int framesPerSecond) => new(new GameOptions { FrameSeconds = 1f / framesPerSecond });

    private static float SecondsPerHit(GameHost game, List<float> hits)
    {
        const int count = 18; // whole rows of two and of three swings
        game.RunUntil(() => hits.Count > count, withinSeconds: 90f);
        return (hits[count] - hits[0]) / count;
    }
}
