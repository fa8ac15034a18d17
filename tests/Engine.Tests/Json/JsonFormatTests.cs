using System.Text.Json;
using System.Text.Json.Nodes;
using System.Text.Json.Serialization;
using Velmoor.Engine.Json;

namespace Velmoor.Engine.Tests.Json;

public class JsonFormatTests
{
    private enum Metal
    {
        Iron,
        Gold,
    }

    private class Row
    {
        public int ID { get; init; }
        public string Key { get; private set; } = "none";
        public float Speed { get; init; } = -1f;
        public float? Limit { get; init; } = 5f;
        public bool Open { get; init; }
        public Metal Metal { get; init; }

        [JsonConverter(typeof(ListOrTextConverter))]
        public List<string> Effects { get; init; } = ["default"];

        public int Twice => ID * 2;
    }

    private class Item
    {
        public long Amount;

        public string KEY { get; set; } = "";
    }

    private class Sword : Item
    {
        public Metal Metal;
        public string? Owner;
        public List<int> Gems = [1];
        public Dictionary<Metal, float> Weights = [];
        public Grip Grip = new();
    }

    private class Grip
    {
        public float Length = 0.1f;
    }

    [Theory]
    [InlineData("""{"Gems":[4,null,9]}""")]
    [InlineData("""{"Gems":{"0":4,"7":9}}""")]
    public void A_records_list_closes_up_where_entries_are_missing(string text) => Assert.Equal([4, 9], JsonFormat.Records.Read<Sword>(text)!.Gems);

    [Theory]
    [InlineData("""{"ID":2.5}""")]
    [InlineData("""{"ID":"1.500"}""")]
    public void A_fraction_is_no_whole_number(string text) => Assert.Throws<JsonException>(() => JsonFormat.Rows.Read<Row>(text));

    [Theory]
    [InlineData("{}", "0 none -1 5 False Iron default")]
    [InlineData("""{"Limit":" "}""", "0 none -1  False Iron default")]
    [InlineData("""{"ID":3,"Key":"a","Speed":1.5,"Limit":2,"Open":true,"Metal":1,"Effects":["x; y"],"New":[1]}""", "3 a 1.5 2 True Gold x; y")]
    [InlineData("""{"ID":" 3 ","Key":7.50,"Speed":"12.5","Limit":"","Open":"TRUE","Metal":"gold","Effects":"A(1;2); ;B"}""", "3 7.50 12.5  True Gold A(1;2)|B")]
    [InlineData("""{"ID":3.0,"Key":null,"Speed":"1,5","Limit":null,"Open":1,"Metal":"1","Effects":null}""", "3 none 15  True Gold ")]
    public void A_row_reads_whatever_a_spreadsheet_made_of_its_cells(string text, string expected)
    {
        Assert.All([JsonFormat.Rows.Read<Row>(text)!, RowReader.Read<Row>($"[{text}]")!.Single()], row => Assert.Equal(
            expected,
            $"{row.ID} {row.Key} {row.Speed} {row.Limit} {row.Open} {row.Metal} {string.Join('|', row.Effects)}"));
    }

    [Theory]
    [InlineData("""{"ID":3.5}""", "Cannot convert token Number with value '3.5' to Int32.")]
    [InlineData("""{"Speed":""}""", "Cannot convert empty string to Single.")]
    [InlineData("""{"Speed":null}""", "Cannot convert null value to Single.")]
    [InlineData("""{"Metal":"tin"}""", "'tin' is no Metal.")]
    [InlineData("""{"Effects":5}""", "Expected a list or a text.")]
    public void A_cell_that_does_not_fit_is_an_error_with_its_place(string text, string message)
    {
        Assert.All<Func<string, Row[]?>>([JsonFormat.Rows.Read<Row[]>, RowReader.Read<Row>], read =>
        {
            var error = Assert.Throws<JsonException>(() => read($"[{{}},{text}]"));
            Assert.StartsWith(message, error.Message);
            Assert.StartsWith("$[1].", error.Path);
        });
    }

    [Fact]
    public void A_table_tells_all_cells_that_do_not_fit_and_reads_the_others()
    {
        var wrong = new List<WrongCell>();
        var rows = (Row?[])RowReader.Read("""[{" ID ":"x","Speed":2,"Metal":"tin"}, null, {"Colour":{"r":[1]},"Key":"b"},]""", typeof(Row), wrong)!;

        Assert.Equal(
            ["none ID \"x\" a whole number", "none Metal \"tin\" one of Iron, Gold", "b Colour {\"r\":[1]} a column of this table"],
            wrong.Select(cell => $"{((Row)cell.Row).Key} {cell.Column} {cell.Found} {cell.Expected}"));
        Assert.Equal([2f, null, -1f], rows.Select(row => row?.Speed));
    }

    [Fact]
    public void A_row_can_be_changed_as_a_tree()
    {
        var tree = (JsonObject)JsonFormat.Rows.ToNode(new Row { ID = 4, Effects = ["A"] })!;
        tree.Merge(new JsonObject { ["Speed"] = "2.5", ["Key"] = "copy" });

        var row = JsonFormat.Rows.Read<Row>(tree)!;

        Assert.Equal((4, "copy", 2.5f, "A"), (row.ID, row.Key, row.Speed, row.Effects.Single()));
    }

    [Fact]
    public void A_record_stores_its_fields_base_class_first()
    {
        var sword = new Sword { KEY = "k", Amount = long.MaxValue, Metal = Metal.Gold, Weights = { [Metal.Gold] = 0.1f, [Metal.Iron] = float.PositiveInfinity } };

        var text = JsonFormat.Records.Write(sword);

        Assert.Equal("""{"Amount":9223372036854775807,"Metal":1,"Owner":"","Gems":[1],"Weights":{"Gold":0.1,"Iron":"Infinity"},"Grip":{"Length":0.1}}""", text);
        Assert.Equal(text, JsonFormat.Records.Write(JsonFormat.Records.Read<Sword>(text)));
    }

    [Fact]
    public void Overwriting_changes_only_what_the_text_names()
    {
        var sword = new Sword { KEY = "k", Amount = 5, Owner = "Ada", Gems = [1, 2, 3] };

        JsonFormat.Records.Overwrite(sword, """{"Gems":[9],"Amount":7,"KEY":"other","Grip":null}""");
        Assert.Throws<JsonException>(() => JsonFormat.Records.Overwrite(sword, """{"Owner":"Bo","Gems":[1],"Metal":"tin"}"""));

        Assert.Equal(("k", 7, "Ada", 9), (sword.KEY, sword.Amount, sword.Owner, sword.Gems.Single()));
        Assert.NotNull(sword.Grip);
    }

    [Theory]
    [InlineData("{}", JsonKind.Object, typeof(ArgumentException))]
    [InlineData("[]", JsonKind.Array, typeof(ArgumentException))]
    [InlineData("true", JsonKind.Boolean, typeof(ArgumentException))]
    [InlineData("null", JsonKind.Null, typeof(ArgumentException))]
    [InlineData("-9223372036854775808", JsonKind.Integer, null)]
    [InlineData("9223372036854775808", JsonKind.Integer, typeof(OverflowException))]
    [InlineData("12.0", JsonKind.Float, null)]
    [InlineData("1e300", JsonKind.Float, typeof(OverflowException))]
    [InlineData("\"12\"", JsonKind.String, null)]
    [InlineData("\"12.5\"", JsonKind.String, typeof(FormatException))]
    public void A_tree_tells_kinds_and_converts_to_whole_numbers(string text, JsonKind kind, Type? failure)
    {
        var node = JsonTree.Parse(text);

        Assert.Equal(kind, node.Kind());
        Assert.Equal(failure, Record.Exception(() => node.ToInt64())?.GetType());
    }
}
