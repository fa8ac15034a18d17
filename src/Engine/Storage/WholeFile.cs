using System.Text.Json;

namespace Velmoor.Engine.Storage;

/// <summary>
/// A small file of JSON that is never seen half written: a new version replaces the old one in one step, and the old one
/// stays beside it for the day the disk damages the new one.
/// </summary>
public sealed class WholeFile(string path)
{
    private readonly string _previous = path + ".previous";
    private readonly string _next = path + ".next";

    /// <summary>The newest version that can be read, or null when there is none. What can't be read is set aside.</summary>
    public T? Read<T>(Func<string, T?> parse) where T : class
    {
        foreach (var version in new[] { path, _previous })
        {
            if (!File.Exists(version))
                continue;

            try
            {
                return parse(File.ReadAllText(version)) ?? throw new JsonException("It is empty.");
            }
            catch (Exception damage) when (damage is JsonException or UnauthorizedAccessException) // it is another user's, such as root's
            {
                var aside = version + ".damaged";
                File.Move(version, aside, overwrite: true);
                Log.Warning($"{version} can't be read and now lies in {aside}: {damage.Message}");
            }
        }

        return null;
    }

    /// <summary>Takes a fraction of a millisecond: it does not wait for the disk, only for the system to take the text.</summary>
    public void Write(string text)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        File.WriteAllText(_next, text);
        if (File.Exists(path))
            File.Replace(_next, path, _previous);
        else
            File.Move(_next, path, overwrite: true);
    }
}
