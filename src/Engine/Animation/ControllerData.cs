using System.Text.Json;

namespace Velmoor.Engine.Animation;

/// <summary>A controller as its designer writes it.</summary>
internal sealed record ControllerData
{
    /// <summary>The controller to begin with. States of the same name are replaced.</summary>
    public string? From { get; init; }

    /// <summary>The file in which clips are looked up that name none.</summary>
    public string? Clips { get; init; }

    /// <summary>The numbers that code may set, with the values they start with.</summary>
    public Dictionary<string, float> Parameters { get; init; } = [];

    /// <summary>From the bottom up. Each begins in its state "Default", which may be left out and then moves nothing.</summary>
    public Dictionary<string, LayerData> Layers { get; init; } = [];
}

internal sealed record LayerData
{
    /// <summary>The bones that this layer moves, with all that hangs on them. Left out: all.</summary>
    public string[]? Bones { get; init; }

    /// <summary>Bones that it leaves to the layers below, with all that hangs on them.</summary>
    public string[]? Without { get; init; }

    public float? Weight { get; init; }

    /// <summary>Each a <see cref="StateData"/>, or just the name of its clip.</summary>
    public Dictionary<string, JsonElement> States { get; init; } = [];
}

internal sealed record StateData
{
    public string? Clip { get; init; }

    /// <summary>Clips that are mixed by the parameters "x" and "y".</summary>
    public MoveData[] Moves { get; init; } = [];

    /// <summary>Replaces the length of the clip.</summary>
    public float? Seconds { get; init; }

    /// <summary>The parameter that makes it faster or slower. Left out: "AnimSpeed" where the controller has it.</summary>
    public string? Speed { get; init; }

    /// <summary>The state that follows by itself. Left out: "Default" after a clip that does not loop.</summary>
    public string? Then { get; init; }

    /// <summary>Nothing follows by itself; the last pose stays.</summary>
    public bool Stays { get; init; }

    /// <summary>How many seconds it blends into what follows.</summary>
    public float Fade { get; init; } = 0.15f;
}

internal sealed record MoveData(string Clip, float X = 0f, float Y = 0f);
