using Velmoor.Engine.Assets;
using Velmoor.Engine.Drawing.Models;
using Velmoor.Game.Actors.Rows;
using Velmoor.Game.Data;

namespace Velmoor.Game.Actors.Templates;

/// <summary>Makes every hero and foe from its recipe and the character row of the same key. A new foe is a row, a recipe and a script.</summary>
internal static class CharacterTemplates
{
    private static IEnumerable<string> Foes => new[] { "people/foes", "people/elites", "people/bosses" }.SelectMany(RecipeBook.NamesIn);

    // Rows are read only when somebody is made: a broken table must not take all templates with it.
    [TemplateFamily]
    private static IEnumerable<Template> All() =>
    [
        .. Foes.Select(Foe),
        Hero("Hero_Human", "Aldren"), Hero("Hero_HumanYoung", "Pim"), Hero("Hero_Duskkin", "Ysolde"), Hero("Hero_Druid", "Oru"),
    ];

    [ContentCheck]
    private static IEnumerable<string> FindMistakes() => ContentCheck.TryEach(Foes, static key => RowOf(key));

    private static Template Hero(string name, string key) => new(name, root => HeroTemplate.Build(root, key));

    private static Template Foe(string key) => new("Foe_" + key, root => FoeTemplate.Build(root, RowOf(key)));

    private static CharacterData RowOf(string key) => ShippedTables.RowsOf<CharacterData>("CharacterData").FirstOrDefault(row => row.Key == key)
        ?? throw new InvalidDataException($"tables/CharacterData.json: found no row \"{key}\", expected one for the foe's recipe");
}
