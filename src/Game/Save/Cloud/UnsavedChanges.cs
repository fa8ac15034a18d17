using Velmoor.Engine.Json;

namespace Velmoor.Game.Save.Cloud;

/// <summary>
/// Finds records that somebody changed and never handed back, at the end of each test's game: the player would lose the change.
/// </summary>
internal sealed class UnsavedChanges : IDisposable
{
    private readonly Dictionary<ISaveDataInstance, string> _handedBack = new(ReferenceEqualityComparer.Instance);

    /// <summary>Null where errors end no game, for players need no such check.</summary>
    public static UnsavedChanges? Watch() => GameHost.Current.Options.FailsOnErrors ? GameHost.Current.Own(new UnsavedChanges()) : null;

    public void Note(ISaveDataInstance record) => _handedBack[record] = JsonFormat.Records.Write(record);

    public void Forget(ISaveDataInstance record) => _handedBack.Remove(record);

    public void Dispose()
    {
        foreach (var (record, stored) in _handedBack)
        {
            if (JsonFormat.Records.Write(record) is var now && now != stored)
                Log.Error($"{record.GetType().Name} \"{record.KEY}\" was changed and not handed back to SaveHandler.Set: {stored} became {now}");
        }
    }
}
