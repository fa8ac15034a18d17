using System.Collections.Concurrent;
using Velmoor.Engine.Assets;

namespace Velmoor.Engine.Drawing.Models;

/// <summary>All recipes of the game by name, worked out when first needed and shared by all who look the same.</summary>
public static class RecipeBook
{
    private static readonly string[] Folders = ["bodies", "people", "gear", "props"];
    private static readonly Lazy<Dictionary<string, string>> Files = new(FindFiles);

    [SharedByAllGames] private static readonly ConcurrentDictionary<string, Recipe> Recipes = new();
    [SharedByAllGames] private static readonly ConcurrentDictionary<string, ModelPlan> Plans = new();

    /// <summary>The names of all recipes below a folder of the content, such as "people/foes", in order.</summary>
    public static IEnumerable<string> NamesIn(string folder) =>
        from file in Files.Value
        where file.Value.StartsWith(folder + "/", StringComparison.Ordinal)
        orderby file.Key
        select file.Key;

    /// <summary>The folders below another one that hold recipes, such as "people/heroes", in order.</summary>
    public static IEnumerable<string> FoldersIn(string folder) =>
        Files.Value.Values.Select(file => file[..file.LastIndexOf('/')])
            .Where(found => found == folder || found.StartsWith(folder + "/", StringComparison.Ordinal))
            .Distinct().Order(StringComparer.Ordinal);

    public static bool Has(string name) => Files.Value.ContainsKey(name);

    /// <summary>How something looks with all it wears.</summary>
    public static ModelPlan Plan(string name, IReadOnlyList<string> worn)
    {
        var key = worn.Count == 0 ? name : $"{name}+{string.Join('+', worn)}";
        if (Plans.TryGetValue(key, out var known))
            return known;

        try
        {
            return Plans[key] = RecipeCook.Cook(name, worn, Find);
        }
        catch (FormatException mistake)
        {
            throw new InvalidDataException($"{name}.json{(worn.Count == 0 ? "" : " with ")}{string.Join(", ", worn)}: {mistake.Message}", mistake);
        }
    }

    [ContentCheck]
    private static IEnumerable<string> FindMistakes() =>
        ContentCheck.TryEach(Files.Value.Keys.Order(StringComparer.Ordinal), static name => Plan(name, []));

    private static Recipe Find(string name) => Recipes.GetOrAdd(name, Read);

    private static Recipe Read(string name) => Files.Value.TryGetValue(name, out var file)
        ? DesignFile.Read<Recipe>(file)
        : throw new FormatException($"there is no recipe \"{name}\"");

    private static Dictionary<string, string> FindFiles()
    {
        var files = new Dictionary<string, string>();
        foreach (var file in Folders.SelectMany(folder => Content.List(folder, ".json")))
        {
            var name = Path.GetFileNameWithoutExtension(file);
            if (!files.TryAdd(name, file))
                throw new InvalidDataException($"{file} and {files[name]} have the same name");
        }

        return files;
    }
}
