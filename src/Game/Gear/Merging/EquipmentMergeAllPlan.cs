using Velmoor.Game.Gear.Records;

namespace Velmoor.Game.Gear.Merging;

/// <summary>What merging all spare pieces would eat and give. Making it changes nothing.</summary>
public sealed class EquipmentMergeAllPlan
{
    public required IReadOnlyList<Input> Inputs { get; init; }

    /// <summary>The highest tier first.</summary>
    public required IReadOnlyList<Result> Results { get; init; }

    /// <summary>How often three become one, on the way as well.</summary>
    public required int MergeCount { get; init; }

    /// <summary>The account that it was made for.</summary>
    public required string OwnerGuid { get; init; }

    public bool IsCommitted { get; internal set; }

    /// <summary>Made at the first try, so that another try stores the same keys and rolls.</summary>
    public IReadOnlyList<UniqueEquipmentSaveData>? PreparedResults { get; internal set; }

    public bool IsEmpty => MergeCount == 0;
    public int ResultCount => Results.Sum(result => result.Count);

    /// <param name="Snapshot">The record as JSON, to notice any change before the player confirms.</param>
    public readonly record struct Input(string Key, string Snapshot);

    public readonly record struct Result(int ID, int Tier, int Count);
}

/// <summary>The account no longer matches a plan. Nothing was stored.</summary>
public sealed class EquipmentMergeAllInventoryChangedException : InvalidOperationException;
