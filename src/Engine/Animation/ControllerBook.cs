/*
 * Turns controller designs written in JSON into controllers that an animator can run, and keeps
 * them by name. Find reads a design, merges it over the chain of designs it begins with, and hands
 * the result to Build, which makes parameters, layers and states from it. Extend goes the same way
 * but merges extra states in before building, and its result is not kept here. A JsonException
 * raised on the way through Find leaves it as an InvalidDataException made for the file concerned.
 */
using System.Collections.Concurrent;
using System.Text.Json;
using Velmoor.Engine.Assets;

namespace Velmoor.Engine.Animation;

/// <summary>Reads controllers when they are first needed.</summary>
internal static class ControllerBook
{
    private const string AnimSpeed = "AnimSpeed";

    /// <summary>
    /// A missing file is remembered as null and not looked for again. A design with a mistake
    /// leaves no entry, because the factory throws, so the next Find reads it anew.
    /// </summary>
    [SharedByAllGames] private static readonly ConcurrentDictionary<string, AnimatorController?> Known = new();

    public static AnimatorController? Find(string name) => Known.GetOrAdd(name, static name =>
    {
        if (ReadData(name) is not { } data)
            return null;
        try
        {
            return Build(name, data);
        }
        catch (JsonException mistake)
        {
            throw Mistake(name, mistake);
        }
    });

    /// <param name="ownClips">Clips that the controller may name before those of the files.</param>
    public static AnimatorController Build(string name, ControllerData data, Dictionary<string, Clip>? ownClips = null)
    {
        // The order matters from here on: a state keeps its speed parameter as an index into this
        // array.
        var parameters = data.Parameters.Select(entry => new AnimatorParameter(entry.Key, entry.Value)).ToArray();
        var layers = data.Layers.Select(entry => BuildLayer(entry.Key, entry.Value, parameters, FindClip)).ToArray();
        return new AnimatorController(name, parameters, layers);

        // With Clips "wolf", the name "run" becomes "wolf/run", while "cat/run" is taken as it
        // stands. Own clips are tried first, under the name exactly as written.
        Clip FindClip(string clip) =>
            ownClips?.GetValueOrDefault(clip) ?? ClipBook.Get(clip.Contains('/') ? clip : $"{data.Clips}/{clip}");
    }

    public static AnimatorController Extend(string name, IEnumerable<AddedState> added)
    {
        var data = ReadData(name) ?? throw new InvalidDataException($"There is no controllers/{name}.json");
        var (layerName, layer) = data.Layers.First();
        var states = added.ToDictionary(state => state.Name, state =>
        {
            // A state of the first layer wins; only a name that is none there may be a clip, and
            // then it needs a slash.
            var isState = layer.States.TryGetValue(state.Like, out var written);
            if (!isState && !state.Like.Contains('/'))
                throw new InvalidDataException($"\"{state.Name}\" moves like \"{state.Like}\", which is no state in controllers/{name}.json");
            var like = isState ? ReadState(written) : new StateData { Clip = state.Like };
            // Stays, Fade, Speed and the clips come from the state it is like. Then is filled in
            // even for the default, because a looping state gets a follower only where Then is
            // written.
            var changed = like with { Seconds = state.Seconds, Then = state.Then ?? AnimatorController.DefaultState };
            // Layers hold their states as raw JSON, so the new one has to go back into that form
            // to be merged.
            return JsonSerializer.SerializeToElement(changed, DesignFile.Options);
        });
        return Build(name, Changed(data, new ControllerData { Layers = { [layerName] = new LayerData { States = states } } }));
    }

    [ContentCheck]
    private static IEnumerable<string> FindMistakes() =>
        ContentCheck.TryEach(Content.NamesIn("controllers", ".json"), static name => Find(name));

    /// <param name="later">Those that begin with it.</param>
    private static ControllerData? ReadData(string name, params string[] later)
    {
        if (Content.Text($"controllers/{name}.json") is not { } text)
            return null;
        try
        {
            var data = DesignFile.Parse<ControllerData>(text);
            if (data.From is null)
                return data;
            // The names passed down catch longer circles too: if a begins with b and b with a,
            // reading b finds a among the later ones and stops instead of recursing forever.
            if (data.From == name || later.Contains(data.From))
                throw new JsonException("it begins with itself");
            var beginning = ReadData(data.From, [.. later, name]) ?? throw new JsonException($"it begins with \"{data.From}\", which does not exist");
            return Changed(beginning, data);
        }
        catch (JsonException mistake)
        {
            // A mistake in a design further down arrives here already as InvalidDataException and
            // passes through, so it keeps the name of its own file.
            throw Mistake(name, mistake);
        }
    }

    /// <summary>
    /// Lays one design over another without altering either. What the change leaves null falls back
    /// to the beginning, whereas an empty list of bones counts as written and replaces the earlier
    /// one.
    /// </summary>
    private static ControllerData Changed(ControllerData beginning, ControllerData change)
    {
        var layers = new Dictionary<string, LayerData>(beginning.Layers);
        foreach (var (name, layer) in change.Layers)
        {
            layers[name] = !layers.TryGetValue(name, out var before) ? layer : new LayerData
            {
                Bones = layer.Bones ?? before.Bones,
                Without = layer.Without ?? before.Without,
                Weight = layer.Weight ?? before.Weight,
                States = Merged(before.States, layer.States),
            };
        }

        return new ControllerData
        {
            Clips = change.Clips ?? beginning.Clips,
            Parameters = Merged(beginning.Parameters, change.Parameters),
            Layers = layers,
        };
    }

    private static Dictionary<string, T> Merged<T>(Dictionary<string, T> beginning, Dictionary<string, T> change)
    {
        // Entries are replaced whole: a state written again takes over none of the fields of its
        // namesake.
        var merged = new Dictionary<string, T>(beginning);
        foreach (var (name, value) in change)
            merged[name] = value;
        return merged;
    }

    private static AnimatorLayerPlan BuildLayer(string name, LayerData data, AnimatorParameter[] parameters, Func<string, Clip> findClip)
    {
        var written = data.States.ToDictionary(entry => entry.Key, entry => ReadState(entry.Value));
        written.TryAdd(AnimatorController.DefaultState, new StateData());
        // All states are built before any is linked, since a state may go on to one written after
        // it.
        var states = written.ToDictionary(entry => entry.Key, entry => BuildState(name, entry.Key, entry.Value, parameters, findClip));
        foreach (var (key, state) in states)
        {
            var then = written[key].Then ?? AnimatorController.DefaultState;
            if (!states.TryGetValue(then, out var next))
                throw new JsonException($"state \"{key}\" goes on to \"{then}\", which is not on its layer");
            // Without Then, a looping state runs on until something else is asked for, and one
            // that ends goes to Default. Stays overrules both, and a state never follows itself.
            if (!written[key].Stays && !state.IsEmpty && (!state.Loops || written[key].Then is not null) && next != state)
                state.Next = next;
        }

        var start = states[AnimatorController.DefaultState];
        // The start state must come first, because a layer that is reset begins with the plan's
        // state 0.
        return new AnimatorLayerPlan(name, data.Bones, data.Without ?? [], data.Weight ?? 1f, [start, .. states.Values.Where(state => state != start)]);
    }

    private static StateData ReadState(JsonElement written) =>
        written.ValueKind == JsonValueKind.String ? new StateData { Clip = written.GetString() } : written.Deserialize<StateData>(DesignFile.Options)!;

    private static AnimatorState BuildState(string layer, string name, StateData data, AnimatorParameter[] parameters, Func<string, Clip> findClip)
    {
        // A single clip counts as a move at (0, 0), ahead of the others.
        var moves = data.Clip is null ? data.Moves : [new MoveData(data.Clip), .. data.Moves];
        // The index is -1 if the parameter is absent, which is accepted for the usual name but not
        // for one that the state asks for itself.
        var speed = Array.FindIndex(parameters, parameter => parameter.Name == (data.Speed ?? AnimSpeed));
        if (speed < 0 && data.Speed is not null)
            throw new JsonException($"state \"{name}\" takes its speed from \"{data.Speed}\", which is no parameter");

        return new AnimatorState(layer, name, moves.Select(move => new AnimatorMove(findClip(move.Clip), new Vector2(move.X, move.Y))).ToArray())
        {
            Seconds = data.Seconds,
            SpeedParameter = speed,
            NextFade = data.Fade,
        };
    }

    private static InvalidDataException Mistake(string name, JsonException mistake) =>
        DesignFile.Mistake($"controllers/{name}.json", mistake);
}
