using QV.GameActors;
using Velmoor.Game.Abilities.Rows;
using Velmoor.Game.Abilities.Views;
using Velmoor.Game.Data;
using Velmoor.Game.DevTools;
using static Velmoor.Game.Tests.Abilities.Bout;

namespace Velmoor.Game.Tests.Abilities;

public class ShippedBuffTests
{
    [Fact]
    public void Every_buff_does_what_its_rows_say_shows_its_card_and_leaves_nothing_behind()
    {
        using var bout = new Bout();
        var buffs = GameDataManager.Instance.GetAllGameData<KivBuffData>()!.Where(row => row.ID >= 0).GroupBy(row => row.Key);

        Assert.All(buffs, rows =>
        {
            var (hero, first) = (bout.Hero, rows.First());
            var stats = rows.Where(row => row.StatTag.Length > 0).Select(row => (Row: row, Before: bout.Stat(row.StatTag))).ToList();
            using (hero.AcquireBuff(first.Key, bout.Foe, first.Key))
            {
                Assert.All(stats, stat => Assert.True(HasChangedBy(stat.Row, stat.Before, bout.Stat(stat.Row.StatTag))));
                first.TryGetAnimationSpeedPercent(out var speed);
                Assert.Equal(speed / 100f, hero.GetModifiedAnimationSpeed(), 3);
                Assert.Equal(first.IconPath.Length > 0, Scene.Find<AbilityCard>() is not null);

                bout.Game.Run(first.Duration > 0f ? first.Duration - 0.15f : 1f);
                Assert.True(hero.HasStatus(first.Key));
                bout.Game.Run(0.3f);
                Assert.Equal(first.Duration == 0f, hero.HasStatus(first.Key));
            }

            Assert.All(stats, stat => Assert.Equal(stat.Before, bout.Stat(stat.Row.StatTag)));
            Assert.Equal((0, 1f, null), (hero.ActiveBuffs.Count, hero.GetModifiedAnimationSpeed(), Scene.Find<AbilityCard>()));
        });

        static bool HasChangedBy(KivBuffData row, int before, int now) => int.TryParse(row.Value, out var value)
            ? now == (row.GetCalculationType() == CalculationType.Multiply ? before * value / 100 : before + value)
            : now > before;
    }

    [Theory]
    [InlineData("Bleed", 5, 3, 8)] // one clock for all doses, and it strikes at once
    [InlineData("Ignite", 7, 5, 4)]
    [InlineData("Poison", 6, 4, 4 * 5)] // each dose has its own, and waits first
    public void Doses_stop_at_their_cap_and_tick_by_their_clock(string status, int doses, int stacks, int ticks)
    {
        foreach (var framesPerSecond in (int[])[30, 60, 144])
        {
            using var bout = new Bout(framesPerSecond: framesPerSecond);
            var hits = CountTicks(bout);
            for (var i = 0; i < doses; i++)
                bout.Foe.ApplyStatusEffect(status, bout.Hero, bout.Foe);
            Assert.Equal(stacks, bout.Foe.GetStatusStackCount(status));

            bout.Game.Run(7f);

            Assert.Equal((ticks, false), (hits(), bout.Foe.HasStatus(status)));
        }
    }

    [Theory]
    [InlineData(30)]
    [InlineData(144)]
    public void A_wound_that_is_kept_open_bleeds_twice_a_second_at_any_frame_rate(int framesPerSecond)
    {
        using var bout = new Bout(framesPerSecond: framesPerSecond);
        var hits = CountTicks(bout);
        for (var second = 0; second < 20; second++)
        {
            bout.Foe.ApplyStatusEffect("Bleed", bout.Hero, bout.Foe);
            bout.Game.Run(1f);
        }

        Assert.Equal(40, hits());
    }

    [Theory]
    [InlineData("Stun", "Wolf", false, true)]
    [InlineData("Stun", "Wolf", true, false)]
    [InlineData("Stun", "Gulp", false, false)]
    [InlineData("Freeze", "Gulp", false, true)]
    public void Elites_and_bosses_shrug_off_a_stun_but_not_a_freeze(string status, string key, bool isElite, bool isHeld)
    {
        using var bout = new Bout();
        var foe = Arena.AddFoe(key, new Vector3(0f, 0f, -5f));
        foe.SetEliteStatus(isElite);

        foe.ApplyStatusEffect(status, bout.Hero, foe);
        Assert.Equal((isHeld, status == "Freeze"), (foe.isStunned, foe.View.CurrentMovementAnimationSpeed == 0f));
        foe.RemoveStatus(status);
        Assert.Equal((false, false, false), (foe.isStunned, foe.View.CurrentMovementAnimationSpeed == 0f, foe.Agent.IsStopped));
    }

    [Fact]
    public void The_stats_of_the_source_lengthen_a_status_once_and_a_pause_keeps_its_time()
    {
        using var bout = new Bout();
        Set(bout.Hero, "IncreaseDebuffDuration", 20f);
        Set(bout.Hero, "FreezeDuration", 30f);
        var frost = bout.Foe.GrantBuff("Frost", bout.Hero)!;
        bout.Game.Run(1f);

        bout.Foe.GrantBuff("Frost", bout.Hero);
        bout.Foe.SetPauseState(true);
        bout.Game.Run(1f);

        Assert.Equal(6f, frost.RemainingDuration, 3);
    }

    [Fact]
    public void One_card_counts_the_stacks_of_a_buff_and_drains_with_its_time()
    {
        using var bout = new Bout();
        for (var i = 0; i < 3; i++)
            bout.Hero.GrantBuff("Grudge");
        bout.Game.Run(2f);
        var card = Assert.Single(Scene.FindAll<AbilityCard>());
        Assert.Equal(("3", "3", "9%"), (card.stackCount.Text, card.duration.Text, card.specialValue.Text));
        Assert.Equal(0.6f, card.iconFill.Fill.Amount, 0.02f);

        bout.Hero.RemoveBuffInstance(card.buff);
        bout.Game.Step();

        Assert.Equal(("2", "6%"), (card.stackCount.Text, card.specialValue.Text));
    }

    private static Func<int> CountTicks(Bout bout)
    {
        var hits = 0;
        bout.Foe.OnDamageTaken.Add(hit => hits += hit.attacker == bout.Hero && hit.UsesDamageOverTimeCombatMessage() ? 1 : 0);
        return () => hits;
    }
}
