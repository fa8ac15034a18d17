/*
 * Reads experiment definitions and summaries, and stores exposures, outcomes, events and purchases
 * under paths built from their ids. The path decides what counts as the same record:
 * WriteOnceAsync commits only where nothing is stored yet, so repeating a call is harmless. Each
 * id passes through Key before it enters a path.
 */
using System.Runtime.CompilerServices;
using Velmoor.Engine.Json;
using Velmoor.Game.Experiments.Records;
using Velmoor.Services.Database;

namespace Velmoor.Game.Experiments;

/// <summary>The experiments' node of a database. It reads what operators publish, and writes each record at most once.</summary>
public sealed class FirebaseExperimentRepository(DatabaseReference root)
{
    private const string RegistryNode = "registry", SummariesNode = "summaries";

    private readonly DatabaseReference _experiments = root.Child("experiments");

    /// <summary>
    /// Public so that callers can turn down a metric before they build a record. "d1_returned"
    /// passes; "a/b", "a.b", blanks and null do not.
    /// </summary>
    public static bool IsValidFirebaseKey(string? value) => !string.IsNullOrWhiteSpace(value) && value.AsSpan().IndexOfAny(".#$[]/") < 0;

    public Task<ExperimentDefinition?> GetDefinitionAsync(string experimentId) => ReadAsync<ExperimentDefinition>(RegistryNode, experimentId);

    public Task<ExperimentSummary?> GetSummaryAsync(string experimentId) => ReadAsync<ExperimentSummary>(SummariesNode, experimentId);

    /// <summary>
    /// One entry that can't be read fails the whole list, whereas GetDefinitionAsync gives null for
    /// it.
    /// </summary>
    public async Task<List<ExperimentDefinition>> GetDefinitionsAsync() =>
        [.. (await ReadAllAsync<ExperimentDefinition>(RegistryNode, "registry")).Values];

    public Task<OrderedDictionary<string, ExperimentSummary>> GetSummariesAsync() => ReadAllAsync<ExperimentSummary>(SummariesNode, "summary");

    /// <summary>
    /// One per participant and experiment. In this and the other write methods a bad id throws at
    /// the call itself, before there is a task, so a caller has to invoke them inside its try.
    /// </summary>
    public Task RecordExposureOnceAsync(ExperimentExposure exposure) =>
        WriteOnceAsync($"exposures/{Key(exposure.ExperimentId)}/{Key(exposure.ParticipantId)}", exposure);

    /// <summary>
    /// The metric comes before the participant, so each player has one place per metric, and a
    /// second value for it is dropped.
    /// </summary>
    public Task RecordOutcomeOnceAsync(ExperimentOutcome outcome) =>
        WriteOnceAsync($"outcomes/{Key(outcome.ExperimentId)}/{Key(outcome.MetricId)}/{Key(outcome.ParticipantId)}", outcome);

    /// <summary>
    /// The event id is the last step, so events of the same metric and player lie side by side as
    /// long as their ids differ.
    /// </summary>
    public Task RecordEventOnceAsync(ExperimentEvent happened) => WriteOnceAsync(
        $"events/{Key(happened.ExperimentId)}/{Key(happened.MetricId)}/{Key(happened.ParticipantId)}/{Key(happened.EventId)}", happened);

    /// <summary>
    /// A transaction that is reported twice ends up at the same path and is stored once.
    /// </summary>
    public Task RecordPurchaseOnceAsync(ExperimentPurchase purchase) =>
        WriteOnceAsync($"purchases/{Key(purchase.ExperimentId)}/{Key(purchase.ParticipantId)}/{Key(purchase.TransactionKey)}", purchase);

    /// <summary>One step of a path. A slash in it would lead to somebody else's place.</summary>
    private static string Key(string value, [CallerArgumentExpression(nameof(value))] string name = "") =>
        IsValidFirebaseKey(value) ? value : throw new ArgumentException("Value is not a valid Firebase key.", name);

    private async Task<T?> ReadAsync<T>(string node, string experimentId) =>
        JsonFormat.Rows.Read<T>((await _experiments.Child($"{node}/{Key(experimentId)}").ReadAsync()).RawJson);

    private async Task<OrderedDictionary<string, T>> ReadAllAsync<T>(string node, string kind)
    {
        var all = new OrderedDictionary<string, T>();
        foreach (var child in (await _experiments.Child(node).ReadAsync()).Children)
        {
            // The result is keyed by the node's own key, not by the id inside the entry, and keeps
            // the order in which the children came.
            all[child.Key] = JsonFormat.Rows.Read<T>(child.RawJson)
                ?? throw new InvalidOperationException($"Experiment {kind} '{child.Key}' could not be deserialized.");
        }

        return all;
    }

    /// <summary>A record that is there already stays, and that is a success too.</summary>
    private Task WriteOnceAsync(string path, ExperimentRecord record) =>
        _experiments.Child(path).TransactAsync(stored => stored.Exists ? Transaction.Abort : Transaction.Commit(record));
}
