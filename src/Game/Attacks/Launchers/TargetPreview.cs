using Velmoor.Game.Actors;

namespace Velmoor.Game.Attacks.Launchers;

/// <summary>The shots of a launch, laid out ahead around a spot, so that they land exactly where their warnings are shown.</summary>
internal sealed class TargetPreview
{
    private readonly List<FirePointSetting> _points = [];
    private Vector3 _targetPosition;
    private int _shotsPerWave;

    public IReadOnlyList<FirePointSetting> Points => _points;

    public void AddWave(Vector3 targetPosition, List<FirePointSetting> wave)
    {
        _targetPosition = targetPosition;
        _shotsPerWave = wave.Count;
        _points.AddRange(wave);
    }

    public void MoveTo(Vector3 targetPosition)
    {
        for (var i = 0; i < _points.Count; i++)
            _points[i] = _points[i] with { SpawnPosition = _points[i].SpawnPosition + targetPosition - _targetPosition };
        _targetPosition = targetPosition;
    }

    public void Clear() => _points.Clear();

    /// <summary>Hands the waves over and forgets them; null when there are none.</summary>
    public FirePointSetting[][]? TakeWaves()
    {
        var waves = _points.Count > 0 ? _points.Chunk(_shotsPerWave).ToArray() : null;
        Clear();
        return waves;
    }
}
