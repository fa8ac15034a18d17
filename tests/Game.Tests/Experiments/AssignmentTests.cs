using Velmoor.Engine.Json;
using Velmoor.Game.Experiments;
using Velmoor.Game.Experiments.Records;

namespace Velmoor.Game.Tests.Experiments;

public class AssignmentTests
{
    private const string Halves = """[{ "Id": "a", "WeightBasisPoints": 5000, "IntValue": 1 }, { "Id": "b", "WeightBasisPoints": 5000 }]""";

    [Theory]
    [InlineData("", 6261)]
    [InlineData("abc", 331)]
    [InlineData("gps_shiny_v1:1::abc:traffic", 9215)]
    [InlineData("gps_shiny_v1:1::abc:variant", 4435)]
    public void Buckets_are_the_same_on_every_device(string key, int bucket) => Assert.Equal(bucket, ExperimentAssignmentResolver.GetBucket(key));

    [Fact]
    public void Players_split_as_traffic_and_weights_say()
    {
        var definition = Define("""{ "TrafficAllocationBasisPoints": 5000, "Variants": [{ "Id": "a", "WeightBasisPoints": 8000 }, { "Id": "b", "WeightBasisPoints": 2000 }] }""");
        var counts = Enumerable.Range(0, 100_000)
            .CountBy(player => ExperimentAssignmentResolver.Resolve(definition, $"player{player}", 100, 0).VariantId).ToDictionary();
        Assert.InRange(counts[""], 49_000, 51_000);
        Assert.InRange(counts["a"], 39_000, 41_000);
        Assert.InRange(counts["b"], 9_000, 11_000);
    }

    [Theory]
    [InlineData("""{ "Status": "Running", "StartAtUnix": 100, "TrafficAllocationBasisPoints": 9216 }""", "")]
    [InlineData("""{ "TrafficAllocationBasisPoints": 9215 }""", "outside_traffic_allocation")]
    [InlineData("""{ "TrafficAllocationBasisPoints": 10001 }""", "traffic_allocation_invalid")]
    [InlineData("""{ "Revision": 0 }""", "revision_invalid")]
    [InlineData("""{ "Status": "paused" }""", "experiment_not_running")]
    [InlineData("""{ "StartAtUnix": 101 }""", "experiment_not_started")]
    [InlineData("""{ "EndAtUnix": 100 }""", "experiment_ended")]
    [InlineData("""{ "StartAtUnix": 50, "EndAtUnix": 50 }""", "experiment_time_range_invalid")]
    [InlineData("""{ "Variants": [{ "Id": "a", "WeightBasisPoints": 10000 }] }""", "variants_missing")]
    [InlineData("""{ "Variants": [{ "Id": "a", "WeightBasisPoints": 10000 }, { "Id": "b" }] }""", "variant_invalid")]
    [InlineData("""{ "Variants": [{ "Id": "a", "WeightBasisPoints": 1 }, { "Id": "A", "WeightBasisPoints": 9999 }] }""", "variant_id_duplicate")]
    [InlineData("""{ "Variants": [{ "Id": "a", "WeightBasisPoints": 1 }, { "Id": "b", "WeightBasisPoints": 2 }] }""", "variant_weights_must_total_10000")]
    public void Who_gets_no_variant_gets_the_fallback_and_the_reason(string changes, string reason)
    {
        var assignment = ExperimentAssignmentResolver.Resolve(Define(changes), "abc", nowUnix: 100, fallbackIntValue: 7);
        Assert.Equal((reason, reason.Length == 0 ? 1 : 7), (assignment.Reason, assignment.IntValue));
    }

    [Fact]
    public void Days_and_money_are_counted_at_their_edges()
    {
        const long midnight = 20_000 * ExperimentTrackingUtility.SecondsPerDay;
        Assert.Equal(1, ExperimentTrackingUtility.GetUtcCohortDay(midnight - 1, midnight + 1));
        Assert.Equal(0, ExperimentTrackingUtility.GetElapsedDay(midnight - 1, midnight + 1));
        Assert.Equal([1, 990_000, 0, long.MaxValue], new[] { 0.0000005m, 0.99m, -1m, decimal.MaxValue }.Select(ExperimentTrackingUtility.ToRevenueMicros));
    }

    private static ExperimentDefinition Define(string changes)
    {
        var definition = JsonFormat.Rows.Read<ExperimentDefinition>(
            $$"""{ "ExperimentId": "gps_shiny_v1", "Revision": 1, "Status": "running", "Variants": {{Halves}} }""")!;
        JsonFormat.Rows.Overwrite(definition, changes);
        return definition;
    }
}
