using System.Collections.Concurrent;
using Velmoor.Engine.Animation;
using Velmoor.Engine.Scenes;
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Text;

namespace Velmoor.Engine.Assets;

/// <summary>A text of the content folder. It knows its own name, not its path.</summary>
public sealed record TextAsset(string Name, string Text);

/// <summary>
/// What the game loads by path: templates, sprites, animator controllers, texts, and settings, which are records kept
/// as JSON under <c>content/settings</c>. Missing gives null, so that callers can say what then happens.
/// </summary>
public static class Assets
{
    [SharedByAllGames] private static readonly ConcurrentDictionary<(Type, string), object?> Settings = new();

    public static T? Load<T>(string path) where T : class
    {
        if (typeof(T) == typeof(Template))
            return Template.Find(path) as T;
        if (typeof(T) == typeof(Sprite))
            return Icons.Find(path) as T;
        if (typeof(T) == typeof(AnimatorController))
            return AnimatorController.Find(path) as T;
        if (typeof(T) == typeof(TextAsset))
            return Content.Text(path) is { } text ? new TextAsset(Path.GetFileNameWithoutExtension(path), text) as T : null;
        if (typeof(T) == typeof(byte[]))
            return Content.Bytes(path) as T;
        return Settings.GetOrAdd((typeof(T), path), static key =>
            Content.Bytes($"settings/{key.Item2}.json") is null ? null : DesignFile.Read<T>($"settings/{key.Item2}.json")) as T;
    }

    /// <summary>Lets go of what was made for later use and can be made again.</summary>
    public static Task UnloadUnusedAsync()
    {
        Template.ForgetSamples();
        TextLayout.ForgetAll();
        return Task.CompletedTask;
    }

    /// <summary>All templates that carry a label.</summary>
    public static IEnumerable<Template> WithLabel(string label) => Template.All.Where(template => template.Labels.Contains(label));
}
