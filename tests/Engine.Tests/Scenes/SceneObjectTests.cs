/*
 * Drives a GameHost by hand and reads the order of component hooks from one shared list. Writer
 * makes a Diarist that adds its name and the hook to _diary, and AssertDiary compares the joined
 * entries and then clears them, so an assertion covers just what was written since the last
 * clearing. Created and activated are written while objects are made or switched, while started,
 * frame and late wait for game.Step. The At... callbacks let a test act from inside a hook.
 */
namespace Velmoor.Engine.Tests.Scenes;

/// <summary>Births, hooks and deaths of scene objects, told by components that write a diary.</summary>
public class SceneObjectTests
{
    /// <summary>
    /// xUnit builds a new instance of the class for each test, so the diary begins empty. The
    /// diarists of a test share this one list, which makes the order between different objects
    /// visible.
    /// </summary>
    private readonly List<string> _diary = [];

    [Fact]
    public void A_template_wakes_whole_before_it_is_handed_out_and_starts_before_its_first_frame()
    {
        using var game = new GameHost();
        var family = new Template("Family", root =>
        {
            root.Add(Writer("parent"));
            root.AddChild("Child", Writer("child"));
        });

        // Waking goes over the tree twice: both are created before the first is activated, so the
        // parent's activation can already rely on a created child.
        var copy = family.Instantiate();
        Assert.Equal("Family(Clone)", copy.Name);
        AssertDiary("parent created, child created, parent activated, child activated");

        // Each round passes over the whole tree before the next round begins. The second step
        // shows that started belongs to the first frame alone.
        game.Step();
        AssertDiary("parent started, child started, parent frame, child frame, parent late, child late");
        game.Step();
        AssertDiary("parent frame, child frame, parent late, child late");
    }

    [Fact]
    public void What_is_made_inactive_sleeps_until_its_first_activation()
    {
        using var game = new GameHost();
        var parent = new SceneObject("Parent") { Active = false };
        // Under an inactive parent even the created hook is held back, and a step does not release
        // it.
        var child = new Template("Child", root => root.Add(Writer("child"))).Instantiate(parent);
        game.Step();
        AssertDiary("");

        parent.Active = true;
        // Setting the same value again must not wake anything twice: the diary holds one created
        // and one activated.
        parent.Active = true;
        AssertDiary("child created, child activated");
        child.Get<Diarist>().Enabled = false;
        AssertDiary("child deactivated");
        // The component is already disabled, so switching its object off and on writes nothing. It
        // is activated only while component, object and parent are all on, as the next lines show
        // from the other side.
        child.Active = false;
        child.Active = true;
        AssertDiary("");
        child.Get<Diarist>().Enabled = true;
        parent.Active = false;
        AssertDiary("child activated, child deactivated");
    }

    [Fact]
    public void An_object_may_switch_itself_off_while_it_wakes()
    {
        using var game = new GameHost();
        // The callback runs inside OnActivated, after the entry is written, so the deactivation
        // follows at once. The object is off before the step, hence no started and no frame.
        var shy = new SceneObject("Shy").Add(new Diarist { Name = "shy", Diary = _diary, AtActivated = me => me.Object.Active = false });
        game.Step();
        Assert.False(shy.ActiveAndEnabled);
        AssertDiary("shy created, shy activated, shy deactivated");
    }

    [Fact]
    public void What_appears_during_a_round_joins_the_next_one_of_the_same_frame()
    {
        using var game = new GameHost();
        var parent = new SceneObject("Parent").Add(Writer("old"));
        // The addition happens in the middle of the frame round. The new component is created and
        // activated on the spot, misses that round, is started before the late round and takes
        // part in it. The callback would add another in each further frame, so the test steps
        // once.
        parent.AtFrame = me => me.Object.Add(Writer("new"));
        game.Step();
        AssertDiary("old created, old activated, old started, old frame, new created, new activated, new started, old late, new late");
    }

    [Fact]
    public void Hook_order_decides_within_a_round()
    {
        using var game = new GameHost();
        var root = new SceneObject("Root");
        // Added first on purpose: its hook order of 10 must put it behind the plain Diarist in all
        // three rounds, against the order of adding.
        root.Add(new LateDiarist { Name = "last", Diary = _diary });
        root.Add(Writer("first"));
        _diary.Clear();
        game.Step();
        AssertDiary("first started, last started, first frame, last frame, first late, last late");
    }

    [Fact]
    public void The_destroyed_is_gone_at_once_and_says_farewell_at_the_end_of_the_frame()
    {
        using var game = new GameHost();
        var parent = new SceneObject("Parent");
        var tree = parent.AddChild("Tree");
        var diarist = tree.Add(Writer("tree"));
        IDisposable seenAsInterface = diarist;
        var leaf = tree.AddChild("Leaf", Writer("leaf"));
        // Runs during the later step, when the tree already counts as gone, and proves that a last
        // hook can still reach its child and the component on it.
        diarist.AtDeactivated = me => Assert.Same(leaf, me.Object.FindChild("Leaf")!.Get<Diarist>());
        game.Step();
        _diary.Clear();

        tree.Destroy();
        // A second call must not double the farewell; the diary below has each entry once.
        tree.Destroy();
        Assert.False(tree.Exists() || leaf.Exists() || seenAsInterface.Exists() || leaf.Transform.Exists());
        // The variable still holds the reference; OrNull turns a destroyed component into a real
        // null.
        Assert.Null(diarist.OrNull());
        Assert.Empty(parent.Children);
        Assert.Null(Scene.Find<Diarist>(includeInactive: true));
        AssertDiary("");
        // The whole tree is deactivated before the first teardown, parent before child in both
        // passes.
        game.Step();
        AssertDiary("tree deactivated, leaf deactivated, tree teardown, leaf teardown");
    }

    [Fact]
    public void Late_calls_do_not_bring_the_destroyed_back()
    {
        using var game = new GameHost();
        _ = new SceneObject("Other");
        var gone = new SceneObject("Gone");
        var child = gone.AddChild("Child");
        // No step follows, so Gone and its child stay between destruction and their last hooks
        // while the calls below are tried on them.
        gone.Destroy();

        gone.MoveToFront();
        gone.DestroyChildren();
        // For a living object this would make the child a root; here it must change neither the
        // roots nor the child's parent.
        child.SetParent(null);
        Assert.Equal(["Other"], Scene.Roots.Select(root => root.Name));
        Assert.Same(gone, child.Parent); // the last hooks still find their tree whole
    }

    [Fact]
    public void An_object_can_go_at_once_later_or_with_its_scene()
    {
        using var game = new GameHost();
        // DestroyNow does not wait for the end of a frame: deactivated and teardown are written
        // without any step.
        new SceneObject("Now").Add(Writer("now")).Object.DestroyNow();
        AssertDiary("now created, now activated, now deactivated, now teardown");

        new SceneObject("Later").DestroyAfter(0.5f);
        new SceneObject("Music").SurvivesSceneLoads = true;
        // The delay of 0.5 seconds has not run out after 0.4, but it has after 0.4 + 0.2 = 0.6.
        game.Run(0.4f);
        Assert.Equal(["Later", "Music"], Scene.Roots.Select(root => root.Name));
        game.Run(0.2f);
        Assert.Equal(["Music"], Scene.Roots.Select(root => root.Name));
        _ = new SceneObject("Old scene");
        // Loading by this name puts a clone of the template among the roots. "Old scene" goes,
        // while "Music" stays because of its SurvivesSceneLoads flag.
        Scene.Load("TestLever");
        Assert.Equal(["Music", "TestLever(Clone)"], Scene.Roots.Select(root => root.Name));
    }

    [Fact]
    public void A_failing_hook_is_logged_with_its_object_and_the_frame_goes_on()
    {
        using var game = new GameHost();
        new SceneObject("Bad").Add(Writer("bad")).AtFrame = _ => throw new InvalidOperationException("broken gear");
        new SceneObject("Good").Add(Writer("good"));
        _diary.Clear();

        // The error reaches the caller only after the whole frame has run: the diary shows Good's
        // frame and the late round of both, Bad included.
        var failure = Assert.Throws<LoggedErrorException>(() => game.Step());
        Assert.Contains("broken gear", failure.Message);
        Assert.Contains("Diarist on Bad", failure.Message);
        AssertDiary("bad started, good started, bad frame, good frame, bad late, good late");
        // The callback still throws in each frame, so the second step passes only because the
        // message was announced beforehand.
        game.Expect("broken gear");
        game.Step();
    }

    [Fact]
    public void Look_ups_follow_the_hierarchy_and_know_interfaces()
    {
        using var game = new GameHost();
        var root = new SceneObject("Root");
        var first = root.AddChild("A").AddChild("Deep", Writer("first"));
        var hidden = root.AddChild("B", Writer("hidden"));
        hidden.Object.Active = false;
        var last = root.Add(Writer("root"));

        // The object itself comes before its descendants, so the component added last is found
        // first. The one on the inactive object B is left out unless asked for.
        Assert.Equal([last, first], root.FindAllInChildren<IDisposable>());
        Assert.Equal([last, first, hidden], root.FindAllInChildren<Diarist>(includeInactive: true));
        // A has no Diarist of its own, so the search climbs to the root.
        Assert.Same(last, root.FindChild("A")!.FindInParents<Diarist>());
        Assert.Same(first.Object, root.FindChild("A/Deep"));
        Assert.Null(root.FindChild("A/Missing"));
        Assert.Throws<InvalidOperationException>(() => root.FindChild("A")!.Get<Diarist>());
    }

    [Fact]
    public void Moving_keeps_or_drops_the_world_placement_and_tells_both_sides()
    {
        using var game = new GameHost();
        var turned = new SceneObject("Turned").Add(Writer("turned")).Object;
        turned.Transform.LocalPosition = new Vector3(10f, 0f, 0f);
        turned.Transform.LocalAngles = new Vector3(0f, 90f, 0f);
        turned.Transform.LocalScale = new Vector3(2f);
        var child = new SceneObject("Child").Add(Writer("child")).Object;
        child.Transform.Position = new Vector3(1f, 2f, 3f);
        _diary.Clear();

        child.SetParent(turned);
        AssertNear(new Vector3(1f, 2f, 3f), child.Transform.Position);
        AssertNear(Vector3.One, child.Transform.Scale);
        // The new parent hears of its child before the child hears of its parent. The diary was
        // cleared above, so creation does not show here.
        AssertDiary("turned children, child parent");

        // Scale, turn, then shift: (0, 0, 1) doubled is (0, 0, 2), turned by 90 degrees about Y it
        // is (2, 0, 0), and with the parent at x = 10 it lands at x = 12.
        child.Transform.LocalPosition = new Vector3(0f, 0f, 1f);
        AssertNear(new Vector3(12f, 0f, 0f), child.Transform.Position); // forward of a turned parent is right
        turned.Transform.Position = Vector3.Zero;
        AssertNear(new Vector3(2f, 0f, 0f), child.Transform.Position);
        // Without keeping the placement the local values stay as they are, so the local (0, 0, 1)
        // becomes the world position.
        child.SetParent(null, keepWorldPlacement: false);
        AssertNear(Vector3.UnitZ, child.Transform.Position);
    }

    [Fact]
    public void A_lease_ends_with_one_use_of_a_thing()
    {
        using var game = new GameHost();
        var pooled = new SceneObject("Pooled").Add(Writer("pooled"));
        var lease = pooled.Lease();
        Assert.True(lease.TryGet(out var same) && same == pooled);
        // Switching off and on again ends the use that the lease was taken for. The component
        // still exists, so the old lease fails while a fresh one is valid.
        pooled.Object.Active = false;
        pooled.Object.Active = true;
        Assert.False(lease.TryGet(out _));
        Assert.True(pooled.Lease().IsValid);
    }

    private Diarist Writer(string name) => new() { Name = name, Diary = _diary };

    /// <summary>
    /// An empty expectation means that no hook ran, since joining no entries gives an empty text.
    /// Clearing afterwards keeps old entries out of the next comparison.
    /// </summary>
    private void AssertDiary(string expected)
    {
        Assert.Equal(expected, string.Join(", ", _diary));
        _diary.Clear();
    }

    /// <summary>
    /// Turning and scaling leave small rounding errors in floats, so a distance under 0.001 counts
    /// as equal.
    /// </summary>
    private static void AssertNear(Vector3 expected, Vector3 found) =>
        Assert.True(Vector3.Distance(expected, found) < 0.001f, $"expected {expected}, found {found}");

    /// <summary>
    /// Writes each hook before it runs the matching callback, so that whatever the callback sets
    /// off stands behind its cause in the diary. IDisposable is there to give the look-ups an
    /// interface to search for; Dispose does nothing.
    /// </summary>
    private class Diarist : Component, IDisposable
    {
        public string Name { get; set; } = "";
        public List<string> Diary { get; init; } = [];
        public Action<Diarist>? AtActivated { get; set; }
        public Action<Diarist>? AtDeactivated { get; set; }
        public Action<Diarist>? AtFrame { get; set; }

        public void Dispose() { }

        protected override void OnCreated() => Write("created");

        protected override void OnActivated()
        {
            Write("activated");
            AtActivated?.Invoke(this);
        }

        protected override void OnStarted() => Write("started");

        protected override void OnFrameUpdate()
        {
            Write("frame");
            AtFrame?.Invoke(this);
        }

        protected override void OnLateFrameUpdate() => Write("late");
        protected override void OnParentChanged() => Write("parent");
        protected override void OnChildrenChanged() => Write("children");

        protected override void OnDeactivated()
        {
            Write("deactivated");
            AtDeactivated?.Invoke(this);
        }

        protected override void OnTeardown() => Write("teardown");

        private void Write(string what) => Diary.Add($"{Name} {what}");
    }

    /// <summary>
    /// Ten sorts behind Diarist, which carries no order of its own.
    /// </summary>
    [HookOrder(10)]
    private sealed class LateDiarist : Diarist;
}
