using Velmoor.Engine.Animation;

namespace Velmoor.Engine.Tests.Animation;

/// <summary>A puppet that moves a box, so that its pose can be read off: "Run" lifts it round by round, "Attack" pushes it once.</summary>
public class AnimatorTests
{
    private const string Clips =
        """
        {
          "Run": { "seconds": 1, "loops": true, "poses": { "0": { "box.shift": 2 } } },
          "Back": { "seconds": 1, "loops": true, "poses": { "0": { "box.shift": -2 } } },
          "Attack": { "seconds": 2, "calls": { "0.5": "Strike" }, "poses": { "0": { "box.shift": [4, 0, 0] } } },
          "Wave": { "seconds": 1, "loops": true, "calls": { "0": "Strike" }, "poses": { "0": { "lid": 90 } } }
        }
        """;

    private readonly List<string> _calls = [];

    [Fact]
    public void A_state_shows_from_the_next_evaluation_on_and_blends_into_what_follows()
    {
        using var game = new GameHost(new GameOptions { FrameSeconds = 0.25f });
        var animator = Puppet();
        animator.Play("Attack");
        AssertState(animator, "Default", 0f);
        game.Step();
        AssertState(animator, "Attack", 0f);
        game.Run(1f);
        AssertState(animator, "Attack", 0.5f);

        animator.Play("Base Layer.Attack", at: 0.25f); // anew: its time drops
        game.Step();
        AssertState(animator, "Attack", 0.25f);
        game.Run(1.5f);
        AssertState(animator, "Attack", 1f, next: "Default");
        game.Run(0.25f);
        AssertState(animator, "Attack", 1.125f, next: "Default"); // it grows beyond its end
        game.Run(0.5f);
        AssertState(animator, "Default", 0.5f); // its time rests with it, for nothing moves there

        animator.CrossFade("Run", share: 0.5f, at: 0.5f);
        animator.CrossFade("Missing", share: 0.5f);
        game.Step();
        AssertState(animator, "Default", 0.5f, next: "Run");
        Assert.Equal(0.5f, animator.NextState().NormalizedTime);
        game.Run(2.5f);
        AssertState(animator, "Run", 3f);
        Assert.True(animator.CurrentState().Loops);
    }

    [Fact]
    public void Speeds_multiply_and_a_pause_stops_all_but_what_is_unscaled()
    {
        using var game = new GameHost(new GameOptions { FrameSeconds = 0.25f });
        var (animator, other) = (Puppet(), Puppet());
        animator.Speed = 2f;
        animator.SetFloat("AnimSpeed", 0.5f);
        other.SetFloat("Unknown", 7f);
        other.SetFloat(AnimatorParameter.HashOf("AnimSpeed"), 0f, dampSeconds: 1f, passedSeconds: 1f);
        Assert.Equal(MathF.Exp(-1f), other.GetFloat("AnimSpeed"), 0.001f);
        other.SetFloat("AnimSpeed", 1f);
        other.IsUnscaled = true;
        animator.Play("Run");
        other.Play("Run");
        game.Run(1.25f);
        AssertState(animator, "Run", 1f);

        TimeScale.Hold(this, 0f);
        animator.Play("Attack");
        game.Run(1f);
        AssertState(animator, "Attack", 0f); // its first pose shows
        AssertState(other, "Run", 2f);
    }

    [Fact]
    public void A_trigger_finds_its_layer_and_can_be_taken_back()
    {
        using var game = new GameHost();
        var animator = Puppet();
        animator.SetTrigger("Run");
        animator.ResetTrigger("Run");
        animator.SetTrigger("Wave");
        game.Run(0.5f);
        Assert.Equal(("Default", "Wave"), (animator.CurrentState().Name, animator.CurrentState(layer: 1).Name));
        Assert.Equal((1, -1, 2), (animator.LayerIndex("Upper"), animator.LayerIndex("Lower"), animator.LayerCount));
    }

    [Fact]
    public void Layers_and_parameters_mix_the_pose()
    {
        using var game = new GameHost();
        var animator = Puppet();
        var (box, lid) = (animator.Object.FindByName("box")!.Transform, animator.Object.FindByName("lid")!.Transform);
        animator.Play("Move");
        animator.Play("Wave", layer: 1);
        animator.SetFloat("y", 1f);
        game.Run(0.5f);
        Assert.Equal((2f, 0f), (box.LocalPosition.Y, MathF.Round(lid.LocalAngles.X, 2))); // nobody sees the upper layer yet
        animator.SetFloat("y", -0.5f);
        animator.SetLayerWeight(1, 0.5f);
        game.Step();
        Assert.Equal((-1f, 45f), (MathF.Round(box.LocalPosition.Y, 3), MathF.Round(lid.LocalAngles.X, 2)));

        animator.Controller = AnimatorController.Read("""{ "layers": { "Base Layer": { "states": { "Default": "Run" } } } }""", Clips);
        animator.Advance(0f);
        Assert.Equal((2f, 0f), (box.LocalPosition.Y, MathF.Round(lid.LocalAngles.X, 2)));
    }

    [Fact]
    public void A_clip_calls_methods_of_the_nearest_who_has_them_once_in_each_round()
    {
        using var game = new GameHost();
        var animator = Puppet();
        animator.Object.SetParent(new SceneObject("Smith").Add(new Smith { Calls = _calls }).Object);
        animator.Play("Attack");
        game.Run(3f);
        Assert.Equal(["Strike"], _calls);
        animator.Play("Wave", layer: 1);
        game.Run(2.9f);
        Assert.Equal(4, _calls.Count);
    }

    [Theory]
    [InlineData(false, "Default")]
    [InlineData(true, "Run")]
    public void Out_of_play_it_forgets_what_it_did_unless_it_is_to_remember(bool keepsState, string expected)
    {
        using var game = new GameHost();
        var animator = Puppet();
        animator.KeepsStateWhenInactive = keepsState;
        animator.Play("Run");
        game.Run(0.5f);
        animator.Object.Active = false;
        animator.Object.Active = true;
        game.Step();
        Assert.Equal(expected, animator.CurrentState().Name);
    }

    private static Animator Puppet()
    {
        var controller = AnimatorController.Read(
            """
            {
              "parameters": { "x": 0, "y": 0, "AnimSpeed": 1 },
              "layers": {
                "Base Layer": {
                  "states": {
                    "Attack": { "clip": "Attack", "fade": 0.5 },
                    "Run": "Run",
                    "Move": { "moves": [{ "clip": "Run", "y": 1 }, { "clip": "Back", "y": -1 }] }
                  }
                },
                "Upper": { "weight": 0, "bones": ["lid"], "states": { "Wave": "Wave" } }
              }
            }
            """,
            Clips);
        return new Template("Puppet", root =>
        {
            root.AddChild("box");
            root.AddChild("lid");
            root.Add(new Animator { Controller = controller });
        }).Instantiate().Get<Animator>();
    }

    private static void AssertState(Animator animator, string state, float time, string next = "")
    {
        Assert.Equal((state, next), (animator.CurrentState().Name, animator.NextState().Name));
        Assert.Equal(time, animator.CurrentState().NormalizedTime, 0.0001f);
        Assert.Equal(next != "", animator.IsInTransition());
    }

    private sealed class Smith : Component
    {
        public List<string> Calls { get; init; } = [];

        private void Strike() => Calls.Add("Strike");
    }
}
