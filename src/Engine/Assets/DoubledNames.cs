using System.Text;
using System.Text.Json;

namespace Velmoor.Engine.Assets;

/// <summary>Finds names that stand twice in the same object of a file. Whoever reads it would take the last without a word.</summary>
internal static class DoubledNames
{
    [ContentCheck]
    private static IEnumerable<string> FindMistakes() => Content.List("", ".json").SelectMany(FindIn);

    private static List<string> FindIn(string file)
    {
        var mistakes = new List<string>();
        var text = Encoding.UTF8.GetBytes(Content.Text(file)!);
        var reader = new Utf8JsonReader(text, new JsonReaderOptions { AllowTrailingCommas = true, CommentHandling = JsonCommentHandling.Skip });
        var objects = new Stack<HashSet<string>>();
        try
        {
            while (reader.Read())
            {
                if (reader.TokenType == JsonTokenType.StartObject)
                    objects.Push([]);
                else if (reader.TokenType == JsonTokenType.EndObject)
                    objects.Pop();
                else if (reader.TokenType == JsonTokenType.PropertyName && !objects.Peek().Add(reader.GetString()!))
                    mistakes.Add($"{file}, line {LineAt(text, reader.TokenStartIndex)}: found \"{reader.GetString()}\" twice, expected it once");
            }
        }
        catch (JsonException)
        {
            // whoever reads the file has told
        }

        return mistakes;
    }

    private static int LineAt(byte[] text, long place) => 1 + text.AsSpan(0, (int)place).Count((byte)'\n');
}
