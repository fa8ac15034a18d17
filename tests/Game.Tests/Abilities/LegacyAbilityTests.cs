/*
 * Checks the older, column-based form of ability rows: triggers, conditions, functions, stacks,
 * timers and cards. Table turns short Column=cell texts into JSON rows, and Begin opens a Bout
 * with them and grants "It" to the hero. A test then hits, walks or lets time run, and reads
 * stats, stacks or the scene. Rows with the same key act as one group, in which the first row can
 * decide for the others. Tests that need another giver or receiver build the Bout themselves.
 */
using System.Text.Json.Nodes;
using Velmoor.Game.Abilities;
using Velmoor.Game.Abilities.Views;
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks;
using Velmoor.Game.Gear;
using static Velmoor.Game.Tests.Abilities.Bout;

namespace Velmoor.Game.Tests.Abilities;

/// <summary>The older form of the table, which the game's own doesn't use. Rows are written as Column=cell, and their key is "It" unless they say otherwise.</summary>
public class LegacyAbilityTests
{
    /// <summary>
    /// These fragments are joined with spaces and later split at spaces and equals signs, so no
    /// cell may contain either.
    /// </summary>
    private const string OnHit = "Trigger=OnAttackAfterHit";
    /// <summary>
    /// Gives the receiver 5 Might per stack, hence 10 after two hits and 15 at a cap of three.
    /// </summary>
    private const string Might = "AbilityTarget=AbilityReceiver AbilityFunction=SetStatModifier StatTag=Might Value=5";
    /// <summary>
    /// The percentage becomes a factor: 87.5% is read back as 0.875.
    /// </summary>
    private const string Haste = "AbilityTarget=Self AbilityFunction=SetAnimSpeed AbilityFunctionValue=87.5%";
    /// <summary>
    /// Names the template that BuildPebble provides at the end of this class.
    /// </summary>
    private const string Shoot = "AbilityTarget=Defender AbilityFunction=SpawnBullet AbilityFunctionValue=TestPebble;1.5";

    /// <summary>A row that acts on a hit, and what a hero with 400 health must see after two.</summary>
    private static readonly Dictionary<AbilityFunction, (string Row, Func<Bout, bool> Shows)> Functions = new()
    {
        [AbilityFunction.None] = ("AbilityFunction=Nonsense MaxStack=3", b => b.Hero.GetStatusStackCount("It") == 2),
        [AbilityFunction.SetStatModifier] = ($"{Might} MaxStack=3", b => b.Stat("Might") == 10),
        [AbilityFunction.SetAnimSpeed] = (Haste, b => b.Hero.GetModifiedAnimationSpeed() == 0.875f),
        [AbilityFunction.SpawnBullet] = (Shoot, b => Scene.FindAll<Bullet>().Count(bullet => bullet.Transform.Position.Y > 1f) == 2),
        [AbilityFunction.TakeDamage] = (Calls("Defender", "TakeDamage", "Frostgale"), b => Wounds(b.Foe) > 40),
        [AbilityFunction.Flee] = (Calls("Defender", "Flee"), b => b.Hero.Transform.Position.Z > 0f),
        [AbilityFunction.GiveAbility] = (Calls("Defender", "GiveAbility", "Mark"), b => b.Foe.HasAbility("Mark")),
        [AbilityFunction.Revive] = (Calls("Self", "Revive"), b => b.Hero.GetCurrentHealth() == 500),
        [AbilityFunction.ApplyStatusEffect] = (Calls("Defender", "ApplyStatusEffect", "Poison"), b => b.Foe.GetStatusStackCount("Poison") == 2),
        [AbilityFunction.RestoreHealthByRatio] = (Calls("Self", "RestoreHealthByRatio", "1.25%"), b => b.Hero.GetCurrentHealth() == 400 + 2 * 12),
        [AbilityFunction.RecoverMana] = (Calls("Self", "RecoverMana") + " Value=3", b => b.Stat("Mana") == 6),
        [AbilityFunction.Heal] = (Calls("Attacker", "Heal") + " Value=2*7", b => b.Hero.GetCurrentHealth() == 428),
        [AbilityFunction.KillGameActor] = (Calls("Self", "KillGameActor"), b => b.Hero.IsDead),
        [AbilityFunction.RemoveStatModifier] = ($"{Might} MaxStack=3 {Ends("RemoveStatModifier")}", b => b.Stat("Might") == 0),
        [AbilityFunction.RemoveAnimationSpeedModifier] = ($"{Haste} {Ends("RemoveAnimationSpeedModifier")}", b => b.Hero.GetModifiedAnimationSpeed() == 1f),
        [AbilityFunction.RemoveAbility] = ("AbilityFunction=RemoveAbility", b => !b.Hero.HasAbility("It")),
        [AbilityFunction.DestroySpawnedBullet] = ($"{Shoot} {Ends("DestroySpawnedBullet")}", b => Scene.Find<Bullet>() is null),
        [AbilityFunction.TakeAOEDamageByPercent] = (Calls("Defender", "TakeAOEDamageByPercent", "2") + " Value=300", b => Wounds(b.Near) == 3 * Wounds(b.Foe) && Wounds(b.Far) == 0),
        [AbilityFunction.ApplyStatusEffectNearbyTargets] = (Calls("Defender", "ApplyStatusEffectNearbyTargets", "Slow;1") + " Value=4", b => b.Near.HasStatus("Slow") && !b.Far.HasStatus("Slow")),
        [AbilityFunction.RemoveAbilityFromTarget] = (Calls("Self", "RemoveAbilityFromTarget", "Mark"), b => !b.Hero.HasAbility("Mark")),
        [AbilityFunction.GrantBuff] = (Calls("Self", "GrantBuff", "Glint"), b => b.Hero.CountBuffStacks("Glint") == 2),
    };

    /// <summary>
    /// Taken from the table above, so a new entry there becomes a test case by itself. A function
    /// without an entry is not noticed here; ReduceCooldown, EquipmentAction and DebugMessage need
    /// a setup of their own and have separate tests.
    /// </summary>
    public static TheoryData<AbilityFunction> EachFunction => [.. Functions.Keys];

    /// <summary>
    /// Expected values count two hits. RestoreHealthByRatio with 1.25% of 1000 gives 12.5, cut to
    /// 12 at each hit, so 24 and not 25 in all. Heal with 2*7 gives 14 twice and takes 400 to 428.
    /// </summary>
    [Theory]
    [MemberData(nameof(EachFunction))]
    public void A_function_does_its_work(AbilityFunction function)
    {
        using var bout = Begin($"{OnHit} {Functions[function].Row}", "Key=Mark");
        // The hero needs Mark beforehand, or RemoveAbilityFromTarget would pass without removing
        // anything.
        bout.Grant("Mark");
        // Set after the grant and well below the maximum, so that healing and Revive have room to
        // show.
        Set(bout.Hero, "Health", 400f);
        // The cap must lie above the 6 mana that two hits recover.
        Set(bout.Hero, "MaxMana", 10f);
        Set(bout.Hero, "Mana", 0f);

        bout.Hit();
        bout.Hit();
        bout.Game.Step();

        Assert.True(Functions[function].Shows(bout));
    }

    [Fact]
    public void A_hit_can_take_a_second_off_a_cooldown()
    {
        // No amount is given in the row, and one second is taken off.
        using var bout = Begin($"{OnHit} {Calls("Self", "ReduceCooldown")}");
        var skill = bout.AddRestingSkill();
        var before = skill.GetCooldownRemaining();

        bout.Hit();

        Assert.Equal(before - 1f, skill.GetCooldownRemaining(), 3);
    }

    [Fact]
    public void A_piece_of_gear_plays_its_own_actions()
    {
        // The bout is built without Begin, since the ability has to be granted with the piece of
        // gear as its giver: that is how the function reaches the actions of the piece.
        using var bout = new Bout(Table($"{OnHit} AbilityFunction=EquipmentAction"));
        var (piece, played) = (new SceneObject("Piece").Add<Equipment>(), 0);
        piece.Ability_EquipmentActions.Add(() => played++);
        bout.Hero.GrantAbility("It", piece, bout.Hero);

        bout.Hit();

        Assert.Equal(1, played);
    }

    [Fact]
    public void A_kill_without_a_hit_still_has_its_record()
    {
        using var bout = new Bout(Table($"Trigger=OnAbilityInit {Calls("AbilityReceiver", "KillGameActor")}"));
        AttackMessage? record = null;
        // Must be added before the ability, which kills within AddAbility; nothing is stepped
        // before the record is read.
        bout.Foe.OnDeathEvent.Add(message => record = message);

        bout.Foe.AddAbility("It", bout.Hero, bout.Foe);

        // The giver of the ability counts as the attacker, although no attack took place.
        Assert.Equal((bout.Hero, bout.Foe), (record?.attacker, record?.defender));
    }

    [Fact]
    public void Entries_of_another_shape_are_left_out_of_a_cell()
    {
        // Armor(Dexterity) lacks the second argument and is dropped without an error, while its
        // neighbour is kept.
        Assert.Equal([new("Attack", "Strength", 2)], DynamicFunctions.ExtraDataEntryToAttributeScaling("Attack(Strength, 2);Armor(Dexterity)"));
        Assert.Equal(7f, Assert.Single(DynamicFunctions.ExtractDataEntryToStatModifiers("Attack(3, Additive, 2);Armor(1)", 5)).GetValue());
    }

    /// <summary>
    /// The single row has the ID 0, which the messages repeat. Nobody appears twice because one hit
    /// writes both lines, and each case looks for one of them.
    /// </summary>
    [Theory]
    [InlineData("Defender", "DebugMessage", "DebugMessage{0}")]
    [InlineData("Nobody", "Heal", "Unknown attack defender target type: Nobody for ability 0")]
    [InlineData("Nobody", "Heal", "abilityTarget is null for Heal in ability 0")]
    [InlineData("Defender", "SpawnBullet", "Invalid SpawnBullet value '' for ability 0")]
    public void A_row_that_is_being_debugged_tells_what_it_does_or_lacks(string target, string function, string told)
    {
        using var bout = Begin($"{OnHit} {Calls(target, function)} IsDebug=true");
        var lines = new List<string>();
        Log.Listen(line => lines.Add(line.Text));

        bout.Hit();

        Assert.Contains(told.Replace("{0}", bout.Foe.Object.Name), lines);
    }

    /// <summary>
    /// A leading ! turns the condition around, so a RollChance with !much, which is no number, lets
    /// the hit count. GameActorHasAnyAbility is content with Slow alone. EqualTo;2;4000 holds
    /// because two of the three foes are within that range.
    /// </summary>
    [Theory]
    [InlineData("Condition=GameActorIsElite StartConditionTarget=Defender", 0)]
    [InlineData("Condition=GameActorIsElite StartConditionTarget=Defender ConditionValue=!", 1)]
    [InlineData("Condition=GameActorIsElite", 1)] // with nobody to check, nothing is checked
    [InlineData("Condition=RollChance StartConditionTarget=Attacker ConditionValue=!much", 1)]
    [InlineData("Condition=GameActorHasAnyAbility StartConditionTarget=Defender ConditionValue=Stun;Slow", 1)]
    [InlineData("Condition=GameActorHealthRatioLessThan StartConditionTarget=Defender ConditionValue=0.2", 1)]
    [InlineData("Condition=GameActorHealthRatioGreaterThan StartConditionTarget=Defender ConditionValue=0.2", 0)]
    [InlineData("Condition=ExecutionCheck StartConditionTarget=Defender", 1)]
    [InlineData("Condition=IsCriticalHit StartConditionTarget=Defender", 0)]
    [InlineData("Condition=RollAgainstStats StartConditionTarget=Self ConditionValue=MaxHealth", 1)]
    [InlineData("Condition=GameActorCountCheck StartConditionTarget=Self ConditionValue=Enemy;EqualTo;2;4000", 1)]
    [InlineData("StartConditionTarget=Self RequireAllConditions=true", 0)]
    public void A_hit_counts_when_the_condition_holds(string row, int stacks)
    {
        // The second row has the same key and a condition of its own. It matters in the last case,
        // where RequireAllConditions makes it count and the hit fails.
        using var bout = Begin($"{OnHit} MaxStack=-1 {row}", "Condition=OnUpdate");
        Set(bout.Hero, "ExecutionThreshold", 20f);
        // This leaves the foe below the 0.2 of the ratio cases and within the execution threshold
        // of 20.
        Set(bout.Foe, "Health", 150f);
        bout.Foe.GrantBuff("Slow");

        bout.Hit();

        Assert.Equal(stacks, bout.Hero.GetStatusStackCount("It"));
    }

    /// <summary>
    /// OnConditionPass acts in each of the twelve frames. OnTick acts once and then stops, unless
    /// RefreshTimerOnDoAbility lets it act again. A distance of 4500 is covered twice in twelve
    /// strides, which fits thousandths: 4.5 and 9, with 13.5 out of reach.
    /// </summary>
    [Theory]
    [InlineData("Condition=DistanceTraveled ConditionValue=4500", 2)]
    [InlineData("Condition=DeltaTime ConditionValue=70", 3)]
    [InlineData("Trigger=OnTick", 1)]
    [InlineData("Trigger=OnTick RefreshTimerOnDoAbility=true", 12)]
    [InlineData("Trigger=OnConditionPass", 12)]
    public void Some_rows_act_by_the_frame(string row, int stacksAfterTwelveStrides)
    {
        using var bout = Begin($"MaxStack=-1 {row}");

        bout.Walk(12);

        Assert.Equal(stacksAfterTwelveStrides, bout.Hero.GetStatusStackCount("It"));
    }

    [Fact]
    public void Stacks_stop_at_the_cap_end_with_the_timer_and_go_on_from_one()
    {
        // Duration is in milliseconds: the ability still holds after 0.5 seconds and has ended
        // after 1.1.
        using var bout = Begin($"{OnHit} {Might} MaxStack=3 Duration=1000 RefreshTimerOnDoAbility=true EndTrigger=OnDurationExpired ShowBuffView=true ValueSuffix=%");
        for (var i = 0; i < 5; i++)
            bout.Hit();
        bout.Game.Run(0.5f);
        var card = Scene.Get<AbilityCard>();
        Assert.Equal((15, "3", "15%"), (bout.Stat("Might"), card.stackCount.Text, card.specialValue.Text));

        bout.Game.Run(0.6f);
        // At the end of the timer the card is hidden but kept, and the next hit shows the same
        // card again.
        Assert.Equal((0, false), (bout.Stat("Might"), card.Object.Active));

        bout.Hit();
        // The timer sets the stacks back to one and not to zero, so the next hit makes two: 10
        // Might, not 5. RemoveAbility, by contrast, destroys the card.
        Assert.Equal((10, true), (bout.Stat("Might"), card.Object.Active));
        bout.Hero.RemoveAbility("It");
        Assert.Equal((0, false), (bout.Stat("Might"), card.Exists()));
    }

    [Fact]
    public void A_group_follows_its_oldest_handle_and_ends_with_the_last()
    {
        // The stat goes to the giver, which makes visible whom the group follows. The row "It" is
        // there because Begin grants that key.
        using var bout = Begin("Key=Gift Trigger=OnAbilityInit MaxStack=1 AbilityTarget=AbilityGiver AbilityFunction=SetStatModifier StatTag=Might Value=5", "Key=It");
        var (first, second) = (bout.Hero.GrantAbility("Gift", bout.Foe, bout.Hero)!, bout.Hero.GrantAbility("Gift", bout.Near, bout.Hero)!);

        first.Dispose();
        // Might moves from Foe to Near when the first handle is disposed: it is taken back from
        // the old giver as well as given to the new one.
        Assert.Equal((0f, 5f), (bout.Foe.OwnStat("Might"), bout.Near.OwnStat("Might")));
        second.Dispose();
        Assert.Equal((0f, false), (bout.Near.OwnStat("Might"), bout.Hero.HasAbility("Gift")));
    }

    [Fact]
    public void The_first_row_names_whom_the_condition_for_being_granted_asks()
    {
        // The second row has the condition and asks the giver, yet the receiver named in the first
        // row is the one checked. So Foe, who has Slow, can receive the ability but cannot pass it
        // on to Near. A refused grant returns null.
        using var bout = Begin("InitConditionTarget=AbilityReceiver", "InitCondition=GameActorHasAbility InitConditionValue=Slow InitConditionTarget=AbilityGiver");
        bout.Foe.GrantBuff("Slow");

        Assert.Null(bout.Near.GrantAbility("It", bout.Foe, bout.Near));
        Assert.NotNull(bout.Foe.GrantAbility("It", bout.Near, bout.Foe));
    }

    [Theory]
    [InlineData("Stun")]
    [InlineData("Freeze")]
    public void A_status_without_a_buff_holds_as_an_ability(string status)
    {
        // The bout gets no buff rows, so the status can be held only by the ability row that bears
        // its name.
        using var bout = new Bout(Table($"Key={status} Trigger=OnAbilityInit Duration=1000 EndTrigger=OnDurationExpired EndFunction=RemoveAbility"), buffs: "");

        bout.Foe.ApplyStatusEffect(status, bout.Hero, bout.Foe);
        Assert.True(IsHeld());
        bout.Game.Run(1.1f);
        Assert.False(IsHeld() || bout.Foe.HasStatus(status));

        // Stun shows in isStunned and Freeze in a movement animation speed of 0; either will do
        // for both cases.
        bool IsHeld() => bout.Foe.isStunned || bout.Foe.View.CurrentMovementAnimationSpeed == 0f;
    }

    [Fact]
    public void Keys_with_a_rule_of_their_own_keep_it()
    {
        // Nothing in these rows mentions Ignite, and DuelistBoost is just an empty row: the keys
        // themselves bring about what is checked below. Renaming a key here would take its
        // behaviour away.
        using var bout = Begin(
            $"Key=Simplicity Trigger=OnAbilityInit {Might.Replace("=5", "={CombatUnit(Mana:Value)}")}",
            $"Key=OnHit_IgniteEmpowerBuff {OnHit} MaxStack=3",
            "Key=Duelist Trigger=OnTick Condition=GameActorCountCheck ConditionValue=Enemy;EqualTo;1;3100 EndTrigger=OnConditionFail",
            "Key=DuelistBoost",
            "Key=It");
        foreach (var key in (string[])["Simplicity", "OnHit_IgniteEmpowerBuff", "Duelist"])
            bout.Grant(key);

        // Set after Simplicity was granted, so the 7 Might prove that the modifier follows the
        // mana and is not fixed at the grant.
        Set(bout.Hero, "Mana", 7f);
        for (var i = 0; i < 6; i++)
            bout.Hit();
        // Duelist works by OnTick and needs a frame; the hits alone do not set it off.
        bout.Game.Step();
        Assert.Equal((7, 4, true), (bout.Stat("Might"), bout.Foe.GetStatusStackCount("Ignite"), bout.Foe.HasAbility("DuelistBoost")));

        // Two strides change the number of enemies within 3100 from one, the condition fails, and
        // the boost is taken back.
        bout.Walk(2);
        Assert.False(bout.Foe.HasAbility("DuelistBoost"));
    }

    /// <summary>
    /// Without a value the column is still written, with empty text, so that Table finds something
    /// after the equals sign.
    /// </summary>
    private static string Calls(string target, string function, string value = "") =>
        $"AbilityTarget={target} AbilityFunction={function} AbilityFunctionValue={value}";

    /// <summary>
    /// Lets the end function run as soon as the ability has acted, which undoes its work within the
    /// same hit.
    /// </summary>
    private static string Ends(string function) => $"EndTrigger=OnDoAbility EndFunction={function}";

    private static Bout Begin(params string[] rows)
    {
        var bout = new Bout(Table(rows));
        bout.Grant("It");
        return bout;
    }

    /// <summary>
    /// Returns the objects joined by commas, without the brackets of an array. The ID is the
    /// position of the row, and a Key cell replaces the default: "Key=Mark" in second place gives
    /// ID 1 and Key Mark.
    /// </summary>
    private static string Table(params string[] rows) => string.Join(',', rows.Select((row, id) =>
    {
        var json = new JsonObject { ["ID"] = id, ["Key"] = "It" };
        foreach (var cell in row.Split(' ').Select(cell => cell.Split('=')))
            json[cell[0]] = cell[1] == "true" ? true : (JsonNode)cell[1];
        return json.ToJsonString();
    }));

    /// <summary>
    /// Found through the template name and not called here, so the name must match the one in
    /// Shoot.
    /// </summary>
    [Template("TestPebble")]
    private static void BuildPebble(SceneObject root) => root.Add<Bullet>();
}
