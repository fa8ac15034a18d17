using System.Security.Cryptography;
using Microsoft.Data.Sqlite;
using Microsoft.Extensions.Time.Testing;
using Velmoor.Services.Embedded;
using Velmoor.Tests;

namespace Velmoor.Services.Tests;

public sealed class EmbeddedStoreTests : IDisposable
{
    private const string Notes = "create table if not exists notes (id integer primary key, text)";
    private const int AllNotes = 2000;

    private readonly TemporaryFolder _folder = new();

    public void Dispose() => _folder.Dispose();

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

        Assert.Equal(["whole"], store.Read(notes => notes.List("select text from notes", row => row.GetText(0))));
    }

    [Theory]
    [InlineData(Damage.Removed)]
    [InlineData(Damage.Emptied)]
    [InlineData(Damage.Cut)]
    [InlineData(Damage.Junk, 0, 4096)]
    [InlineData(Damage.Junk, 27, 1)] // the count of changes, which another program would have raised
    [InlineData(Damage.Junk, 40 * 4096 + 2000, 1)] // in the middle of a text
    [InlineData(Damage.Junk, 40 * 4096, 4096)]
    public void A_damaged_file_loses_nothing(Damage damage, int at = 0, int length = 0)
    {
        foreach (var wasKilled in (bool[])[false, true])
        {
            var file = WriteNotes(wasKilled);
            DamagedFile.Harm(file, damage, at, length);

            using (var mended = new EmbeddedStore(file))
            {
                Assert.Equal(AllNotes, CountNotes(mended));
                Assert.Equal(StoreLoss.Nothing, mended.Mishap?.Loss);
            }

            using var again = new EmbeddedStore(file); // until the player has heard of it
            Assert.Equal(StoreLoss.Nothing, again.Mishap?.Loss);
            again.ForgetMishap();
            Assert.Equal(AllNotes, CountNotes(again));
        }
    }

    [Theory]
    [InlineData(Damage.Removed)]
    [InlineData(Damage.Emptied)]
    [InlineData(Damage.Junk, 8, 1)]
    [InlineData(Damage.Junk, 50_000, 1)]
    public void A_damaged_log_loses_only_what_came_after_the_copy(Damage damage, int at = 0, int length = 0)
    {
        var file = WriteNotes(wasKilled: true);
        DamagedFile.Harm(file + "-wal", damage, at, length);

        using var mended = new EmbeddedStore(file);

        Assert.Equal(StoreLoss.SinceCopy, mended.Mishap?.Loss);
        Assert.InRange(CountNotes(mended), AllNotes / 2, AllNotes - 1);
    }

    [Theory]
    [InlineData("services.db", StoreLoss.Nothing)]
    [InlineData("services.db-wal", StoreLoss.SinceCopy)]
    [InlineData("copies", null)]
    public void What_an_older_version_has_left_is_mended_too(string damaged, StoreLoss? loss)
    {
        var file = WriteNotes(wasKilled: true);
        var copies = Path.Combine(Path.GetDirectoryName(file)!, "copies");
        var copy = Assert.Single(Directory.GetFiles(copies));
        var parts = Path.GetFileName(copy).Split('_');
        parts[1] = Convert.ToHexString(SHA256.HashData(File.ReadAllBytes(copy)).AsSpan(0, 8)); // as it added up a copy
        var former = Path.Combine(copies, string.Join('_', parts));
        File.Move(copy, former);
        DamagedFile.Harm(damaged == "copies" ? former : Path.Combine(Path.GetDirectoryName(file)!, damaged), Damage.Junk, 40 * 4096 + 2000, 1);

        using var mended = new EmbeddedStore(file);

        Assert.Equal(loss, mended.Mishap?.Loss);
        Assert.InRange(CountNotes(mended), loss == StoreLoss.SinceCopy ? AllNotes / 2 : AllNotes, AllNotes);
    }

    [Fact]
    public void While_no_copy_can_be_made_the_last_one_still_serves()
    {
        var file = _folder.File("full/services.db");
        var clock = new FakeTimeProvider();
        using (var store = new EmbeddedStore(file, time: clock))
        {
            AddNotes(store, 0, AllNotes / 2);
            Directory.CreateDirectory(_folder.File("full/copies/new")); // as good as a full disk
            clock.Advance(TimeSpan.FromMinutes(6));
            AddNotes(store, AllNotes / 2, AllNotes / 2);
        }

        DamagedFile.Harm(file, Damage.Emptied);
        using var mended = new EmbeddedStore(file);
        Assert.Equal((AllNotes, StoreLoss.Nothing), (CountNotes(mended), mended.Mishap?.Loss));
    }

    [Fact]
    public void What_the_disk_damages_under_a_running_game_is_mended_meanwhile()
    {
        var file = _folder.File("live/services.db");
        var clock = new FakeTimeProvider();
        using var store = new EmbeddedStore(file, time: clock);
        AddNotes(store, 0, AllNotes / 2);
        clock.Advance(TimeSpan.FromMinutes(6));
        AddNotes(store, AllNotes / 2, AllNotes / 2);
        DamagedFile.Harm(file, Damage.Junk, 40 * 4096 + 2000, 1);
        clock.Advance(TimeSpan.FromMinutes(6));

        Assert.Equal((AllNotes, StoreLoss.Nothing), (CountNotes(store), store.Mishap?.Loss));
    }

    [Theory]
    [InlineData(false, true, 0, StoreLoss.Nothing)]
    [InlineData(true, true, 0, StoreLoss.Nothing)]
    [InlineData(false, false, 1, StoreLoss.Unknown)] // then the damaged page is read, and saved with the change in it
    [InlineData(true, false, 1, StoreLoss.Unknown)]
    public void What_the_disk_damages_where_the_game_saves_is_lost_only_if_it_was_read_since(bool wasKilled, bool wasReadBefore, int lost, StoreLoss loss)
    {
        var file = WriteNotes(wasKilled: false);
        using (var store = new EmbeddedStore(file))
        {
            if (wasReadBefore)
                CountNotes(store);
            DamagedFile.Harm(file, Damage.Junk, 40 * 4096 + 2000, 1);
            DamagedFile.Harm(file, Damage.Junk, 20 * 4096 + 2000, 1); // where nothing is saved
            store.Write(notes => notes.Execute("delete from notes where id >= 500 and id % 10 = 0"));
            if (wasKilled)
                file = CopyOfKilled(file);
        }

        using var mended = new EmbeddedStore(file);
        Assert.Equal((AllNotes - 150 - lost, loss), (CountNotes(mended), mended.Mishap?.Loss));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)] // then one is made
    public async Task While_file_and_copy_are_compared_saves_go_on(bool isCopyGone)
    {
        var file = _folder.File("large/services.db");
        var clock = new FakeTimeProvider();
        using var store = new EmbeddedStore(file, time: clock);
        AddNotes(store, 0, AllNotes);
        for (var i = 0; i < 10; i++)
            AddLongNote(i);
        if (isCopyGone)
            File.Delete(Assert.Single(Directory.GetFiles(_folder.File("large/copies"), "*.db")));

        var looking = Task.Run(() => clock.Advance(TimeSpan.FromMinutes(6)), TestContext.Current.CancellationToken);
        for (var i = 0; !looking.IsCompleted || i < 10; i++)
            AddLongNote(i);
        await looking;

        Assert.Null(store.Mishap);
        var killed = CopyOfKilled(file);
        DamagedFile.Harm(killed, Damage.Junk, 20 * 4096, 4096);
        using var mended = new EmbeddedStore(killed);
        Assert.Equal((AllNotes, StoreLoss.Nothing), (CountNotes(mended), mended.Mishap?.Loss));
        Assert.Equal("ok", mended.Read(notes => notes.Find("pragma integrity_check")));

        void AddLongNote(int i) => store.Write(notes => notes.Execute("insert or replace into notes values ($1, $2)", -1 - (i % 10), new string((char)('0' + i % 70), 1 << 20)));
    }

    [Fact]
    public void What_the_disk_damages_in_the_copy_is_mended_before_the_copy_is_needed()
    {
        var file = _folder.File("live/services.db");
        var clock = new FakeTimeProvider();
        using (var store = new EmbeddedStore(file, time: clock))
        {
            AddNotes(store, 0, AllNotes / 2);
            clock.Advance(TimeSpan.FromMinutes(6));
            DamagedFile.Harm(Assert.Single(Directory.GetFiles(_folder.File("live/copies"), "*.db")), Damage.Junk, 20 * 4096 + 2000, 1);
            AddNotes(store, AllNotes / 2, AllNotes / 2);
            clock.Advance(TimeSpan.FromMinutes(11));
        }

        DamagedFile.Harm(file, Damage.Junk, 40 * 4096 + 2000, 1);
        using var mended = new EmbeddedStore(file);
        Assert.Equal((AllNotes, StoreLoss.Nothing), (CountNotes(mended), mended.Mishap?.Loss));
    }

    [Fact]
    public void However_much_is_written_the_files_stay_as_small_as_what_they_hold()
    {
        var file = _folder.File("busy/services.db");
        using var store = new EmbeddedStore(file);
        AddNotes(store, 0, AllNotes);
        for (var i = 0; i < 30; i++)
            store.Write(notes => notes.Execute("insert or replace into notes values (-1, $1)", new string((char)('0' + i), 1 << 20)));

        Assert.InRange(Directory.GetFiles(Path.GetDirectoryName(file)!, "*", SearchOption.AllDirectories).Sum(part => new FileInfo(part).Length), 1, 16 << 20);
        var killed = CopyOfKilled(file);
        DamagedFile.Harm(killed, Damage.Junk, 20 * 4096, 4096);
        using var mended = new EmbeddedStore(killed);
        Assert.Equal((AllNotes, StoreLoss.Nothing), (CountNotes(mended), mended.Mishap?.Loss));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void What_another_program_has_changed_is_no_damage(bool wasKilled)
    {
        var file = WriteNotes(wasKilled);
        using (var other = new SqliteConnection($"Data Source=\"{file}\";Pooling=false"))
        {
            other.Open();
            using var change = other.CreateCommand();
            change.CommandText = "update notes set text = 'new' where id = 5";
            change.ExecuteNonQuery();
        }

        using (var store = new EmbeddedStore(file))
            Assert.Equal((AllNotes - 1, null), (CountNotes(store), store.Mishap));

        DamagedFile.Harm(file, Damage.Emptied);
        using var mended = new EmbeddedStore(file);
        Assert.Equal((AllNotes - 1, StoreLoss.Nothing), (CountNotes(mended), mended.Mishap?.Loss));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Without_a_sound_copy_the_rest_lives_on(bool isThere)
    {
        var file = WriteNotes(wasKilled: false);
        var copies = Path.Combine(Path.GetDirectoryName(file)!, "copies");
        if (isThere)
            DamagedFile.Harm(Assert.Single(Directory.GetFiles(copies, "*.db")), Damage.Junk, 40 * 4096, 4096);
        else
            Directory.Delete(copies, recursive: true);
        DamagedFile.Harm(file, Damage.Junk, 40 * 4096, 4096);

        using var mended = new EmbeddedStore(file);

        Assert.Equal(StoreLoss.Unknown, mended.Mishap?.Loss);
        Assert.True(File.Exists($"{file}.damaged1"));
        Assert.InRange(CountNotes(mended), AllNotes * 3 / 4, AllNotes - 1);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)] // then the log may hold the damaged page
    public void A_changed_letter_in_both_copies_is_told(bool wasKilled)
    {
        var file = WriteNotes(wasKilled);
        var copy = Assert.Single(Directory.GetFiles(Path.Combine(Path.GetDirectoryName(file)!, "copies"), "*.db"));
        DamagedFile.Harm(copy, Damage.Junk, 20 * 4096 + 2000, 1);
        DamagedFile.Harm(file, Damage.Junk, 40 * 4096 + 2000, 1);

        using (var store = new EmbeddedStore(file))
            Assert.Equal(new StoreMishap(StoreLoss.Unknown), store.Mishap);
        using var again = new EmbeddedStore(file);
        again.ForgetMishap();
        Assert.InRange(CountNotes(again), AllNotes - 1, AllNotes);
    }

    [Fact]
    public void Of_a_damaged_file_without_a_copy_only_the_damaged_place_is_lost()
    {
        var file = _folder.File("names/services.db");
        using (var store = new EmbeddedStore(file))
        {
            store.Require("create table if not exists names (name text primary key, text)");
            store.Write(names =>
            {
                for (var i = 0; i < AllNotes; i++)
                    names.Execute("insert into names values ($1, $2)", $"{i * 7 % AllNotes}", new string('x', 200)); // in another order than their index
                return 0;
            });
        }

        Directory.Delete(_folder.File("names/copies"), recursive: true);
        DamagedFile.Harm(file, Damage.Junk, 60 * 4096, 4096);

        using var mended = new EmbeddedStore(file);

        Assert.InRange((long)mended.Read(names => names.Find("select count(*) from names"))!, AllNotes - 20, AllNotes - 1);
    }

    [Fact]
    public void What_a_newer_version_has_written_is_left_to_it()
    {
        var file = WriteNotes(wasKilled: false);
        SetVersion(99);
        Assert.Contains("newer version", Assert.Throws<NewerFileException>(() => new EmbeddedStore(file)).Message);

        SetVersion(0); // as it was before there were numbers
        using var store = new EmbeddedStore(file);
        Assert.Equal((AllNotes, null), (CountNotes(store), store.Mishap));

        void SetVersion(int version)
        {
            using var connection = new SqliteConnection($"Data Source=\"{file}\";Pooling=false");
            connection.Open();
            using var change = connection.CreateCommand();
            change.CommandText = $"pragma user_version = {version}";
            change.ExecuteNonQuery();
        }
    }

    [Fact]
    public async Task Who_comes_while_the_disk_is_busy_waits_for_its_next_round_with_the_others()
    {
        var rounds = 0;
        using var isBusy = new ManualResetEventSlim();
        var disk = new DiskSync(() =>
        {
            rounds++;
            isBusy.Wait();
        });
        var saves = Enumerable.Range(0, 20).Select(_ =>
        {
            disk.NoteChange();
            return Task.Run(disk.SyncAsync);
        }).ToList();
        Assert.True(SpinWait.SpinUntil(() => rounds == 1, TimeSpan.FromMinutes(1)));
        Assert.DoesNotContain(saves, save => save.IsCompleted);
        isBusy.Set();
        await Task.WhenAll(saves);

        Assert.InRange(rounds, 1, 2);
    }

    [Fact]
    public void A_folder_that_is_deleted_under_the_game_is_written_again()
    {
        if (OperatingSystem.IsWindows())
            return; // which doesn't let go of an open file

        var file = _folder.File("live/services.db");
        using (var store = new EmbeddedStore(file))
        {
            AddNotes(store, 0, AllNotes);
            Directory.Delete(Path.GetDirectoryName(file)!, recursive: true);
            File.WriteAllText(_folder.File("live"), "in the way");
            Assert.Throws<IOException>(() => AddNotes(store, AllNotes, 1));
            File.Delete(_folder.File("live"));
            AddNotes(store, AllNotes, 1);
            Assert.Equal(new StoreMishap(StoreLoss.Nothing), store.Mishap);
        }

        using var again = new EmbeddedStore(file);
        Assert.Equal(AllNotes + 1, CountNotes(again));
    }

    [Fact]
    public void Two_programs_on_one_file_keep_its_log_short_and_the_file_safe()
    {
        var clock = new FakeTimeProvider();
        var file = _folder.File("shared/services.db");
        using var game = new EmbeddedStore(file, time: clock);
        using var server = new EmbeddedStore(file, time: clock);
        for (var i = 0; i < AllNotes; i += 100)
        {
            AddNotes(i % 200 == 0 ? game : server, i, 100);
            clock.Advance(TimeSpan.FromMinutes(1));
        }

        Assert.InRange(new FileInfo(file + "-wal").Length, 1, 200_000);
        var killed = CopyOfKilled(file);
        DamagedFile.Harm(killed, Damage.Junk, 20 * 4096, 4096);
        using var mended = new EmbeddedStore(killed);
        Assert.Equal((AllNotes, StoreLoss.Nothing), (CountNotes(mended), mended.Mishap?.Loss));
    }

    [Fact]
    public void Who_opens_the_file_while_another_looks_after_it_keeps_its_log_short_and_safe_too()
    {
        var file = WriteNotes(wasKilled: false);
        var clock = new FakeTimeProvider();
        EmbeddedStore late;
        using (new FileStream(Path.Combine(Path.GetDirectoryName(file)!, "copies/turn"), FileMode.Open, FileAccess.Read, FileShare.None))
            late = new EmbeddedStore(file, time: clock);
        using (late)
        {
            AddNotes(late, AllNotes, 1000);
            var killed = CopyOfKilled(file);
            DamagedFile.Harm(killed + "-wal", Damage.Junk, 50_000, 1);
            using (var mended = new EmbeddedStore(killed))
                Assert.Equal(StoreLoss.SinceCopy, mended.Mishap?.Loss);

            clock.Advance(TimeSpan.FromMinutes(6));
            Assert.Equal(0, new FileInfo(file + "-wal").Length);
        }
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)] // then what can be read is copied, which takes as much room
    public void A_database_whose_disk_has_no_room_to_mend_it_goes_on_with_the_rest(bool hasCopy)
    {
        var file = WriteNotes(wasKilled: false);
        var folder = Path.GetDirectoryName(file)!;
        var clock = new FakeTimeProvider();
        using var store = new EmbeddedStore(file, time: clock);
        if (!hasCopy)
            Directory.GetFiles(Path.Combine(folder, "copies"), "*.db").ToList().ForEach(File.Delete);
        var full = Directory.CreateDirectory(Path.Combine(folder, "new")); // as good as a full disk
        DamagedFile.Harm(file, Damage.Junk, 40 * 4096, 4096);

        for (var i = 0; i < 3; i++)
        {
            Assert.Throws<IOException>(() => CountNotes(store));
            Assert.Equal(1L, store.Read(notes => notes.Find("select id from notes where id = 1")));
            clock.Advance(TimeSpan.FromMinutes(6));
        }

        Assert.Empty(Directory.GetFiles(folder, "*.damaged*"));
        full.Delete();
        Assert.InRange(CountNotes(store), hasCopy ? AllNotes : AllNotes * 3 / 4, AllNotes);
        Assert.Equal(hasCopy ? StoreLoss.Nothing : StoreLoss.Unknown, store.Mishap?.Loss);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_try_to_mend_that_ends_halfway_is_made_again(bool hasCopy)
    {
        var file = WriteNotes(wasKilled: false);
        var folder = Path.GetDirectoryName(file)!;
        var clock = new FakeTimeProvider();
        using var store = new EmbeddedStore(file, time: clock);
        if (!hasCopy)
            Directory.GetFiles(Path.Combine(folder, "copies"), "*.db").ToList().ForEach(File.Delete);
        var inTheWay = Directory.CreateDirectory(file + ".new");
        DamagedFile.Harm(file, Damage.Junk, 40 * 4096, 4096);

        Assert.ThrowsAny<SystemException>(() => CountNotes(store));
        for (var i = 0; i < 3; i++)
        {
            Assert.True(Record.Exception(() => AddNotes(store, AllNotes, 1)) is IOException or UnauthorizedAccessException or SqliteException);
            clock.Advance(TimeSpan.FromMinutes(6));
        }

        inTheWay.Delete();
        AddNotes(store, AllNotes, 1);
        Assert.InRange(CountNotes(store), hasCopy ? AllNotes + 1 : AllNotes * 3 / 4, AllNotes + 1);
    }

    [Fact]
    public void A_second_window_leaves_the_first_the_copy_that_it_is_making()
    {
        var file = _folder.File("shared/services.db");
        var half = _folder.File("shared/copies/half");
        using (new EmbeddedStore(file))
        {
            File.WriteAllText(half, "");
            new EmbeddedStore(file).Dispose();
            Assert.True(File.Exists(half));
        }

        new EmbeddedStore(file).Dispose();
        Assert.False(File.Exists(half)); // which only a kill can have left
    }

    [Fact]
    public void A_program_that_is_killed_before_it_changes_anything_has_lost_nothing()
    {
        var file = WriteNotes(wasKilled: false);
        using var game = new EmbeddedStore(file);
        Assert.Equal(AllNotes, CountNotes(game));
        using (new EmbeddedStore(file))
        {
            using var afterBoth = new EmbeddedStore(CopyOfKilled(file));
            Assert.Null(afterBoth.Mishap);
        }

        using var afterOne = new EmbeddedStore(CopyOfKilled(file));
        Assert.Null(afterOne.Mishap);
    }

    /// <summary>Half of the notes are written before a copy is made, and half after it.</summary>
    private string WriteNotes(bool wasKilled)
    {
        var clock = new FakeTimeProvider();
        var file = _folder.File($"a;b{wasKilled}/services.db"); // a semicolon means something to SQLite
        using var store = new EmbeddedStore(file, time: clock);
        AddNotes(store, 0, AllNotes / 2);
        clock.Advance(TimeSpan.FromMinutes(6));
        AddNotes(store, AllNotes / 2, AllNotes / 2);
        return wasKilled ? CopyOfKilled(file) : file;
    }

    /// <summary>What a kill would leave at this moment.</summary>
    private string CopyOfKilled(string file)
    {
        var killed = Directory.CreateDirectory(_folder.File($"killed{Guid.NewGuid():N}/copies")).Parent!.FullName;
        var folder = Path.GetDirectoryName(file)!;
        foreach (var part in Directory.GetFiles(folder, "*.db*", SearchOption.AllDirectories).Where(part => !part.EndsWith("-shm", StringComparison.Ordinal)))
            File.Copy(part, Path.Combine(killed, Path.GetRelativePath(folder, part)));
        return Path.Combine(killed, Path.GetFileName(file));
    }

    private static void AddNotes(EmbeddedStore store, int first, int count)
    {
        store.Require(Notes);
        store.Write(notes =>
        {
            for (var i = first; i < first + count; i++)
                notes.Execute("insert into notes values ($1, $2)", i, new string('x', 200));
            return 0;
        });
    }

    private static int CountNotes(EmbeddedStore store) =>
        (int)(long)store.Read(notes => notes.Find($"select count(*) from notes where text = '{new string('x', 200)}'"))!;
}
