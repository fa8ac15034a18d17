namespace Velmoor.Tests;

/// <summary>What disks, tools and players do to a file.</summary>
public enum Damage
{
    Removed,
    Emptied,

    /// <summary>Ends at a place.</summary>
    Cut,

    /// <summary>Has other bytes at a place.</summary>
    Junk,
}

internal static class DamagedFile
{
    public static void Harm(string path, Damage damage, int at = 0, int length = 0)
    {
        if (damage == Damage.Removed)
        {
            File.Delete(path);
            return;
        }

        var content = File.ReadAllBytes(path);
        if (damage == Damage.Junk)
        {
            for (var i = at; i < at + length; i++)
                content[i] ^= 0xA5;
        }

        File.WriteAllBytes(path, damage == Damage.Junk ? content : content[..at]);
    }
}
