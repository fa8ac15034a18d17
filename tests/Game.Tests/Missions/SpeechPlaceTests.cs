/*
 * Pins down where SpeechPlace.Find puts a speech bubble: beside its speaker, inside the window,
 * clear of what is taken, and near its last place if one is given. The tests share one window,
 * bubble size and person, all centred on zero with y growing upwards, and read the side back
 * through SideOf.
 */
using Velmoor.Game.Missions.Npcs;

namespace Velmoor.Game.Tests.Missions;

public class SpeechPlaceTests
{
    private static readonly Rect Window = Rect.Around(Vector2.Zero, new Vector2(2000f, 1400f));
    private static readonly Vector2 Size = new(480f, 150f);
    private static readonly Rect Person = Rect.Around(Vector2.Zero, new Vector2(80f, 120f));
    private static readonly Rect Overhead = Rect.Between(-1000f, 80f, 1000f, 100f);
    private static readonly Rect Underfoot = Rect.Between(-1000f, -100f, 1000f, -80f);

    /// <summary>
    /// The window ends at x = 1000 and half a bubble is 240, hence 760 for a speaker at 900. At 975
    /// the bubble goes left instead: the speaker begins at 935, the bubble ends at 671 + 240 = 911.
    /// </summary>
    [Theory]
    [InlineData(0f, 0f, "above", 0f)]
    [InlineData(700f, 0f, "above", 700f)]
    [InlineData(900f, 0f, "above", 760f)] // pushed in from the edge, the tail still over the head
    [InlineData(975f, 0f, "left", 671f)] // so near the edge that the tail would stand on its corner
    [InlineData(-975f, 0f, "right", -671f)]
    [InlineData(0f, 600f, "below", 0f)]
    public void It_stays_in_the_window_beside_its_speaker(float x, float y, string side, float middle)
    {
        var speaker = Rect.Around(new Vector2(x, y), Person.Size);
        var place = SpeechPlace.Find(speaker, Size, Window, [])!.Value;
        Assert.Equal((side, middle), (SideOf(place, speaker), place.Bubble.Center.X));
    }

    /// <summary>
    /// Ending at x = 100, the bubble still reaches over the head at 0. With -100 to 100 taken, no
    /// place above would, so it goes below.
    /// </summary>
    [Theory]
    [InlineData("above", 100f, 200f)] // beside a neighbour's words it moves along
    [InlineData("below", -100f, 100f)]
    public void It_steps_aside_for_what_is_taken(string side, float left, float right)
    {
        var place = SpeechPlace.Find(Person, Size, Window, [Rect.Between(left, 80f, right, 300f)])!.Value;
        Assert.Equal(side, SideOf(place, Person));
        Assert.True(place.Bubble.Overlap(Rect.Between(left, 80f, right, 300f)).IsEmpty);
    }

    /// <summary>
    /// The strips span the whole window, so sliding along doesn't help; the third one closes both
    /// sides as well.
    /// </summary>
    [Fact]
    public void Without_room_beside_its_speaker_there_is_none()
    {
        Assert.Equal("right", SideOf(SpeechPlace.Find(Person, Size, Window, [Overhead, Underfoot])!.Value, Person));
        Assert.Null(SpeechPlace.Find(Person, Size, Window, [Overhead, Underfoot, Rect.Between(-1000f, -60f, 1000f, 60f)]));
    }

    /// <summary>
    /// With nothing taken the bubble would go above; only the old corner, passed last, keeps it
    /// below.
    /// </summary>
    [Fact]
    public void It_stays_where_it_was_while_it_can()
    {
        var below = SpeechPlace.Find(Person, Size, Window, [Overhead])!.Value;
        Assert.Equal(below, SpeechPlace.Find(Person, Size, Window, [], below.Bubble.Corner));
    }

    /// <summary>
    /// As y grows upwards, Bottom is the edge with the greater y, the upper one on the screen.
    /// </summary>
    private static string SideOf(SpeechPlace place, Rect speaker) =>
        place.Bubble.Y > speaker.Bottom ? "above"
        : place.Bubble.Bottom < speaker.Y ? "below"
        : place.Bubble.X > speaker.Right ? "right"
        : place.Bubble.Right < speaker.X ? "left" : "over";
}
