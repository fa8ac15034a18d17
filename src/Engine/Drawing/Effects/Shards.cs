using System.Buffers;
using Velmoor.Engine.Areas;
using Velmoor.Engine.Drawing.Models;
using Velmoor.Engine.Drawing.Shapes;
using Velmoor.Engine.Scenes;
using Velmoor.Engine.Timing;

namespace Velmoor.Engine.Drawing.Effects;

/// <summary>What is left of somebody who burst: the parts fly apart, fall, lie for a moment and fade.</summary>
public sealed class Shards : Renderer
{
    private const float Gravity = 14f;
    private const float FadeSeconds = 0.5f;

    private Shard[] _shards = []; // rented
    private int _count;
    private float _age;
    private float _floor; // metres above the ground below each part

    public float Seconds { get; set; } = 1.6f;

    internal ReadOnlySpan<Shard> Parts => _shards.AsSpan(0, _count);

    /// <summary>0 whole, 1 gone.</summary>
    internal float Fade => Math.Clamp((_age - Seconds + FadeSeconds) / FadeSeconds, 0f, 1f);

    /// <summary>Breaks a model into its parts where it stands. The model itself stays as it is: hide it.</summary>
    /// <param name="push">Which way the blow threw them, in metres a second.</param>
    public static Shards Of(Model model, Vector3 push) => Of(model, model.Plan.Parts, push);

    /// <summary>Throws off those parts of a model that another recipe does not have, whatever their colours.</summary>
    public static Shards Shed(Model model, string nextRecipe)
    {
        var kept = RecipeBook.Plan(nextRecipe, model.Worn).Parts.Select(part => (part.Bone, part.Place)).ToHashSet();
        return Of(model, Array.FindAll(model.Plan.Parts, part => !kept.Contains((part.Bone, part.Place))), Vector3.UnitY * 2f);
    }

    private static Shards Of(Model model, ModelPart[] parts, Vector3 push)
    {
        var shards = new Shards { _floor = model.Transform.Position.Y - AreaInPlay.ReliefAt(model.Transform.Position) };
        var world = Matrix4x4.CreateScale(model.Plan.Scale) * model.Transform.ToWorld;
        var bones = model.Rig is { } rig ? rig.Bones : model.Plan.RestBones;
        var middle = model.Transform.Position + Vector3.UnitY * model.Plan.Height * 0.4f;
        (shards._shards, shards._count) = (ArrayPool<Shard>.Shared.Rent(parts.Length), parts.Length);
        for (var i = 0; i < parts.Length; i++)
        {
            var place = parts[i].Place * bones[parts[i].Bone] * world;
            var away = (place.Translation - middle).Normalized();
            var wild = new Vector3(Noise.Hash(i, model.Id, 1), Noise.Hash(i, model.Id, 2), Noise.Hash(i, model.Id, 3)) * 2f - Vector3.One;
            shards._shards[i] = new Shard
            {
                Part = parts[i],
                Shape = place with { Translation = Vector3.Zero },
                At = place.Translation,
                Velocity = away * 2.6f + wild * 1.4f + push + Vector3.UnitY * 3.2f,
                Spin = wild * 9f,
                Turn = Quaternion.Identity,
                Thickness = parts[i].Length * model.Plan.Scale * 0.25f,
            };
        }

        return new SceneObject(model.Object.Name + " (Shards)").Add(shards);
    }

    protected override void OnFrameUpdate()
    {
        _age += Time.Delta;
        if (_age >= Seconds)
        {
            Object.Destroy();
            return;
        }

        var delta = Time.Delta;
        foreach (ref var shard in _shards.AsSpan(0, _count))
        {
            shard.Velocity.Y -= Gravity * delta;
            shard.At += shard.Velocity * delta;
            var turn = shard.Spin.Length() * delta;
            if (turn > 0.0001f)
                shard.Turn = Quaternion.Normalize(Quaternion.CreateFromAxisAngle(shard.Spin.Normalized(), turn) * shard.Turn);
            if (shard.Velocity.Y > 0f)
                continue;
            var lying = shard.At with { Y = _floor + AreaInPlay.ReliefAt(shard.At) + shard.Thickness };
            if (shard.At.Y > lying.Y)
                continue;
            shard.At = lying;
            shard.Velocity *= new Vector3(0.55f, -0.35f, 0.55f);
            shard.Spin *= 0.45f;
        }
    }

    protected override void OnTeardown()
    {
        base.OnTeardown();
        ArrayPool<Shard>.Shared.Return(_shards);
        (_shards, _count) = ([], 0);
    }

    internal struct Shard
    {
        public ModelPart Part;
        public Matrix4x4 Shape;
        public Vector3 At;
        public Vector3 Velocity;
        public Vector3 Spin;
        public Quaternion Turn;
        public float Thickness;
    }
}
