/*
 * Checks that Scene.InPlay lists the components of a type correctly right after an object is made,
 * switched off, switched on or destroyed, with no frame stepped in between.
 */
namespace Velmoor.Engine.Tests.Scenes;

public class InPlayTests
{
    [Fact]
    public void The_list_of_a_type_follows_what_comes_into_play_and_leaves_it()
    {
        using var game = new GameHost();
        var early = new SceneObject("Early").Add<Candle>();
        Assert.Equal([early], Scene.InPlay<Candle>());

        var late = new SceneObject("Late").Add<Candle>();
        early.Object.Active = false;
        Assert.Equal([late], Scene.InPlay<Candle>());

        early.Object.Active = true;
        late.Object.Destroy();
        Assert.Equal([early], Scene.InPlay<Candle>());
    }

    private sealed class Candle : Component;
}
