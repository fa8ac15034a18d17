using Velmoor.Engine.Json;

namespace Velmoor.Engine.Storage;

/// <summary>
/// Small values that stay on this device: settings, what was seen, what is on its way to the server. A value has one
/// kind: asked for as another kind, it is not there. Without a data folder they last as long as the game.
/// </summary>
public static class Preferences
{
    [ThreadStatic] private static Opened? _open;

    private static Opened Open => _open ??= new Opened(GameHost.Current.Options.DataFolder);
    private static Values Stored => Open.Values;

    public static int GetInt(string key, int otherwise = 0) => Stored.Ints.GetValueOrDefault(key, otherwise);
    public static float GetFloat(string key, float otherwise = 0f) => Stored.Floats.GetValueOrDefault(key, otherwise);
    public static string GetText(string key, string otherwise = "") => Stored.Texts.GetValueOrDefault(key, otherwise);

    public static void SetInt(string key, int value) => Set(Stored.Ints, key, value);
    public static void SetFloat(string key, float value) => Set(Stored.Floats, key, value);
    public static void SetText(string key, string value) => Set(Stored.Texts, key, value);

    public static bool Has(string key) => Stored.Ints.ContainsKey(key) || Stored.Floats.ContainsKey(key) || Stored.Texts.ContainsKey(key);

    public static void Delete(string key)
    {
        var removed = Stored.Ints.Remove(key) | Stored.Floats.Remove(key) | Stored.Texts.Remove(key);
        Open.IsChanged |= removed;
    }

    /// <summary>
    /// Once it returns true, all values outlast the game, even when it is killed the moment after. False when the disk
    /// refuses: that is logged, and the next call tries again.
    /// </summary>
    public static bool Save()
    {
        if (Open.File is not { } file || !Open.IsChanged)
            return true;

        try
        {
            file.Write(JsonFormat.Records.Write(Stored));
            Open.IsChanged = false;
            return true;
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            Log.Error($"Preferences could not be saved: {failure.Message}");
            return false;
        }
    }

    /// <summary>Writes them though nothing has changed: the file is gone.</summary>
    public static bool SaveAgain()
    {
        Open.IsChanged = true;
        return Save();
    }

    /// <summary>Forgets what this game knows for what the file says: another window on the same folder has played meanwhile.</summary>
    public static void ReadAgain()
    {
        if (Open.File is not null)
            _open = null;
    }

    private static void Set<T>(Dictionary<string, T> values, string key, T value)
    {
        if (values.TryGetValue(key, out var old) && EqualityComparer<T>.Default.Equals(old, value))
            return;

        Delete(key); // it may have had another kind
        values[key] = value;
        Open.IsChanged = true;
    }

    private sealed class Values
    {
        public Dictionary<string, int> Ints = [];
        public Dictionary<string, float> Floats = [];
        public Dictionary<string, string> Texts = [];
    }

    private sealed class Opened
    {
        public readonly WholeFile? File;
        public readonly Values Values;
        public bool IsChanged;

        public Opened(string? folder)
        {
            File = folder is null ? null : new WholeFile(Path.Combine(folder, "preferences.json"));
            Values = File?.Read(JsonFormat.Records.Read<Values>) ?? new Values();
        }
    }
}
