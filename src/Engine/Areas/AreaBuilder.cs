using Velmoor.Engine.Collisions;
using Velmoor.Engine.Drawing;
using Velmoor.Engine.Drawing.Effects;
using Velmoor.Engine.Drawing.Models;
using Velmoor.Engine.Pathfinding;
using Velmoor.Engine.Scenes;
using Velmoor.Engine.Sound;

namespace Velmoor.Engine.Areas;

/// <summary>
/// Turns an area's file into objects: drawn ground, walkable ground, walls, props, places, and all that is made from
/// templates. A mistake in the file is logged for its author, and the rest is built.
/// </summary>
internal sealed class AreaBuilder(AreaPlan plan, SceneObject root)
{
    private const float WallHeight = 3f;

    private readonly Dictionary<string, SceneObject> _named = [];

    public void Build()
    {
        root.Add(new AreaInPlay(plan));
        AddGround();
        BuildBackdrop();

        var places = AddThings("Places", plan.File.Places);
        var things = AddThings("Things", plan.File.Things);
        foreach (var (thing, made) in places.Concat(things)) // they may name each other
            Finish(thing, made);
    }

    /// <summary>Only what is seen: nobody walks there, and the area in play stays the one that it is.</summary>
    public void BuildBackdrop()
    {
        foreach (var mistake in plan.Mistakes)
            Log.Error(mistake);

        root.Add(new Daylight { Moods = plan.Moods });
        DrawnGround.Lay(root, plan);
        DrawnGround.Grow(root, plan);
        AddWater();
        AddAir();
        AddWalls();
        AddProps();
    }

    private void AddGround()
    {
        var ground = root.AddChild("Ground");
        ground.Layer = Layers.Named("Navmesh");
        var (min, max) = plan.Terrain.Bounds;
        var size = max - min + new Vector2(2f * DrawnGround.Margin);
        var middle = (min + max) * 0.5f;
        ground.Add(new GroundCollider { HeightAt = plan.Terrain.FloorHeight, Size = size, Center = new Vector3(middle.X, 0f, middle.Y) });
        ground.Add(new NavSurface { Ground = [.. plan.Outlines], Obstacles = [.. plan.Obstacles], HeightAt = plan.Terrain.WalkHeight });
    }

    private void AddWater()
    {
        const float Apart = 0.01f; // metres between surfaces that lie over each other, or they flicker
        foreach (var (index, water) in plan.File.Water.Index())
        {
            var (min, max) = water.Bounds;
            var middle = (min + max) * 0.5f;
            var surface = root.AddChild("Water", new Surface
            {
                Kind = SurfaceKind.Water,
                Make = () => WaterPainter.Build(water, plan.File.Water, plan.Terrain, middle, plan.Land.Water),
                Reach = Vector2.Distance(min, max) * 0.5f + WaterPainter.Overhang,
            });
            surface.Transform.LocalPosition = new Vector3(middle.X, water.Level - index * Apart, middle.Y);
        }
    }

    private void AddAir()
    {
        if (plan.Land.Sound.Length > 0)
            root.AddChild("Sound", new SoundSource { Sound = plan.Land.Sound });
        var air = root.AddChild("Air", new Drift()).Object;
        foreach (var settings in plan.Land.Air)
            air.AddChild("Drifting", new ParticleSystem { Settings = settings });
    }

    private void AddWalls()
    {
        foreach (var row in plan.Rows)
        {
            var pieces = root.AddChild(row.Recipe);
            pieces.Transform.LocalPosition = row.Middle;
            var toMiddle = Matrix4x4.CreateTranslation(-row.Middle);
            pieces.Add(new Scenery { Things = () => row.Pieces.Select(piece => (piece.Recipe, piece.ToWorld * toMiddle)), Reach = row.Reach });
            foreach (var (from, to) in row.Blocks)
            {
                var wall = pieces.AddChild("Wall");
                wall.Layer = Layers.Named("Wall");
                wall.Transform.Place((from + to) * 0.5f, Angle.Look((to - from).Flat()));
                var size = new Vector3(row.Thickness, WallHeight, Vector3.Distance(from, to));
                wall.Add(new BoxCollider { Size = size, Center = Vector3.UnitY * (WallHeight * 0.5f) });
            }
        }
    }

    private void AddProps()
    {
        var all = root.AddChild("Props");
        foreach (var prop in plan.Props.Concat(plan.Edge.Where(piece => !piece.IsStill)))
        {
            var stand = all.AddChild(prop.Recipe);
            stand.Transform.LocalPosition = prop.At;
            stand.Transform.LocalRotation = Angle.AroundUp(prop.Turn);
            stand.Transform.LocalScale = prop.Scale;
            PropTemplates.Furnish(stand, prop.Recipe);
        }
    }

    private List<(Thing Thing, SceneObject Made)> AddThings(string parent, Thing[] things)
    {
        var made = new List<(Thing, SceneObject)>();
        var all = root.AddChild(parent);
        foreach (var thing in things)
        {
            var template = thing.Template is null ? null : Template.Find(thing.Template);
            if (template is null && thing.Template is not null)
                Report(thing, $"there is no template \"{thing.Template}\"");

            var place = template?.Instantiate(all) ?? all.AddChild(thing.Id);
            var ground = plan.Terrain.WalkHeight(thing.At.Place);
            place.Transform.LocalPosition = new Vector3(thing.At.Place.X, ground + thing.At.Height, thing.At.Place.Y);
            place.Transform.LocalRotation = Angle.AroundUp(thing.Turn);
            place.Transform.LocalScale = new Vector3(thing.Size);
            if (thing.Id.Length > 0)
            {
                place.Name = thing.Id;
                if (!_named.TryAdd(thing.Id, place))
                    Report(thing, "has the same id as another thing");
            }

            made.Add((thing, place));
        }

        return made;
    }

    private void Finish(Thing thing, SceneObject made)
    {
        foreach (var (name, value) in thing.Set)
            Try(() => DesignerValues.Set(made, name, value, Find), name);
        foreach (var (name, calls) in thing.On)
        {
            foreach (var call in calls)
                Try(() => DesignerValues.Wire(made, name, call, Find), name);
        }

        void Try(Action set, string name)
        {
            try
            {
                set();
            }
            catch (Exception mistake) when (mistake is FormatException or System.Text.Json.JsonException or InvalidOperationException)
            {
                Report(thing, $"{name}: {mistake.Message}");
            }
        }
    }

    /// <summary>"north gate", or "north gate/Barrier" for something below it.</summary>
    private SceneObject? Find(string id)
    {
        var slash = id.IndexOf('/');
        var found = _named.GetValueOrDefault(slash < 0 ? id : id[..slash]);
        return slash < 0 ? found : found?.FindChild(id[(slash + 1)..]);
    }

    private void Report(Thing thing, string mistake) => Log.Error($"{plan.Path}, \"{(thing.Id.Length > 0 ? thing.Id : thing.Template)}\": {mistake}");
}
