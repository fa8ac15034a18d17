using System.Numerics;
using Velmoor.Engine.Assets;
using Velmoor.Engine.Drawing.Models;

namespace Velmoor.Engine.Tests.Drawing;

/// <summary>How bodies come out of what designers write.</summary>
public class RecipeTests
{
    private const string Body = """
        {
          "stands": 1, "colours": { "skin": "#FFCC99", "top": "#336699" },
          "bones": { "chest": { "at": [0, 0.5, 0] }, "arm": { "on": "chest", "at": [0.3, 0.2, 0], "turn": [0, 0, 90], "twice": true }, "hand": { "on": "arm", "at": [0, -0.2, 0] } },
          "parts": [
            { "name": "coat", "on": "chest", "shape": "Soft", "colour": "top", "size": 0.4 },
            { "name": "hands", "on": "hand", "shape": "Ball", "colour": "skin", "size": 0.1 }
          ]
        }
        """;

    private const string Giant = """{ "from": "Body", "height": 3, "colours": { "top": "#FF0000" }, "wears": ["Mitten"] }""";
    private const string Ring = """
        { "parts": [
          { "on": "hand", "shape": "Ring", "colour": "rarity", "size": 0.1 },
          { "rarity": 2, "on": "handLeft", "shape": "Crystal", "colour": "#FFFFFF", "size": 0.1 },
          { "rarity": 3, "on": "handLeft", "shape": "Crystal", "colour": "#000000", "size": 0.1 }] }
        """;
    private const string Mitten = """{ "colours": { "wool": "#00FF00" }, "without": ["hands"], "parts": [{ "on": "handRight", "shape": "Soft", "colour": "wool", "size": 0.2 }] }""";

    [Fact]
    public void A_giant_grows_out_of_a_body_and_puts_a_mitten_over_one_hand()
    {
        var giant = Cook("Giant");

        Assert.Equal(3f, giant.Scale);
        Assert.Equal(["#FF0000", "#00FF00"], giant.Parts.Select(part => part.Paint.ToString())); // the mitten hides both bare hands
        var (right, left) = (Place(giant, "handRight"), Place(giant, "handLeft"));
        Assert.Equal(new Vector3(0.5f, 0.7f, 0f), right); // the arm is turned outward by 90 degrees
        Assert.Equal(right with { X = -right.X }, left);
    }

    [Fact]
    public void A_rare_piece_has_its_colour_and_all_that_lesser_ones_have()
    {
        var wearer = Cook("""{ "from": "Body", "without": ["coat", "hands"], "wears": ["Ring:2"] }""");

        Assert.Equal([RarityPaint.Of(2), RarityPaint.Of(2), Color.White], wearer.Parts.Select(part => part.Paint));
    }

    [Fact]
    public void A_row_of_parts_curls_the_other_way_on_the_other_side()
    {
        var kraken = Cook("""
            { "from": "Body", "without": ["coat", "hands"], "parts": [
              { "on": "hand", "shape": "Ball", "colour": "skin", "size": 0.1, "times": 4, "step": [0.1, 0, 0], "stepTurn": [0, 0, 30] }] }
            """);

        var places = kraken.Parts.Select(part => (part.Place * kraken.RestBones[part.Bone]).Translation).ToArray();
        Assert.Equal(8, places.Length);
        for (var i = 0; i < 4; i++)
            Assert.True(Vector3.Distance(places[i] with { X = -places[i].X }, places[i + 4]) < 0.001f, $"{places[i]} and {places[i + 4]}");
    }

    [Theory]
    [InlineData("""{ "from": "Body", "parts": [{ "on": "tail", "shape": "Soft", "colour": "skin", "size": 1 }] }""", "\"tail\", which is no bone")]
    [InlineData("""{ "from": "Body", "parts": [{ "on": "chest", "shape": "Soft", "colour": "skni", "size": 1 }] }""", "\"skni\" is neither a colour")]
    [InlineData("""{ "from": "Nobody" }""", "Nobody")]
    [InlineData("""{ "from": "Ouroboros" }""", "\"Ouroboros\" begins with itself")]
    [InlineData("""{ "colours": { "a": "b", "b": "a" }, "parts": [{ "shape": "Soft", "colour": "a", "size": 1 }] }""", "follows itself")]
    public void A_mistake_is_told_to_its_author(string recipe, string expected) =>
        Assert.Contains(expected, Assert.Throws<FormatException>(() => Cook(recipe)).Message);

    private static ModelPlan Cook(string recipe) => RecipeCook.Cook(recipe, [], name => DesignFile.Parse<Recipe>(name switch
    {
        "Body" => Body,
        "Giant" => Giant,
        "Mitten" => Mitten,
        "Ring" => Ring,
        "Ouroboros" => """{ "from": "Ouroboros" }""",
        ['{', ..] => name,
        _ => throw new FormatException($"there is no recipe \"{name}\""),
    }));

    private static Vector3 Place(ModelPlan plan, string bone)
    {
        var place = plan.RestBones[plan.Skeleton.Find(bone)].Translation;
        return new Vector3(MathF.Round(place.X, 4), MathF.Round(place.Y, 4), MathF.Round(place.Z, 4));
    }
}
