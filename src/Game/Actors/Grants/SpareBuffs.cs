using QV.Buffs;

namespace Velmoor.Game.Actors.Grants;

/// <summary>Removed buffs, kept for later grants: a singer's crowd gets dozens a second.</summary>
/// <remarks>So whoever keeps a buff beyond the present frame must let go of it when it is removed.</remarks>
internal static class SpareBuffs
{
    [field: ThreadStatic]
    private static Queue<(Buff Buff, int Frame)> Removed => field ??= [];

    public static void Keep(Buff buff) => Removed.Enqueue((buff, Time.Frame));

    /// <summary>None that was removed in this frame: loops that are under way may still hold it.</summary>
    public static Buff Take()
    {
        if (!Removed.TryPeek(out var oldest) || oldest.Frame >= Time.Frame)
            return new Buff();

        oldest.Buff.ForgetListeners();
        return Removed.Dequeue().Buff;
    }
}
