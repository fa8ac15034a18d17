using Velmoor.Engine.Json;
using Velmoor.Game.Data;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Gear.Rows;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Items;
using Velmoor.Game.Save;
using Velmoor.Services.Database;

namespace Velmoor.Game.Gear.Merging;

/// <summary>Merges all spare pieces, three into one, up to epic. The account takes all of it or nothing.</summary>
public static class EquipmentMergeAllService
{
    private const int TopTier = 3;
    private const int PiecesPerMerge = 3;
    private const float TimeoutSeconds = 8f;

    [field: ThreadStatic]
    public static bool IsProcessing { get; private set; }

    public static bool IsEligible(UniqueEquipmentSaveData? record, IReadOnlySet<string> equippedKeys) =>
        record is { KEY.Length: > 0, Tier: >= 0 and < TopTier, Level: 0, Favourited: false, IsWorn: false } && !equippedKeys.Contains(record.KEY);

    public static HashSet<string> GetEquippedKeys(IEnumerable<HeroSaveData> heroes) => [.. heroes.SelectMany(hero => hero.EquippedUniqueKeys)];

    public static EquipmentMergeAllPlan BuildCurrentPlan() => BuildPlan(
        SaveHandler.GetAll<UniqueEquipmentSaveData>(),
        GameDataManager.Instance.GetGameDataWithID<EquipmentData>,
        SaveHandler.GetAll<HeroSaveData>());

    public static EquipmentMergeAllPlan BuildPlan(
        IEnumerable<UniqueEquipmentSaveData> inventory, Func<int, EquipmentData?> resolveRow, IEnumerable<HeroSaveData> heroes)
    {
        var equippedKeys = GetEquippedKeys(heroes);
        var merged = inventory.Where(record => IsEligible(record, equippedKeys))
            .OrderBy(record => record.ID).ThenBy(record => record.Tier).ThenBy(record => record.KEY, StringComparer.Ordinal)
            .DistinctBy(record => record.KEY)
            .GroupBy(record => record.ID).Where(same => resolveRow(same.Key) is { Available: true })
            .SelectMany(MergeAll).ToList();
        return new EquipmentMergeAllPlan
        {
            Inputs = [.. merged.SelectMany(node => node.Inputs).Select(record => new EquipmentMergeAllPlan.Input(record.KEY, Snapshot(record)))],
            Results =
            [
                .. merged.CountBy(node => (node.Inputs[0].ID, node.Tier))
                    .Select(same => new EquipmentMergeAllPlan.Result(same.Key.ID, same.Key.Tier, same.Value))
                    .OrderByDescending(result => result.Tier).ThenBy(result => result.ID),
            ],
            MergeCount = merged.Sum(node => node.Merges),
            OwnerGuid = SaveHandler.UserGuid,
        };
    }

    /// <summary>Gives back the new pieces once they are stored or on their way. Every failure throws, and leaves the account as it was.</summary>
    public static async Task<IReadOnlyList<UniqueEquipmentSaveData>> CommitAsync(EquipmentMergeAllPlan plan)
    {
        if (plan.IsEmpty || plan.IsCommitted || IsProcessing)
            throw new InvalidOperationException("This merge cannot be confirmed again.");
        if (!SaveHandler.IsInitialized)
            throw new InvalidOperationException("Save storage is not ready.");

        IsProcessing = true;
        try
        {
            var isAnswered = await HasSavedBeforeAsync();
            var removals = FindUnchangedInputs(plan);
            plan.PreparedResults ??=
            [
                .. from result in plan.Results
                   from _ in Enumerable.Range(0, result.Count)
                   select ItemSystem.CreateUniqueEquipmentSave(result.ID, result.Tier, isNew: true),
            ];

            if (isAnswered)
                await ReplaceAsync(removals, plan.PreparedResults);
            else
                Apply(removals, plan.PreparedResults);
            plan.IsCommitted = true;
            removals.ForEach(piece => EquipmentPresets.Replace(piece, plan.PreparedResults.First(result => result.ID == piece.ID)));
            return plan.PreparedResults;
        }
        finally
        {
            IsProcessing = false;
        }
    }

    /// <returns>False while the database is away. Then the merge waits for it with all else that was played.</returns>
    private static async Task<bool> HasSavedBeforeAsync()
    {
        if (SaveWatch.IsStalled)
            return false;
        var flush = SaveHandler.FlushPendingWritesAsync();
        if (!await flush.EndsWithin(TimeoutSeconds))
            return false;
        if (await flush is { HasStoredAllThatFits: false })
            throw new InvalidOperationException("Pending saves could not be completed.");
        return true;
    }

    /// <summary>
    /// An update that gets no answer can't be taken back: it arrives when the line does. So the game goes on as if it had, and
    /// the player is neither locked in nor left with pieces that are about to vanish. Also where a full account had no room
    /// for the old pieces, the new ones wait in their place.
    /// </summary>
    private static async Task ReplaceAsync(List<UniqueEquipmentSaveData> removals, IReadOnlyList<UniqueEquipmentSaveData> results)
    {
        using var applied = new CancellationTokenSource();
        try
        {
            await SaveHandler.CommitReplacementAtomicallyAsync(results, removals, applied.Token).Within(TimeoutSeconds, "store the merge");
        }
        catch (Exception failure) when (failure is TimeoutException or DatabaseException { IsTooLarge: true })
        {
            applied.Cancel();
            Apply(removals, results);
        }
    }

    /// <summary>The pieces go and come within one frame, so they travel together, too.</summary>
    private static void Apply(List<UniqueEquipmentSaveData> removals, IReadOnlyList<UniqueEquipmentSaveData> results)
    {
        removals.ForEach(SaveHandler.Remove);
        foreach (var result in results)
            SaveHandler.Set(result);
    }

    /// <summary>What comes out of the pieces of one row. Those that are left over stay out of it.</summary>
    private static IEnumerable<Node> MergeAll(IEnumerable<UniqueEquipmentSaveData> records)
    {
        var queues = Enumerable.Range(0, TopTier + 1).Select(_ => new Queue<Node>()).ToArray();
        foreach (var record in records)
            queues[record.Tier].Enqueue(new Node(record.Tier, Merges: 0, [record]));
        for (var tier = 0; tier < TopTier; tier++)
        {
            for (var queue = queues[tier]; queue.Count >= PiecesPerMerge;)
            {
                var (a, b, c) = (queue.Dequeue(), queue.Dequeue(), queue.Dequeue());
                queues[tier + 1].Enqueue(new Node(tier + 1, 1 + a.Merges + b.Merges + c.Merges, [.. a.Inputs, .. b.Inputs, .. c.Inputs]));
            }
        }

        return queues.SelectMany(queue => queue).Where(node => node.Merges > 0);
    }

    private static List<UniqueEquipmentSaveData> FindUnchangedInputs(EquipmentMergeAllPlan plan)
    {
        if (plan.OwnerGuid != SaveHandler.UserGuid)
            throw new EquipmentMergeAllInventoryChangedException();

        var equippedKeys = GetEquippedKeys(SaveHandler.GetAll<HeroSaveData>());
        return [.. plan.Inputs.Select(Find)];

        UniqueEquipmentSaveData Find(EquipmentMergeAllPlan.Input input) =>
            SaveHandler.GetWithKey<UniqueEquipmentSaveData>(input.Key) is { Row.Available: true } record
            && IsEligible(record, equippedKeys) && Snapshot(record) == input.Snapshot
                ? record
                : throw new EquipmentMergeAllInventoryChangedException();
    }

    private static string Snapshot(UniqueEquipmentSaveData record) => JsonFormat.Records.Write(record);

    /// <summary>A piece as it is or as it will be, with the saved ones that it stands for.</summary>
    private sealed record Node(int Tier, int Merges, UniqueEquipmentSaveData[] Inputs);
}
