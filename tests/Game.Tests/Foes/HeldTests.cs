using QV.StylizedAnimation;
using Velmoor.Engine.Drawing;
using Velmoor.Engine.Input;
using Velmoor.Game.Actors;
using Velmoor.Game.Actors.Enemies;
using Velmoor.Game.Actors.Foes;
using Velmoor.Game.Attacks;
using Velmoor.Game.Attacks.Actions;
using Velmoor.Game.Attacks.Launchers;
using Velmoor.Game.DevTools;
using Velmoor.Game.Gear;
using Velmoor.Game.Tests.Gear;
using Velmoor.Game.Tests.Heroes;

namespace Velmoor.Game.Tests.Foes;

/// <summary>Who is stunned, frozen or afraid does nothing until he is free, and then goes on fighting.</summary>
public sealed class HeldTests
{
    public static TheoryData<string, string> Kinds => FoeActionTests.Kinds;
    public static TheoryData<string, string> AllActions => FoeActionTests.AllActions;

    [Theory]
    [MemberData(nameof(Kinds))]
    public void A_held_foe_neither_strikes_nor_turns_nor_runs_on(string key, string action)
    {
        using var duel = new Duel(key, distance: 6f, framesPerSecond: 30);
        var (foe, hero, warning) = (duel.Foe, duel.Hero, FoeDesign.Of(key).Actions[action].Warning);
        var deeds = RecordDeeds(duel, action);
        duel.Script($"PlayAction(\"{action}\", 0)\nAttackCooldown(0.3)");
        var faults = new List<string>();
        foreach (var status in (string[])["Stun", "Freeze", "Fear"])
        {
            foreach (var seconds in (float[])[0f, warning / 2f, warning - 0.05f, warning + 0.05f, warning + 0.4f])
            {
                foe.ClearBuffs();
                duel.Game.RunUntil(() => !foe.isCastingSkill, what: $"The end of {action} before {status} at {seconds:0.00}");
                foe.WarpTo(Vector3.UnitZ * 6f);
                hero.WarpTo(Vector3.Zero);
                var plays = duel.Begun.Count;
                duel.Game.RunUntil(() => CalledNobody() && duel.Begun.Count > plays, what: $"The next {action} before {status} at {seconds:0.00}");
                duel.Game.Run(seconds);

                foe.GrantBuff(status, hero);
                if (!foe.IsHeld)
                    continue; // bosses shrug off a stun

                deeds.Clear();
                hero.WarpTo(new Vector3(4f, 0f, 1f)); // something to turn to
                var (place, facing) = (foe.Transform.Position, foe.Transform.Forward);
                var warnings = ListWarnings();
                for (duel.Game.Step(); foe.IsHeld; duel.Game.Step())
                {
                    if ((FindFault(status, place, facing) ?? FindChange(status, warnings)) is not { } fault)
                        continue;
                    faults.Add($"{status} at {seconds:0.00}: {fault}");
                    break;
                }
            }
        }

        foe.ClearBuffs();
        duel.Game.RunUntil(() => CalledNobody() && deeds.Count > 0, what: "The next blow");
        Assert.Empty(faults);

        string? FindFault(string status, Vector3 place, Vector3 facing)
        {
            var (threat, now) = (hero.Transform.Position, foe.Transform.Position);
            if (deeds.Count > 0 || (foe.IsDashing && status != "Freeze"))
                return string.Join(',', deeds.Append($"runs: {foe.IsDashing}"));
            if (status == "Fear")
                return Vector3.Distance(threat, now) < Vector3.Distance(threat, place) - 0.3f ? "comes near" : null;
            return Vector3.Distance(place, now) > 0.1f || Vector3.Distance(facing, foe.Transform.Forward) > 0.01f ? "moves or turns" : null;
        }

        // Ice keeps the warning for later, with all that is left of it.
        string? FindChange(string status, List<string> warnings) => status != "Freeze" || ListWarnings().SequenceEqual(warnings)
            ? null
            : $"{string.Join(", ", warnings)} becomes {string.Join(", ", ListWarnings())}";

        List<string> ListWarnings() => [.. foe.FindAllInChildren<GroundMark>().Where(static mark => mark.Color == GroundMark.Danger)
            .Select(static mark => $"{mark.Form} {mark.Fill:0.0} at {mark.Transform.Position.X:0.0} {mark.Transform.Position.Z:0.0} to {mark.Transform.Forward.X:0.0}")];

        static bool CalledNobody()
        {
            FoeActionTests.Called.ForEach(helper => helper.ForceDestroy());
            return true;
        }
    }

    [Trait("Rows", "many")]
    [Theory(Explicit = true)]
    [MemberData(nameof(AllActions))]
    public void So_it_is_with_every_action_of_every_foe(string key, string action) => A_held_foe_neither_strikes_nor_turns_nor_runs_on(key, action);

    [Theory]
    [MemberData(nameof(Kinds))]
    public void Ice_keeps_an_action_for_later(string key, string action)
    {
        var warning = FoeDesign.Of(key).Actions[action].Warning;
        var deeds = Act(freezeAfter: null);
        foreach (var seconds in (float[])[warning / 2f, warning + 0.05f, warning + 0.2f])
            Assert.Equal(deeds, Act(seconds));

        string Act(float? freezeAfter)
        {
            using var duel = new Duel(key, distance: 4f, framesPerSecond: 30);
            var deeds = RecordDeeds(duel, action);
            duel.Script($"PlayAction(\"{action}\", 0)\nDelay(100)");
            duel.Game.RunUntil(() => duel.Begun.Count > 0);
            if (freezeAfter is { } seconds)
            {
                duel.Game.Run(seconds);
                duel.Foe.GrantBuff("Freeze", duel.Hero);
            }

            duel.Game.Run(8f);
            return $"{string.Join(' ', deeds)}, hits: {duel.Hits.Count}";
        }
    }

    [Theory]
    [MemberData(nameof(Kinds))]
    public void Ice_keeps_no_action_of_a_foe_who_must_go_home(string key, string action)
    {
        using var duel = new Duel(key, distance: 6f, framesPerSecond: 30);
        var (foe, deeds) = (duel.Foe, RecordDeeds(duel, action));
        duel.Script($"PlayAction(\"{action}\", 0)\nDelay(100)");
        duel.Game.RunUntil(() => duel.Begun.Count > 0);
        duel.Game.Run(FoeDesign.Of(key).Actions[action].Warning / 2f);
        deeds.Clear();

        foe.SetToAlert(invokeOthers: false);
        foe.GrantBuff("Freeze", duel.Hero);
        foe.ConfigureCombatRules(new EnemyCombatRules(60f, 25f, 10f));
        foe.SetSpawnOrigin(foe.Transform.Position + Vector3.UnitZ * 6f);
        duel.Hero.WarpTo(Vector3.UnitZ * -40f);
        while (foe.IsHeld)
            duel.Game.Step();
        Assert.Equal((true, true), (foe.IsRetreating, foe.IsInDefaultState));
        duel.Game.RunUntil(() => !foe.IsRetreating, withinSeconds: 10f);

        Assert.Empty(deeds);
        Assert.Empty(duel.Warnings);
    }

    [Theory]
    [InlineData("Stomp", 1.5f)]
    [InlineData("MerryGoRound", 1.5f)]
    [InlineData("Gatecrash", 7f)]
    [InlineData("BladeTempest", 6f)]
    [InlineData("ArcaneVolley", 1.5f)]
    [InlineData("DoubleShot", 5f)]
    public void Ice_takes_nothing_from_a_skill(string key, float distance)
    {
        var hits = Cast(freezeAfter: null);
        foreach (var seconds in (float[])[0f, 0.1f, 0.2f, 0.5f])
            Assert.Equal(hits, Cast(seconds));

        int Cast(float? freezeAfter)
        {
            using var fight = new SkillFight(key);
            var foe = fight.AddFoe(0f, distance);
            fight.RunUntilCast();
            var cast = fight.Skill.LatestCombatMessageChainId;
            if (freezeAfter is { } seconds)
            {
                fight.Game.Run(seconds);
                fight.Hero.GrantBuff("Freeze", foe);
            }

            fight.Game.Run(6f);
            return fight.Hits.Count(hit => hit.combatMessageChainId == cast);
        }
    }

    [Theory]
    [InlineData("Pim", "WoodenSword")]
    [InlineData("Pim", "HazelStaff")]
    [InlineData("Aldren", "WoodenSword")]
    [InlineData("Aldren", "SoupLadle")]
    [InlineData("Ysolde", "DuskBow")]
    [InlineData("Oru", "OldRoot")]
    [InlineData("Oru", "HazelStaff")]
    public void A_held_hero_neither_strikes_nor_turns(string heroKey, string weaponKey)
    {
        using var game = new GameHost();
        Arena.Open();
        var hero = Arena.AddHero(heroKey, isUnlocked: true);
        Wardrobe.Wear(weaponKey);
        var post = Posts.Add(new Vector3(0f, 0f, 1.5f));
        foreach (var status in (string[])["Stun", "Freeze", "Fear"])
        {
            for (var frames = 0; frames < 150; frames += 7) // a row of three blows takes longer than two seconds
            {
                var blows = LatestBlow();
                post.WarpTo(new Vector3(0f, 0f, 1.5f));
                game.RunUntil(() => LatestBlow() != blows, withinSeconds: 3f, what: $"A blow before {status} after {frames} frames");
                game.Run(frames / 60f);

                hero.ClearBuffs();
                hero.ApplyStatusEffect(status, post, hero);
                Assert.True(hero.IsHeld);
                post.WarpTo(new Vector3(1.5f, 0f, 0f)); // something to turn to
                blows = LatestBlow();
                var facing = hero.Transform.Forward;
                while (hero.IsHeld)
                {
                    Assert.True(LatestBlow() == blows, $"{status} after {frames} frames: strikes");
                    Assert.True(status == "Fear" || hero.Transform.Forward == facing, $"{status} after {frames} frames: turns");
                    game.Step();
                }
            }
        }

        int LatestBlow() => hero.uniqueWeapon!.ActiveBasicAttackChainId;
    }

    [Theory]
    [InlineData("Stun")]
    [InlineData("Freeze")]
    public void The_mount_of_a_held_rider_does_not_gallop_on_the_spot(string status)
    {
        using var game = new GameHost();
        Arena.Open();
        var hero = Arena.AddHero("Aldren", isUnlocked: true);
        Wardrobe.Wear("PatientGoat");
        var legs = game.Get<Mount>().mountAnimator;
        Controls.Press(Key.W);
        game.RunUntil(() => hero.isMounted && legs.GetFloat(CharacterActor.anim_y) > 0.9f);

        hero.ApplyStatusEffect(status, hero, hero);
        game.Run(0.1f);
        Assert.Equal(0f, legs.GetFloat(CharacterActor.anim_y));
        game.RunUntil(() => legs.GetFloat(CharacterActor.anim_y) > 0.9f, withinSeconds: 4f);
    }

    private static List<string> RecordDeeds(Duel duel, string action)
    {
        var (deeds, root) = (new List<string>(), duel.Foe.ActionContainer.Object.FindChild(action)!);
        foreach (var state in root.FindAllInChildren<StylizedAnimationState_CharacterActorBase>(includeInactive: true))
            state.AddEventAction(AnimationEventType.ActionPoint, () => deeds.Add("acts"));
        foreach (var launcher in root.FindAllInChildren<BulletLauncher>(includeInactive: true))
            launcher.OnBulletLaunched += _ => deeds.Add("fires");
        foreach (var blow in root.FindAllInChildren<AttackAOE>(includeInactive: true))
            blow.AttackInitEvents.Add(() => deeds.Add("strikes"));
        return deeds;
    }
}
