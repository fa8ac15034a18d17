using System.Collections.Concurrent;
using Velmoor.Engine.Assets;
using Velmoor.Engine.Scenes;

namespace Velmoor.Engine.Drawing.Effects;

/// <summary>
/// Every file in content/effects is a template of the same name, folders included: "StunFX", "BuffFX/GlowGold". Each of
/// its entries becomes a particle system on the object; they play when it comes into play.
/// </summary>
internal static class EffectTemplates
{
    private const string Folder = "effects";

    [SharedByAllGames] private static readonly ConcurrentDictionary<string, ParticleSettings[]> Known = new();

    [TemplateFamily]
    private static IEnumerable<Template> All() =>
        from file in Content.List(Folder, ".json")
        select new Template(Path.ChangeExtension(Path.GetRelativePath(Folder, file), null).Replace('\\', '/'), root => Build(root, file), "Effect");

    [ContentCheck]
    private static IEnumerable<string> FindMistakes() => ContentCheck.TryEach(Content.List(Folder, ".json"), static file => Read(file));

    private static ParticleSettings[] Read(string file) => Known.GetOrAdd(file, DesignFile.Read<ParticleSettings[]>);

    private static void Build(SceneObject root, string file)
    {
        foreach (var settings in Read(file))
            root.Add(new ParticleSystem { Settings = settings });
    }
}
