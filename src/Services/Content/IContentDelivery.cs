namespace Velmoor.Services.Content;

/// <summary>
/// Brings the regions of the world to this device, one labelled pack each, and loads what lies in them. Operations are
/// asked once a frame how far they are.
/// </summary>
public interface IContentDelivery
{
    /// <summary>Reads the list of what there is. Comes before all else.</summary>
    Task InitializeAsync();

    /// <returns>The bytes still to fetch before the pack is complete here; 0 when it is.</returns>
    Task<long> ReadDownloadSizeAsync(string label);

    ContentDownload Download(string label);

    ContentLoad Load(string address);
}
