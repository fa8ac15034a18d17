namespace QV.CharacterActors;

/// <summary>A motion that runs by itself.</summary>
public interface ICharacterMotion
{
    /// <summary>It has neither arrived nor been killed.</summary>
    bool IsActive();

    bool IsPlaying();
    void Play();

    /// <summary>Holds it where it is, until it plays on.</summary>
    void Pause();

    /// <summary>Starts again from where it began.</summary>
    void Rewind();

    /// <summary>Ends it here. It then never completes.</summary>
    void Kill();
}
