namespace Velmoor.Services.Database.Server;

/// <summary>The whole database at one moment, as the rules see it: before a write, or as it would be after it.</summary>
internal interface IDataState
{
    /// <summary>The text, number or truth value at the path; null when there is none or something with children.</summary>
    object? Leaf(string path);

    bool Exists(string path);
}
