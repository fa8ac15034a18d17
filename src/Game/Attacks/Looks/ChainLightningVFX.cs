using Velmoor.Engine.Drawing.Effects;

namespace Velmoor.Game.Attacks.Looks;

/// <summary>One bolt of lightning between two points.</summary>
public sealed class ChainLightningVFX : Component
{
    public required Lightning Bolt { get; init; }

    public void SetPosition(Vector3 start, Vector3 end)
    {
        Bolt.From!.Position = start;
        Bolt.To!.Position = end;
    }

    public void SetLightningSize(float size) => Bolt.LightningSize = MathF.Max(0f, size);

    [Template("ChainLightningVFX")]
    private static void Build(SceneObject root)
    {
        var bolt = root.Add(new Lightning { From = root.AddChild("Start").Transform, To = root.AddChild("End").Transform });
        root.Add(new ChainLightningVFX { Bolt = bolt });
    }
}
