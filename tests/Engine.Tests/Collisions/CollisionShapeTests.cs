using Velmoor.Engine.Collisions;

namespace Velmoor.Engine.Tests.Collisions;

public class CollisionShapeTests
{
    /// <summary>Stepping to and fro between the nearest points of two solids ends where they touch, or at their gap.</summary>
    [Fact]
    public void Solids_touch_exactly_when_no_gap_is_left_between_them()
    {
        Dice.Seed(3);
        int together = 0, apart = 0;
        for (var i = 0; i < 1000; i++)
        {
            CollisionShape a = Any(i % 3), b = Any(i / 3 % 3);
            var gap = Gap(a, b);
            if (gap is > 1e-5f and < 0.02f)
                continue; // too close to call

            Assert.Equal(gap <= 1e-5f, a.Touches(b));
            Assert.Equal(gap <= 1e-5f, b.Touches(a));
            _ = gap > 0.02f ? apart++ : together++;
        }

        Assert.True(together > 200 && apart > 200);
    }

    [Fact]
    public void A_moving_ball_stops_where_it_first_touches()
    {
        Dice.Seed(4);
        var met = 0;
        for (var i = 0; i < 1000; i++)
        {
            var shape = Any(i % 3);
            var origin = Dice.Direction * 6f;
            var sweep = new Sweep(origin, Dice.InSphere * 3f - origin, length: 12f, radius: 0.3f);
            if (!sweep.Meets(shape, out var distance, out var normal))
            {
                var passed = CollisionShape.Capsule(sweep.Origin, sweep.At(12f), 0.28f);
                Assert.False(shape.Touches(passed));
                continue;
            }

            met++;
            var ball = sweep.At(distance);
            Assert.Equal(0.3f, Vector3.Distance(ball, shape.ClosestPoint(ball)), 0.002f);
            Assert.True(Vector3.Dot(normal, sweep.Direction) <= 0f);
            Assert.False(distance > 0.05f && shape.Touches(CollisionShape.Capsule(sweep.Origin, sweep.At(distance - 0.02f), 0.29f)));
        }

        Assert.True(met > 100);
    }

    private static CollisionShape Any(int kind)
    {
        var center = Dice.InSphere * 2.5f;
        var half = new Vector3(Dice.Range(0.1f, 1.5f), Dice.Range(0.1f, 1.5f), Dice.Range(0.1f, 1.5f));
        return kind switch
        {
            0 => CollisionShape.Sphere(center, half.X),
            1 => CollisionShape.Capsule(center - Dice.Direction * half.Y, center + Dice.Direction * half.Z, half.X),
            _ => CollisionShape.Box(center, half, Angle.Around(Dice.Direction, Dice.Range(0f, 180f))),
        };
    }

    private static float Gap(in CollisionShape a, in CollisionShape b)
    {
        var point = a.Center;
        var (gap, before) = (float.MaxValue, float.PositiveInfinity);
        while (gap > 1e-5f && gap < before)
        {
            var other = b.ClosestPoint(point);
            point = a.ClosestPoint(other);
            (gap, before) = (Vector3.Distance(point, other), gap);
        }

        return gap;
    }
}
