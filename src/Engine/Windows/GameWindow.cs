using System.Diagnostics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Raylib_cs;
using Velmoor.Engine.Drawing.Gpu;
using Velmoor.Engine.Input;
using Velmoor.Engine.Sound;
using Velmoor.Engine.Ui;

namespace Velmoor.Engine.Windows;

/// <summary>The window of a game: real time in, pictures out. Make it first, then the game, then <see cref="Show"/> the game in it.</summary>
public sealed class GameWindow : IDisposable
{
    private const float ShareOfDisplay = 0.85f;
    private const float Aspect = 16f / 10f;
    private const float ReadableHeight = 720f;
    private const float HeightOfBars = 72f; // the window's own title and the desktop's bar
    private const int LeastSide = 480;

    /// <remarks>
    /// Stays connected: a virtual screen starts anew whenever the last program leaves it, and may refuse the next window meanwhile.
    /// </remarks>
    private static readonly Lazy<string?> MissingScreen = new(() =>
        !NativeLibrary.TryLoad("raylib", typeof(Raylib).Assembly, null, out _)
            ? $"The game can't open a window here: raylib isn't made for {RuntimeInformation.RuntimeIdentifier}; --headless plays without one"
            : OperatingSystem.IsLinux() ? ConnectToScreen() : null);

    private static readonly (int Width, int Height) SizeWithoutCard = (1152, 720);

    private readonly WindowControls _controls;
    private readonly bool _isFine;
    private readonly Pace _pace;
    private Repaint? _repaint;
    private long _lastFrame = Stopwatch.GetTimestamp();

    /// <param name="title">Written on its frame.</param>
    /// <param name="size">In pixels. Left out: wide, and as large as suits the display.</param>
    /// <param name="isFine">Smooth edges and soft shadows. Left out: where a graphics card draws them.</param>
    public GameWindow(string title, (int Width, int Height)? size = null, bool? isFine = null)
    {
        if (Lack is { } lack)
            throw new InvalidOperationException(lack); // the library would crash
        Raylib.SetTraceLogLevel(TraceLogLevel.Warning);
        Raylib.SetConfigFlags(ConfigFlags.ResizableWindow | ConfigFlags.AlwaysRunWindow | ConfigFlags.VSyncHint);
        Open(title, size ?? SizeWithoutCard);
        _isFine = isFine ?? GraphicsCard.IsThere;
        _pace = new Pace(followsScreen: _isFine);
        if (size is null)
            FitToDisplay();
        SetLeastSize();
        Raylib.SetExitKey(KeyboardKey.Null); // Escape is the back key
        _controls = new WindowControls();
    }

    /// <summary>One line that says why no window can be opened here, or null.</summary>
    public static string? Lack => MissingScreen.Value;

    /// <summary>The player has clicked its cross.</summary>
    public bool IsClosing => Raylib.WindowShouldClose();

    /// <summary>Gives a game what it lacks without a window.</summary>
    public void Equip(GameHost game)
    {
        Screen.Resize(Raylib.GetRenderWidth(), Raylib.GetRenderHeight());
        Clipboard.Connect(Raylib.GetClipboardText_, Raylib.SetClipboardText);
        KeyLetters.Connect(KeyboardLayout.Read);
        var world = game.Join(new WorldRenderer(_isFine));
        var ui = game.Join(new UiRenderer(world.Portraits));
        _repaint = new Repaint(() => world.IsStill && ui.IsStill);
        game.NeedsPicture = _repaint.IsDue;
        Audio.Open(game);
    }

    /// <summary>Plays one frame of the game and shows it.</summary>
    /// <param name="seconds">How long it lasts in the game; null takes real time.</param>
    /// <param name="picture">A PNG file to write it to.</param>
    public void Show(GameHost game, float? seconds = null, string? picture = null)
    {
        _controls.ReadAttention(game);
        if (_controls.IsMinimised) // before its size is read: on Windows it has none
        {
            Rest(game);
            return;
        }

        if (Screen.Width != Raylib.GetRenderWidth() || Screen.Height != Raylib.GetRenderHeight())
            Screen.Resize(Raylib.GetRenderWidth(), Raylib.GetRenderHeight());
        _controls.Read();

        var passed = (float)Stopwatch.GetElapsedTime(_lastFrame).TotalSeconds;
        _lastFrame = Stopwatch.GetTimestamp();
        _repaint?.IsThrifty = !_isFine && seconds is null;
        _repaint?.HasFocus = _controls.HasFocus;
        Raylib.BeginDrawing();
        Raylib.ClearBackground(Raylib_cs.Color.Black); // a game without a camera draws no world
        game.Step(seconds ?? passed);
        if (picture is not null)
            SavePicture(picture);
        Rlgl.DrawRenderBatchActive();
        if (seconds is null)
            _pace.WaitForTurn(game.TargetFrameRate);
        if (_repaint is not { IsDone: false })
            Raylib.SwapScreenBuffer();
        if (seconds is null)
            _pace.WaitForNextFrame(game.TargetFrameRate);
        Raylib.PollInputEvents();
    }

    /// <param name="png">The bytes of the file: on Windows the library opens none below a folder such as "Jürgen".</param>
    public void SetIcon(byte[] png)
    {
        var icon = Raylib.LoadImageFromMemory(".png", png);
        Raylib.SetWindowIcon(icon);
        Raylib.UnloadImage(icon);
    }

    public void Dispose() => Raylib.CloseWindow();

    private static unsafe void Open(string title, (int Width, int Height) size)
    {
        Raylib.SetTraceLogCallback(&ExitWithoutOpenGl);
        Raylib.InitWindow(size.Width, size.Height, title);
        Raylib.SetTraceLogCallback(null);
    }

    /// <summary>The library goes on after it has failed to make a window, and crashes. Its log line is the last chance to say why.</summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static unsafe void ExitWithoutOpenGl(int level, sbyte* text, sbyte* arguments)
    {
        ReadOnlySpan<string> noContext = ["65542", "65543", "65545"]; // GLFW's codes: no such interface, version, or pixel format
        if (Raylib_cs.Logging.GetLogMessage((nint)text, (nint)arguments).Split(' ') is not ["GLFW:", "Error:", var code, ..] || !noContext.Contains(code))
            return;
        Refusal.Tell("The game needs OpenGL 3.3, which this machine's graphics driver lacks");
        Environment.Exit(2);
    }

    private void FitToDisplay()
    {
        var monitor = Raylib.GetCurrentMonitor();
        var display = new Vector2(Raylib.GetMonitorWidth(monitor), Raylib.GetMonitorHeight(monitor));
        var height = MathF.Min(display.Y, display.X / Aspect) * ShareOfDisplay;
        height = MathF.Max(height, MathF.Min(ReadableHeight, MathF.Min(display.Y - HeightOfBars, display.X / Aspect))); // all of a laptop
        if (!_isFine)
            height = MathF.Min(height, SizeWithoutCard.Height);
        var size = new Vector2(height * Aspect, height);
        var corner = Raylib.GetMonitorPosition(monitor) + (display - size) / 2f;
        Raylib.SetWindowSize((int)MathF.Round(size.X), (int)size.Y);
        Raylib.SetWindowPosition((int)corner.X, (int)corner.Y);
    }

    /// <summary>Never more than it has opened with.</summary>
    private static void SetLeastSize()
    {
        var least = (int)(LeastSide * Raylib.GetWindowScaleDPI().Y);
        Raylib.SetWindowMinSize(Math.Min(least, Raylib.GetScreenWidth()), Math.Min(least, Raylib.GetScreenHeight()));
    }

    private static unsafe string? ConnectToScreen()
    {
        if (!NativeLibrary.TryLoad("libX11.so.6", out var x11) || !NativeLibrary.TryLoad("libGL.so.1", out _))
            return "The game needs libX11 and libGL for its window, and this machine lacks one; on Debian the package libgl1 brings both";
        var display = ((delegate* unmanaged[Cdecl]<nint, nint>)NativeLibrary.GetExport(x11, "XOpenDisplay"))(0);
        return display == 0 ? "There is no screen to open a window on; --headless plays without one" : null;
    }

    /// <summary>Nobody looks: the game stands still, but what it has begun to save comes to its end.</summary>
    private static void Rest(GameHost game)
    {
        const double Seconds = 0.05;
        var wasDrawing = game.IsDrawing;
        game.IsDrawing = false;
        game.Step(0f);
        game.IsDrawing = wasDrawing;
        Raylib.WaitTime(Seconds);
        Raylib.PollInputEvents();
    }

    private static void SavePicture(string path)
    {
        Rlgl.DrawRenderBatchActive();
        var image = Raylib.LoadImageFromScreen();
        var isSaved = Raylib.ExportImage(image, path);
        Raylib.UnloadImage(image);
        if (!isSaved)
            Log.Error($"{path} can't be written");
    }
}
