using System.Diagnostics;
using Velmoor.Tests;

namespace Velmoor.Desktop.Tests;

[Collection("One window at a time")]
public class CommandLineTests
{
    public static string Program { get; } = Path.Combine(AppContext.BaseDirectory.Replace("tests/Desktop.Tests", "src/Desktop"), "Velmoor.dll");

    [Theory]
    [InlineData("--headless --frames 10 --size 1080x1920 --seed -3", null)]
    [InlineData("--sizes 3x4", "There is no option --sizes; --help lists them")]
    [InlineData("--size 1080", "--size needs a size such as 540x960, not \"1080\"")]
    [InlineData("--seconds 1,5", "--seconds needs a number of seconds, not \"1,5\"")]
    [InlineData("--frames", "--frames needs a whole number")]
    [InlineData("--data ", "--data needs a folder, not \"\"")]
    [InlineData("--database foo", "--database needs an address that begins with https://, or with http://127.0.0.1, not \"foo\"")]
    [InlineData("--database http://127.0.0.1:9000", null)]
    [InlineData("--serve 9000 --data x", "A shared database is a program of its own: ./serve 9000, or VelmoorServer in its published folder")]
    public void A_wrong_option_gets_one_clear_line(string line, string? expected) => Assert.Equal(expected, new Options(line.Split(' ')).Fault);

    [Fact]
    public void Missing_content_gets_one_too()
    {
        var nowhere = Path.Combine(Path.GetTempPath(), "no-content");
        Assert.Equal((2, $"The game's content is missing: it belongs in {nowhere}"), Run("--content", nowhere));
    }

    [Theory]
    [InlineData("--data", "The game can't keep its data in ")]
    [InlineData("--screenshot", "The picture can't be written to ")]
    public void A_place_that_cannot_be_written_to_gets_one_too(string option, string expected)
    {
        var (exitCode, errors) = Run("--headless", "--frames", "5", option, Path.Combine(Program, "inside-a-file"));
        Assert.Equal(2, exitCode);
        Assert.StartsWith(expected, Assert.Single(errors.Split('\n')));
    }

    [Theory]
    [InlineData("services", "It belongs to nobody, perhaps since a start with sudo. This gives it back: sudo chown -R root ")]
    [InlineData(".", "--data names another folder")]
    [InlineData("music", null)] // what else lies there is no business of the game's
    public void A_folder_that_belongs_to_somebody_else_is_given_back_only_if_it_is_the_games_own(string part, string? wayOut)
    {
        Assert.SkipUnless(OperatingSystem.IsLinux() && Environment.UserName == "root", "Only root can give a folder away");
        var folder = Directory.CreateTempSubdirectory("Mira's $HOME & ");
        Process.Start("chown", ["nobody", folder.CreateSubdirectory(part).FullName]).WaitForExit();

        var refused = Start();
        Assert.Equal(wayOut is null ? 0 : 2, refused.ExitCode);
        Assert.StartsWith(wayOut is null ? "" : $"The game can't keep its data in {folder.FullName}. {wayOut}", refused.Errors);
        if (refused.Errors.Split("gives it back: sudo ") is [_, var command])
        {
            Process.Start("sh", ["-c", command]).WaitForExit();
            Assert.Equal((0, ""), Start());
        }

        folder.Delete(recursive: true);

        (int ExitCode, string Errors) Start() => Run(new ProcessStartInfo( // without this right root is refused like everybody else
            "setpriv", ["--bounding-set=-dac_override", "dotnet", Program, "--headless", "--frames", "5", "--data", folder.FullName]));
    }

    [Fact]
    public void The_program_opens_its_window_and_plays() =>
        Assert.Equal((0, ""), Run("--scene", "mission:1", "--size", "320x200", "--frames", "20"));

    [Fact]
    public void Where_years_are_counted_otherwise_a_damaged_save_is_mended_too()
    {
        var data = Directory.CreateTempSubdirectory("velmoor");
        var save = Path.Combine(data.FullName, "services/services.db");
        string[] line = [Program, "--headless", "--frames", "2", "--data", data.FullName];

        Assert.Equal((0, ""), Run(new ProcessStartInfo("dotnet", line) { Environment = { ["LC_ALL"] = "ar_SA.UTF-8" } }));
        DamagedFile.Harm(save, Damage.Junk, 27, 1);
        Assert.Equal((0, ""), Run(new ProcessStartInfo("dotnet", line) { Environment = { ["LC_ALL"] = "ar_SA.UTF-8" } }));

        Assert.True(File.Exists(save + ".damaged1"));
        data.Delete(recursive: true);
    }

    [Theory]
    [InlineData("DISPLAY", null, "There is no screen to open a window on; --headless plays without one")]
    [InlineData("MESA_GL_VERSION_OVERRIDE", "2.1", "The game needs OpenGL 3.3, which this machine's graphics driver lacks")]
    public void A_machine_that_cannot_show_the_game_gets_one_too(string variable, string? value, string expected)
    {
        Assert.SkipUnless(OperatingSystem.IsLinux(), "Others always have a screen");
        Assert.SkipWhen(value is not null && Directory.Exists("/dev/dri"), "A graphics card's driver may not heed the variable");
        Assert.Equal((2, expected), Run(new ProcessStartInfo("dotnet", [Program]) { Environment = { [variable] = value } }));
    }

    internal static (int ExitCode, string Errors) Run(params string[] options) => Run(new ProcessStartInfo("dotnet", [Program, .. options]));

    private static (int ExitCode, string Errors) Run(ProcessStartInfo start)
    {
        start.RedirectStandardError = start.RedirectStandardOutput = true;
        using var game = Process.Start(start)!;
        game.BeginOutputReadLine(); // the log, which nobody wants to see here
        var errors = game.StandardError.ReadToEnd().TrimEnd();
        game.WaitForExit();
        return (game.ExitCode, errors);
    }
}
