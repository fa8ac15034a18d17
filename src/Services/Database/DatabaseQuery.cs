using System.Text;
using System.Text.Json;

namespace Velmoor.Services.Database;

/// <summary>Asks for some of a node's children. Those that have no <paramref name="OrderBy"/> count as smallest.</summary>
/// <param name="OrderBy">The name of a child, such as "Score", by which they are ordered.</param>
public sealed record DatabaseQuery(string OrderBy)
{
    public object? StartAt { get; init; }
    public object? EndAt { get; init; }
    public object? EqualTo { get; init; }
    public int? LimitToFirst { get; init; }
    public int? LimitToLast { get; init; }

    /// <summary>The query as it stands in an address.</summary>
    public override string ToString()
    {
        var text = new StringBuilder();
        Add("orderBy", OrderBy);
        Add("startAt", StartAt);
        Add("endAt", EndAt);
        Add("equalTo", EqualTo);
        Add("limitToFirst", LimitToFirst);
        Add("limitToLast", LimitToLast);
        return text.ToString();

        void Add(string name, object? value)
        {
            if (value is not null)
                text.Append($"&{name}={Uri.EscapeDataString(JsonSerializer.Serialize(value))}");
        }
    }
}
