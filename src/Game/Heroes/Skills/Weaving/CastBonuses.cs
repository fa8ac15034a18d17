namespace Velmoor.Game.Heroes.Skills.Weaving;

/// <summary>The damage factors of charged casts, by their chains. They are kept long enough for the latest of their hits.</summary>
internal sealed class CastBonuses
{
    private const float KeptSeconds = 300f;
    private const int MostKept = 1024;

    private readonly Dictionary<int, float> _factors = [];
    private readonly Queue<(int Chain, float Expiry)> _castOrder = new();

    public float Of(int chain) => _factors.GetValueOrDefault(chain, 1f);

    public void Store(int chain, float factor)
    {
        _factors[chain] = factor;
        _castOrder.Enqueue((chain, Time.Now + KeptSeconds));
    }

    public void ForgetOld()
    {
        while (_castOrder.TryPeek(out var oldest) && (Time.Now >= oldest.Expiry || _castOrder.Count > MostKept))
            _factors.Remove(_castOrder.Dequeue().Chain);
    }

    public void Clear()
    {
        _factors.Clear();
        _castOrder.Clear();
    }
}
