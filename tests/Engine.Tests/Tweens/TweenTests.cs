using Velmoor.Engine.Tweens;

namespace Velmoor.Engine.Tests.Tweens;

public class TweenTests
{
    private readonly List<string> _heard = [];
    private float _value;

    [Fact]
    public void Every_ease_goes_from_start_to_end()
    {
        foreach (var ease in Enum.GetValues<Ease>())
        {
            Assert.Equal(0f, ease.At(0f), 0.001f);
            Assert.Equal(ease == Ease.OutFlash ? 0f : 1f, ease.At(1f), 0.001f);
        }

        Assert.Equal(0.75f, Ease.OutQuad.At(0.5f), 0.001f);
        Assert.True(Ease.OutBack.At(0.7f) > 1f);
    }

    [Fact]
    public void A_tween_waits_its_delay_starts_from_the_value_it_meets_and_ends_once()
    {
        using var game = new GameHost();
        var tween = Tween.To(() => _value, value => _value = value, 10f, seconds: 1f).With(Ease.Linear).After(0.5f).OnEnd(() => _heard.Add("end"));
        game.Run(0.3f);
        _value = 5f;
        game.Run(0.7f);
        Assert.Equal(7.5f, _value, 0.2f);
        game.Run(1f);
        Assert.Equal(10f, _value);
        Assert.Equal(["end"], _heard);
        Assert.False(tween.IsActive);
    }

    [Fact]
    public void Kill_leaves_complete_jumps_and_both_find_their_target()
    {
        using var game = new GameHost();
        var thing = new SceneObject("Thing").Transform;
        thing.MoveTo(new Vector3(10f, 0f, 0f), 1f).OnEnd(() => _heard.Add("moved"));
        Tween.Value(0f, 1f, 1f, value => _value = value).On(this).OnEnd(() => _heard.Add("never"));
        game.Run(0.5f);
        Tween.CompleteAll(thing);
        Tween.KillAll(this);
        game.Run(1f);
        Assert.Equal(new Vector3(10f, 0f, 0f), thing.Position);
        Assert.True(_value < 1f);
        Assert.Equal(["moved"], _heard);

        thing.MoveTo(Vector3.Zero, 1f).OnEnd(() => _heard.Add("never"));
        thing.Object.Destroy();
        game.Run(2f);
        Assert.Equal(["moved"], _heard);
    }

    [Fact]
    public void Deactivation_ends_what_asked_for_it_and_pause_stops_only_game_time()
    {
        using var game = new GameHost();
        var thing = new SceneObject("Thing");
        thing.Transform.ScaleTo(new Vector3(3f), 1f).EndsWithPlay(completes: true);
        var real = Tween.Value(0f, 1f, 1f, value => _value = value).Unscaled();
        TimeScale.Hold(this, 0f);
        game.Run(1.1f);
        Assert.Equal((1f, false), (_value, real.IsActive));
        Assert.Equal(Vector3.One, thing.Transform.LocalScale);
        thing.Active = false;
        game.Step();
        Assert.Equal(new Vector3(3f), thing.Transform.LocalScale);
    }

    [Fact]
    public void A_sequence_plays_its_parts_in_order_and_starts_over()
    {
        using var game = new GameHost();
        var sequence = new Sequence()
            .Append(Tween.Value(0f, 1f, 0.2f, value => _value = value))
            .Join(Tween.Call(0.1f, () => _heard.Add("join")))
            .Wait(0.1f)
            .Append(() => _heard.Add("end"))
            .Insert(0.05f, () => _heard.Add("insert"));
        sequence.Repeat(2).OnEnd(() => _heard.Add("over"));
        game.Run(0.32f);
        Assert.Equal(["insert", "join", "end"], _heard);
        Assert.InRange(_value, 0f, 0.9f);
        game.Run(0.43f);
        Assert.Equal(["insert", "join", "end", "insert", "join", "end", "over"], _heard);
        Assert.Equal(1f, _value);
    }

    [Theory]
    [InlineData(0.15f, 0.05f)] // 0.15 + 0.05 - 0.15 is less than 0.05
    [InlineData(0.1f, 0.95f)]
    public void The_end_is_reached_whatever_the_times_add_up_to(float delay, float seconds)
    {
        using var game = new GameHost();
        Tween.Value(0f, 1f, seconds, value => _value = value).After(delay).OnEnd(() => _heard.Add("completed")).Complete();
        Assert.Equal(1f, _value);
        new Sequence().Wait(delay).Append(Tween.Value(0f, 2f, seconds, value => _value = value).OnEnd(() => _heard.Add("played")));
        game.Run(delay + seconds + 0.1f);
        Assert.Equal(2f, _value);
        Assert.Equal(["completed", "played"], _heard);
    }

    [Fact]
    public void There_and_back_and_punches_return_to_their_start()
    {
        using var game = new GameHost();
        var thing = new SceneObject("Thing").Transform;
        thing.RiseTo(2f, 0.5f).Repeat(2, thereAndBack: true);
        thing.PunchScale(new Vector3(0.4f), 0.5f, swings: 7, elasticity: 0.5f);
        game.Run(0.5f);
        Assert.Equal(2f, thing.LocalPosition.Y, 0.1f);
        game.Run(0.6f);
        Assert.Equal(0f, thing.LocalPosition.Y, 0.0001f);
        Assert.Equal(1f, thing.LocalScale.X, 0.0001f);
    }

    [Fact]
    public void A_failing_tween_ends_with_a_line_in_the_log_and_the_others_go_on()
    {
        using var game = new GameHost();
        Tween.Value(0f, 1f, 1f, _ => throw new InvalidOperationException("frayed string"));
        Tween.Value(0f, 1f, 1f, value => _value = value).With(Ease.Linear);
        game.Expect("frayed string");
        game.Run(0.5f);
        Assert.Equal(0.5f, _value, 0.01f);
    }
}
