using Velmoor.Game.Save;
using Velmoor.Game.Shop.Offers;

namespace Velmoor.Game.Heroes.Records;

/// <summary>How far a save has come into the experiment on the first mission.</summary>
public enum Mission1EnrollmentState
{
    Unresolved = 0,
    Prefetched = 1,

    /// <summary>The player has seen the variant, so it never changes again.</summary>
    ExposedLocked = 2,

    ExcludedControl = 3,
}

/// <summary>Keeps the experiments' assignments in the party record. Each change is saved and raises no event.</summary>
public static class PartyExperiments
{
    extension(PartySaveData party)
    {
        public void SetStarterHeroABTestAssignment(int heroID, string? abTestID, string? variantID, int revision, long assignedAtUnix)
        {
            party.StarterHeroABTestHeroID = heroID;
            party.StarterHeroABTestID = abTestID ?? "";
            party.StarterHeroABTestVariantID = variantID ?? "";
            party.StarterHeroABTestRevision = revision;
            party.StarterHeroABTestAssignedAtUnix = IsRealExperiment(abTestID, revision) ? assignedAtUnix : 0;
            SaveHandler.Set(party);
        }

        public void SetPopupBundleFrequencyABTestAssignment(string? abTestID, string? variantID, int profile, int revision, long assignedAtUnix)
        {
            party.PopupBundleFrequencyABTestProfile = PopupBundleFrequencyConfig.IsValidProfileValue(profile) ? profile : 0;
            party.PopupBundleFrequencyABTestID = abTestID ?? "";
            party.PopupBundleFrequencyABTestVariantID = variantID ?? "";
            party.PopupBundleFrequencyABTestRevision = revision;
            party.PopupBundleFrequencyABTestExposureRecorded = false;
            party.PopupBundleFrequencyABTestExposedAtUnix = 0;
            party.PopupBundleFrequencyABTestAssignedAtUnix = IsRealExperiment(abTestID, revision) ? assignedAtUnix : 0;
            SaveHandler.Set(party);
        }

        public void MarkPopupBundleFrequencyExposureRecorded(long exposedAtUnix)
        {
            if (party is { PopupBundleFrequencyABTestExposureRecorded: true, PopupBundleFrequencyABTestExposedAtUnix: >= 1 })
                return;
            party.PopupBundleFrequencyABTestExposureRecorded = true;
            party.PopupBundleFrequencyABTestExposedAtUnix = Math.Max(0, exposedAtUnix);
            SaveHandler.Set(party);
        }

        /// <summary>An assignment that is only confirmed keeps the time at which it was first made.</summary>
        public void SetMission1ABTestAssignment(
            string? abTestID, string? variantID, int assignedTargetValue, int revision, long assignedAtUnix, long validatedAtUnix)
        {
            var isConfirmation = party.Mission1ABTestID == abTestID && party.Mission1ABTestVariantID == variantID
                && party.Mission1ABTestRevision == revision && party.Mission1ABTestAssignedTargetValue == assignedTargetValue
                && party.Mission1ABTestAssignedAtUnix >= 1;
            party.Mission1ABTestID = abTestID ?? "";
            party.Mission1ABTestVariantID = variantID ?? "";
            party.Mission1ABTestRevision = revision;
            party.Mission1ABTestAssignedTargetValue = assignedTargetValue;
            if (!isConfirmation)
                party.Mission1ABTestAssignedAtUnix = Math.Max(0, assignedAtUnix);
            party.Mission1ABTestValidatedAtUnix = Math.Max(0, validatedAtUnix);
            SaveMission1(party, Mission1EnrollmentState.Prefetched, exposedAtUnix: 0);
        }

        public void ClearMission1ABTestPrefetch()
        {
            if (party.Mission1EnrollmentState is Mission1EnrollmentState.ExposedLocked or Mission1EnrollmentState.ExcludedControl)
                return;
            party.Mission1ABTestID = "";
            party.Mission1ABTestVariantID = "";
            party.Mission1ABTestRevision = 0;
            party.Mission1ABTestAssignedTargetValue = 0;
            party.Mission1ABTestAssignedAtUnix = 0;
            party.Mission1ABTestValidatedAtUnix = 0;
            SaveMission1(party, Mission1EnrollmentState.Unresolved, exposedAtUnix: 0);
        }

        public void LockMission1ABTestExposure(long exposedAtUnix)
        {
            if (party.Mission1EnrollmentState == Mission1EnrollmentState.Prefetched)
                SaveMission1(party, Mission1EnrollmentState.ExposedLocked, exposedAtUnix);
        }

        public void MarkMission1ABTestExposureRecorded(long exposedAtUnix)
        {
            if (party.Mission1EnrollmentState != Mission1EnrollmentState.ExposedLocked)
                return;
            party.Mission1ABTestExposureRecorded = true;
            if (party.Mission1ABTestExposedAtUnix < 1)
                party.Mission1ABTestExposedAtUnix = Math.Max(0, exposedAtUnix);
            SaveHandler.Set(party);
        }

        public void SetMission1EnrollmentState(Mission1EnrollmentState state)
        {
            if (state == Mission1EnrollmentState.ExcludedControl)
            {
                SaveMission1(party, state, exposedAtUnix: 0);
                return;
            }

            party.Mission1EnrollmentState = state;
            SaveHandler.Set(party);
        }
    }

    private static bool IsRealExperiment(string? abTestID, int revision) => !string.IsNullOrWhiteSpace(abTestID) && revision >= 1;

    /// <summary>Enters a state whose exposure is not recorded yet.</summary>
    private static void SaveMission1(PartySaveData party, Mission1EnrollmentState state, long exposedAtUnix)
    {
        party.Mission1EnrollmentState = state;
        party.Mission1ABTestExposedAtUnix = Math.Max(0, exposedAtUnix);
        party.Mission1ABTestExposureRecorded = false;
        SaveHandler.Set(party);
    }
}
