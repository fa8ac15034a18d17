using System.Runtime.InteropServices;
using Velmoor.Engine.Areas;
using Velmoor.Game.Actors;

namespace Velmoor.Game.Attacks.Launchers;

/// <summary>The shots of a launch, laid out ahead around a spot, so that they land exactly where their warnings are shown.</summary>
internal sealed class TargetPreview
{
    private readonly List<FirePointSetting> _points = [];
    private Vector3 _targetPosition;

    public IReadOnlyList<FirePointSetting> Points => _points;
    public int WaveCount { get; private set; }

    /// <summary>Counts a wave, and gives the list that its shots are to be added to. All waves have the same length.</summary>
    public List<FirePointSetting> AddWave(Vector3 targetPosition)
    {
        _targetPosition = targetPosition;
        WaveCount++;
        return _points;
    }

    public ReadOnlySpan<FirePointSetting> GetWave(int wave)
    {
        var length = _points.Count / WaveCount;
        return CollectionsMarshal.AsSpan(_points).Slice(wave * length, length);
    }

    public void MoveTo(Vector3 targetPosition)
    {
        var (from, to) = (Slopes.Level(_targetPosition), Slopes.Level(targetPosition));
        for (var i = 0; i < _points.Count; i++)
            _points[i] = _points[i] with { SpawnPosition = Slopes.Raise(Slopes.Level(_points[i].SpawnPosition) + to - from) };
        _targetPosition = targetPosition;
    }

    public void Clear()
    {
        _points.Clear();
        WaveCount = 0;
    }

    /// <summary>Leaves the other one empty.</summary>
    public void TakeFrom(TargetPreview other)
    {
        _points.Clear();
        _points.AddRange(other._points);
        WaveCount = other.WaveCount;
        other.Clear();
    }
}
