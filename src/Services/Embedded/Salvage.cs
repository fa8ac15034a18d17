using Microsoft.Data.Sqlite;

namespace Velmoor.Services.Embedded;

/// <summary>Copies out of a damaged file what can still be read.</summary>
internal static class Salvage
{
    /// <returns>The number of rows saved.</returns>
    public static int Copy(string damagedFile, StoreTransaction store)
    {
        var saved = 0;
        try
        {
            using var connection = StoreConnection.Connect(damagedFile);
            connection.Open();
            using var damaged = new StoreTransaction(connection);
            damaged.Execute("pragma writable_schema = on"); // passes over tables whose description is damaged
            const string tables = "select name, sql from sqlite_master where type = 'table' and name not like 'sqlite_%'";
            foreach (var (name, sql) in damaged.List(tables, row => (row.GetText(0), row.GetText(1))))
            {
                if (store.Find("select 1 from sqlite_master where name = $1", name) is null)
                    store.Execute(sql);

                // From both ends, as far as the damage lets us.
                saved += CopyRows(connection, $"select * from \"{name}\"", name, store);
                saved += CopyRows(connection, $"select * from \"{name}\" order by 1 desc", name, store);
            }
        }
        catch (SqliteException)
        {
            // Not even the list of tables can be read. The file stays aside for somebody with better tools.
        }

        return saved;
    }

    private static int CopyRows(SqliteConnection damaged, string select, string table, StoreTransaction store)
    {
        var saved = 0;
        try
        {
            using var command = damaged.CreateCommand();
            command.CommandText = select;
            using var reader = command.ExecuteReader();
            var row = new object[reader.FieldCount];
            var places = string.Join(", ", Enumerable.Range(1, row.Length).Select(i => $"${i}"));
            while (reader.Read())
            {
                reader.GetValues(row);
                saved += store.Execute($"insert or ignore into \"{table}\" values ({places})", row);
            }
        }
        catch (SqliteException damage) when (StoreConnection.IsDamage(damage))
        {
            // The rows before the damage are saved.
        }

        return saved;
    }
}
