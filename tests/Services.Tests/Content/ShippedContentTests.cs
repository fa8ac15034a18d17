/*
 * Checks how packs are downloaded and how content is loaded, on a game thread whose time the tests
 * move forward. Find knows a single address, and Faults supplies the missing sizes, the errors and
 * the delays.
 */
using Velmoor.Services.Content;

namespace Velmoor.Services.Tests.Content;

public sealed class ShippedContentTests : IDisposable
{
    private readonly GameThread _game = new();
    private readonly ShippedContent _content;

    public ShippedContentTests() =>
        _content = new ShippedContent(_game.Clock) { Find = address => address == "Area0" ? "the meadow" : null };

    public void Dispose() => _game.Dispose();

    [Fact]
    public void A_missing_pack_arrives_bit_by_bit_and_stays()
    {
        Assert.Equal(0, SizeOf("region_long_wood"));
        _content.Faults.MissingPacks["region_long_wood"] = 40_000_000;
        Assert.Equal(40_000_000, SizeOf("region_long_wood"));

        _content.Faults.DownloadError = "insufficient storage";
        var failing = _content.Download("region_long_wood");
        _game.Run(5);
        Assert.Equal((true, false, "insufficient storage"), (failing.IsDone, failing.Succeeded, failing.Error));
        _content.Faults.DownloadError = null;

        // Released before any time has passed, the download is given up: five seconds later the
        // pack is still missing in full.
        _content.Download("region_long_wood").Release();
        _game.Run(5);
        Assert.Equal(40_000_000, SizeOf("region_long_wood"));

        var download = _content.Download("region_long_wood");
        _game.Run(1);
        // A quarter arrives in the first second, 10,000,000 of 40,000,000 bytes, so three more
        // seconds complete it. Until then the size to download is still reported in full.
        Assert.Equal((false, 10_000_000, 40_000_000), (download.IsDone, download.DownloadedBytes, download.TotalBytes));
        Assert.Equal(40_000_000, SizeOf("region_long_wood"));
        _game.Run(3);
        Assert.True(download.Succeeded);
        download.Release();
        // Releasing a finished download keeps the pack, unlike the early release above.
        Assert.Equal(0, SizeOf("region_long_wood"));
    }

    [Fact]
    public void What_has_an_address_loads_unless_a_test_is_against_it()
    {
        var load = _content.Load("Area0");
        Assert.Equal((true, "the meadow"), (load.Succeeded, load.Result));
        load.Release();
        Assert.Equal((false, null), (load.IsValid, load.Result));
        Assert.Contains("Atlantis", _content.Load("Atlantis").Error);

        _content.Faults.LoadTakes = TimeSpan.FromSeconds(2);
        _content.Faults.LoadError = "The pack is damaged.";
        var slow = _content.Load("Area0");
        // The error is set from the beginning but stays hidden until the two seconds are over.
        Assert.Equal((false, null), (slow.IsDone, slow.Error));
        _game.Run(2);
        Assert.Equal((true, false, "The pack is damaged."), (slow.IsDone, slow.Succeeded, slow.Error));
    }

    private long SizeOf(string label) => _game.Await(_content.ReadDownloadSizeAsync(label));
}
