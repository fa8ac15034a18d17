/*
 * Registers the gallery's templates and builds its pages of models. All yields a slide show, a few
 * fixed pages and, for the folders and names in the recipe book, variants told apart by a suffix.
 * BuildPage does the main layout: it picks a number of columns, puts the things on a Stage row by
 * row and lets the camera step back at the end. BuildRarities reuses it with names that carry a
 * rarity after a colon, while BuildSets lays out its own grid and the moves are left to MoveSheet.
 */
using Velmoor.Engine.Animation;
using Velmoor.Engine.Areas;
using Velmoor.Engine.Drawing.Models;
using Velmoor.Game.Data;
using Velmoor.Game.Gear.Rows;

namespace Velmoor.Game.DevTools.Galleries;

/// <summary>
/// Shows what the game is made of, for judging its look: <c>gallery</c> turns one page after the other,
/// <c>gallery:people/heroes</c> is one page and <c>gallery:Wolf</c> one thing from near, both with <c>/sides</c> behind from
/// all sides at once; <c>gallery:Wolf/moves</c> is all that it can do, <c>gallery:Wolf/attack</c> the moments of its blow,
/// and <c>gallery:PartyHat/rarities</c> a piece from common to mythic.
/// </summary>
public static class Gallery
{
    private const float Gap = 0.2f;

    /// <summary>
    /// BuildPage compares with this very array, not with its content, to decide whether things turn
    /// and perform. Another array holding 180 would give still figures.
    /// </summary>
    private static readonly float[] Front = [180f];
    private static readonly float[] AllSides = [180f, 130f, 70f, 0f];

    [TemplateFamily]
    private static IEnumerable<Template> All()
    {
        string[] folders = [.. RecipeBook.FoldersIn("people"), .. RecipeBook.FoldersIn("gear"), .. RecipeBook.FoldersIn("props")];
        // The slides run through the folders and then effects and signs; the page of sets isn't
        // added to them.
        var pages = folders.Concat(["effects", "signs"]).Select(page => $"gallery:{page}");
        yield return new Template("gallery", root => root.Add(new Slides { Pages = [.. pages] }), "Scene");
        yield return new Template("gallery:sets", BuildSets, "Scene");
        yield return new Template("gallery:effects", EffectSheet.BuildEffects, "Scene");
        yield return new Template("gallery:signs", EffectSheet.BuildSigns, "Scene");
        foreach (var folder in folders)
        {
            // The names are read when the page is built, not when the template is listed.
            yield return new Template($"gallery:{folder}", root => BuildPage(root, Front, RecipeBook.NamesIn(folder).ToArray()), "Scene");
            yield return new Template($"gallery:{folder}/sides", root => BuildPage(root, AllSides, RecipeBook.NamesIn(folder).ToArray()));
            foreach (var name in RecipeBook.NamesIn(folder))
            {
                yield return new Template($"gallery:{name}", root => BuildPage(root, Front, name));
                yield return new Template($"gallery:{name}/sides", root => BuildPage(root, AllSides, name));
                yield return new Template($"gallery:{name}/rarities", root => BuildRarities(root, name));
                yield return new Template($"gallery:{name}/moves", root => MoveSheet.BuildAll(root, name));
                yield return new Template($"gallery:{name}/attack", root => MoveSheet.BuildAttack(root, name));
            }
        }
    }

    private static void BuildPage(SceneObject root, float[] sides, params string[] names)
    {
        var stage = new Stage(root);
        var z = 0f;
        // Sorting by height puts low things in front and tall ones behind, where they hide nobody.
        // Dividing the aspect by the number of sides makes room for a thing's copies, which stand
        // next to each other.
        foreach (var row in names.OrderBy(Stage.HeightOf).Chunk(ColumnsFor(names, stage.Aspect / sides.Length)))
        {
            // Centres the row on x 0. Things with widths adding up to 4, shown from four sides,
            // take 16 and so begin at -8.
            var x = -row.Sum(WidthOf) * sides.Length * 0.5f;
            foreach (var name in row)
            {
                foreach (var side in sides)
                {
                    var stand = stage.Put(name, new Vector3(x + WidthOf(name) * 0.5f, 0f, z));
                    stand.Transform.LocalAngles = new Vector3(0f, side, 0f);
                    x += WidthOf(name);
                    if (sides != Front)
                        continue;
                    stand.Add(Turntable());
                    // Things without an animator just turn, since Performer needs one.
                    if (stand.Find<Animator>() is not null)
                        stand.Add(new Performer());
                }
            }

            z += row.Max(Stage.HeightOf) * 1.5f;
        }

        stage.StepBack();
    }

    /// <summary>
    /// Rarity 0 to Count - 1 is appended as in PartyHat:3. The page's sort is stable, so rarities
    /// of equal height keep their order.
    /// </summary>
    private static void BuildRarities(SceneObject root, string name) =>
        BuildPage(root, Front, [.. Enumerable.Range(0, RarityPaint.Count).Select(rarity => $"{name}:{rarity}")]);

    /// <summary>Whoever wears a whole set: common in front, mythic at the back.</summary>
    private static void BuildSets(SceneObject root)
    {
        var stage = new Stage(root);
        var sets = ShippedTables.RowsOf<EquipmentData>("EquipmentData").Where(row => row.SetKey != "").GroupBy(row => row.SetKey);
        foreach (var (i, set) in sets.Index())
        {
            for (var rarity = 0; rarity < RarityPaint.Count; rarity++)
            {
                // Shifts the hero by one per rarity, so neighbours differ: set 1 at rarity 3 gets
                // hero 0. The folder must hold at least four heroes, or ElementAt throws.
                var hero = RecipeBook.NamesIn("people/heroes").ElementAt((i + rarity) % 4);
                var stand = stage.Put(hero, new Vector3(i * 1.5f, 0f, rarity * 2.4f));
                foreach (var row in set)
                    stand.Get<Model>().Wear($"{row.Key}:{rarity}");
                stand.Add(Turntable());
            }
        }

        stage.StepBack();
    }

    /// <summary>As many as make the things largest in the picture.</summary>
    private static int ColumnsFor(string[] names, float aspect)
    {
        // Average throws on an empty array, so a page needs at least one name.
        var (width, height) = (names.Average(WidthOf), names.Average(Stage.HeightOf) * 1.3f);
        // Weighs the width of the grid, divided by the aspect, against its height, and takes the
        // count whose larger value is smallest. For 8 things of width 1 and height 1.3 at aspect
        // 1.6, 3 columns give 3.9, 4 give 2.6 and 5 give 3.125, so 4 wins. On a tie the smaller
        // count is kept.
        return Enumerable.Range(1, names.Length)
            .MinBy(columns => MathF.Max(columns * width / aspect, MathF.Ceiling((float)names.Length / columns) * height));
    }

    /// <summary>
    /// The height caps the width, so something with a very long reach doesn't push its neighbours
    /// far away.
    /// </summary>
    private static float WidthOf(string name) => MathF.Min(Stage.PlanOf(name).Reach * 1.6f, Stage.HeightOf(name) * 1.3f) + Gap;

    /// <summary>Shows a thing from all sides.</summary>
    private static Turning Turntable() => new() { DegreesASecond = Vector3.UnitY * 30f };
}
