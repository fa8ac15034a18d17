/*
 * Checks how affix rows are read, and how applied affixes are undone. The first tests parse the
 * type and the launcher override from plain rows. The others follow the cleanup actions that a
 * binding tracks on its handle: they run on Dispose, or when applying fails. Together they fix
 * what a binding may rely on when it throws partway.
 */
using QV.Affixes;

namespace QV.Tests.Affixes;

public class AffixServiceTests
{
    [Theory]
    [InlineData("statGRANT", AffixType.StatGrant)]
    [InlineData("", AffixType.AbilityGrant)]
    [InlineData("Nonsense", AffixType.AbilityGrant)]
    public void A_type_is_read_in_any_case(string text, AffixType expected) =>
        Assert.Equal(expected, new AffixDefinition { AffixType = text }.GetAffixType());

    /// <summary>
    /// The closing bracket has to be the last character. With a space behind it the method returns
    /// false, leaves the skill null and hands the whole value back as data, untrimmed.
    /// </summary>
    [Theory]
    [InlineData("BulletLauncherSkill( a , b )", "a", "b")]
    [InlineData("BulletLauncherSkill( a , b ) ", null, "BulletLauncherSkill( a , b ) ")]
    [InlineData("b", null, "b")]
    public void A_launcher_override_names_a_skill_or_only_its_data(string value, string? skill, string data)
    {
        var row = new AffixDefinition { AffixType = "EquippedSkillBulletLauncherDataOverride", Value = value };
        Assert.Equal(skill is not null, row.TryGetEquippedSkillBulletLauncherOverride(out var skillKey, out var dataKey));
        Assert.Equal((skill, data), (skillKey, dataKey));
    }

    [Fact]
    public void Disposing_undoes_in_reverse_once_and_whatever_fails()
    {
        var diary = new List<int>();
        var handle = new AffixHandle();
        handle.Track(() => diary.Add(1));
        handle.Track(() => throw new InvalidOperationException("two"));
        handle.Track(() => diary.Add(3));

        // Cleanup goes from the last action to the first. The failure of the second is collected
        // and thrown only at the end, so 3 and 1 are both written.
        var failure = Assert.Throws<AggregateException>(handle.Dispose);
        // AggregateException appends the inner messages to its own, so only the beginning can be
        // compared.
        Assert.StartsWith("Affix cleanup failed.", failure.Message);
        // A second Dispose runs nothing again, and an action tracked after disposal runs at once,
        // which adds the 4.
        handle.Dispose();
        handle.Track(() => diary.Add(4));
        Assert.Equal([3, 1, 4], diary);
    }

    [Fact]
    public void An_affix_that_fails_halfway_leaves_nothing_behind()
    {
        using var game = new GameHost();
        var undone = false;
        var service = new AffixService<Fighter?>(fighter => fighter);
        // The binding tracks its undo step before it throws; that order is what lets the service
        // take back the half-done work.
        service.Register(AffixType.BuffGrant, (_, _, handle) =>
        {
            handle.Track(() => undone = true);
            throw new InvalidOperationException("halfway");
        });
        var fighter = Fighter.New();

        Assert.Throws<InvalidOperationException>(() => service.Apply(new AffixDefinition { AffixType = "BuffGrant" }, fighter));
        Assert.True(undone);
        // Without a fighter the result is null even though AbilityGrant has no binding; the same
        // row with a fighter throws. The missing target is thus noticed before the missing
        // binding.
        Assert.Null(service.Apply(new AffixDefinition(), null));
        var unknown = Assert.Throws<InvalidOperationException>(() => service.Apply(new AffixDefinition(), fighter));
        Assert.Equal("No affix binding registered for AbilityGrant", unknown.Message);
    }
}
