namespace Velmoor.Game.Data;

/// <summary>Reads the names that cells of tables hold.</summary>
public static class Names
{
    /// <summary>The member of that name in any case, or the first one, which says "none".</summary>
    public static T Parse<T>(string? text) where T : struct, Enum => Enum.TryParse<T>(text, ignoreCase: true, out var value) ? value : default;

    /// <summary>As <see cref="Parse{T}"/>, but case-sensitive.</summary>
    public static T ParseExact<T>(string? text) where T : struct, Enum => Enum.TryParse<T>(text, out var value) ? value : default;
}
