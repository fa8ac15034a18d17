/*
 * Turns the JSON of clip files into Clip objects and keeps them by file. Get takes a name apart,
 * has the file read if it isn't kept yet, and looks the clip up. Build follows the chain of clips
 * that a clip begins with, writes their poses into curves from the farthest one to the clip
 * itself, and samples these into tracks. A curve's name is a bone plus "", ".shift" or ".scale";
 * the helpers at the end split and mirror by that pattern.
 */
using System.Collections.Concurrent;
using System.Text.Json;
using Velmoor.Engine.Assets;

namespace Velmoor.Engine.Animation;

/// <summary>All clips by file and name, such as "Person/Run", read when first needed.</summary>
internal static class ClipBook
{
    private const string Right = "Right";
    private const string Left = "Left";

    [SharedByAllGames] private static readonly ConcurrentDictionary<string, Dictionary<string, Clip>> Files = new();

    public static Clip Get(string name)
    {
        // "Person/Run" gives file "Person" and clip "Run". Without a slash the file is "" and
        // slash + 1 is 0, so the whole name is the clip.
        var slash = name.IndexOf('/');
        var file = slash < 0 ? "" : name[..slash];
        return Files.GetOrAdd(file, Read).GetValueOrDefault(name[(slash + 1)..])
            ?? throw new InvalidDataException($"clips/{file}.json has no clip \"{name[(slash + 1)..]}\"");
    }

    [ContentCheck]
    private static IEnumerable<string> FindMistakes() =>
        ContentCheck.TryEach(Content.NamesIn("clips", ".json"), CheckCalls);

    private static void CheckCalls(string file)
    {
        // Reads past the kept files and builds every clip, so mistakes in the poses come up here
        // too.
        var methods = Read(file).Values.SelectMany(clip => clip.Calls).Select(call => call.Method).Distinct();
        if (methods.FirstOrDefault(method => !MethodsByName.Exists(method)) is { } missing)
            throw new InvalidDataException($"clips/{file}.json, calls: found \"{missing}\", expected a method of a component");
    }

    private static Dictionary<string, Clip> Read(string file)
    {
        var path = $"clips/{file}.json";
        var text = Content.Text(path) ?? throw new InvalidDataException($"There is no {path}");
        try
        {
            return Read(text, file);
        }
        catch (JsonException mistake)
        {
            throw DesignFile.Mistake(path, mistake);
        }
    }

    public static Dictionary<string, Clip> Read(string text, string file)
    {
        var written = DesignFile.Parse<Dictionary<string, ClipData>>(text);
        return written.ToDictionary(entry => entry.Key, entry => Build($"{file}/{entry.Key}", entry.Value, written));
    }

    private static Clip Build(string name, ClipData data, Dictionary<string, ClipData> others)
    {
        var line = new List<ClipData> { data }; // what it begins with comes last
        while (line[^1].From is { } from)
        {
            line.Add(others.GetValueOrDefault(from) ?? throw new JsonException($"{name} begins with \"{from}\", which is not in this file"));
            // A chain without a repeat can't be longer than the file has clips. With two clips
            // that begin with each other, the third entry exceeds 2 and throws.
            if (line.Count > others.Count)
                throw new JsonException($"{name} begins with itself");
        }

        var loops = First(line, step => step.Loops) ?? false;
        var alternates = First(line, step => step.Alternates) ?? false;
        var curves = new SortedDictionary<string, ClipCurve>(StringComparer.Ordinal);
        // From the farthest base to the clip itself, so a later key replaces an earlier one at the
        // same time and the other keys stay. Mirroring flips all that is gathered so far, but not
        // what later steps write.
        for (var i = line.Count - 1; i >= 0; i--)
        {
            foreach (var (time, pose) in line[i].Poses)
                Write(pose, time, alternates, curves);
            if (line[i].Mirrored)
                curves = Mirrored(curves);
        }

        return new Clip
        {
            Seconds = First(line, step => step.Seconds) ?? throw new JsonException($"{name} does not say how many \"seconds\" it lasts"),
            Loops = loops,
            Calls = line.SelectMany(step => step.Calls).Select(call => new ClipCall(call.Key, call.Value)).OrderBy(call => call.At).ToArray(),
            Tracks = curves.Keys.Select(Bone).Distinct().Select(bone => Track(bone, curves, loops)).ToArray(),
        };
    }

    /// <summary>
    /// The clip's own value comes first, then the nearest base's. A written false counts as found
    /// and hides a base's true.
    /// </summary>
    private static T? First<T>(List<ClipData> line, Func<ClipData, T?> value) where T : struct =>
        line.Select(value).FirstOrDefault(found => found is not null);

    /// <summary>A name without a side may be a single bone or a pair; the body that plays it decides.</summary>
    private static void Write(Dictionary<string, PoseValue> pose, float time, bool alternates, SortedDictionary<string, ClipCurve> curves)
    {
        // False sorts before true: names without a side are written first, and a sided name then
        // replaces the key at its time.
        foreach (var (name, written) in pose.OrderBy(entry => HasSide(entry.Key))) // sides may differ from what is said of both
        {
            var bone = Bone(name);
            var channel = name[bone.Length..];
            var value = channel switch
            {
                "" => written.Turn,
                ".shift" => written.Shift,
                ".scale" => written.Scale,
                _ => throw new JsonException($"\"{name}\": a bone has a turn, a .shift and a .scale"),
            };
            Curve(name)[time] = value;
            if (HasSide(name))
                continue;
            Curve(bone + Right + channel)[time] = value;
            // The left side gets the mirrored value, when alternating half a play later: a key at
            // 0.75 lands at 1.25 % 1 = 0.25.
            Curve(bone + Left + channel)[alternates ? (time + 0.5f) % 1f : time] = Mirrored(channel, value);
        }

        ClipCurve Curve(string name) => curves.TryGetValue(name, out var curve) ? curve : curves[name] = new ClipCurve();
    }

    private static SortedDictionary<string, ClipCurve> Mirrored(SortedDictionary<string, ClipCurve> curves)
    {
        var mirrored = new SortedDictionary<string, ClipCurve>(StringComparer.Ordinal);
        foreach (var (name, curve) in curves)
        {
            var bone = Bone(name);
            var channel = name[bone.Length..];
            // Right and left trade curves; a bone without a side keeps its name, but its values
            // are still mirrored.
            var other = bone.EndsWith(Right, StringComparison.Ordinal) ? bone[..^Right.Length] + Left
                : bone.EndsWith(Left, StringComparison.Ordinal) ? bone[..^Left.Length] + Right : bone;
            var copy = mirrored[other + channel] = new ClipCurve();
            foreach (var (time, value) in curve.Keys)
                copy[time] = Mirrored(channel, value);
        }

        return mirrored;
    }

    private static ClipTrack Track(string bone, SortedDictionary<string, ClipCurve> curves, bool loops)
    {
        var turns = Sample("")?.Select(Angle.Rotation).ToArray();
        for (var i = 1; i < turns?.Length; i++)
        {
            // Clip.AddTo weighs the difference from Identity, where the sign counts, so neighbours
            // must agree in it. Each is compared with the one before as already turned, which
            // carries a flip onward.
            if (Quaternion.Dot(turns[i - 1], turns[i]) < 0f)
                turns[i] = -turns[i]; // the same turn, reached the short way
        }

        return new ClipTrack(bone, turns, Sample(".shift"), Sample(".scale"));

        // Null when nothing was written for this channel, which Clip.AddTo skips.
        Vector3[]? Sample(string channel) => curves.GetValueOrDefault(bone + channel)?.Sample(loops);
    }

    /// <summary>
    /// Mirrors across the plane X = 0: a shift changes its X, a turn keeps its part about X and
    /// reverses the other two, and a scale has no side.
    /// </summary>
    private static Vector3 Mirrored(string channel, Vector3 value) => channel switch
    {
        "" => new Vector3(value.X, -value.Y, -value.Z),
        ".shift" => value with { X = -value.X },
        _ => value,
    };

    private static string Bone(string name) => name.IndexOf('.') is var dot and >= 0 ? name[..dot] : name;

    private static bool HasSide(string name) =>
        Bone(name) is var bone && (bone.EndsWith(Right, StringComparison.Ordinal) || bone.EndsWith(Left, StringComparison.Ordinal));
}
