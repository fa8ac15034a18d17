using System.Collections.Concurrent;
using Velmoor.Engine.Animation;
using Velmoor.Engine.Assets;
using Velmoor.Game.Attacks.Looks;
using Velmoor.Game.Levels;

namespace Velmoor.Game.Actors.Foes;

/// <summary>What a foe can do, as its file in content/foes has it. Its script in content/behaviours says when.</summary>
public sealed record FoeDesign
{
    [SharedByAllGames] private static readonly ConcurrentDictionary<string, FoeDesign> Known = new();

    private AnimatorController? _controller;

    /// <summary>What its body sounds like when it is hit.</summary>
    public string HurtSound { get; init; } = "hits/Soft";

    /// <summary>The recipe that a boss begins the fight in, when that is not its own.</summary>
    public string? FirstLook { get; init; }

    /// <summary>What it wears in some difficulties only: a recipe that may also take parts of its own off.</summary>
    public Dictionary<ChapterDifficulty, string> Wears { get; init; } = [];

    /// <summary>The clip of a boss's long death.</summary>
    public string? Fall { get; init; }

    /// <summary>By the names under which the script plays them. One that hurts has the row "Foe_Name" in AttackData.</summary>
    public Dictionary<string, FoeAction> Actions { get; init; } = [];

    public static FoeDesign Of(string key) => Known.GetOrAdd(key, static key => DesignFile.Read<FoeDesign>($"foes/{key}.json"));

    /// <summary>Each action needs states of its own: two that followed the same state would both strike.</summary>
    internal AnimatorController AddStatesTo(AnimatorController body) => _controller ??= body.With([.. ListStates()]);

    private IEnumerable<AddedState> ListStates()
    {
        const string Death = CharacterActor.ANIMSTATENAME_DEATH;

        var states = Actions.SelectMany(action => ActionTiming.StatesOf(action.Key, action.Value));
        return Fall is null ? states : states.Append(new AddedState(Death, Fall, Boss.FallSeconds, Then: Death));
    }
}

/// <remarks>Blows are aimed as their warning begins: at where the hero stands, or will have run (<see cref="Control.Trail"/>).</remarks>
public enum FoeActionKind
{
    /// <summary>Strikes a circle before or around it.</summary>
    Hit,

    /// <summary>Sends something flying along a line.</summary>
    Shot,

    /// <summary>Throws something at the hero. The flight is the warning.</summary>
    Lob,

    /// <summary>Runs along a line.</summary>
    Dash,

    /// <summary>Comes down on the hero.</summary>
    Jump,

    /// <summary>Lays something on the ground under the hero.</summary>
    Field,

    /// <summary>Drags the hero in: from a circle around it, or with a length from along a line.</summary>
    Pull,

    /// <summary>Calls helpers.</summary>
    Call,

    /// <summary>Heals or strengthens its friends.</summary>
    Song,

    /// <summary>Hurts nobody: a boss's entrance, or its change to another phase.</summary>
    Show,
}

/// <summary>One action of a foe. Sizes are metres, and are those of the warning: it hurts a hero whose middle is inside.</summary>
public sealed record FoeAction
{
    public required FoeActionKind Kind { get; init; }

    /// <summary>It needs a row in AttackData, and a warning that can be left.</summary>
    internal bool Hurts => Kind is not (FoeActionKind.Call or FoeActionKind.Song or FoeActionKind.Show);

    /// <summary>Seconds from the first sign to the blow.</summary>
    public required float Warning { get; init; }

    /// <summary>Of a circle; half the width of a line.</summary>
    public float Radius { get; init; } = 0.6f;

    /// <summary>From the foe to the center of a hit.</summary>
    public float Ahead { get; init; }

    /// <summary>How far a shot flies, a dash runs and a jump carries.</summary>
    public float Length { get; init; }

    /// <summary>Multiplies the foe's attack.</summary>
    public float Strength { get; init; } = 1f;

    /// <summary>What a hit leaves on the hero, or the buff that a song gives.</summary>
    public string Status { get; init; } = "";

    /// <summary>How many fly, lie or come at once.</summary>
    public int Count { get; init; } = 1;

    /// <summary>Degrees from the leftmost of them to the rightmost.</summary>
    public float Arc { get; init; }

    /// <summary>How often a shot or a lob is repeated.</summary>
    public int Waves { get; init; } = 1;

    /// <summary>Seconds for which a field lies.</summary>
    public float Lasts { get; init; } = 2.8f;

    /// <summary>The share of their health that a song gives back.</summary>
    public float Heals { get; init; }

    /// <summary>The key of the foe that is called.</summary>
    public string Calls { get; init; } = "";

    /// <summary>The recipe that a show gives the body.</summary>
    public string Becomes { get; init; } = "";

    /// <summary>A state of the body, or a clip such as "Bosses/Tongue". Left out, it is the state named after the kind.</summary>
    public string? Move { get; init; }

    /// <summary>Left out, each kind has its own look and sound.</summary>
    public LookFamily? Look { get; init; }

    public string? Sound { get; init; }
    public Color Colour { get; init; } = Color.Hex(0xFFF2D8);

    /// <summary>The recipe of what flies.</summary>
    public string Prop { get; init; } = "";

    /// <summary>Of what flies; 1 is the usual size.</summary>
    public float Size { get; init; } = 1f;
}
