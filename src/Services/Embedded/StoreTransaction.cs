using Microsoft.Data.Sqlite;

namespace Velmoor.Services.Embedded;

/// <summary>The store during one request. Values stand in the SQL as <c>$1</c>, <c>$2</c> and so on.</summary>
public sealed class StoreTransaction : IDisposable
{
    private readonly Dictionary<string, StoreStatement> _prepared = [];
    private readonly SqliteConnection _connection;

    internal StoreTransaction(SqliteConnection connection) => _connection = connection;

    /// <summary>Goes before the connection: a file stays open as long as there are statements.</summary>
    public void Dispose()
    {
        foreach (var statement in _prepared.Values)
            statement.Dispose();
    }

    /// <returns>The number of rows changed.</returns>
    public int Execute(string sql, params ReadOnlySpan<object?> values) => Prepare(sql).Run(values);

    /// <summary>The first column of the first row, or null.</summary>
    public object? Find(string sql, params ReadOnlySpan<object?> values)
    {
        object? found = null;
        Prepare(sql).Run(values, row =>
        {
            found = row.GetValue(0);
            return false;
        });
        return found;
    }

    public List<T> List<T>(string sql, Func<StoreStatement, T> read, params ReadOnlySpan<object?> values)
    {
        var rows = new List<T>();
        ForEach(sql, row => rows.Add(read(row)), values);
        return rows;
    }

    /// <summary>Hands over row after row. The same SQL can't run again in between.</summary>
    public void ForEach(string sql, Action<StoreStatement> take, params ReadOnlySpan<object?> values) => Prepare(sql).Run(values, row =>
    {
        take(row);
        return true;
    });

    private StoreStatement Prepare(string sql)
    {
        if (!_prepared.TryGetValue(sql, out var statement))
            _prepared[sql] = statement = new StoreStatement(_connection.Handle!, sql);
        return statement;
    }
}
