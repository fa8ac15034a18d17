namespace Velmoor.Game.Data;

/// <summary>Registers a row class for the table of this name, <c>content/tables/NAME.json</c>.</summary>
[AttributeUsage(AttributeTargets.Class, Inherited = false)]
public sealed class TableAttribute(string key) : Attribute
{
    public string Key => key;
    public TableKind Kind { get; init; } = TableKind.Required;

    /// <summary>False for a table that ships, but that the game does not use.</summary>
    public bool IsLoadedAtStart { get; init; } = true;
}

public enum TableKind
{
    /// <summary>The game does not start without it.</summary>
    Required,

    /// <summary>The game does without it, and a published set of tables may leave it out.</summary>
    Optional,

    /// <summary>As optional, but always the one that ships with the game: published sets don't have it.</summary>
    Local,

    /// <summary>Known by name in published sets of older games, and no longer read.</summary>
    Retired,
}
