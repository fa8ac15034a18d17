using System.Text;
using Microsoft.Data.Sqlite;
using SQLitePCL;

namespace Velmoor.Services.Embedded;

/// <summary>
/// A prepared statement, and the row that it has come to. It speaks to SQLite itself: an account can be tens of thousands of rows, and the
/// library's own commands take longer than to write one.
/// </summary>
public sealed class StoreStatement : IDisposable
{
    private readonly sqlite3 _store;
    private readonly sqlite3_stmt _statement;
    private readonly int[] _places; // of $1, $2 and so on

    internal StoreStatement(sqlite3 store, string sql)
    {
        _store = store;
        Check(raw.sqlite3_prepare_v2(store, sql, out _statement));
        _places = [.. Enumerable.Range(1, raw.sqlite3_bind_parameter_count(_statement)).Select(i => raw.sqlite3_bind_parameter_index(_statement, $"${i}"))];
    }

    public void Dispose() => _statement.Dispose();

    public string GetText(int column) => Encoding.UTF8.GetString(raw.sqlite3_column_blob(_statement, column));

    public long GetNumber(int column) => raw.sqlite3_column_int64(_statement, column);

    /// <summary>A text, a long, a double or bytes.</summary>
    public object? GetValue(int column) => raw.sqlite3_column_type(_statement, column) switch
    {
        raw.SQLITE_TEXT => GetText(column),
        raw.SQLITE_INTEGER => GetNumber(column),
        raw.SQLITE_FLOAT => raw.sqlite3_column_double(_statement, column),
        raw.SQLITE_BLOB => raw.sqlite3_column_blob(_statement, column).ToArray(),
        _ => null,
    };

    public object?[] GetValues() => [.. Enumerable.Range(0, raw.sqlite3_column_count(_statement)).Select(GetValue)];

    /// <param name="wantsMore">Is given each row.</param>
    /// <returns>The number of rows changed.</returns>
    internal int Run(ReadOnlySpan<object?> values, Func<StoreStatement, bool>? wantsMore = null)
    {
        try
        {
            for (var i = 0; i < values.Length; i++)
                Check(Bind(_places[i], values[i]));
            while (Step() && wantsMore?.Invoke(this) != false)
            {
            }

            return raw.sqlite3_changes(_store);
        }
        finally
        {
            raw.sqlite3_reset(_statement);
        }
    }

    private bool Step()
    {
        var result = raw.sqlite3_step(_statement);
        Check(result);
        return result == raw.SQLITE_ROW;
    }

    private int Bind(int place, object? value) => value switch
    {
        string text => raw.sqlite3_bind_text(_statement, place, text),
        int number => raw.sqlite3_bind_int64(_statement, place, number),
        long number => raw.sqlite3_bind_int64(_statement, place, number),
        double number => raw.sqlite3_bind_double(_statement, place, number),
        byte[] bytes => raw.sqlite3_bind_blob(_statement, place, bytes),
        null => raw.sqlite3_bind_null(_statement, place),
        _ => throw new ArgumentException($"The store keeps no {value.GetType().Name}"),
    };

    private void Check(int result) => SqliteException.ThrowExceptionForRC(result, _store);
}
