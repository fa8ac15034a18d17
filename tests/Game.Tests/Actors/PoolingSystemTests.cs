using Velmoor.Game.Actors;

namespace Velmoor.Game.Tests.Actors;

public class PoolingSystemTests
{
    private static readonly Template Thing = new("Thing", _ => { });

    [Fact]
    public void A_late_return_does_not_take_a_copy_from_its_next_user()
    {
        using var game = new GameHost();
        var first = Rent();
        PoolingSystem.Instance.ReturnObjectToPool(first, 2f, childOfPoolingSystem: true);
        game.Run(1f);
        var second = Rent();
        Assert.NotSame(first, second);

        first.Active = false;
        Assert.Same(first, Rent());
        PoolingSystem.Instance.ReturnObjectToPool(second, 0.5f, childOfPoolingSystem: true);
        PoolingSystem.Instance.ReturnObjectToPool(second, 3f, childOfPoolingSystem: true); // only the later return acts
        game.Run(2f);
        Assert.True(first.Active && second.Active);
        game.Run(1.1f);
        Assert.False(second.Active);
    }

    [Fact]
    public void Only_idle_copies_are_trimmed_and_an_area_change_keeps_the_first_few()
    {
        using var game = new GameHost();
        var copies = Enumerable.Range(0, 205).Select(_ => Rent()).ToList();
        foreach (var copy in copies[..3])
            PoolingSystem.Instance.ReturnObjectToPool(copy, 0f, childOfPoolingSystem: true);
        Assert.Equal(202, copies.Count(copy => copy.Exists()));

        PoolingSystem.Instance.PrepareForAreaTransition(requestHeavyCleanup: false);

        Assert.Equal(copies[3..7], copies.Where(copy => copy.Exists()));
        Assert.DoesNotContain(copies, copy => copy.ActiveInHierarchy);
    }

    private static SceneObject Rent() => PoolingSystem.Instance.GetObjectFromPool(Thing, childOfPoolingSystem: true);
}
