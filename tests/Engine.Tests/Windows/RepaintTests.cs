/*
 * Counts how often Repaint asks for a picture in a quiet game, by scene, time without input and
 * focus, and checks that a touch ends the pause at once. The host asks IsDue for each frame, and
 * IsDone tells afterwards whether one was drawn.
 */
using Velmoor.Engine.Drawing;
using Velmoor.Engine.Drawing.Cameras;
using Velmoor.Engine.Input;
using Velmoor.Engine.Ui;
using Velmoor.Engine.Windows;

namespace Velmoor.Engine.Tests.Windows;

public class RepaintTests
{
    [Theory]
    [InlineData("an unchanged menu", 0f, true, false)]
    [InlineData("a menu", 25f, true, true)]
    [InlineData("a menu", 35f, true, false)]
    [InlineData("a hero", 100f, true, true)]
    [InlineData("a hero", 130f, true, false)]
    [InlineData("a hero", 5f, false, false)]
    [InlineData("a loading screen", 5f, false, true)]
    public void Pictures_become_rare_when_nobody_looks_and_a_touch_shows_in_the_next_frame(string shown, float secondsAlone, bool hasFocus, bool isLively)
    {
        using var game = new GameHost();
        var isStill = shown == "an unchanged menu";
        // Repaint gets a function, not a value, so the change of isStill further down reaches it.
        var repaint = new Repaint(() => isStill) { IsThrifty = true, HasFocus = hasFocus };
        game.NeedsPicture = repaint.IsDue;
        new SceneObject("Eye").Add(new Camera { Subject = new SceneObject("Hero") });
        if (shown == "a loading screen")
            new SceneObject("Cover").Add(new WorldCover());
        else if (shown != "a hero")
            new SceneObject("Menu").Add(new Canvas()).Object.AddChild("Backdrop", new Backdrop());

        game.Run(secondsAlone);
        // Lively means nearly all of the 60 frames, thrifty one to three. A menu slows down
        // between 25 and 35 seconds, a hero between 100 and 130.
        Assert.InRange(CountPicturesInASecond(), isLively ? 59 : 1, isLively ? 60 : 3);

        // Touch and lift come before the same step, and even so short a tap must bring a picture.
        Controls.Touch(new Vector2(10f, 10f));
        Controls.Lift();
        isStill = false; // the button answers
        game.Step();
        Assert.True(repaint.IsDone);

        int CountPicturesInASecond()
        {
            var pictures = 0;
            for (var frame = 0; frame < 60; frame++)
            {
                game.Step();
                pictures += repaint.IsDone ? 1 : 0;
            }

            return pictures;
        }
    }
}
