namespace Velmoor.Engine.Sound.Music;

/// <summary>A piece of music as its composer writes it: who plays, what happens in each section, and their order.</summary>
internal sealed record Piece
{
    public float BeatsPerMinute { get; init; } = 100f;

    internal float SecondsPerBeat => 60f / BeatsPerMinute;

    /// <summary>Beats in a bar.</summary>
    public int Beats { get; init; } = 4;

    /// <summary>0 is straight, 0.33 lets every second half-beat come late as in a shuffle.</summary>
    public float Swing { get; init; }

    /// <summary>How long the room rings, in seconds.</summary>
    public float RoomSeconds { get; init; } = 1.8f;

    public Dictionary<string, Player> Players { get; init; } = [];
    public Dictionary<string, Section> Sections { get; init; } = [];

    /// <summary>The names of the sections as they follow each other. After the last comes the first again.</summary>
    public string Form { get; init; } = "";
}

/// <summary>Somebody in the band.</summary>
internal sealed record Player
{
    /// <summary>From instruments.json.</summary>
    public string Instrument { get; init; } = "";

    /// <summary>The lowest note for chord tones.</summary>
    public string From { get; init; } = "C4";
    public float Level { get; init; } = 0.5f;

    /// <summary>-1 sits left, 1 right.</summary>
    public float Pan { get; init; }

    /// <summary>How far back in the room, from 0 to 1.</summary>
    public float Room { get; init; } = 0.25f;
}

/// <summary>Some bars that belong together. Who has no part, rests.</summary>
internal sealed record Section
{
    /// <summary>Another section, whose chords and parts hold where this one says nothing.</summary>
    public string Like { get; init; } = "";
    public string Chords { get; init; } = "";

    /// <summary>By player. An empty part silences one of the section that this is like.</summary>
    public Dictionary<string, string> Parts { get; init; } = [];
}
