using System.Collections.Concurrent;
using System.Reflection;

namespace Velmoor.Game.Save;

/// <summary>Registers a class of records, and names the folder of the account that holds them.</summary>
[AttributeUsage(AttributeTargets.Class, Inherited = false)]
public sealed class SavedInAttribute(string category) : Attribute
{
    public string Category => category;

    /// <summary>Set for what others write: no way into the account waits for it, or fails because of it.</summary>
    public bool IsFromOthers { get; init; }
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

    /// <summary>Without a key, a record's place would be the folder of all its kind.</summary>
    public static bool IsKeyed(this ISaveDataInstance record) => !string.IsNullOrWhiteSpace(record.KEY) && !record.KEY.Contains('/');

    /// <summary>The node of a whole account, from the database's root.</summary>
    public static string OfAccount(string userGuid) => $"users/{userGuid}";

    public static string InAccount(string userGuid, string path) => $"{OfAccount(userGuid)}/{path}";
}
