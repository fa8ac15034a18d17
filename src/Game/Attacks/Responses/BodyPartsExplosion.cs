using Velmoor.Engine.Collisions;
using Velmoor.Engine.Drawing;
using Velmoor.Engine.Drawing.Materials;
using Velmoor.Game.DevTools.Buttons;

namespace Velmoor.Game.Attacks.Responses;

/// <summary>Hidden loose parts that are shown and thrown apart on a call, and put back when their actor comes into play again.</summary>
public sealed class BodyPartsExplosion : Component
{
    private (SceneObject Part, Vector3 Position, Quaternion Rotation)[] _restPoses = [];

    public List<SceneObject?> BodyParts { get; set; } = [];
    public Color ExplodedColor { get; set; } = Color.Hex(0x808080);
    public float ExplodeForce { get; set; } = 500f;
    public float ExplodeRadius { get; set; } = 5f;
    public float ExplodeUpwardsModifier { get; set; } = 0.5f;
    public ForceMode ForceMode { get; set; } = ForceMode.Impulse;

    /// <summary>Metres by which the center of the blast strays.</summary>
    public float OriginJitter { get; set; } = 0.5f;

    public Vector2 RandomForceRange { get; set; } = new(200f, 600f);
    public Vector2 RandomTorqueRange { get; set; } = new(5f, 25f);

    protected override void OnCreated() =>
        _restPoses = [.. BodyParts.OfType<SceneObject>().Select(part => (part, part.Transform.LocalPosition, part.Transform.LocalRotation))];

    protected override void OnActivated()
    {
        foreach (var (part, position, rotation) in _restPoses)
        {
            (part.Transform.LocalPosition, part.Transform.LocalRotation) = (position, rotation);
            part.Find<FreeBody>()?.Sleep();
            part.Active = false;
        }
    }

    [Button]
    public void ExplodeBodyParts()
    {
        foreach (var (part, _, _) in _restPoses)
        {
            part.Active = true;
            Paint(part);
            if (part.Find<FreeBody>() is { } body)
                Throw(body);
        }
    }

    private void Paint(SceneObject part)
    {
        var values = new PropertyBlock();
        foreach (var renderer in part.FindAllInChildren<Renderer>(includeInactive: true))
        {
            renderer.GetPropertyBlock(values);
            values.SetColor(MaterialProperty.Color, ExplodedColor);
            renderer.SetPropertyBlock(values);
        }
    }

    private void Throw(FreeBody body)
    {
        body.AddExplosionForce(ExplodeForce, Transform.Position + Dice.InSphere * OriginJitter, ExplodeRadius, ExplodeUpwardsModifier, ForceMode);
        body.AddForce(Dice.Direction * Dice.Range(RandomForceRange.X, RandomForceRange.Y), ForceMode);
        body.AddTorque(Dice.Direction * Dice.Range(RandomTorqueRange.X, RandomTorqueRange.Y), ForceMode);
    }
}
