namespace Velmoor.Engine.Drawing.Shapes;

/// <summary>Makes the meshes of the kit, each in four levels of detail: 0 for portraits, 2 for a crowd, 3 for specks.</summary>
public static class ShapeKit
{
    public const int Levels = 4;
    public const int Speck = Levels - 1;

    private static readonly int[] Around = [20, 12, 8, 5];
    private static readonly int[] Upward = [14, 8, 5, 3];

    // What has edges needs a corner right on them, or long parts such as planks end in points.
    private static readonly int[] AroundEdges = [24, 16, 8, 8];
    private static readonly int[] UpwardEdges = [16, 8, 4, 4];

    // Flat faces share no corners, so each costs six times as much as a round one.
    private static readonly int[] AroundFacets = [10, 10, 7, 5];
    private static readonly int[] UpwardFacets = [7, 7, 4, 3];

    public static MeshData Build(Shape shape, int level) => shape switch
    {
        Shape.Box when level == Speck => Beam(),
        Shape.Spike when level == Speck => Sliver(Taper(0.95f)),
        Shape.Blade when level == Speck => Sliver(at => Bent(Taper(0.85f)(at))),

        // Roundness goes from 0.25, a box with soft edges, to 1, a ball: first seen from the side, then from above.
        Shape.Ball => Smooth(level, 1f, 1f),
        Shape.Soft => Smooth(level, 0.55f, 0.55f),
        Shape.Box => Smooth(level, 0.25f, 0.25f),
        Shape.Drum => Smooth(level, 0.3f, 1f),
        Shape.Cone => Smooth(level, 0.35f, 1f, Taper(0.75f)),
        Shape.Torso => Smooth(level, 0.5f, 0.7f, Taper(0.28f)),
        Shape.Skirt => Smooth(level, 0.45f, 0.8f, Taper(0.35f)),
        Shape.Spike => Smooth(level, 1f, 1f, Taper(0.95f)),
        Shape.Egg => Smooth(level, 1f, 1f, Taper(0.3f)),
        Shape.Dome => Smooth(level, 1f, 1f, at => at with { Y = MathF.Max(at.Y, 0f) * 2f - 0.5f }),
        Shape.Drop => Smooth(level, 1f, 1f, Pointed),
        Shape.Horn => Smooth(level, 1f, 1f, at => Bent(Taper(0.9f)(at))),
        Shape.Cape => Smooth(level, 0.3f, 0.4f, at => Draped(at)),
        Shape.Blade => Smooth(level, 0.8f, 1f, at => Bent(Taper(0.85f)(at))),
        Shape.Gable => Smooth(level, 0.2f, 0.2f, at => at with { Z = at.Z * (0.98f - at.Y * 1.9f) * 0.5f }), // its ridge runs along x
        Shape.Beam => Beam(),
        Shape.Ring => Torus(level),
        Shape.Rock => Crumpled(level, 9, 6, 0.8f, 0.9f, 0.15f, 0.28f, seed: 3),
        Shape.Stone => Crumpled(level, 8, 6, 0.8f, 0.9f, 0.1f, 0.32f, seed: 8),
        Shape.Leaf => Crumpled(level, 9, 7, 1f, 1f, 0.25f, 0.22f, seed: 5),
        Shape.Bush => Crumpled(level, 10, 7, 1f, 1f, 0.2f, 0.2f, seed: 11),
        Shape.Pine => Crumpled(level, 9, 5, 0.7f, 1f, 0.98f, 0.05f, seed: 2),
        Shape.Crystal => Crumpled(level, 6, 4, 1f, 1f, 0f, 0f, seed: 1),
    };

    private static Func<Vector3, Vector3> Taper(float amount) => at =>
    {
        var width = 1f - amount * (at.Y + 0.5f);
        return new Vector3(at.X * width, at.Y, at.Z * width);
    };

    private static Vector3 Pointed(Vector3 at)
    {
        var up = at.Y + 0.5f;
        var width = 1f - up * up * 0.9f;
        return new Vector3(at.X * width * 1.25f, at.Y, at.Z * width * 1.25f);
    }

    /// <summary>The tip leans forward by a third of the height, as horns, tusks and tails do.</summary>
    private static Vector3 Bent(Vector3 at)
    {
        var up = at.Y + 0.5f;
        return at with { Z = at.Z + up * up * 0.35f };
    }

    /// <summary>Cloth hangs wider at its foot, curves round the back and has folds.</summary>
    private static Vector3 Draped(Vector3 at)
    {
        var down = 0.5f - at.Y;
        var folds = MathF.Cos(at.X * 16f) * 0.12f * down;
        return new Vector3(at.X * (0.72f + 0.28f * down), at.Y, at.Z * 0.6f + at.X * at.X * 0.9f - 0.2f + folds);
    }

    private static MeshData Smooth(int level, float side, float above, Func<Vector3, Vector3>? bend = null)
    {
        var around = (above < 0.6f ? AroundEdges : Around)[level];
        var upward = (side < 0.6f ? UpwardEdges : Upward)[level];
        var grid = Superellipsoid(around, upward, side, above);
        if (bend is not null)
            grid = Array.ConvertAll(grid, at => bend(at));

        return Woven(grid, around, upward, joinedEnds: true);
    }

    /// <summary>Six triangles: a meadow has thousands of blades.</summary>
    private static MeshData Sliver(Func<Vector3, Vector3> bend) =>
        Woven(Array.ConvertAll(Superellipsoid(3, 2, 1f, 1f), at => bend(at * new Vector3(1.5f, 1f, 1.5f))), 3, 2, joinedEnds: true);

    private static Vector3[] Superellipsoid(int around, int upward, float side, float above)
    {
        var grid = new Vector3[(upward + 1) * around];
        for (var ring = 0; ring <= upward; ring++)
        {
            var (sin, cos) = MathF.SinCos(MathF.PI * ((float)ring / upward - 0.5f));
            if (ring == 0 || ring == upward)
                cos = 0f; // the poles are exact, or a tiny hole stays open
            for (var step = 0; step < around; step++)
            {
                var (sinAround, cosAround) = MathF.SinCos(2f * MathF.PI * step / around);
                grid[ring * around + step] = 0.5f * new Vector3(
                    Powered(cos, side) * Powered(cosAround, above),
                    Powered(sin, side),
                    Powered(cos, side) * Powered(sinAround, above));
            }
        }

        return grid;
    }

    private static float Powered(float value, float exponent) =>
        MathF.Abs(value) < 1e-6f ? 0f : MathF.CopySign(MathF.Pow(MathF.Abs(value), exponent), value);

    /// <summary>Sharp edges and straight ends, however long it is made.</summary>
    private static MeshData Beam()
    {
        ReadOnlySpan<Vector3> sides = [Vector3.UnitX, -Vector3.UnitX, Vector3.UnitY, -Vector3.UnitY, Vector3.UnitZ, -Vector3.UnitZ];
        var positions = new List<Vector3>();
        var normals = new List<Vector3>();
        var triangles = new List<int>();
        foreach (var side in sides)
        {
            var right = new Vector3(side.Y, side.Z, side.X);
            var up = Vector3.Cross(right, side);
            var first = positions.Count;
            triangles.AddRange([first, first + 1, first + 2, first, first + 2, first + 3]);
            positions.AddRange([(side - right - up) * 0.5f, (side - right + up) * 0.5f, (side + right + up) * 0.5f, (side + right - up) * 0.5f]);
            normals.AddRange([side, side, side, side]);
        }

        return new MeshData { Positions = [.. positions], Normals = [.. normals], Triangles = [.. triangles] };
    }

    private static MeshData Torus(int level)
    {
        const float Thickness = 0.09f;
        var around = Around[level];
        var upward = Math.Max(4, Upward[level] / 2 * 2);
        var grid = new Vector3[(upward + 1) * around];
        for (var ring = 0; ring <= upward; ring++)
        {
            var (sin, cos) = MathF.SinCos(2f * MathF.PI * ring / upward - MathF.PI);
            for (var step = 0; step < around; step++)
            {
                var (sinAround, cosAround) = MathF.SinCos(2f * MathF.PI * step / around);
                var radius = 0.5f - Thickness + cos * Thickness;
                grid[ring * around + step] = new Vector3(radius * cosAround, sin * 0.5f, radius * sinAround);
            }
        }

        return Woven(grid, around, upward, joinedEnds: false);
    }

    /// <summary>One surface over a grid of rings, with normals averaged so that it shades round.</summary>
    private static MeshData Woven(Vector3[] grid, int around, int upward, bool joinedEnds)
    {
        var normals = new Vector3[grid.Length];
        var triangles = new List<int>(upward * around * 6);
        for (var ring = 0; ring < upward; ring++)
        {
            for (var step = 0; step < around; step++)
            {
                var next = (step + 1) % around;
                var (a, b, c, d) = (ring * around + step, (ring + 1) * around + step, ring * around + next, (ring + 1) * around + next);
                Triangle(a, b, c);
                Triangle(b, d, c);
            }
        }

        if (joinedEnds)
        {
            Join(0);
            Join(upward * around);
        }
        else
        {
            for (var step = 0; step < around; step++)
                normals[step] = normals[upward * around + step] = normals[step] + normals[upward * around + step];
        }

        for (var i = 0; i < normals.Length; i++)
            normals[i] = Vector3.Normalize(normals[i]);
        return new MeshData { Positions = grid, Normals = normals, Triangles = [.. triangles] };

        void Triangle(int a, int b, int c)
        {
            var normal = Vector3.Cross(grid[b] - grid[a], grid[c] - grid[a]);
            if (normal.LengthSquared() < 1e-14f)
                return;

            triangles.AddRange([a, b, c]);
            normals[a] += normal;
            normals[b] += normal;
            normals[c] += normal;
        }

        void Join(int first)
        {
            var sum = Vector3.Zero;
            for (var step = 0; step < around; step++)
                sum += normals[first + step];
            Array.Fill(normals, sum, first, around);
        }
    }

    /// <summary>Rocks, leaves and crystals: corners moved a little, every triangle flat.</summary>
    private static MeshData Crumpled(int level, int around, int upward, float side, float above, float taper, float amount, int seed)
    {
        (around, upward) = (Math.Min(around, AroundFacets[level]), Math.Min(upward, UpwardFacets[level]));
        var grid = Array.ConvertAll(Superellipsoid(around, upward, side, above), at => Taper(taper)(at));
        for (var i = 0; i < grid.Length; i++)
        {
            var pole = i < around || i >= upward * around;
            grid[i] *= 1f + (Noise.Hash(pole ? i / around * around : i, seed, 0) - 0.5f) * amount;
        }

        var positions = new List<Vector3>();
        var normals = new List<Vector3>();
        var woven = Woven(grid, around, upward, joinedEnds: true).Triangles;
        for (var i = 0; i < woven.Length; i += 3)
        {
            var (a, b, c) = (grid[woven[i]], grid[woven[i + 1]], grid[woven[i + 2]]);
            var normal = Vector3.Normalize(Vector3.Cross(b - a, c - a));
            positions.AddRange([a, b, c]);
            normals.AddRange([normal, normal, normal]);
        }

        return new MeshData
        {
            Positions = [.. positions],
            Normals = [.. normals],
            Triangles = [.. Enumerable.Range(0, positions.Count)],
        };
    }
}
