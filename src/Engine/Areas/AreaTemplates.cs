using Velmoor.Engine.Assets;
using Velmoor.Engine.Scenes;

namespace Velmoor.Engine.Areas;

/// <summary>Every file in content/areas is a template of the same name.</summary>
internal static class AreaTemplates
{
    [TemplateFamily]
    private static IEnumerable<Template> All() =>
        from file in Content.List("areas", ".json")
        select new Template(Path.GetFileNameWithoutExtension(file), root => new AreaBuilder(AreaPlan.Of(file), root).Build(), "Area");

    [ContentCheck]
    private static IEnumerable<string> FindMistakes() => ContentCheck.TryEach(All(), static area => _ = area.Sample);
}
