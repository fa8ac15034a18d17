using Microsoft.Data.Sqlite;

namespace Velmoor.Services.Embedded;

/// <summary>Copies out of a damaged file what can still be read.</summary>
internal static class Salvage
{
    public static void Copy(string damagedFile, StoreTransaction store)
    {
        try
        {
            using var connection = StoreConnection.Connect(damagedFile, SqliteOpenMode.ReadOnly);
            connection.Open();
            using var damaged = new StoreTransaction(connection);
            damaged.Execute("pragma writable_schema = on"); // passes over tables whose description is damaged
            const string tables = "select name, sql from sqlite_master where type = 'table' and name not like 'sqlite_%'";
            foreach (var (name, sql) in damaged.List(tables, row => (row.GetText(0), row.GetText(1))))
            {
                if (store.Find("select 1 from sqlite_master where name = $1", name) is null)
                    store.Execute(sql);

                // From both ends, as far as the damage lets us, and in the order of the rows themselves: an index would lead into it sooner.
                var order = sql.Contains("without rowid", StringComparison.OrdinalIgnoreCase) ? "1" : "rowid";
                CopyRows(damaged, $"select * from \"{name}\" order by {order}", name, store);
                CopyRows(damaged, $"select * from \"{name}\" order by {order} desc", name, store);
            }
        }
        catch (SqliteException)
        {
            // Not even the list of tables can be read. The file stays aside for somebody with better tools.
        }
    }

    private static void CopyRows(StoreTransaction damaged, string select, string table, StoreTransaction store)
    {
        try
        {
            damaged.ForEach(select, row =>
            {
                var values = row.GetValues();
                var places = string.Join(", ", Enumerable.Range(1, values.Length).Select(i => $"${i}"));
                store.Execute($"insert or ignore into \"{table}\" values ({places})", values);
            });
        }
        catch (SqliteException damage) when (StoreConnection.IsDamage(damage))
        {
            // The rows before the damage are saved.
        }
    }
}
