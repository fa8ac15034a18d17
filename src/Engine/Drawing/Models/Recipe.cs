namespace Velmoor.Engine.Drawing.Models;

/// <summary>
/// How something is put together, as its designer writes it: people, beasts, weapons, clothes and props alike.
/// It may begin with another recipe and change it.
/// </summary>
public sealed record Recipe
{
    /// <summary>The recipe to begin with. Bones and colours of the same name are replaced, parts are added.</summary>
    public string? From { get; init; }

    /// <summary>Full height in metres. Everything grows with it.</summary>
    public float? Height { get; init; }

    /// <summary>How tall the parts stand as they are written. Only a body says so.</summary>
    public float? Stands { get; init; }

    /// <summary>What it can do: the name of a file in content/controllers. Things without one stand still.</summary>
    public string? Moves { get; init; }

    /// <summary>Paints by role, such as "skin". Roles of a body are overwritten by those who use it.</summary>
    public Dictionary<string, string> Colours { get; init; } = [];

    /// <summary>The joints, parents first.</summary>
    public Dictionary<string, RecipeBone> Bones { get; init; } = [];

    /// <summary>Parts of the beginning that are left out, by their names.</summary>
    public string[] Without { get; init; } = [];

    public RecipePart[] Parts { get; init; } = [];

    /// <summary>Things that it holds or wears from the start: other recipes, whose parts name the bones they sit on.</summary>
    public string[] Wears { get; init; } = [];

    /// <summary>How it stands in an area. Only props say so.</summary>
    public PropTraits? Prop { get; init; }
}

/// <summary>What an area needs to know of a prop besides its looks.</summary>
public sealed record PropTraits
{
    /// <summary>How wide its foot is, which nobody can walk through: across a round one, or width and depth of a box.</summary>
    public float[] Blocks { get; init; } = [];

    /// <summary>Two such feet with a way between them, each this far from the middle along x: the posts of a gate.</summary>
    public float Straddles { get; init; }

    /// <summary>Where along x its feet stand.</summary>
    internal float[] Feet => Blocks.Length == 0 ? [] : Straddles > 0f ? [-Straddles, Straddles] : [0f];

    /// <summary>Nobody should see it run through another, as hedges and fences may.</summary>
    internal bool IsHouse => Blocks is [_, >= 2f];

    /// <summary>For what grows: each one looks another way and is up to this share larger or smaller.</summary>
    public float Varies { get; init; }

    /// <summary>How long a piece is of what stands in a row, such as a fence. It runs along x.</summary>
    public float Length { get; init; }

    /// <summary>Degrees a second around each axis, for sails and wheels.</summary>
    public Vector3 Turns { get; init; }

    /// <summary>The light that it gives.</summary>
    public PropLight? Light { get; init; }

    /// <summary>What rises from it: smoke, sparks, butterflies.</summary>
    public PropAir? Air { get; init; }

    /// <summary>What is heard near it all the time, such as "places/Campfire".</summary>
    public string Sound { get; init; } = "";
}

public sealed record PropAir
{
    public Vector3 At { get; init; }
    public required Effects.ParticleSettings Particles { get; init; }
}

public sealed record PropLight
{
    public Vector3 At { get; init; }
    public Color Colour { get; init; } = Color.Hex(0xFFC25A);
    public float Range { get; init; } = 5f;
    public float Strength { get; init; } = 1f;
    public float Flicker { get; init; }
}

/// <summary>A joint. What a recipe leaves out stays as it was in the beginning.</summary>
public sealed record RecipeBone
{
    public string? On { get; init; }

    /// <summary>One on each side, "arm" makes "armRight" and "armLeft". So does everything that hangs on a pair.</summary>
    public bool Twice { get; init; }

    public Vector3? At { get; init; }
    public Vector3? Turn { get; init; }

    /// <summary>Makes everything that hangs on the joint larger or smaller.</summary>
    public float? Scale { get; init; }
}

/// <summary>One shape of the kit. "On" names a bone; one of a pair without its side, such as "arm", means both. Props have no bones.</summary>
public sealed record RecipePart
{
    public string? Name { get; init; }
    public string On { get; init; } = "root";
    public required Shapes.Shape Shape { get; init; }

    /// <summary>
    /// A role, with + or - behind it for a lighter or darker tone, or a colour such as "#D94A3D". The role "rarity" is
    /// always there.
    /// </summary>
    public required string Colour { get; init; }

    public Vector3 At { get; init; }
    public required Vector3 Size { get; init; }
    public Vector3 Turn { get; init; }

    /// <summary>A second one on the other side of the same bone, such as eyes and ears.</summary>
    public bool Twice { get; init; }

    /// <summary>How many there are in a row, each one step on from the last: planks, pickets, stones round a well.</summary>
    public int Times { get; init; } = 1;

    public Vector3 Step { get; init; }

    /// <summary>Turns the next one around the origin, before it steps.</summary>
    public Vector3 StepTurn { get; init; }

    /// <summary>What only finer pieces have: from which rarity on it is seen, 0 for common to 5 for mythic.</summary>
    public int Rarity { get; init; }

    /// <summary>How much it shines by itself, 0 to 1.</summary>
    public float Glow { get; init; }

    /// <summary>How much it moves in the wind, 0 to 1.</summary>
    public float Sway { get; init; }

    /// <summary>How much it glints, 0 to 1: metal and wet things.</summary>
    public float Gloss { get; init; }
}
