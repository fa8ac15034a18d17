using Velmoor.Engine.Drawing.Effects;
using Velmoor.Engine.Ui;

namespace Velmoor.Game.Missions.Views;

/// <summary>The golden sparks with which the screens of missions cheer.</summary>
internal static class MissionSparks
{
    private static readonly ParticleSettings Burst = new()
    {
        UsesUnscaledTime = true,
        Space = ParticleSpace.Local,
        Form = ParticleForm.Spark,
        Burst = 26,
        Spread = 180f,
        Speed = new Vector2(4f, 11f),
        Drag = 0.9f,
        Size = new Vector2(0.4f, 0.8f),
        From = Color.Hex(0xFFFBD0),
        To = Color.Hex(0xFFB52E),
    };

    public static ParticleSystem Add(SceneObject parent, bool playsAtOnce, float size = 1f) => parent
        .AddChild("Sparks", new Box()).Sized(0f, 0f).At(Spot.Center).Object
        .Add(new ParticleSystem { Settings = Burst with { PlaysByItself = playsAtOnce, Speed = Burst.Speed * size, Size = Burst.Size * size } });
}
