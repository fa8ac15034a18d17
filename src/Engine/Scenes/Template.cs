using System.Reflection;

namespace Velmoor.Engine.Scenes;

/// <summary>Registers a static method that builds an object: <c>[Template("Gate")] static void Build(SceneObject root)</c>.</summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class TemplateAttribute(string name) : Attribute
{
    public string Name { get; } = name;

    /// <summary>Labels under which it is loaded together with others, separated by blanks.</summary>
    public string Labels { get; init; } = "";
}

/// <summary>
/// Registers a static method that gives the templates of a family made from data, such as people or areas:
/// <c>[TemplateFamily] static IEnumerable&lt;Template&gt; All()</c>.
/// </summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class TemplateFamilyAttribute : Attribute;

/// <summary>
/// How an object is built. Templates are shared by all games of the process, never change, and serve as keys.
/// </summary>
/// <remarks>
/// Instantiating runs the building method on an object outside the scene, then puts it in, so that every component
/// wakes with all its values and references.
/// </remarks>
public sealed class Template(string name, Action<SceneObject> build, params string[] labels)
{
    private static readonly Lazy<Dictionary<string, Template>> Singles = new(() => Index(ReadSingles()));

    /// <summary>With the families, which need content and tables: a splash screen can be shown before those are read.</summary>
    private static readonly Lazy<Dictionary<string, Template>> Known = new(() => Index(Singles.Value.Values.Concat(ReadFamilies())));

    [ThreadStatic] private static Dictionary<Template, SceneObject>? _samples;

    public string Name => name;
    public IReadOnlyList<string> Labels => labels;

    /// <summary>A copy that never wakes, for questions such as "does it carry a bullet?".</summary>
    public SceneObject Sample
    {
        get
        {
            _samples ??= [];
            if (!_samples.TryGetValue(this, out var sample))
                _samples[this] = sample = Build();
            return sample;
        }
    }

    public static IEnumerable<Template> All => Known.Value.Values;

    /// <summary>Those that belong to no family. To list them reads no content.</summary>
    public static IEnumerable<Template> WithoutFamilies => Singles.Value.Values;

    public static Template Named(string name) =>
        Find(name) ?? throw new ArgumentException($"There is no template \"{name}\"", nameof(name));

    public static Template? Find(string name) => Singles.Value.GetValueOrDefault(name) ?? Known.Value.GetValueOrDefault(name);

    /// <summary>Makes an object. Its first hooks run before this returns, unless it is inactive or under an inactive parent.</summary>
    public SceneObject Instantiate(SceneObject? parent = null, bool active = true)
    {
        var copy = Build();
        copy.Active &= active;
        copy.EnterScene(parent);
        return copy;
    }

    /// <summary>Makes an object at a place in the world.</summary>
    public SceneObject Instantiate(Vector3 position, Quaternion? rotation = null, SceneObject? parent = null, bool active = true)
    {
        var copy = Build();
        copy.Active &= active;
        var turn = rotation ?? Quaternion.Identity;
        copy.Transform.LocalPosition = parent?.Transform.PointToLocal(position) ?? position;
        copy.Transform.LocalRotation = parent is null ? turn : Quaternion.Conjugate(parent.Transform.Rotation) * turn;
        copy.EnterScene(parent);
        return copy;
    }

    public override string ToString() => name;

    internal static void ForgetSamples() => _samples = null;

    private SceneObject Build()
    {
        var root = SceneObject.Outside(name + "(Clone)");
        root.Template = this;
        build(root);
        return root;
    }

    private static IEnumerable<Template> ReadSingles() =>
        from method in Marked.Methods<TemplateAttribute>()
        let mark = method.GetCustomAttribute<TemplateAttribute>()!
        let labels = mark.Labels.Split(' ', StringSplitOptions.RemoveEmptyEntries)
        select new Template(mark.Name, method.CreateDelegate<Action<SceneObject>>(), labels);

    private static IEnumerable<Template> ReadFamilies() =>
        Marked.Methods<TemplateFamilyAttribute>().SelectMany(method => method.CreateDelegate<Func<IEnumerable<Template>>>()());

    private static Dictionary<string, Template> Index(IEnumerable<Template> templates)
    {
        var known = new Dictionary<string, Template>();
        foreach (var template in templates)
        {
            if (!known.TryAdd(template.Name, template))
                throw new InvalidOperationException($"There are two templates \"{template.Name}\"");
        }

        return known;
    }
}
