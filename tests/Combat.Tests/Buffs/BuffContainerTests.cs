/*
 * Drives a BuffContainer on one fighter and compares stacks, remaining time, the Attack stat and
 * the order of events. The container's lookups read _rows when they are called, so a test first
 * adds its rows and then grants by key. Its events write to _diary, on removal with the Attack
 * value of that moment, which shows whether a stat was still in force when a listener ran. Time is
 * moved by explicit Tick calls. Two tests leave this container aside: one builds its own with a
 * refusing effect, the other applies a bare Buff.
 */
using QV.Buffs;
using QV.GameActors;

namespace QV.Tests.Buffs;

/// <summary>Grants, stacks, ends and rebinds buffs, also from inside their own events.</summary>
public class BuffContainerTests : IDisposable
{
    private readonly GameHost _game = new();
    private readonly List<string> _diary = [];
    private readonly List<BuffData> _rows = [];
    private readonly Fighter _fighter = Fighter.New();
    private readonly BuffContainer _buffs;

    public BuffContainerTests()
    {
        // The key lookup gives the root row, the first with that key or null; resolveGroup gives
        // all rows that share it.
        _buffs = new BuffContainer(
            _fighter,
            key => _rows.Find(row => row.Key == key),
            resolveGroup: root => _rows.Where(row => row.Key == root.Key).ToList());
        _buffs.OnBuffAdded += buff => _diary.Add($"{buff.BuffKey} added");
        _buffs.OnBuffRemoved += buff => _diary.Add($"{buff.BuffKey} leaves at {Attack}");
    }

    /// <summary>
    /// Read afresh at each use, so a listener sees the value in the middle of a removal.
    /// </summary>
    private int Attack => _fighter.CombatUnit!.GetStatByTag("Attack").GetFinalValueInt();

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Rows_of_one_key_act_as_one_buff_for_the_longest_time_and_go_in_order()
    {
        _fighter.CombatUnit!.GetStatByTag("Attack").SetBaseValue(100f);
        _rows.Add(new BuffData { Key = "Rage", Duration = 3f, StatTag = "Attack", Value = "50" });
        _rows.Add(new BuffData { Key = "Rage", Duration = 5f, StatTag = "Speed", Value = "10", CalculationType = "PercentIncrease" });

        var buff = _buffs.Grant("Rage")!;
        buff.OnBuffRemoved += gone => _diary.Add($"{gone.BuffKey} removed at {Attack}");
        // 100 and a flat 50 make 150; of 3 and 5 seconds the longer counts, and two rows are still
        // one stack.
        Assert.Equal((150, 5f, 1), (Attack, buff.RemainingDuration, buff.CurrentStacks));

        _buffs.Tick(4.9f);
        Assert.True(_buffs.HasBuff("Rage"));
        _buffs.Tick(0.2f);
        Assert.Equal((100, false, null), (Attack, _buffs.HasBuff("Rage"), buff.RootBuffData));
        // The container tells first, then the buff itself, both while the 50 still applies; Attack
        // falls back to 100 after the listeners have run.
        Assert.Equal(["Rage added", "Rage leaves at 150", "Rage removed at 150"], _diary);
    }

    [Theory]
    [InlineData(0, 5)]
    [InlineData(3, 3)]
    [InlineData(-1, 0)]
    public void Stacks_stop_at_the_cap_but_a_refused_one_still_refreshes(int maxStacks, int expected)
    {
        // A cap of 0 means no limit, and -1 lets none in.
        _rows.Add(new BuffData { Key = "Frost", Duration = 4f, MaxStacks = maxStacks });
        for (var i = 0; i < 5; i++)
        {
            _buffs.Grant("Frost", refreshExisting: true);
            _buffs.Tick(0.5f);
        }

        Assert.Equal(expected, _buffs.CountStacks("Frost"));
        // A grant sets 4 seconds and the last tick takes 0.5. With a cap of 3, stacks not
        // refreshed by the two refused grants would be down to 2.5. For -1 the list is empty and
        // All passes.
        Assert.All(_buffs.ActiveBuffs, buff => Assert.Equal(3.5f, buff.RemainingDuration));
    }

    [Fact]
    public void Removal_takes_the_newest_first_and_only_those_of_the_named_ability()
    {
        _rows.Add(new BuffData { Key = "Frost" });
        foreach (var ability in new[] { "A", "B", "A", "B" })
            _buffs.Grant("Frost", sourceAbilityKey: ability);

        // Of A B A B the third goes, which leaves A B B. The empty ability then matches any, and
        // the two newest are the Bs.
        Assert.Equal(1, _buffs.Remove("Frost", "A", 1));
        Assert.Equal("ABB", string.Concat(_buffs.ActiveBuffs.Select(buff => buff.SourceAbilityKey)));
        Assert.Equal(2, _buffs.Remove("Frost", "", 2));
        Assert.Equal("A", string.Concat(_buffs.ActiveBuffs.Select(buff => buff.SourceAbilityKey)));
    }

    [Fact]
    public void What_is_granted_by_a_falling_buff_waits_for_the_next_tick_and_is_refused_while_all_go()
    {
        _rows.Add(new BuffData { Key = "Egg", Duration = 1f });
        _rows.Add(new BuffData { Key = "Chick", Duration = 1f });
        Buff? hatched = null;
        // Grants from inside the removal event. For other buffs hatched keeps its value, so the
        // null at the end can come only from a refused grant.
        _buffs.OnBuffRemoved += buff => hatched = buff.BuffKey == "Egg" ? _buffs.Grant("Chick") : hatched;

        _buffs.Grant("Egg");
        _buffs.Tick(5f);
        // The tick of 5 seconds would have used up the chick's single second had it reached the
        // chick.
        Assert.Equal(1f, hatched!.RemainingDuration);

        _buffs.Grant("Egg");
        _buffs.Clear();
        Assert.Null(hatched);
        Assert.Empty(_buffs.ActiveBuffs);
    }

    [Fact]
    public void A_failing_listener_never_leaves_a_buff_half_removed()
    {
        _rows.Add(new BuffData { Key = "Stun", StatTag = "Attack", Value = "-10" });
        var buff = _buffs.Grant("Stun")!;
        buff.OnBuffRemoved += _ => throw new InvalidOperationException("listener");

        // The exception reaches the caller, yet stat, stun and row are undone: the cleanup must
        // not depend on listeners returning.
        Assert.Throws<InvalidOperationException>(() => _buffs.RemoveInstance(buff));
        Assert.Equal((0, false, null), (Attack, _fighter.IsStunned, buff.RootBuffData));
    }

    [Fact]
    public void An_effect_may_refuse_its_buff()
    {
        // The third argument supplies the effect. Refusal takes the buff off while it is being
        // applied, and Grant then answers null.
        var buffs = new BuffContainer(_fighter, _ => new BuffData { Key = "Fear", StatTag = "Attack", Value = "-10" }, _ => new Refusal());
        Assert.Null(buffs.Grant("Fear"));
        Assert.Equal((0, 0), (Attack, buffs.ActiveBuffs.Count));
    }

    [Fact]
    public void A_buff_without_a_container_comes_off_and_goes_on_again()
    {
        var row = new BuffData { Key = "Focus", StatTag = "Attack", Value = "5" };
        var buff = new Buff();
        for (var time = 0; time < 2; time++)
        {
            // Two rows of 5 add 10 but count as one stack. The second round shows that Remove
            // leaves the instance fit for another Apply.
            buff.Apply(row, _fighter, sourceActor: null, group: [row, row]);
            Assert.Equal((10, 1), (Attack, buff.CurrentStacks));
            buff.Remove();
            Assert.Equal((0, 0), (Attack, buff.CurrentStacks));
        }
    }

    [Fact]
    public void Rebinding_takes_new_values_keeps_the_time_and_refuses_another_layout()
    {
        _rows.Add(new BuffData { Key = "Rage", Duration = 3f, StatTag = "Attack", Value = "50" });
        var buff = _buffs.Grant("Rage")!;
        _buffs.Tick(1f);

        var next = new BuffData { Key = "Rage", Duration = 9f, StatTag = "Attack", Value = "80" };
        Assert.True(buff.RebindValues(next, [next], null));
        // 3 seconds less 1 leaves 2: the new Duration of 9 is not taken over, while the value goes
        // from 50 to 80.
        Assert.Equal((80, 2f), (Attack, buff.RemainingDuration));

        var other = new BuffData { Key = "Rage", StatTag = "Speed", Value = "1" };
        Assert.Throws<ArgumentException>(() => buff.RebindValues(other, [other], null));
        // The refused rebind leaves the earlier values in force.
        Assert.Equal(80, Attack);
    }

    [Theory]
    [InlineData(2.6f, "3")]
    [InlineData(0.44f, "0,4")]
    [InlineData(-1f, "0,0")]
    public void Remaining_time_reads_as_players_write_it(float remaining, string expected)
    {
        PlayerCulture.Current = new("de-DE");
        _rows.Add(new BuffData { Key = "Rage", Duration = 10f, AnimationSpeedPercent = "87.5", Value = "12" });
        var buff = _buffs.Grant("Rage")!;
        // Ticks the buff itself, not its container. The last case carries it to 11 of its 10
        // seconds, which must read as zero and not as a negative time.
        buff.Tick(10f - remaining);
        Assert.Equal(expected, buff.GetRemainingDuration());
        Assert.True(_rows[0].TryGetAnimationSpeedPercent(out var percent)); // data never follows the device
        // By German rules the dot would separate thousands and give 875.
        Assert.Equal(87.5f, percent);
    }

    private sealed class Refusal : BuffEffect
    {
        public override void OnApply(Buff buff) => buff.Remove();
    }
}
