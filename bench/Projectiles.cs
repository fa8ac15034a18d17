using System.Numerics;
using QV.Bullets;
using Velmoor.Engine.Drawing;
using Velmoor.Engine.Drawing.Effects;
using Velmoor.Engine.Hosting;
using Velmoor.Engine.Numbers;
using Velmoor.Engine.Scenes;
using Velmoor.Engine.Timing;

namespace Velmoor.Bench;

/// <summary>A sky full of arrows. Each flies for some seconds, ends, fades and is shot again.</summary>
public static class Projectiles
{
    [Measurement("projectiles")]
    private static void Run()
    {
        using var game = new GameHost();
        var registry = new ProjectileRegistry<Brawler, Arrow>(arrow => arrow.CanHit, arrow => arrow.Data.Name);
        var archers = Enumerable.Range(0, 50).Select(_ => Brawler.New()).ToArray();
        for (var i = 0; i < 2000; i++)
        {
            var root = new SceneObject("Arrow") { Active = false };
            root.AddChild("Body", new Surface()).Object.Add(new Trail());
            root.Add(new Arrow { Registry = registry }).Shoot(archers[i % archers.Length]);
        }

        Meter.Print("a frame with 2,000 arrows, some 15 of which end", () => game.Step(), rounds: 1200);
    }

    private sealed class Arrow : ProjectileBase<Arrow, Brawler, ArrowData>, IProjectileAttackBinding<Brawler>
    {
        public required ProjectileRegistry<Brawler, Arrow> Registry { get; init; }
        public override ArrowData Data { get; } = new();

        protected override Transform Root => Object.Children[0].Transform;
        protected override float EndDelay => 0.2f;
        protected override ProjectileWallResponse WallResponse => ProjectileWallResponse.End;
        protected override int WallLayers => 0;

        public void Shoot(Brawler archer)
        {
            Object.Active = false;
            ResetForRent();
            SetOwner(archer);
            InitializeLaunchContext(archer);
            Object.Active = true;
            Data.Lifetime = Dice.Range(1.5f, 2.5f);
            Launch(Vector3.Zero, Dice.Direction);
        }

        public void Reset() { }
        public void AssignContext(Brawler? owner, float? damage, Vector3? target) { }
        public void Launch() { }
        public void Stop() { }

        protected override void OnFrameUpdate() => Tick(Time.Delta);
        protected override void ProcessBullet() => MoveTo(GetCurrentPosition() + MoveDirection * (12f * StepDeltaTime));
        protected override IProjectileAttackBinding<Brawler> CreateAttackBinding() => this;
        protected override void ResetGameComponents() { }
        protected override void RegisterSimulation() { }
        protected override void UnregisterSimulation() { }
        protected override void RegisterGameProjectile(Brawler? owner, string key) => Registry.Register(owner, key, this);
        protected override void UnregisterGameProjectile(Brawler? owner, string key) => Registry.Unregister(owner, key, this);
        protected override bool RollPierceChance() => true;
        protected override void ReturnToPool() => Shoot(Owner!);
    }

    private sealed class ArrowData : IProjectileData
    {
        public string Name => "Arrow";
        public bool FaceMoveDirection => true;
        public bool EndOnHit => true;
        public bool EndOnLifetime => true;
        public bool EndOnDistance => false;
        public float Lifetime { get; set; }
        public float MaxDistance => 0f;
    }
}
