using Velmoor.Engine.Drawing.Effects;
using Velmoor.Engine.Sprites;

namespace Velmoor.Engine.Ui;

/// <summary>Draws the sparks and puffs of screens: a reward that opens, a level that is reached.</summary>
internal static class ParticlePainter
{
    private const float UnitsPerMetre = 100f;
    private const float Side = 100f; // all are made in one size and then stretched

    private static readonly Rect Area = new(-Side / 2f, -Side / 2f, Side, Side);
    private static readonly Sprite Disc = new PanelSprite(Side / 2f);
    private static readonly Sprite Hoop = new PanelSprite(Side / 2f, Line: 9f);
    private static readonly Sprite Chip = new PanelSprite(Side / 5f);
    private static readonly Sprite Spark = new IconSprite("Spark");

    /// <param name="middle">Where the object's own place lies in its box, from the lower left corner.</param>
    public static void Draw(ParticleSystem system, UiPainter painter, Vector2 middle)
    {
        var settings = system.Settings;
        var box = painter.Transform;
        var height = system.Transform.Box!.Size.Y;
        var sprite = settings.Form switch
        {
            ParticleForm.Glow => Sprite.Glow,
            ParticleForm.Spark => Spark,
            ParticleForm.Ring or ParticleForm.Wave => Hoop,
            ParticleForm.Solid => Chip,
            _ => Disc,
        };
        foreach (ref readonly var particle in system.Live)
        {
            var share = particle.Age / particle.Life;
            var size = particle.StartSize.X * settings.GrownAt(share) * UnitsPerMetre;
            if (size <= 0f)
                continue;
            var at = middle + new Vector2(particle.Position.X, particle.Position.Y) * UnitsPerMetre;
            painter.Transform = Matrix3x2.CreateRotation(-particle.Rotation.Z * Angle.ToRadians)
                * Matrix3x2.CreateScale(size / Side)
                * Matrix3x2.CreateTranslation(at.X, height - at.Y)
                * box;
            painter.Image(sprite, Area, Color.Lerp(settings.From, settings.To, share));
        }
    }
}
