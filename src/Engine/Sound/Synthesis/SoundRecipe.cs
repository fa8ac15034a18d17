namespace Velmoor.Engine.Sound.Synthesis;

/// <summary>How one sound is made.</summary>
internal sealed record SoundRecipe
{
    public Layer[] Layers { get; init; } = [];

    /// <summary>Decibels above the loudness of its group, or below.</summary>
    public float Louder { get; init; }

    /// <summary>How much of the room answers, from 0 to 1, and for how long.</summary>
    public float Room { get; init; }
    public float RoomSeconds { get; init; } = 1f;

    /// <summary>More than 0 makes it a loop of this length without a seam.</summary>
    public float LoopSeconds { get; init; }
}

/// <summary>Sounds that belong together: one file, equally loud, heard equally far.</summary>
internal sealed record RecipeGroup
{
    /// <summary>How loud each of them gets, whatever its layers say: -20 stands out, -30 stays behind.</summary>
    public float Loudness { get; init; } = -24f;

    /// <summary>How far away, in metres, a sound with a place is just gone; 0 is heard everywhere.</summary>
    public float Reach { get; init; } = 24f;

    /// <summary>How often one of them may sound at the same time. One more ends the oldest.</summary>
    public int AtOnce { get; init; } = 4;

    /// <summary>An equal sound that begins within this time of another joins it: one is heard, and fuller.</summary>
    public float JoinSeconds { get; init; } = 0.03f;

    /// <summary>Music steps back while one of them sounds. For fanfares, which are in a key of their own.</summary>
    public bool HushesMusic { get; init; }

    /// <summary>How many different renderings take turns, so that repeats don't tire.</summary>
    public int Takes { get; init; } = 1;

    /// <summary>How far takes differ in pitch and colour, in half-tones.</summary>
    public float Vary { get; init; }

    public Dictionary<string, SoundRecipe> Sounds { get; init; } = [];
}
