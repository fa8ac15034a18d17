/*
 * Covers small parts of the interface that share no state: the repeating button, labels that
 * follow a target in the world, and the writing of numbers. The first kind is checked by counting
 * clicks over time, the second by comparing a label with the camera's own projection or reading
 * the opacity of its layer, the third by plain calls with expected texts.
 */
using Velmoor.Engine.Drawing.Cameras;
using Velmoor.Engine.Input;
using Velmoor.Engine.Ui;
using Velmoor.Engine.Windows;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Following;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Tests.Ui;

public class SmallWidgetTests
{
    /// <summary>
    /// A short press clicks once, when it is lifted. Once repeating has begun, lifting adds no
    /// click, hence 0 at 0.6 seconds. The pace rises: 10 clicks in the first 2.6 seconds, then 5
    /// more in 0.2.
    /// </summary>
    [Theory]
    [InlineData(0.1f, 1)]
    [InlineData(0.6f, 0)] // repeating has begun, but not ticked yet
    [InlineData(2.6f, 10)]
    [InlineData(2.8f, 15)]
    public void A_held_button_clicks_ever_faster(float seconds, int clicks)
    {
        using var game = new GameHost();
        var button = Kit.Button(new SceneObject("Screen").Add<Canvas>().Object, "Raise", "+", Meaning.Spend).Sized(200f, 100f);
        button.Object.Add<RepeatingButton>();
        var clicked = 0;
        button.OnClick.Add(() => clicked++);

        game.Press("Raise");
        game.Run(seconds);
        Controls.Lift();
        game.Step();

        Assert.Equal(clicks, clicked);
    }

    [Fact]
    public void A_label_made_before_the_interface_finds_its_layer_and_stays_over_its_target()
    {
        using var game = new GameHost();
        var camera = new SceneObject("Camera").Add<Camera>();
        var target = new SceneObject("Target").Transform;
        var label = Box.Of(new SceneObject("Label")).Sized(10f, 10f).Object.Add(new ScreenSpaceUIElement { Offset = Vector3.UnitY });
        label.SetTarget(target);
        game.Instantiate("GameUi");

        Screen.Resize(1280, 720);
        target.Position = new Vector3(4f, 0f, 10f);
        game.Step();

        // The target's place plus the label's Offset of one upwards. Z is dropped below because
        // the label lies flat on the screen.
        var seen = camera.WorldToScreen(new Vector3(4f, 1f, 10f));
        Assert.InRange(Vector3.Distance(seen with { Z = 0f }, label.Transform.Position), 0f, 0.5f);
    }

    [Fact]
    public void Labels_of_the_world_are_gone_while_a_screen_blurs_it()
    {
        using var game = MissionScene.Play(20);
        var labels = ScreenSpaceUIReferences.Instance!.GetLayer(ScreenSpaceLayers.Labels)!.Parent!.Get<CanvasGroup>();

        game.Tap("Bar/Skills");
        game.Run(1f);
        Assert.Equal(0f, labels.Alpha);

        game.Push(Key.Escape);
        game.Run(1f);
        Assert.Equal(1f, labels.Alpha);
    }

    [Fact]
    public void Large_numbers_are_shortened()
    {
        // Digits are cut and not rounded, so 1999 gives 1k. Zeros at the end go, and negative
        // numbers stay as they are.
        Assert.Equal(["1.5k", "1k", "1k", "-2500"], [1500L.CompactAbbreviate(1), 1000L.CompactAbbreviate(2), 1999L.CompactAbbreviate(0), (-2500L).CompactAbbreviate(1)]);
        // Abbreviate takes text. One that already has separators comes back unchanged.
        Assert.Equal(["1.23M", "2M", "12,000", "1.2k"], ["1234567".Abbreviate(), "2000000".Abbreviate(), "12,000".Abbreviate(), "1234".SmallAbbreviate(1)]);
    }

    /// <summary>
    /// Rounding would turn 24,996 into 25.00K, four more than the player has. Cutting also keeps
    /// 999,996 in thousands instead of lifting it to a million.
    /// </summary>
    [Theory]
    [InlineData(24_996, "24.99K", "24.9k")]
    [InlineData(25_001, "25.00K", "25k")]
    [InlineData(999_996, "999.99K", "999.9k")]
    [InlineData(999_999_999, "999.99M", "999.9M")]
    public void A_shortened_number_promises_no_more_than_there_is(long amount, string counter, string compact) =>
        Assert.Equal((counter, compact), ($"{amount}".Abbreviate(), amount.CompactAbbreviate()));

    [Theory]
    [InlineData("de-DE", "1,22K 12.200 7,5")]
    [InlineData("ar-SA", "1.22K 12,200 7.5")] // the country's own signs go with other digits
    public void Numbers_are_written_as_the_player_writes_them(string culture, string expected)
    {
        using var game = new GameHost();
        // Has to be set before the text is put together, since the numbers are formatted for this
        // culture.
        PlayerCulture.Current = new(culture);
        Assert.Equal(expected, PlayerCulture.Write($"{"1220".Abbreviate()} {12200:N0} {7.5f}"));
    }
}
