/*
 * Compares two ways into SQLite with the same table, statements and 8,000 paths. EmbeddedStore
 * goes first; then a SqliteConnection does the same work through WriteByCommands and
 * ReadByCommand. Each side fills its own database, and writes come before reads so that there are
 * rows to read.
 */
using Microsoft.Data.Sqlite;
using Velmoor.Services.Embedded;

namespace Velmoor.Bench;

/// <summary>An account's values, written and read by the store's own statements and by the library's commands.</summary>
internal static class Stores
{
    private const string Table = "create table if not exists nodes (path text primary key, value) without rowid";
    /// <summary>
    /// Replacing lets the writes repeat: paths are the primary key, so later rounds overwrite the
    /// 8,000 rows instead of failing or adding more.
    /// </summary>
    private const string Insert = "insert or replace into nodes values ($1, $2)", Select = "select path, value from nodes";

    /// <summary>
    /// Ten values to each number: i = 7999 gives 799/Value9.
    /// </summary>
    private static readonly string[] Paths = [.. Enumerable.Range(0, 8000).Select(i => $"users/mira/Equipments/{i / 10}/Value{i % 10}")]; // of one who has walked the whole road

    [Measurement("store")]
    private static void Run()
    {
        using (var store = new EmbeddedStore())
        {
            store.Require(Table);
            Meter.Print("8,000 values are written", () => store.Write(nodes => Paths.Sum(path => nodes.Execute(Insert, path, 7L))));
            Meter.Print("8,000 values are read", () => store.Read(nodes => nodes.List(Select, row => (row.GetText(0), row.GetValue(1)))));
        }

        // An in-memory database lives only as long as its connection is open, so all the commands
        // share this one.
        using var connection = new SqliteConnection("Data Source=:memory:");
        connection.Open();
        using (var table = connection.CreateCommand())
        {
            table.CommandText = Table;
            table.ExecuteNonQuery();
        }

        Meter.Print("8,000 values are written by commands", () => WriteByCommands(connection));
        Meter.Print("8,000 values are read by a command", () => ReadByCommand(connection));
    }

    private static void WriteByCommands(SqliteConnection connection)
    {
        // One transaction spans all the rows; without it each insert would commit by itself. It
        // begins before CreateCommand, which hands the connection's current transaction to the
        // command.
        using var transaction = connection.BeginTransaction();
        using var command = connection.CreateCommand();
        command.CommandText = Insert;
        var path = command.Parameters.Add("$1", SqliteType.Text);
        command.Parameters.AddWithValue("$2", 7L);
        foreach (var each in Paths)
        {
            // Only the path changes; the command and its second parameter serve all rows.
            path.Value = each;
            command.ExecuteNonQuery();
        }

        // Disposing the transaction without this would roll the rows back.
        transaction.Commit();
    }

    private static void ReadByCommand(SqliteConnection connection)
    {
        using var command = connection.CreateCommand();
        command.CommandText = Select;
        using var rows = command.ExecuteReader();
        var values = new List<(string, object)>();
        while (rows.Read())
            values.Add((rows.GetString(0), rows.GetValue(1)));
    }
}
