using Velmoor.Engine.Animation;
using Velmoor.Engine.Collisions;
using Velmoor.Engine.Pathfinding;
using Velmoor.Engine.Tweens;

namespace Velmoor.Engine.Tests.Hosting;

public class FrameTests
{
    private readonly List<string> _diary = [];

    [Fact]
    public void Everything_has_its_turn()
    {
        using var game = new GameHost(new GameOptions { FrameSeconds = 0.02f });
        new SceneObject("Meadow").Add(new NavSurface { Ground = [[new(0f, 0f), new(9f, 0f), new(9f, 9f), new(0f, 9f)]] });
        var worker = new SceneObject("Worker");
        worker.Transform.Position = new Vector3(2f, 0f, 2f);
        worker.Add(new NavAgent());
        worker.Add(new Animator
        {
            Controller = AnimatorController.Read(
                """{ "layers": { "Base Layer": { "states": { "Default": "Work" } } } }""",
                """{ "Work": { "seconds": 0.02, "loops": true, "calls": { "0.5": "Tick" } } }"""),
        });
        worker.Add(new SphereCollider { IsTrigger = true });
        var hooks = worker.Add(new Hooks { Diary = _diary });
        var guest = new SceneObject("Guest").Add(new SphereCollider());
        game.Step();

        var start = worker.Transform.Position;
        worker.Get<NavAgent>().Destination = new Vector3(7f, 0f, 2f);
        guest.Transform.Position = start;
        hooks.AtFrame = () => _diary.Add(worker.Transform.Position == start ? "frame" : "walked frame");
        hooks.Start(Routine());
        hooks.CallAfter(0.01f, () => _diary.Add("call"));
        Await().Forget();
        Tween.Call(0.01f, () => _diary.Add("tween"));
        new SceneObject("Doomed").Add(new Hooks { Diary = _diary }).Object.Destroy();
        _diary.Clear();
        game.Step();
        Assert.Equal("step, overlap, walked frame, routine, call, task, tween, clip, late, teardown, end", string.Join(", ", _diary));

        IEnumerator<Wait> Routine()
        {
            yield return Wait.Frame;
            _diary.Add("routine");
            yield return Wait.EndOfFrame;
            _diary.Add("end");
        }

        async Task Await()
        {
            await Task.Yield();
            _diary.Add("task");
        }
    }

    [Fact]
    public void The_application_tells_those_in_play()
    {
        var game = new GameHost();
        new SceneObject("Awake").Add(new Hooks { Diary = _diary });
        new SceneObject("Asleep") { Active = false }.Add(new Hooks { Diary = _diary });
        game.Pause(paused: true);
        game.Focus(focused: false);
        game.Dispose();
        Assert.Equal("paused True, focused False, quit, teardown", string.Join(", ", _diary));
    }

    [Fact]
    public void The_game_knows_what_it_is()
    {
        Assert.Matches(@"^\d+\.\d+\.\d+$", App.Version);
        Assert.Matches("^[0-9a-f]{32}$", App.BuildId);
    }

    private sealed class Hooks : Component
    {
        public List<string> Diary { get; init; } = [];
        public Action? AtFrame { get; set; }

        protected override void OnPhysicsStep() => Diary.Add("step");
        protected override void OnOverlapBegin(Collider other) => Diary.Add("overlap");
        protected override void OnFrameUpdate() => AtFrame?.Invoke();
        protected override void OnLateFrameUpdate() => Diary.Add("late");
        protected override void OnTeardown() => Diary.Add("teardown");
        protected override void OnAppPause(bool paused) => Diary.Add($"paused {paused}");
        protected override void OnAppFocus(bool focused) => Diary.Add($"focused {focused}");
        protected override void OnAppQuit() => Diary.Add("quit");

        private void Tick() => Diary.Add("clip");
    }
}
