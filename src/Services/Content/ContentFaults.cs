namespace Velmoor.Services.Content;

/// <summary>What a test can do to the content. An error text decides what the player is told, such as "not enough storage".</summary>
public sealed class ContentFaults
{
    /// <summary>Packs that are not on this device, with their sizes in bytes. A download brings them back.</summary>
    public Dictionary<string, long> MissingPacks { get; } = [];

    public long BytesPerSecond { get; set; } = 10_000_000;
    public string? SizeError { get; set; }
    public string? DownloadError { get; set; }
    public TimeSpan LoadTakes { get; set; }
    public string? LoadError { get; set; }
}
