using Velmoor.Engine.Scenes;

namespace Velmoor.Engine.Timing;

/// <summary>
/// How fast game time runs. Nobody writes it: whoever wants it slower holds it there, and the smallest held scale
/// counts, so a pause outlasts every hit stop.
/// </summary>
public static class TimeScale
{
    [ThreadStatic] private static Dictionary<object, float>? _held;

    /// <summary>The scale in force, 1 when nobody holds one.</summary>
    public static float Current
    {
        get
        {
            if (_held is null || _held.Count == 0)
                return 1f;

            var smallest = float.MaxValue;
            foreach (var (owner, scale) in _held)
            {
                if (!owner.Exists())
                    _held.Remove(owner); // a destroyed owner holds nothing
                else
                    smallest = MathF.Min(smallest, scale);
            }

            return _held.Count == 0 ? 1f : smallest;
        }
    }

    /// <summary>Holds a scale for an owner, in place of the one it held before.</summary>
    public static void Hold(object owner, float scale)
    {
        ArgumentOutOfRangeException.ThrowIfNegative(scale);
        (_held ??= new Dictionary<object, float>(ReferenceEqualityComparer.Instance))[owner] = scale;
    }

    public static void Release(object owner) => _held?.Remove(owner);
}
