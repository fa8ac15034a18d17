using System.Data;
using Microsoft.Data.Sqlite;
using SQLitePCL;

namespace Velmoor.Services.Embedded;

/// <summary>An open file of the embedded services. It grows by its log alone, until somebody works that into it.</summary>
internal sealed class StoreConnection : IDisposable
{
    /// <summary>Of the file. Raise it with a change that a program from before would misread: then that one says so, and leaves the file alone.</summary>
    public const int Version = 1;

    private const int NoCheckpointOnClose = 1006, KeepPlans = 1007; // SQLITE_DBCONFIG_NO_CKPT_ON_CLOSE, SQLITE_DBCONFIG_ENABLE_QPSG

    private readonly SqliteConnection _connection;
    private readonly StoreTransaction _store;

    public bool IsClosed => _connection.State == ConnectionState.Closed;

    /// <param name="isToCheck">Searches the file for damage, which is then thrown.</param>
    /// <exception cref="NewerFileException"/>
    public StoreConnection(string file, bool isToCheck = false)
    {
        _connection = Connect(file);
        try
        {
            _connection.Open();
            raw.sqlite3_db_config(_connection.Handle, NoCheckpointOnClose, 1, out _);
            raw.sqlite3_db_config(_connection.Handle, KeepPlans, 1, out _); // without it, a long write can plan anew for each of its values
            _store = new StoreTransaction(_connection);
            Execute("pragma busy_timeout = 5000");
            if (_store.Find("pragma user_version") is > (long)Version)
                throw new NewerFileException(file);
            Execute("pragma journal_mode = wal");
            Execute("pragma synchronous = normal");
            Execute("pragma wal_autocheckpoint = 0");
            Execute("pragma journal_size_limit = 0"); // a log that begins anew gives back the room of the last one
            if (isToCheck && _store.Find("pragma quick_check(1)") is not "ok" and var fault)
                throw new SqliteException($"{fault}", raw.SQLITE_CORRUPT);
        }
        catch
        {
            _store?.Dispose();
            _connection.Dispose();
            throw;
        }
    }

    public void Dispose()
    {
        _store.Dispose();
        _connection.Dispose();
    }

    /// <summary>Not yet open. The builder escapes what the name of a player's folder may hold.</summary>
    public static SqliteConnection Connect(string file, SqliteOpenMode mode = SqliteOpenMode.ReadWriteCreate) =>
        new(new SqliteConnectionStringBuilder { DataSource = file, Mode = mode, Pooling = false }.ToString());

    public static bool IsDamage(SqliteException error) => error.SqliteErrorCode is raw.SQLITE_CORRUPT or raw.SQLITE_NOTADB;

    public static bool IsSound(string file)
    {
        try
        {
            new StoreConnection(file, isToCheck: true).Dispose();
            return true;
        }
        catch (SqliteException damage) when (IsDamage(damage))
        {
            return false;
        }
    }

    public void Execute(string sql) => _store.Execute(sql);

    public T Transact<T>(string begin, Func<StoreTransaction, T> work)
    {
        _store.Execute(begin);
        try
        {
            var result = work(_store);
            _store.Execute("commit");
            return result;
        }
        catch
        {
            if (raw.sqlite3_get_autocommit(_connection.Handle) == 0) // a full disk has rolled back already
                _store.Execute("rollback");
            throw;
        }
    }

    public void CopyTo(string file)
    {
        using var copy = Connect(file);
        copy.Open();
        _connection.BackupDatabase(copy);
    }
}
