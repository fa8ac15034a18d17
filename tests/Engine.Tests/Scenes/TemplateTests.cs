/*
 * Checks how templates are found, how clones are separated from their original, and how events
 * treat their listeners. The first two tests share the template "TestLever": Build gives a Lever a
 * Lamp on a child object and wires its event to the lamp and to App.Quit. The last test needs no
 * scene objects and raises an EventList directly.
 */
namespace Velmoor.Engine.Tests.Scenes;

public class TemplateTests
{
    [Fact]
    public void Templates_are_found_by_name_and_their_sample_never_wakes()
    {
        using var game = new GameHost();
        var template = Template.Named("TestLever");
        Assert.Same(template, Template.All.Single(known => known.Labels.Contains("Levers")));
        Assert.NotNull(template.Sample.FindInChildren<Lamp>(includeInactive: true));
        // The sample can be searched, yet it adds no root to the scene. The look-up below shows
        // that names are case-sensitive.
        Assert.Empty(Scene.Roots);
        Assert.Null(Template.Find("testlever"));
    }

    [Fact]
    public void A_clone_has_its_own_values_references_and_wires()
    {
        using var game = new GameHost();
        var original = game.Instantiate("TestLever").Get<Lever>();
        original.Settings.Colours.Add("red");
        var heard = 0;
        // Added while the game runs, in contrast to the two wires from Build. The clone takes over
        // the wires, pointed at its own lamp, but not this listener.
        original.OnPulled.Add(() => heard++);

        var copy = original.Object.Clone().Get<Lever>();
        Assert.NotSame(original.Lamp, copy.Lamp);
        Assert.Same(copy.Lamp, copy.Object.GetInChildren<Lamp>());
        Assert.Same(copy.Lamp.Transform, copy.Pivot);
        copy.Settings.Colours.Add("green");
        Assert.Equal(["red"], original.Settings.Colours);

        copy.OnPulled.Invoke();
        // Pulling the copy lights the copy's lamp once, leaves the original's lamp and listener at
        // 0, and still reaches App.Quit.
        Assert.Equal((0, 1, 0, true), (original.Lamp.TimesLit, copy.Lamp.TimesLit, heard, game.WantsToQuit));
    }

    [Fact]
    public void Designer_events_survive_listeners_that_fail_or_leave_while_it_is_raised()
    {
        using var game = new GameHost();
        var order = new List<int>();
        var list = new EventList<int>();
        void Second(int value) => order.Add(value + 2);
        // Removes one of the two entries of Second while the event is being raised. The running
        // round is not affected: 10 gives 11, 12, 12. For 20 one entry is left, which is removed
        // again and still heard: 21, 22.
        list.Add(value => { order.Add(value + 1); list.Remove(Second); });
        list.Add(_ => throw new InvalidOperationException("deaf"));
        list.Add(Second);
        list.Add(Second);

        game.Expect("deaf");
        list.Invoke(10);
        Assert.Equal([11, 12, 12], order);
        game.Expect("deaf");
        list.Invoke(20);
        Assert.Equal([11, 12, 12, 21, 22], order);
    }

    private sealed class Lever : Component
    {
        public Lamp Lamp { get; init; } = null!;
        public Transform? Pivot { get; init; }
        public LeverSettings Settings { get; set; } = new();
        public EventList OnPulled { get; } = new();

        [Template("TestLever", Labels = "Levers Init")]
        private static void Build(SceneObject root)
        {
            var lamp = root.AddChild("Lamp", new Lamp());
            var lever = root.Add(new Lever { Lamp = lamp, Pivot = lamp.Transform });
            lever.OnPulled.Wire(lamp.Light);
            lever.OnPulled.Wire(App.Quit);
        }
    }

    private sealed record LeverSettings
    {
        public List<string> Colours { get; set; } = [];
    }

    private sealed class Lamp : Component
    {
        public int TimesLit { get; private set; }

        public void Light() => TimesLit++;
    }
}
