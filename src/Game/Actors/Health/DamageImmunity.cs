namespace Velmoor.Game.Actors.Health;

/// <summary>Keeps an actor from harm for a time, or for as long as something shields it.</summary>
internal sealed class DamageImmunity
{
    private readonly HashSet<EngineObject> _sources = [];
    private float _damageImmuneUntil;

    public bool IsActive
    {
        get
        {
            if (_sources.Count > 0)
                _sources.RemoveWhere(static source => !source.Exists()); // it could never take its shield back
            return Time.Now < _damageImmuneUntil || _sources.Count > 0;
        }
    }

    /// <summary>Never shortens a running immunity.</summary>
    public void Extend(float seconds)
    {
        if (seconds > 0f)
            _damageImmuneUntil = MathF.Max(_damageImmuneUntil, Time.Now + seconds);
    }

    public void SetSource(EngineObject? source, bool isImmune)
    {
        if (source is null)
            return;
        if (isImmune)
            _sources.Add(source);
        else
            _sources.Remove(source);
    }

    public void ClearSources() => _sources.Clear();

    public void Clear()
    {
        _damageImmuneUntil = 0f;
        _sources.Clear();
    }
}
