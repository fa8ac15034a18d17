namespace Velmoor.Services.Content;

/// <summary>On a desktop every pack lies in the game's own content folder, so nothing is missing, unless a test takes it away.</summary>
public sealed class ShippedContent(TimeProvider time) : IContentDelivery
{
    private readonly Dictionary<string, ContentDownload> _downloads = [];

    /// <summary>Finds what has an address; null when nothing has it.</summary>
    public Func<string, object?>? Find { get; set; }

    public ContentFaults Faults { get; } = new();

    public Task InitializeAsync() => Task.CompletedTask;

    public Task<long> ReadDownloadSizeAsync(string label) =>
        Faults.SizeError is { } error ? Task.FromException<long>(new IOException(error)) : Task.FromResult(MissingBytes(label));

    public ContentDownload Download(string label)
    {
        var bytes = MissingBytes(label);
        return _downloads[label] =
            new ContentDownload(bytes, time, TimeSpan.FromSeconds((double)bytes / Faults.BytesPerSecond), Faults.DownloadError);
    }

    public ContentLoad Load(string address)
    {
        var found = Find?.Invoke(address);
        var error = Faults.LoadError ?? (found is null ? $"Nothing has the address \"{address}\"." : null);
        return new ContentLoad(found, time, Faults.LoadTakes, error);
    }

    private long MissingBytes(string label)
    {
        if (_downloads.TryGetValue(label, out var download) && download.Succeeded)
        {
            _downloads.Remove(label);
            Faults.MissingPacks.Remove(label);
        }

        return Faults.MissingPacks.GetValueOrDefault(label);
    }
}
