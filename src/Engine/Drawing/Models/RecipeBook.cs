using System.Collections.Concurrent;
using System.Text.Json;

namespace Velmoor.Engine.Drawing.Models;

/// <summary>All recipes of the game by name, worked out when first needed.</summary>
public sealed class RecipeBook
{
    private readonly ConcurrentDictionary<string, ModelPlan> _plans = new();
    private readonly Dictionary<string, string> _files = [];
    private readonly ConcurrentDictionary<string, Recipe> _recipes = new();

    /// <summary>Takes every JSON file below some folders; a recipe is named after its file.</summary>
    public RecipeBook(params string[] folders)
    {
        foreach (var file in folders.Where(Directory.Exists).SelectMany(folder => Directory.EnumerateFiles(folder, "*.json", SearchOption.AllDirectories)))
        {
            var name = Path.GetFileNameWithoutExtension(file);
            if (!_files.TryAdd(name, file))
                throw new InvalidDataException($"{file}: {_files[name]} has the same name");
        }
    }

    public IEnumerable<string> Names => _files.Keys.Order(StringComparer.Ordinal);

    /// <summary>The recipes below one folder, such as "people".</summary>
    public IEnumerable<string> NamesIn(string folder) =>
        from file in _files
        where file.Value.Contains($"{Path.DirectorySeparatorChar}{folder}{Path.DirectorySeparatorChar}", StringComparison.Ordinal)
        orderby file.Key
        select file.Key;

    public bool Has(string name) => _files.ContainsKey(name);

    /// <summary>How something looks with all it wears.</summary>
    public ModelPlan Plan(string name, params ReadOnlySpan<string> worn)
    {
        var key = worn.IsEmpty ? name : $"{name}+{string.Join('+', worn!)}";
        if (_plans.TryGetValue(key, out var known))
            return known;

        try
        {
            return _plans[key] = RecipeCook.Cook(name, worn.ToArray(), Find);
        }
        catch (FormatException mistake)
        {
            throw new InvalidDataException($"{name}.json: {mistake.Message}", mistake);
        }
    }

    private Recipe Find(string name) => _recipes.GetOrAdd(name, Read);

    private Recipe Read(string name)
    {
        if (!_files.TryGetValue(name, out var file))
            throw new FormatException($"there is no recipe \"{name}\"");
        try
        {
            return RecipeReader.Read(File.ReadAllText(file));
        }
        catch (JsonException mistake)
        {
            throw new InvalidDataException($"{Path.GetFileName(file)}: {mistake.Message}", mistake);
        }
    }
}
