using Velmoor.Game.Attacks;
using Velmoor.Game.Attacks.Numbers;
using Velmoor.Game.Attacks.Rows;
using Velmoor.Game.Heroes.Rows;

namespace Velmoor.Game.Tests.Attacks;

public class DamageTagPrefixTests
{
    private static readonly DamageTagPrefixSettings Settings = new()
    {
        Entries =
        [
            new() { DamageTag = "Fire", Prefix = "^", Target = DamageTagAffixTarget.Enemy },
            new() { DamageTag = " fire ", Prefix = "*", Suffix = "!" },
            new() { DamageTag = "Melee", Suffix = " near" },
        ],
    };

    [Theory]
    [InlineData(ElementalType.Fire, "", DamageTagAffixTarget.Hero, "*12!")]
    [InlineData(ElementalType.Fire, "", DamageTagAffixTarget.Enemy, "^12")]
    [InlineData(ElementalType.Ice, "Fire", DamageTagAffixTarget.Hero, "12")]
    [InlineData(ElementalType.None, "Fire", DamageTagAffixTarget.Hero, "*12!")]
    [InlineData(ElementalType.None, "Ice", DamageTagAffixTarget.Hero, "12 near")]
    public void Damage_is_marked_by_its_hit_then_the_skill_then_the_attack(ElementalType hit, string element, DamageTagAffixTarget target, string expected)
    {
        var skill = new SkillData { ElementalType = element };
        var attack = new AttackData { Tags = "Heavy;melee" };

        var once = Settings.ApplyPrefix("12", hit, skill, attack, target);
        Assert.Equal(expected, once);
        Assert.Equal(expected, Settings.ApplyPrefix(once, hit, skill, attack, target));
    }
}
