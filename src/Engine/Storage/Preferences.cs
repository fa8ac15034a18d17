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
        if (Stored.Remove(key))
            Open.Changed.Add(key);
    }

    /// <summary>
    /// Once it returns true, all values outlast the game, even when it is killed the moment after. False when the disk
    /// refuses: that is logged, and the next call tries again.
    /// </summary>
    public static bool Save()
    {
        if (Open.File is not { } file || Open.Changed.Count == 0)
            return true;

        try
        {
            ReadAgain();
            file.Write(JsonFormat.Records.Write(Stored));
            Open.Changed.Clear();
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
        Open.Changed.UnionWith(Stored.Keys);
        return Save();
    }

    /// <summary>Takes over what another window on the same folder has saved. What this game has changed since it last saved stays.</summary>
    public static void ReadAgain()
    {
        if (Open.File?.Read(JsonFormat.Records.Read<Values>) is not { } newest)
            return;

        foreach (var key in Open.Changed)
            newest.Take(key, Stored);
        Open.Values = newest;
    }

    private static void Set<T>(Dictionary<string, T> values, string key, T value)
    {
        if (values.TryGetValue(key, out var old) && EqualityComparer<T>.Default.Equals(old, value))
            return;

        Stored.Remove(key); // it may have had another kind
        values[key] = value;
        Open.Changed.Add(key);
    }

    private sealed class Values
    {
        public Dictionary<string, int> Ints = [];
        public Dictionary<string, float> Floats = [];
        public Dictionary<string, string> Texts = [];

        public IEnumerable<string> Keys => [.. Ints.Keys, .. Floats.Keys, .. Texts.Keys];

        public bool Remove(string key) => Ints.Remove(key) | Floats.Remove(key) | Texts.Remove(key);

        public void Take(string key, Values others)
        {
            Remove(key);
            Take(key, Ints, others.Ints);
            Take(key, Floats, others.Floats);
            Take(key, Texts, others.Texts);
        }

        private static void Take<T>(string key, Dictionary<string, T> values, Dictionary<string, T> others)
        {
            if (others.TryGetValue(key, out var value))
                values[key] = value;
        }
    }

    private sealed class Opened
    {
        public readonly WholeFile? File;
        public readonly HashSet<string> Changed = []; // since they were last saved
        public Values Values;

        public Opened(string? folder)
        {
            File = folder is null ? null : new WholeFile(Path.Combine(folder, "preferences.json"));
            Values = File?.Read(JsonFormat.Records.Read<Values>) ?? new Values();
        }
    }
}
