using Velmoor.Services.Embedded;

namespace Velmoor.Services.Tests;

public sealed class EmbeddedStoreTests
{
    [Fact]
    public void A_failed_request_leaves_nothing_behind()
    {
        using var store = new EmbeddedStore();
        store.Require("create table if not exists notes (text)");

        Assert.Throws<InvalidDataException>(() => store.Write<int>(notes =>
        {
            notes.Execute("insert into notes values ($1)", "half");
            throw new InvalidDataException();
        }));
        store.Write(notes => notes.Execute("insert into notes values ($1)", "whole"));

        Assert.Equal(["whole"], store.Read(notes => notes.List("select text from notes", row => row.GetString(0))));
    }

    [Theory]
    [InlineData(0, 16, 0)] // no longer a database at all
    [InlineData(40 * 4096, 4096, 1500)] // one page in the middle
    public void A_damaged_file_is_set_aside_and_the_rest_lives_on(int at, int length, int leastSaved)
    {
        using var folder = new TemporaryFolder();
        var file = folder.File("a;b/services.db"); // a semicolon means something to SQLite
        using (var store = new EmbeddedStore(file))
        {
            store.Require("create table if not exists notes (id integer primary key, text)");
            store.Write(notes =>
            {
                for (var i = 0; i < 2000; i++)
                    notes.Execute("insert into notes values ($1, $2)", i, new string('x', 200));
                return 0;
            });
        }

        using (var stream = File.OpenWrite(file))
        {
            stream.Position = at;
            stream.Write(Enumerable.Repeat((byte)0xA5, length).ToArray());
        }

        var reports = new List<string>();
        using var mended = new EmbeddedStore(file, reports.Add);
        mended.Require("create table if not exists notes (id integer primary key, text)");

        Assert.Contains($"{file}.damaged1", Assert.Single(reports));
        Assert.True(File.Exists($"{file}.damaged1"));
        Assert.InRange((long)mended.Read(notes => notes.Find("select count(*) from notes"))!, leastSaved, 1999);
    }
}
