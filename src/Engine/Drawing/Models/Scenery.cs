namespace Velmoor.Engine.Drawing.Models;

/// <summary>
/// Many things that stand still and stop nobody: grass, pebbles, far woods. They cost far less than an object each,
/// and nothing at all until they are seen.
/// </summary>
public sealed class Scenery : Renderer, IPreparesItself
{
    private readonly MadeWhenSeen<Still[]> _made;

    public Scenery() => _made = new MadeWhenSeen<Still[]>(Build);

    /// <summary>Tells what stands where, in the object's own space. Asked once, on another thread: it may only use what never changes.</summary>
    public required Func<IEnumerable<(string Recipe, Matrix4x4 Place)>> Things { get; init; }

    /// <summary>Metres from the middle to the farthest thing.</summary>
    public required float Reach { get; init; }

    internal Still[] Parts => _made.Value;

    bool IPreparesItself.IsMade => _made.IsMade;

    bool IPreparesItself.Prepare() => _made.Prepare();

    private Still[] Build()
    {
        var parts = new List<Still>();
        foreach (var (recipe, place) in Things())
        {
            var plan = RecipeBook.Plan(recipe, []);
            var (along, across) = (new Vector3(place.M11, place.M12, place.M13), new Vector3(place.M31, place.M32, place.M33));
            var scale = plan.Scale * MathF.Max(along.Length(), across.Length()); // planks are stretched across
            foreach (var part in plan.Parts)
                parts.Add(new Still(part, part.Place * plan.RestBones[part.Bone] * Matrix4x4.CreateScale(plan.Scale) * place, part.Length * scale));
        }

        return [.. parts];
    }

    internal readonly record struct Still(ModelPart Look, Matrix4x4 Place, float Length);
}
