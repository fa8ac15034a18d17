using System.Collections.Concurrent;
using System.Reflection;

namespace Velmoor.Game.Save;

/// <summary>Registers a class of records, and names the folder of the account that holds them.</summary>
[AttributeUsage(AttributeTargets.Class, Inherited = false)]
public sealed class SavedInAttribute(string category) : Attribute
{
    public string Category => category;
}

/// <summary>Where records lie in the account.</summary>
public static class SavePaths
{
    [SharedByAllGames]
    private static readonly ConcurrentDictionary<Type, string> Categories = new();

    /// <summary>Ends with a slash: "Currency/".</summary>
    public static string GetCategoryName(Type recordType) => Categories.GetOrAdd(recordType, static type =>
        type.GetCustomAttribute<SavedInAttribute>() is { } mark ? mark.Category + "/" : throw new ArgumentException($"{type.Name} lacks [SavedIn]"));

    /// <summary>Such as "Currency/Gold".</summary>
    public static string GetSavePath(this ISaveDataInstance record) => GetCategoryName(record.GetType()) + record.KEY;
}
