using Velmoor.Engine.Assets;
using Velmoor.Game.Actors.Behaviours;
using Velmoor.Game.Actors.Enemies;
using Velmoor.Game.Attacks.Actions;

namespace Velmoor.Game.Tests.Foes;

public sealed class ScriptCheckTests
{
    [Theory]
    [InlineData("CombatRules(0, 0, 5)", "Only one CombatRules declaration")]
    [InlineData("PlayAction(\"Bite\")", "Set this action's cast range")]
    [InlineData("PlayActions(\"Bite|bite\", \"CharacterData\")", "Unknown AI Action ID: bite")]
    [InlineData("PlayAction(\"Bite\", \"5\")", "Range must be")]
    [InlineData("StartCooldown(\" \", 1)", "StartCooldown needs a non-empty quoted cooldown name.")]
    [InlineData("StartCooldown(\"a, // b\", -1)", "StartCooldown needs finite")]
    [InlineData("CounterAtLeast(\"a\", 1.5)", "CounterAtLeast needs a non-negative integer")]
    [InlineData("HealthBelow(50)", "HealthBelow needs one health ratio")]
    [InlineData("BeginPhase(2, \"Bite\", 50)", "BeginPhase needs its number")]
    [InlineData("BeginPhase(2, \"Rage\")", "Unknown AI Action ID: Rage")]
    [InlineData("BeginPhase(3, \"Bite\")\nBeginPhase(1, \"Bite\")", "BeginPhase leaves out phase 2.")]
    [InlineData("ChaseTarget(1, 0, 2)", "Use ChaseTarget(time, travel)")]
    [InlineData("FaceTarget(1, 90, 5, \"Turret\")", "Missing facing Transform: Turret")]
    [InlineData("CompleteAny(\"Other\", \"Other\")", "CompleteAny requires different subtrees.")]
    [InlineData("Wait(Infinity)", "Numeric arguments must be finite.")]
    [InlineData("tree(\"Nowhere\")", "Missing subtree: Nowhere")]
    [InlineData("tree \"Root\"", "Recursive subtree call: Root")]
    [InlineData("Dance()", "there is no task Dance")]
    public void A_wrong_line_is_told_with_file_and_line_and_the_foe_stands_still(string line, string told)
    {
        using var duel = new Duel("Wolf");

        var error = Assert.Throws<InvalidOperationException>(() => duel.Script(line + "\nChaseTarget(0, 0)"));
        duel.Game.Run(0.5f);

        Assert.Contains("Test.txt line 4: " + told, error.Message);
        Assert.Equal(6f, duel.Distance, 0.01f);
    }

    [Theory]
    [InlineData("sequence\n  CombatRules(10, 8, 8)", "Alert range must be smaller")]
    [InlineData("sequence\n  CombatRules(10, -1, 8)", "must be finite, non-negative")]
    [InlineData("sequence\n  CombatRules(10, 8)", "needs spawn leash")]
    [InlineData("// why\n sequence\n  CombatRules(10, 0, 8)", "Put CombatRules first")]
    public void Wrong_combat_rules_are_refused(string root, string told) =>
        Assert.Contains(told, Assert.Throws<InvalidOperationException>(() => Read(root)).Message);

    [Fact]
    public void The_group_alert_range_may_be_left_out()
    {
        Assert.Equal(new EnemyCombatRules(10f, 0f, 8f, 8f), Read("sequence\n  CombatRules(10, 0, 8) // no leash"));
        Assert.Equal(new EnemyCombatRules(0f, 12f, 6f, 9f), Read("sequence\r\n  CombatRules(0, 12, 6, 9)"));
    }

    [Theory]
    [InlineData("Bite", true, "Duplicate AI Action ID: Bite")]
    [InlineData("Big bite", true, "Invalid AI Action ID on Extra")]
    [InlineData("Nip", false, "AI Action has a missing/unsupported target: Nip")]
    public void A_wrong_action_is_told_on_the_first_line(string id, bool hasAction, string told)
    {
        using var duel = new Duel("Wolf");
        var extra = duel.Foe.Object.AddChild("Extra");
        extra.Add<EnemyAIAction>().Configure(id, hasAction ? extra.Add<GameActorAction>() : null);

        Assert.Equal("Test.txt line 1: " + told, Assert.Throws<InvalidOperationException>(() => duel.Script("IsAlert()")).Message);
    }

    private static EnemyCombatRules? Read(string root) => EnemyAIScriptValidation.ReadCombatRules(new TextAsset("Test", "tree(\"Root\")\n " + root));
}
