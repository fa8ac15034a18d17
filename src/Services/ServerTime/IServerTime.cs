namespace Velmoor.Services.ServerTime;

/// <summary>A time that the player can't turn: days, weeks and cooldowns go by it.</summary>
public interface IServerTime
{
    /// <summary>Never fails: where nobody else can tell, the device's own clock does.</summary>
    /// <returns>Unix milliseconds.</returns>
    Task<long> GetServerTimestamp();
}
