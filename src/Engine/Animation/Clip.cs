namespace Velmoor.Engine.Animation;

/// <summary>
/// A movement over its length, 0 to 1: how far bones turn, shift and stretch away from their rest. It names bones, so
/// every body that has them can play it. Shared by all games.
/// </summary>
internal sealed class Clip
{
    /// <summary>Curves are worked out at so many points when a clip is read; in between it takes the straight way.</summary>
    public const int Samples = 48;

    public required float Seconds { get; init; }
    public required bool Loops { get; init; }
    public required ClipTrack[] Tracks { get; init; }
    public required ClipCall[] Calls { get; init; }

    /// <summary>Adds this movement to poses that several clips share by weight.</summary>
    public void AddTo(Span<BonePose> poses, ReadOnlySpan<int> bones, float time, float weight)
    {
        time = Loops ? time - MathF.Floor(time) : Math.Clamp(time, 0f, 1f);
        var place = time * Samples;
        var sample = Math.Min((int)place, Samples - 1);
        var rest = place - sample;
        for (var i = 0; i < Tracks.Length; i++)
        {
            if (bones[i] < 0)
                continue;

            var track = Tracks[i];
            ref var pose = ref poses[bones[i]];
            if (track.Turns is { } turns)
            {
                var turn = Quaternion.Lerp(turns[sample], turns[sample + 1], rest);
                pose.Turn += (turn - Quaternion.Identity) * weight; // the rest of the weight stays with the rest pose
            }

            if (track.Shifts is { } shifts)
                pose.Shift += Vector3.Lerp(shifts[sample], shifts[sample + 1], rest) * weight;
            if (track.Scales is { } scales)
                pose.Scale += (Vector3.Lerp(scales[sample], scales[sample + 1], rest) - Vector3.One) * weight;
        }
    }
}

/// <summary>The movement of one bone. What a clip leaves alone is null.</summary>
internal sealed record ClipTrack(string Bone, Quaternion[]? Turns, Vector3[]? Shifts, Vector3[]? Scales);

/// <summary>A method that is called by name when the clip gets there.</summary>
internal sealed record ClipCall(float At, string Method);
