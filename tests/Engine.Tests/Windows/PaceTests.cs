using Velmoor.Engine.Windows;

namespace Velmoor.Engine.Tests.Windows;

public class PaceTests
{
    [Theory]
    [InlineData(60, 60, 60)]
    [InlineData(60, 59, 60)] // a screen with 59.94 turns: waiting for 59 would miss one a second
    [InlineData(60, 75, 75)]
    [InlineData(60, 100, 100)]
    [InlineData(60, 119, 60)]
    [InlineData(60, 144, 72)]
    [InlineData(60, 50, 60)] // the driver holds up what comes too early
    [InlineData(60, 1, 60)] // so Windows calls a rate that it doesn't know
    [InlineData(30, 60, 30)]
    [InlineData(30, 144, 36)]
    public void Pictures_come_with_each_turn_of_the_screen_or_at_a_whole_share_of_them(int wanted, int screenRate, int shown)
    {
        var (turns, rate) = Pace.Plan(wanted, screenRate);
        Assert.Equal(shown, (double)rate / turns);
    }
}
