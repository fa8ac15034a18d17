using Velmoor.Engine.Assets;
using Velmoor.Engine.Scenes;

namespace Velmoor.Engine.Areas;

/// <summary>Every file in content/areas is a template of the same name, and every file in content/backdrops one to look at.</summary>
public static class AreaTemplates
{
    /// <summary>Works out all areas before their templates are built. Any thread may do so.</summary>
    public static void ReadAhead()
    {
        foreach (var file in Content.List("areas", ".json"))
            AreaPlan.Of(file);
    }

    [TemplateFamily]
    private static IEnumerable<Template> All() =>
        from file in Content.List("areas", ".json")
        select new Template(Path.GetFileNameWithoutExtension(file), root => new AreaBuilder(AreaPlan.Of(file), root).Build(), "Area");

    [TemplateFamily]
    private static IEnumerable<Template> Backdrops() =>
        from file in Content.List("backdrops", ".json")
        select new Template("Backdrops/" + Path.GetFileNameWithoutExtension(file), root => new AreaBuilder(AreaPlan.Of(file), root).BuildBackdrop());

    [ContentCheck]
    private static IEnumerable<string> FindMistakes() => ContentCheck.TryEach(All().Concat(Backdrops()), static area => _ = area.Sample);
}
