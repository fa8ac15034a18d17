namespace Velmoor.Engine.Tests.Numbers;

public class AngleAndDiceTests
{
    [Theory]
    [InlineData(0f, 0f, 1f, 0f, 0f)]
    [InlineData(5f, 0f, 0f, 0f, 90f)]
    [InlineData(0f, -1f, 1f, 45f, 0f)]
    [InlineData(-1f, 0f, -1f, 0f, 225f)]
    [InlineData(0f, 1f, 0f, 270f, 0f)]
    public void A_turn_looks_where_it_should_and_tells_its_angles(float x, float y, float z, float down, float right)
    {
        var direction = new Vector3(x, y, z);
        var turn = Angle.Look(direction);
        Assert.Equal(0f, Vector3.Distance(direction.Normalized(), Vector3.Transform(Vector3.UnitZ, turn)), 0.0001f);
        Assert.Equal(0f, Vector3.Distance(new Vector3(down, right, 0f), turn.ToAngles()), 0.05f);
        Assert.Equal(0f, Angle.Between(direction, Vector3.Transform(Vector3.UnitZ, Angle.Rotation(turn.ToAngles()))), 0.05f);
    }

    [Fact]
    public void Turning_stops_at_its_goal_and_no_direction_stays_none()
    {
        var goal = Angle.AroundUp(90f);
        Assert.Equal(30f, Angle.Toward(Quaternion.Identity, goal, 30f).ToAngles().Y, 0.01f);
        Assert.Equal(goal, Angle.Toward(Quaternion.Identity, goal, 400f));
        Assert.Equal(Vector3.Zero, Vector3.Zero.Normalized());
        Assert.Equal(Quaternion.Identity, Angle.Look(Vector3.Zero));
    }

    [Fact]
    public void Whole_numbers_leave_their_upper_end_out_and_all_others_come_up()
    {
        Dice.Seed(3);
        var counts = new int[4];
        for (var i = 0; i < 4000; i++)
        {
            counts[Dice.Range(-1, 3) + 1]++;
            Assert.InRange(Dice.Value, 0f, 1f);
            Assert.True(Dice.InDisc.Length() <= 1f && Dice.InSphere.Length() <= 1.0001f);
        }

        Assert.All(counts, count => Assert.InRange(count, 900, 1100));
        Assert.Equal(5, Dice.Range(5, 5));
    }

    [Fact]
    public void Things_are_picked_as_often_as_they_weigh()
    {
        Dice.Seed(3);
        var picks = Enumerable.Range(0, 4000).Select(_ => Dice.Pick([1f, 0f, 3f], weight => weight)).ToList();

        Assert.DoesNotContain(0f, picks);
        Assert.InRange(picks.Count(weight => weight == 3f), 2900, 3100);
    }
}
