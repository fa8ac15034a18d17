namespace Velmoor.Services.Embedded;

/// <summary>Tells once that something has begun to fail, and once that it works again.</summary>
internal sealed class DiskTrouble(Action<string>? report, string begins, string ends)
{
    private bool _isThere;

    public void Note(Exception disk)
    {
        if (!_isThere)
            report?.Invoke($"{begins} {disk.Message}");
        _isThere = true;
    }

    public void End()
    {
        if (_isThere)
            report?.Invoke(ends);
        _isThere = false;
    }
}
