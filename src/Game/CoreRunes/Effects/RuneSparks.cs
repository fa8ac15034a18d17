/*
 * Draws a core's effects as pooled particles and builds the templates they come from. Strike, Wave
 * and Aura all go through Play, which shares one budget per frame among them and drops what
 * exceeds it. All yields three templates for each family but None, under the same names that the
 * fields ask for, so a name must change in both places.
 */
using Velmoor.Engine.Drawing.Effects;
using Velmoor.Game.Actors;

namespace Velmoor.Game.CoreRunes.Effects;

/// <summary>What the player sees when a core fires: particles in the colour of its family.</summary>
internal sealed class RuneSparks(CoreRuneFamily family)
{
    private const int MostInOneFrame = 8;
    /// <summary>
    /// Longer than the longest Life in All, 0.7, so that the last sparks can fade before the
    /// effect's time is up.
    /// </summary>
    private const float Seconds = 0.8f;

    private readonly Template _strike = Template.Named($"RuneFX/{family}/Strike");
    private readonly Template _wave = Template.Named($"RuneFX/{family}/Wave");
    private readonly Template _aura = Template.Named($"RuneFX/{family}/Aura");
    private int _frame;
    private int _playedInFrame;

    /// <summary>A star on somebody who is hurt.</summary>
    public void Strike(GameActor victim) => Play(_strike, victim.Transform.Position);

    /// <summary>A ring over the ground, as wide as a blast.</summary>
    public void Wave(Vector3 center) => Play(_wave, center);

    /// <summary>Sparks that wind up around somebody who is helped.</summary>
    public void Aura(GameActor recipient) => Play(_aura, recipient.Transform.Position);

    private void Play(Template effect, Vector3 position)
    {
        if (_frame != Time.Frame)
            (_frame, _playedInFrame) = (Time.Frame, 0);
        // The counter is read before it rises: plays 0 to 7 pass, and a ninth in the same frame is
        // lost, not put off.
        if (_playedInFrame++ < MostInOneFrame)
            PoolingSystem.PlayEffect(effect, position, Seconds);
    }

    [TemplateFamily]
    private static IEnumerable<Template> All()
    {
        foreach (var family in Enum.GetValues<CoreRuneFamily>().Where(static family => family != CoreRuneFamily.None))
        {
            var color = family.GetColor();
            // The base of the ring layers. It sets no From, so each layer made from it gives its
            // own.
            var flash = new ParticleSettings { Burst = 1, Speed = default, Life = new(0.35f), To = color, Adds = 0.3f, Grows = new(0.2f, 1.05f) };
            var ring = flash with { Form = ParticleForm.Wave, At = new(0f, 0.1f, 0f), From = color, To = color.WithAlpha(0.3f) };
            var sparks = new ParticleSettings
            {
                Form = ParticleForm.Spark,
                Burst = 14,
                Life = new(0.4f, 0.7f),
                Size = new(0.5f, 0.9f),
                From = color,
                To = color,
            };

            yield return Effect($"RuneFX/{family}/Strike",
                flash with { Form = ParticleForm.Ring, At = Vector3.UnitY, Size = new(2.2f), From = color },
                sparks with { Burst = 7, At = Vector3.UnitY, Speed = new(3f, 5f), Spread = 180f, Drag = 0.9f });
            // Size is a diameter, hence twice the radius. Both layers are derived from
            // BlastRadius, so the picture follows the blast when that changes.
            yield return Effect($"RuneFX/{family}/Wave",
                ring with { Size = new(2f * CoreEffects.BlastRadius) },
                sparks with { Circle = 0.8f * CoreEffects.BlastRadius, Speed = new(1f, 3f), Spread = 20f });
            yield return Effect($"RuneFX/{family}/Aura",
                ring with { Size = new(2.6f) },
                sparks with { Burst = 9, Circle = 0.8f, Orbit = 300f, Speed = new(2f, 3.4f), Spread = 4f });
        }
    }

    private static Template Effect(string name, params ParticleSettings[] layers) =>
        new(name, root => Array.ForEach(layers, layer => root.Add(new ParticleSystem { Settings = layer })), "Effect");
}
