/*
 * Measures the collision world at two sizes through one method. Still boxes and a moving crowd are
 * placed first, then movement, overlap queries and sphere casts are timed in turn. Triggers join
 * only for the last measurement, so the earlier ones do not pay for them. The local functions
 * share the frame count, the result buffer and the position in the list of places.
 */
using System.Numerics;
using Velmoor.Engine.Collisions;
using Velmoor.Engine.Hosting;
using Velmoor.Engine.Numbers;
using Velmoor.Engine.Scenes;

namespace Velmoor.Bench;

/// <summary>A crowd on the move, equally dense at every size, among which attacks look for their targets.</summary>
public static class Collisions
{
    [Measurement("collisions")]
    private static void Run()
    {
        Measure(movers: 500);
        Measure(movers: 5000);
    }

    private static void Measure(int movers)
    {
        using var game = new GameHost();
        // The area grows with the crowd: 500 movers get a square of side 80 and 5,000 one of side
        // 253, which is 12.8 square metres each in both cases.
        var half = 40f * MathF.Sqrt(movers / 500f);
        var queries = movers * 2 / 5;
        var places = Enumerable.Range(0, 100_000).Select(_ => AnyPlace(half)).ToArray();
        var asked = 0;
        for (var i = 0; i < queries; i++)
            Place(new BoxCollider { Size = new Vector3(2f) }, half);

        var crowd = Enumerable.Range(0, movers).Select(i => Place(i % 2 == 0 ? new SphereCollider() : new CapsuleCollider(), half)).ToArray();
        // Every query writes into this one buffer, so the queries need no new array; what it holds
        // is not read.
        var found = new Collider[64];
        var frame = 0;

        var rounds = 1_000_000 / movers; // enough for the compiler to settle
        Meter.Print($"{movers:N0} colliders move", Move, rounds);
        Meter.Print($"{queries:N0} overlap queries among {movers:N0} that have moved", () =>
        {
            for (var i = 0; i < queries; i++)
                Query(i);
        }, rounds);
        Meter.Print($"{queries:N0} sphere casts of 10 m", () =>
        {
            for (var i = 0; i < queries; i++)
                Physics.SphereCast(NextPlace(), 0.25f, new Vector3(MathF.Sin(i), 0f, MathF.Cos(i)), out _, length: 10f);
        }, rounds);

        for (var i = 0; i < movers / 5; i++)
            Place(new SphereCollider { Radius = 2f, IsTrigger = true }, half).Object.Add<Watcher>();
        Meter.Print($"a frame in which {movers / 5:N0} triggers watch them", () =>
        {
            Move();
            game.Step();
        }, rounds);

        void Move()
        {
            frame++;
            // The direction turns by 0.05 radians a frame, so each walks a circle of radius 0.08 /
            // 0.05 = 1.6 and the crowd keeps its density however many rounds are played.
            for (var i = 0; i < crowd.Length; i++)
                crowd[i].Position += new Vector3(MathF.Sin(frame * 0.05f + i), 0f, MathF.Cos(frame * 0.05f + i)) * 0.08f;
            Physics.OverlapSphere(Vector3.Zero, 0f, found); // a query puts everything in its place
        }

        void Query(int i)
        {
            var place = NextPlace();
            switch (i % 3)
            {
                case 0: Physics.OverlapSphere(place, 2f, found); break;
                case 1: Physics.Overlap(CollisionShape.Box(place, new Vector3(1f, 1f, 3f), Angle.AroundUp(i)), found); break;
                default: Physics.OverlapCapsule(place - Vector3.UnitZ * 2f, place + Vector3.UnitZ * 2f, 0.5f, found); break;
            }
        }

        // Always another one: a processor learns a few hundred questions by heart, and then answers them twice as fast.
        Vector3 NextPlace() => places[asked++ % places.Length];
    }

    /// <summary>
    /// The place is set before the collider is added, so the collider begins there and not at the
    /// origin.
    /// </summary>
    private static Transform Place(Collider collider, float half)
    {
        var thing = new SceneObject("Thing");
        thing.Transform.Position = AnyPlace(half);
        return thing.Add(collider).Transform;
    }

    private static Vector3 AnyPlace(float half) => new(Dice.Range(-half, half), 1f, Dice.Range(-half, half));

    private sealed class Watcher : Component
    {
        /// <summary>
        /// Begin and end balance out, which leaves the number of colliders inside at the moment.
        /// </summary>
        private int _inside;

        protected override void OnOverlapBegin(Collider other) => _inside++;
        protected override void OnOverlapEnd(Collider other) => _inside--;
    }
}
