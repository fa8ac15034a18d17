/*
 * Sorts children by key: the overload for strings holds the whole order, and the one for pairs
 * passes only the keys to it, ignoring the values.
 */
using System.Globalization;

namespace Velmoor.Services.Database;

/// <summary>The database's order of keys: whole numbers of 32 bits first, by number, then the others as text.</summary>
internal sealed class KeyOrder : IComparer<string>, IComparer<KeyValuePair<string, DataNode>>
{
    public static readonly KeyOrder Instance = new();

    public int Compare(string? one, string? other)
    {
        var isNumber = IsNumber(one!, out var number);
        if (isNumber != IsNumber(other!, out var otherNumber))
            return isNumber ? -1 : 1;
        if (isNumber && number != otherNumber)
            return number.CompareTo(otherNumber);
        // Different texts can be the same number: "1" and "01" are both 1. The shorter comes
        // first, where plain text order would put "01" first.
        if (isNumber && one!.Length != other!.Length)
            return one.Length.CompareTo(other.Length);
        return string.CompareOrdinal(one, other);
    }

    public int Compare(KeyValuePair<string, DataNode> one, KeyValuePair<string, DataNode> other) =>
        Compare(one.Key, other.Key);

    /// <summary>
    /// 2147483648 is beyond 32 bits and so counts as text, as does "+5" by its first character.
    /// </summary>
    private static bool IsNumber(string key, out int number)
    {
        number = 0;
        return key is ['-' or (>= '0' and <= '9'), ..]
            && int.TryParse(key, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out number);
    }
}
