namespace Velmoor.Engine.Animation;

/// <summary>
/// The way of one bone through the poses that name it: it comes to rest where it turns back and flows through
/// everything else, so nothing swings farther than its author wrote.
/// </summary>
internal sealed class ClipCurve
{
    private readonly SortedList<float, Vector3> _keys = [];

    public Vector3 this[float time]
    {
        set => _keys[time] = value;
    }

    public IEnumerable<KeyValuePair<float, Vector3>> Keys => _keys;

    public Vector3[] Sample(bool loops)
    {
        var keys = Keys.ToList();
        if (loops) // the curve goes on beyond both ends; a key at 1 is the one at 0
        {
            keys.RemoveAll(key => key.Key >= 1f && _keys.ContainsKey(0f));
            var (first, last) = (keys.Take(2).ToList(), keys.TakeLast(2).ToList());
            keys.InsertRange(0, last.Select(key => KeyValuePair.Create(key.Key - 1f, key.Value)));
            keys.AddRange(first.Select(key => KeyValuePair.Create(key.Key + 1f, key.Value)));
            if (_keys.Count == 1)
                keys = [keys[0]];
        }

        var slopes = new Vector3[keys.Count];
        for (var i = 1; i < keys.Count - 1; i++)
        {
            var (before, after) = (Steepness(keys[i - 1], keys[i]), Steepness(keys[i], keys[i + 1]));
            slopes[i] = new Vector3(Slope(before.X, after.X), Slope(before.Y, after.Y), Slope(before.Z, after.Z));
        }

        var samples = new Vector3[Clip.Samples + 1];
        for (var i = 0; i < samples.Length; i++)
            samples[i] = At((float)i / Clip.Samples, keys, slopes);
        return samples;
    }

    private static Vector3 At(float time, List<KeyValuePair<float, Vector3>> keys, Vector3[] slopes)
    {
        var next = keys.FindIndex(key => key.Key > time);
        if (next == 0)
            return keys[0].Value;
        if (next < 0)
            return keys[^1].Value;

        var (from, to) = (keys[next - 1], keys[next]);
        var length = to.Key - from.Key;
        var t = (time - from.Key) / length;
        var (t2, t3) = (t * t, t * t * t);
        return from.Value * (2f * t3 - 3f * t2 + 1f) + slopes[next - 1] * (length * (t3 - 2f * t2 + t))
            + to.Value * (3f * t2 - 2f * t3) + slopes[next] * (length * (t3 - t2));
    }

    private static Vector3 Steepness(KeyValuePair<float, Vector3> from, KeyValuePair<float, Vector3> to) =>
        (to.Value - from.Value) / (to.Key - from.Key);

    private static float Slope(float before, float after) => before * after <= 0f ? 0f : 2f * before * after / (before + after);
}
