/*
 * Checks that a PoolingSystem reuses objects, limits how many it keeps and copes with odd returns.
 * Each test rents objects made from one template, gives them back at once or after a delay, and
 * looks at the idle count and at which objects still exist. Delayed returns and the expiry of idle
 * objects need game time, so the tests run the host between steps.
 */
using QV.Pooling;

namespace QV.Tests.Pooling;

public class PoolingSystemTests : IDisposable
{
    private static readonly Template Puff = new("Puff", root => root.Add<Smoke>());

    /// <summary>
    /// Field initialisers run from top to bottom, so the host is there before the pool's scene
    /// object is made.
    /// </summary>
    private readonly GameHost _game = new();
    private readonly PoolingSystem _pool = new SceneObject("Pool").Add(new PoolingSystem { UsePooling = true });

    public void Dispose() => _game.Dispose();

    [Fact]
    public void What_comes_back_is_handed_out_again_and_placed_before_it_wakes()
    {
        var place = new Vector3(1f, 2f, 3f);
        var first = _pool.GetObjectFromPoolAtPosition<Smoke>(Puff, childOfPoolingSystem: true, place, Quaternion.Identity)!;
        Assert.Equal((place, _pool.Object), (first.WokeAt, first.Object.Parent));
        _pool.ReturnObjectToPool(first.Object, 0f, childOfPoolingSystem: true);
        // A second return must not store the object twice, or two renters could get the same one.
        _pool.ReturnObjectToPool(first.Object, 0f, childOfPoolingSystem: true);
        Assert.Equal((1, false), (_pool.IdleCount, first.Object.Active));

        var again = _pool.GetObjectFromPoolAtPosition(Puff, childOfPoolingSystem: false, Vector3.One, Quaternion.Identity);
        // WokeAt has changed, so OnActivated runs again on reuse and already sees the new
        // position.
        Assert.Equal((first.Object, null, Vector3.One, 0), (again, again.Parent, first.WokeAt, _pool.IdleCount));
    }

    [Fact]
    public void A_late_return_leaves_the_next_renter_alone()
    {
        var puff = _pool.GetObjectFromPool(Puff, childOfPoolingSystem: true);
        _pool.ReturnObjectToPool(puff, 1f, childOfPoolingSystem: true);
        _pool.ReturnObjectToPool(puff, 0f, childOfPoolingSystem: true); // at once after all
        // The puff is rented anew while its first return, due after 1 second, is still
        // outstanding. Running 1.5 seconds shows that the old timer no longer takes it away.
        Assert.Same(puff, _pool.GetObjectFromPool(Puff, childOfPoolingSystem: true));
        _game.Run(1.5f);
        Assert.True(puff.Active);

        _pool.ReturnObjectToPool(puff, 1f, childOfPoolingSystem: true);
        _game.Run(1.1f);
        Assert.False(puff.Active);
    }

    /// <summary>
    /// Of twelve returned objects, none, eight or all are kept. The rest are destroyed, which is
    /// why the idle count and the number still existing must agree.
    /// </summary>
    [Theory]
    [InlineData(false, false, 0)]
    [InlineData(true, false, 8)]
    [InlineData(true, true, 12)]
    public void It_keeps_as_many_as_it_may(bool usesPooling, bool retains, int expected)
    {
        (_pool.UsePooling, _pool.RetainUntilClear) = (usesPooling, retains);
        // ToList rents all twelve before any goes back. A lazy sequence would rent afresh on each
        // pass.
        var puffs = Enumerable.Range(0, 12).Select(_ => _pool.GetObjectFromPool(Puff, childOfPoolingSystem: true)).ToList();
        puffs.ForEach(puff => _pool.ReturnObjectToPool(puff, 0f, childOfPoolingSystem: true));
        Assert.Equal((expected, expected), (_pool.IdleCount, puffs.Count(puff => puff.Exists())));
        // Within 40 seconds idle objects expire, unless they are retained until a clear.
        _game.Run(40f);
        Assert.Equal(retains ? 12 : 0, _pool.IdleCount);
    }

    [Fact]
    public void Things_that_are_gone_or_strange_do_no_harm()
    {
        var (idle, used) = (_pool.GetObjectFromPool(Puff, childOfPoolingSystem: true), _pool.GetObjectFromPool(Puff, childOfPoolingSystem: true));
        _pool.ReturnObjectToPool(idle, 0f, childOfPoolingSystem: true);
        // The object dies while it lies idle, so the pool has to pass over it and supply another.
        idle.DestroyNow();
        Assert.NotSame(idle, _pool.GetObjectFromPool(Puff, childOfPoolingSystem: true));

        var stranger = new SceneObject("Stranger");
        // An object the pool did not make is destroyed when its delay is over: still there at 0.4
        // seconds, gone at 0.6.
        _pool.ReturnObjectToPool(stranger, 0.5f, childOfPoolingSystem: true);
        _game.Run(0.4f);
        Assert.True(stranger.Exists());
        _game.Run(0.2f);
        Assert.False(stranger.Exists());

        // Clearing also destroys objects that are still rented out.
        _pool.ClearPool();
        Assert.False(used.Exists());
        _pool.Object.DestroyNow();
        Assert.Null(PoolingSystem.Instance);
    }

    public sealed class Smoke : Component
    {
        public Vector3 WokeAt { get; private set; }

        protected override void OnActivated() => WokeAt = Transform.Position;
    }
}
