/*
 * Checks which skill answers for a key when several share it, when one is destroyed and when the
 * key is blank; the lookup ignores case.
 */
using QV.GameActors;

namespace QV.Tests.GameActors;

public class SkillRegistryTests
{
    [Fact]
    public void The_oldest_living_skill_of_a_key_answers()
    {
        using var game = new GameHost();
        var fighter = Fighter.New();
        var first = new SceneObject("First").Add(new Skill("FireBall"));
        var second = new SceneObject("Second").Add(new Skill("fireball"));
        fighter.RegisterSkill(first);
        fighter.RegisterSkill(second);
        // Registering again does not move the first skill behind the second.
        fighter.RegisterSkill(first);
        fighter.RegisterSkill(new SceneObject("Nameless").Add(new Skill(" ")));

        Assert.Same(first, fighter.GetSkill("FIREBALL"));
        // A destroyed skill is passed over without being unregistered.
        first.Object.Destroy();
        Assert.Same(second, fighter.GetSkill("FIREBALL"));
        fighter.UnregisterSkill(second);
        Assert.Null(fighter.GetSkill("FIREBALL"));
        Assert.Null(fighter.GetSkill(" "));
    }

    private sealed class Skill(string key) : Component, IActorSkill
    {
        public string SkillKey => key;
    }
}
