using System.Net;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Experiments;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Levels.Guidance;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Save;
using Velmoor.Game.Shop.Offers;
using Velmoor.Game.Startup;
using Velmoor.Game.Tests.Levels;
using Velmoor.Game.Tests.Startup;
using Velmoor.Services.Database;
using Velmoor.Services.Embedded;

namespace Velmoor.Game.Tests.Experiments;

public sealed class ExperimentsInPlayTests : IDisposable
{
    private const string Hero = ExperimentService.StarterHeroExperimentId, Popups = ExperimentService.PopupBundleFrequencyExperimentId;

    private readonly EmbeddedServer _server = new(TimeProvider.System);

    private static PartySaveData Party => PartySaveData.GetPartySaveData();

    public void Dispose() => _server.Dispose();

    [Fact]
    public void A_new_save_begins_with_its_variants_hero_and_each_record_is_written_once()
    {
        Publish(Hero, "aldren", value: 0);
        using var game = Starting.Playing(Devices.On(_server));
        Assert.Equal((0, "aldren"), (Party.LeaderHeroID, Party.StarterHeroABTestVariantID));

        Assert.True(game.Await(ExperimentService.RecordExposureAsync(ExperimentAssignment.Assigned(Hero, 1, "other", 2), exposedAtUnix: 5)));
        Assert.Equal(Party.StarterHeroABTestAssignedAtUnix, Read(game, $"exposures/{Hero}").Child("ExposedAtUnix").Value);

        var product = new PurchasedProduct("gems", 0.99m, " eur ") { Receipt = "r" };
        game.Await(ExperimentService.RecordStarterHeroPurchaseAsync(product));
        game.Await(ExperimentService.RecordStarterHeroPurchaseAsync(product));
        var purchase = Assert.Single(Read(game, $"purchases/{Hero}").Children);
        Assert.Equal(("EUR", 990_000L), (purchase.Child("CurrencyCode").Value, purchase.Child("RevenueMicros").Value));

        game.Step(ExperimentTrackingUtility.SecondsPerDay);
        game.Focus(true);
        game.Run(0.2f);
        Assert.Equal("aldren", Read(game, $"outcomes/{Hero}/d1_returned").Child("VariantId").Value);
    }

    [Fact]
    public void A_registry_that_is_missing_broken_or_slow_gives_the_usual_hero_within_three_seconds()
    {
        using var game = Starting.Playing(Devices.On(_server));
        AssertFallback("definition_missing");
        Publish(Hero, "ysolde", value: 1);
        AssertFallback("starter_hero_value_invalid");
        _server.Publish($"experiments/registry/{Hero}", """{ "Revision": "soon" }""");
        AssertFallback("registry_read_failed");
        Publish(Hero, "aldren", value: 0);
        HostedServices.Host.Faults.Delay = TimeSpan.FromSeconds(10);
        AssertFallback("registry_read_failed");
        HostedServices.Host.Faults.Delay = TimeSpan.Zero;
        game.Await(SaveHandler.FlushPendingWritesAsync());

        void AssertFallback(string reason)
        {
            var asking = ExperimentService.ResolveStarterHeroAssignmentAsync();
            game.RunUntil(() => asking.IsCompleted, withinSeconds: 3.2f);
            Assert.Equal(ExperimentAssignment.Fallback(2, reason), game.Await(asking));
        }
    }

    [Fact]
    public void The_profile_of_offers_acts_only_while_the_registry_says_the_same()
    {
        Publish(Popups, "reduced_frequency", value: 1);
        using var game = Starting.Playing(Devices.On(_server));
        Assert.Equal(1, AssignAndShowTwoOffers());
        Assert.True(Party.PopupBundleFrequencyABTestExposureRecorded);
        HostedServices.Host.Faults.Refusal = HttpStatusCode.BadRequest;
        Record(PopupBundleFrequencyConfig.MetricBlocked, "QueueHeld");
        HostedServices.Host.Faults.Refusal = null;
        Record(PopupBundleFrequencyConfig.MetricBlocked, "QueueHeld"); // tries again

        Publish(Popups, "reduced_frequency", value: 1, revision: 2);
        Assert.Equal((0, 1), (AssignAndShowTwoOffers(), Party.PopupBundleFrequencyABTestRevision));
        Assert.Equal(1, ExperimentService.GetPopupBundleFrequencyProfile(Party));
        Assert.Equal(2, Read(game, $"events/{Popups}/{PopupBundleFrequencyConfig.MetricShown}").ChildCount);
        var blocked = Read(game, $"events/{Popups}/{PopupBundleFrequencyConfig.MetricBlocked}").Children;
        Assert.Equal(["0", "1", "Busy", "QueueHeld"], blocked.Select(happened => happened.Child("Detail").Value).Order()); // thousands would fill the database

        int AssignAndShowTwoOffers()
        {
            var profile = game.Await(ExperimentService.EnsurePopupBundleFrequencyAssignmentAsync()).IntValue;
            for (var i = 0; i < 2; i++)
            {
                Record(PopupBundleFrequencyConfig.MetricShown, detail: null);
                Record(PopupBundleFrequencyConfig.MetricBlocked, "Busy");
                Record(PopupBundleFrequencyConfig.MetricBlocked, $"{i}");
            }

            return profile;
        }

        void Record(string metric, string? detail) => game.Await(ExperimentService.RecordPopupBundleFrequencyEventAsync(metric, detail));
    }

    [Theory]
    [InlineData("treatment_6", 60, 6)]
    [InlineData("treatment_6", 61, 8)]
    [InlineData("treatment_6", -1, 8)] // the device's clock was turned back
    [InlineData("control_8", 0, 8)] // which may not ask for 6
    public void The_first_mission_takes_its_target_from_a_fresh_assignment_only(string variant, int secondsLater, int target)
    {
        Publish(ExperimentService.Mission1TargetExperimentId, variant, value: 6);
        using var game = Starting.Playing(Devices.On(_server));
        game.Await(ExperimentService.PrepareMission1EnrollmentAsync());
        Party.Mission1ABTestValidatedAtUnix = new DateTimeOffset(Time.UtcNow).ToUnixTimeSeconds() - secondsLater;
        MainMissionSaveData.GetSave()!.MissionComplete();
        game.Await(ExperimentService.PrepareMission1EnrollmentAsync());
        game.Run(0.2f);

        var isInside = target == 6;
        Assert.Equal(target, MainMissionSaveData.GetSave()!.GetEffectiveTargetValue());
        Assert.Equal(isInside ? Mission1EnrollmentState.ExposedLocked : Mission1EnrollmentState.ExcludedControl, Party.Mission1EnrollmentState);
        Assert.Equal(isInside, Read(game, $"exposures/{ExperimentService.Mission1TargetExperimentId}").Exists);
    }

    [Fact]
    public void The_arrow_has_led_somewhere_only_at_the_missions_own_place()
    {
        Publish(ExperimentService.GpsShinyExperimentId, "treatment_shiny", value: 1);
        using var game = MissionScene.Play(6, Devices.On(_server));
        game.GoTo("Area0");
        game.Run(1f);
        StandNearGoal();
        Assert.False(HasArrived());

        game.GoTo("MillHill");
        game.Run(1f);
        StandNearGoal();
        Assert.True(HasArrived());

        void StandNearGoal() => game.StandAt(GpsManager.Instance!.GuidancePoint!.Position - Vector3.UnitZ * 8f, seconds: 0.5f);
        bool HasArrived() => Read(game, $"outcomes/{ExperimentService.GpsShinyExperimentId}/gps_destination_reached").Exists;
    }

    private static DatabaseSnapshot Read(GameHost game, string node) =>
        game.Await(HostedServices.Database.Root().Child($"experiments/{node}/{SaveHandler.UserGuid}").ReadAsync());

    /// <summary>A definition that gives this variant to all accounts but one in ten thousand.</summary>
    private void Publish(string id, string variant, int value, int revision = 1) => _server.Publish($"experiments/registry/{id}", $$"""
        { "ExperimentId": "{{id}}", "Revision": {{revision}}, "Status": "running", "Variants": [
          { "Id": "{{variant}}", "WeightBasisPoints": 9999, "IntValue": {{value}} }, { "Id": "rare", "WeightBasisPoints": 1, "IntValue": {{value}} }] }
        """);
}
