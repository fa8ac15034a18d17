using System.Text;

namespace Velmoor.Services.Database.Server;

/// <summary>How much there is of something: texts, numbers and truth values, and the bytes of the texts.</summary>
internal readonly record struct DataSize(int Values, long Bytes)
{
    public static DataSize Of(DataNode? node) => node switch
    {
        null => default,
        { Leaf: string text } => new(1, Encoding.UTF8.GetByteCount(text)),
        { Leaf: not null } => new(1, 0),
        _ => node.Children.Aggregate(default(DataSize), static (size, child) => size + Of(child.Value)),
    };

    public static DataSize operator +(DataSize one, DataSize other) => new(one.Values + other.Values, one.Bytes + other.Bytes);

    public static DataSize operator -(DataSize one, DataSize other) => new(one.Values - other.Values, one.Bytes - other.Bytes);

    /// <summary>The larger number of values, and the larger number of bytes.</summary>
    public static DataSize Max(DataSize one, DataSize other) => new(Math.Max(one.Values, other.Values), Math.Max(one.Bytes, other.Bytes));

    public bool IsWithin(DataSize bound) => Values <= bound.Values && Bytes <= bound.Bytes;
}
