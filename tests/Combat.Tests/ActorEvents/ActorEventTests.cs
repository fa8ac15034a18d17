/*
 * Checks which hits and deaths reach the handlers on an actor, and which actor a listener follows.
 * Hero raises events through its own hub, while Bruise and Grave record what arrives in OnHit and
 * OnDeath. The tests then switch components and objects off and on, or change the owner, and
 * compare what was recorded.
 */
using QV.ActorEvents;

namespace QV.Tests.ActorEvents;

public class ActorEventTests : IDisposable
{
    private readonly GameHost _game = new();
    /// <summary>
    /// Field initializers run from top to bottom, so the game host exists before this first scene
    /// object.
    /// </summary>
    private readonly Hero _hero = new SceneObject("Hero").Add(new Hero());

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Only_what_hurts_the_living_counts_as_a_hit()
    {
        // Of six hits only the first 5 and the 7 arrive: the others do no damage, are dodged, meet
        // a disabled handler or strike a dead hero.
        var bruise = _hero.Object.Add(new Bruise());
        _hero.Suffer(5);
        _hero.Suffer(0);
        _hero.Suffer(5, isDodge: true);
        bruise.Enabled = false;
        _hero.Suffer(5);
        bruise.Enabled = true;
        _hero.Suffer(7);
        _hero.Die();
        _hero.Suffer(5);
        Assert.Equal([5, 7], bruise.Hits);
    }

    [Fact]
    public void A_death_counts_once_in_each_life()
    {
        var grave = _hero.Object.Add(new Grave());
        _hero.RaiseDeath();
        _hero.RaiseDeath();
        Assert.Equal(1, grave.Deaths);
        // Initializing starts a new life, so the next death is the second. The one raised while
        // the object is inactive goes unheard, and switching it on again lets another count
        // without a new initialization, which makes three.
        _hero.ActorEvents.RaiseInitialized();
        _hero.RaiseDeath();
        _hero.Object.Active = false;
        _hero.RaiseDeath();
        _hero.Object.Active = true;
        _hero.RaiseDeath();
        Assert.Equal(3, grave.Deaths);
    }

    [Fact]
    public void A_listener_hears_its_owner_else_the_actor_above_it()
    {
        // The listener sits two levels below the hero and has no owner yet, so it has to find the
        // hero by looking upwards.
        var listener = _hero.Object.AddChild("Pack").AddChild("Bell", new OnDeathListener());
        var rings = 0;
        listener.OnDeath.Add(() => rings++);
        _hero.RaiseDeath();
        Assert.Equal(1, rings);

        var other = new SceneObject("Other").Add(new Hero());
        listener.Object.Active = false;
        // Binding happens while the listener is off, so the death of the new owner stays unheard
        // at first. Once active it hears that owner and no longer the hero above it: two deaths
        // are raised, but rings grows only from 1 to 2.
        ActorOwnerBinding.Bind(_hero.Object, other);
        other.RaiseDeath();
        Assert.Equal(1, rings);
        listener.Object.Active = true;
        other.RaiseDeath();
        _hero.RaiseDeath();
        Assert.Equal(2, rings);

        listener.Owner = new SceneObject("Empty").Add(new Grave()); // no actor there, and it looks no further
        _hero.RaiseDeath();
        other.RaiseDeath();
        Assert.Equal(2, rings);
    }

    private sealed class Hero : Fighter, IActorEventSource
    {
        public ActorEventHub ActorEvents { get; } = new();

        public void Suffer(int damage, bool isDodge = false) => ActorEvents.RaiseHit(new ActorEventContext(this, null, damage, isDodge));
        public void RaiseDeath() => ActorEvents.RaiseDeath(new ActorEventContext(this, null, 1, IsDodge: false));
    }

    private sealed class Bruise : ActorHitEventHandler
    {
        public List<int> Hits { get; } = [];

        protected override void OnHit(ActorEventContext context) => Hits.Add(context.Damage);
    }

    private sealed class Grave : ActorDeathEventHandler
    {
        public int Deaths { get; private set; }

        protected override void OnDeath(ActorEventContext context) => Deaths++;
    }
}
