namespace Velmoor.Engine.Drawing;

/// <summary>
/// Turns the light that a land has by day into that of another hour. It tints and scales what is there, so a bog keeps its green and
/// snow stays the brightest ground. People, warnings and what glows stand out as they do by day.
/// </summary>
internal sealed record HourFilter
{
    /// <summary>The moon stands where no sun does: its shadows fall to the other side.</summary>
    private static readonly HourFilter Night = new()
    {
        Sun = Color.Hex(0x7CA0FF),
        SunStrength = 0.8f,
        SunDirection = new Vector3(-1f, 1f, 1f),
        Sky = Color.Hex(0x7088FF),
        SkyStrength = 1.1f,
        Bounce = Color.Hex(0x7080E0),
        BounceStrength = 0.8f,
        Haze = Color.Hex(0x141C4A),
        Clouds = 0.6f,
        Floor = Color.Hex(0xD8D8D8),
        Limelight = new Vector3(4.6f, 3.2f, 1.25f),
        LampStrength = 1.5f,
    };

    private static readonly HourFilter Sundown = new()
    {
        Sun = Color.Hex(0xFFA080),
        SunStrength = 0.85f,
        SunDirection = new Vector3(1.6f, 0.68f, 1f),
        Sky = Color.Hex(0xB080D0),
        SkyStrength = 0.85f,
        Bounce = Color.Hex(0x905080),
        BounceStrength = 1f,
        Haze = Color.Hex(0x400C30),
        Floor = Color.Hex(0x6890D8),
        Limelight = new Vector3(1.3f, 3f, 2.6f),
        LampStrength = 1.2f,
    };

    public required Color Sun { get; init; }
    public required float SunStrength { get; init; }
    public required Vector3 SunDirection { get; init; }
    public required Color Sky { get; init; }
    public required float SkyStrength { get; init; }
    public required Color Bounce { get; init; }
    public required float BounceStrength { get; init; }
    public required Color Haze { get; init; }
    public float Clouds { get; init; } = 1f;
    public required Color Floor { get; init; }
    public required Vector3 Limelight { get; init; }
    public required float LampStrength { get; init; }

    public static Mood Apply(Hour hour, Mood day) => hour switch
    {
        Hour.Night => Night.Apply(day),
        Hour.Sundown => Sundown.Apply(day),
        _ => day,
    };

    private Mood Apply(Mood day)
    {
        const float HazeShare = 0.75f;
        const float LeastHaze = 0.65f;
        var share = 1f - day.Steady;
        return day with
        {
            Sun = Tint(day.Sun, Sun),
            SunStrength = day.SunStrength * Scale(SunStrength),
            SunDirection = day.SunDirection * Vector3.Lerp(Vector3.One, SunDirection, share),
            Sky = Tint(day.Sky, Sky),
            SkyStrength = day.SkyStrength * Scale(SkyStrength),
            Bounce = Tint(day.Bounce, Bounce),
            BounceStrength = day.BounceStrength * Scale(BounceStrength),
            Haze = Color.Lerp(day.Haze, Haze, HazeShare * share),
            HazeStrength = MathF.Max(day.HazeStrength, LeastHaze * share),
            Clouds = day.Clouds * Clouds,
            Floor = Tint(day.Floor, Floor),
            Limelight = day.Limelight * Vector3.Lerp(Vector3.One, Limelight, share),
            LampStrength = day.LampStrength * Scale(LampStrength),
        };

        Color Tint(Color own, Color tint) => own * Color.Lerp(Color.White, tint, share);
        float Scale(float strength) => 1f + (strength - 1f) * share;
    }
}
