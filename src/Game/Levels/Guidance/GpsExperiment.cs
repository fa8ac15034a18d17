using Velmoor.Game.Experiments;

namespace Velmoor.Game.Levels.Guidance;

/// <summary>Whether this player's arrow shines, and what is reported of it: that it was seen, then that it led somewhere. Once each.</summary>
internal sealed class GpsExperiment
{
    private ExperimentAssignment? _assignment;
    private bool _isExposureRequested;
    private bool _isArrivalRequested;

    public bool Shines { get; private set; }

    public async Task ResolveAsync()
    {
        var assignment = await ExperimentService.ResolveGpsShinyAssignmentAsync();
        _assignment = assignment.IsAssigned ? assignment : null;
        Shines = ExperimentService.ShouldEnableGpsShiny(_assignment);
    }

    public void ReportExposure()
    {
        if (_isExposureRequested || _assignment is null)
            return;

        _isExposureRequested = true;
        ExperimentService.RecordExposureAsync(_assignment).Forget();
    }

    public void ReportArrival()
    {
        if (_isArrivalRequested || !_isExposureRequested)
            return;

        _isArrivalRequested = true;
        ExperimentService.RecordGpsDestinationReachedAsync(_assignment!).Forget();
    }
}
