/*
 * Checks that a failed write returns false and leaves no file, searching subfolders too so that
 * half-written helper files would be found.
 */
namespace Velmoor.Services.Tests;

public sealed class SafeTextTests : IDisposable
{
    private readonly TemporaryFolder _folder = new();

    public void Dispose() => _folder.Dispose();

    [Fact]
    public void What_found_no_room_leaves_nothing_behind()
    {
        Directory.CreateDirectory(_folder.File("text")); // as good as a full disk
        Assert.False(new SafeText(_folder.File("text"), _ => { }).TryWrite("play"));
        Assert.Empty(Directory.GetFiles(_folder.File(""), "*", SearchOption.AllDirectories));
    }
}
