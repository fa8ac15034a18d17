namespace Velmoor.Game.Save.Cloud;

/// <summary>The account's records of one kind. Features share them: whoever asks gets the same object.</summary>
internal interface IFirebaseSaveDataHandler
{
    string TypeName { get; }

    /// <inheritdoc cref="SavedInAttribute.IsFromOthers"/>
    bool IsFromOthers { get; }

    /// <summary>Why the records could not be read at the start.</summary>
    Exception? InitialLoadException { get; }

    /// <summary>Why the latest reload failed.</summary>
    Exception? ReloadException { get; }

    /// <summary>For a failure that only the caller sees, such as a timeout. A late answer is taken all the same.</summary>
    void SetInitialLoadException(Exception failure);

    /// <summary>Never fails: see <see cref="InitialLoadException"/>.</summary>
    Task LoadData();

    /// <summary>Reads all records again; those that features hold stay the same objects. Never fails: see <see cref="ReloadException"/>.</summary>
    Task ReloadData();

    ISaveDataInstance? GetWithKey(string key);

    IReadOnlyCollection<ISaveDataInstance> GetAll();

    void Set(ISaveDataInstance record);

    /// <summary>Keeps the record once the database has it.</summary>
    Task AsyncSet(ISaveDataInstance record);

    /// <summary>Stores one field of a record that holds its new value already.</summary>
    Task AsyncSaveDirectlyToField(ISaveDataInstance record, object? value, string fieldPath);

    /// <summary>Takes the very object out of memory. What is stored under its key goes in any case.</summary>
    void Remove(ISaveDataInstance record);

    void RemoveAll();
}

/// <summary>A handler that takes over what a <see cref="SaveCommit"/> has stored, without storing it again.</summary>
internal interface ICommittedSaveDataCache : IFirebaseSaveDataHandler
{
    /// <summary>Tells a waiting commit that records were written meanwhile, even with the values that they had.</summary>
    int TimesSet { get; }

    /// <param name="fieldJson">The only fields to take over; null takes all.</param>
    void AcceptCommittedData(ISaveDataInstance committed, string? fieldJson = null);
}

/// <summary>The same for commits that also remove records.</summary>
internal interface ICommittedSaveReplacementCache : ICommittedSaveDataCache
{
    void AcceptCommittedRemoval(ISaveDataInstance removed);
}
