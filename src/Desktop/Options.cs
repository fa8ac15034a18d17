using System.Globalization;

namespace Velmoor.Desktop;

/// <summary>What the command line asks for.</summary>
public sealed record Options
{
    public const string Help = """
        ./play                     starts the game
          --scene NAME             a test scene instead of the game
          --size WxH               size of the window in pixels, 540x960 without it
          --data FOLDER            where the player's data lies
          --seed N                 repeats the same chance
          --check                  reads all content and lists what is wrong with it
          --content FOLDER         another content folder than the game's own
          --database URL           another game's database, or a hosted project's
          --serve PORT             no game: opens this player's database to games on this machine
          --headless               no window, as fast as it can
          --seconds N              stops after N seconds of the game and prints its speed
          --frames N               stops after N frames
          --screenshot FILE        writes the last frame as a PNG
        """;

    public bool IsHeadless { get; private set; }
    public float? Seconds { get; private set; }
    public int? Frames { get; private set; }
    public string? Screenshot { get; private set; }
    public int Width { get; private set; } = 540;
    public int Height { get; private set; } = 960;
    public string? Scene { get; private set; }
    public string? DataFolder { get; private set; }
    public int? Seed { get; private set; }
    public string? Database { get; private set; }
    public int? ServedPort { get; private set; }
    public bool WantsHelp { get; private set; }
    public bool WantsCheck { get; private set; }
    public string? Content { get; private set; }

    /// <summary>Reads the options. A wrong one gives a line that says what is wrong.</summary>
    public static bool TryRead(string[] arguments, out Options options, out string fault)
    {
        options = new Options();
        fault = "";
        for (var i = 0; i < arguments.Length; i++)
        {
            var option = arguments[i];
            switch (option)
            {
                case "--headless":
                    options.IsHeadless = true;
                    continue;
                case "--check":
                    options.WantsCheck = true;
                    continue;
                case "--help" or "-h":
                    options.WantsHelp = true;
                    continue;
            }

            var value = i + 1 < arguments.Length ? arguments[++i] : null;
            if (!options.Take(option, value, out fault))
                return false;
        }

        fault = "";
        return true;
    }

    private bool Take(string option, string? value, out string fault)
    {
        var wanted = option switch
        {
            "--seconds" => "a number of seconds",
            "--frames" or "--seed" => "a whole number",
            "--size" => "a size such as 540x960",
            "--screenshot" => "a file",
            "--scene" => "the name of a scene",
            "--data" or "--content" => "a folder",
            "--database" => "an address",
            "--serve" => "a port from 1 to 65535",
            _ => null,
        };
        if (wanted is null)
        {
            fault = $"There is no option {option}; ./play --help lists them";
            return false;
        }

        fault = $"{option} needs {wanted}" + (value is null ? "" : $", not \"{value}\"");
        return value is not null && option switch
        {
            "--seconds" => float.TryParse(value, NumberStyles.Float, CultureInfo.InvariantCulture, out var seconds) && seconds > 0f && Set(() => Seconds = seconds),
            "--frames" => int.TryParse(value, CultureInfo.InvariantCulture, out var frames) && frames > 0 && Set(() => Frames = frames),
            "--seed" => int.TryParse(value, CultureInfo.InvariantCulture, out var seed) && Set(() => Seed = seed),
            "--size" => TakeSize(value),
            "--screenshot" => Set(() => Screenshot = value),
            "--scene" => Set(() => Scene = value),
            "--content" => Set(() => Content = value),
            "--database" => Set(() => Database = value),
            "--serve" => int.TryParse(value, CultureInfo.InvariantCulture, out var port) && port is >= 1 and <= 65535 && Set(() => ServedPort = port),
            _ => Set(() => DataFolder = value),
        };
    }

    private bool TakeSize(string value)
    {
        var parts = value.Split('x');
        return parts.Length == 2
            && int.TryParse(parts[0], CultureInfo.InvariantCulture, out var width) && width is >= 64 and <= 8192
            && int.TryParse(parts[1], CultureInfo.InvariantCulture, out var height) && height is >= 64 and <= 8192
            && Set(() => (Width, Height) = (width, height));
    }

    private static bool Set(Action take)
    {
        take();
        return true;
    }
}
