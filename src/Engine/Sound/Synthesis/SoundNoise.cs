namespace Velmoor.Engine.Sound.Synthesis;

/// <summary>
/// Chance for sounds, apart from the game's dice: what a player hears must never change what happens.
/// The same seed gives the same sound.
/// </summary>
internal struct SoundNoise(uint seed)
{
    private uint _state = (seed + 1u) * 2654435761u | 1u;

    /// <summary>A number from -1 to 1.</summary>
    public float Next()
    {
        _state ^= _state << 13;
        _state ^= _state >> 17;
        _state ^= _state << 5;
        return (int)_state * (1f / 2147483648f);
    }
}
