using Velmoor.Engine.Drawing.Effects;

namespace Velmoor.Game.Levels.Props.Visuals;

/// <summary>Weather that an area does not always have. It is where the camera looks.</summary>
internal static class Weather
{
    [Template("Rain")]
    private static void BuildRain(SceneObject root)
    {
        root.Add<Drift>();
        Template.Named("RainFX").Instantiate(root);
    }
}
