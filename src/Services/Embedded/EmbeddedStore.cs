using Microsoft.Data.Sqlite;

namespace Velmoor.Services.Embedded;

/// <summary>The one file in which the embedded services keep everything; without a file it lives in memory.</summary>
public sealed class EmbeddedStore : IDisposable
{
    private readonly Lock _gate = new();
    private readonly List<string> _tables = [];
    private readonly string? _file;
    private readonly Action<string>? _report;
    private SqliteConnection _connection;
    private StoreTransaction _transaction;

    /// <param name="report">Hears what a player or developer should know: a damaged file that was set aside.</param>
    public EmbeddedStore(string? file = null, Action<string>? report = null)
    {
        _file = file;
        _report = report;
        try
        {
            (_connection, _transaction) = Open();
        }
        catch (SqliteException damage) when (IsDamage(damage) && file is not null)
        {
            (_connection, _transaction) = OpenAfresh(damage);
        }
    }

    public void Dispose()
    {
        lock (_gate)
            _connection.Dispose();
    }

    /// <summary>Makes a service's tables where they are missing: <c>create table if not exists ...</c></summary>
    public void Require(string tables)
    {
        _tables.Add(tables);
        Write(store => store.Execute(tables));
    }

    /// <summary>Runs the work on one unchanging state of the store.</summary>
    public T Read<T>(Func<StoreTransaction, T> work) => Transact("begin", work);

    /// <summary>Keeps all that the work changes, or nothing when it throws. Once this returns, it outlives the process.</summary>
    public T Write<T>(Func<StoreTransaction, T> work) => Transact("begin immediate", work);

    /// <summary>Not yet open. The builder escapes what the name of a player's folder may hold.</summary>
    internal static SqliteConnection Connect(string file) => new(new SqliteConnectionStringBuilder { DataSource = file, Pooling = false }.ToString());

    internal static bool IsDamage(SqliteException error) =>
        error.SqliteErrorCode is SQLitePCL.raw.SQLITE_CORRUPT or SQLitePCL.raw.SQLITE_NOTADB;

    private T Transact<T>(string begin, Func<StoreTransaction, T> work)
    {
        lock (_gate)
        {
            try
            {
                return Attempt(begin, work);
            }
            catch (SqliteException damage) when (IsDamage(damage) && _file is not null)
            {
                _connection.Dispose();
                (_connection, _transaction) = OpenAfresh(damage);
                return Attempt(begin, work);
            }
        }
    }

    private T Attempt<T>(string begin, Func<StoreTransaction, T> work)
    {
        _transaction.Execute(begin);
        try
        {
            var result = work(_transaction);
            _transaction.Execute("commit");
            return result;
        }
        catch
        {
            if (SQLitePCL.raw.sqlite3_get_autocommit(_connection.Handle) == 0) // a full disk has rolled back already
                _transaction.Execute("rollback");
            throw;
        }
    }

    private (SqliteConnection, StoreTransaction) Open()
    {
        if (_file is not null)
            OwnFile.MakeFolderOf(_file);

        var connection = Connect(_file ?? ":memory:");
        try
        {
            connection.Open();
            var store = new StoreTransaction(connection);
            store.Execute("pragma busy_timeout = 5000");
            store.Execute("pragma journal_mode = wal");
            store.Execute("pragma synchronous = normal");
            if (store.Find("pragma quick_check(1)") is not "ok" and var fault)
                throw new SqliteException($"{fault}", SQLitePCL.raw.SQLITE_CORRUPT);
            return (connection, store);
        }
        catch
        {
            connection.Dispose();
            throw;
        }
    }

    /// <summary>Sets the damaged file aside and goes on with what can be saved of it.</summary>
    private (SqliteConnection, StoreTransaction) OpenAfresh(SqliteException damage)
    {
        var number = 1;
        while (File.Exists($"{_file}.damaged{number}"))
            number++;
        var aside = $"{_file}.damaged{number}";
        foreach (var part in (string[])["-wal", "-shm", ""])
        {
            if (File.Exists(_file + part))
                File.Move(_file + part, aside + part);
        }

        var (connection, store) = Open();
        store.Execute("begin immediate");
        foreach (var tables in _tables)
            store.Execute(tables);
        var saved = Salvage.Copy(aside, store);
        store.Execute("commit");
        _report?.Invoke($"{_file} was damaged ({damage.Message}). It now lies at {aside}; {saved} rows could be saved.");
        return (connection, store);
    }
}
