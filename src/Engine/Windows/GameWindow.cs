using System.Diagnostics;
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
    /// <remarks>
    /// Stays connected: a virtual screen starts anew whenever the last program leaves it, and may refuse the next window meanwhile.
    /// </remarks>
    private static readonly Lazy<bool> Screens = new(() => !OperatingSystem.IsLinux() || ConnectToScreen());

    private readonly WindowControls _controls = new();
    private readonly bool _isFine;
    private long _lastFrame = Stopwatch.GetTimestamp();
    private int _frameRate;

    /// <param name="title">Written on its frame.</param>
    /// <param name="width">In pixels.</param>
    /// <param name="height">In pixels.</param>
    /// <param name="isFine">Smooth edges and soft shadows. Left out: where a graphics card draws them.</param>
    public GameWindow(string title, int width, int height, bool? isFine = null)
    {
        _isFine = isFine ?? HasGraphicsCard;
        if (!HasScreen)
            throw new InvalidOperationException("This machine has no screen for a window"); // the library would crash
        Raylib.SetTraceLogLevel(TraceLogLevel.Warning);
        Raylib.SetConfigFlags(ConfigFlags.ResizableWindow | ConfigFlags.AlwaysRunWindow | ConfigFlags.VSyncHint | (_isFine ? ConfigFlags.Msaa4xHint : 0));
        Raylib.InitWindow(width, height, title);
        if (!Raylib.IsWindowReady())
            throw new InvalidOperationException("This machine gives the game no window to draw in");
        Raylib.SetExitKey(KeyboardKey.Null); // Escape is the back key
    }

    /// <summary>Whether a window can be opened here.</summary>
    public static bool HasScreen => Screens.Value;

    /// <summary>Without one the processor draws, at a third of the speed.</summary>
    private static bool HasGraphicsCard => !OperatingSystem.IsLinux() || Directory.Exists("/dev/dri") || File.Exists("/dev/dxg");

    /// <summary>The player has clicked its cross.</summary>
    public bool IsClosing => Raylib.WindowShouldClose();

    /// <summary>Gives a game what it lacks without a window.</summary>
    public void Equip(GameHost game)
    {
        Screen.Resize(Raylib.GetRenderWidth(), Raylib.GetRenderHeight());
        Clipboard.Connect(Raylib.GetClipboardText_, Raylib.SetClipboardText);
        var world = game.Join(new WorldRenderer { IsFine = _isFine });
        game.Join(new UiRenderer(world.Portraits));
        Audio.Open(game);
    }

    /// <summary>Plays one frame of the game and shows it.</summary>
    /// <param name="seconds">How long it lasts in the game; null takes real time.</param>
    /// <param name="picture">A PNG file to write it to.</param>
    public void Show(GameHost game, float? seconds = null, string? picture = null)
    {
        if (Raylib.IsWindowResized())
            Screen.Resize(Raylib.GetRenderWidth(), Raylib.GetRenderHeight());

        _controls.Read(game);
        if (_controls.IsMinimised)
        {
            Rest(game);
            return;
        }

        var passed = (float)Stopwatch.GetElapsedTime(_lastFrame).TotalSeconds;
        _lastFrame = Stopwatch.GetTimestamp();
        Raylib.BeginDrawing();
        Raylib.ClearBackground(Raylib_cs.Color.Black); // a game without a camera draws no world
        game.Step(seconds ?? passed);
        if (picture is not null)
            SavePicture(picture);
        KeepPace(seconds is null ? game.TargetFrameRate : 0);
        Raylib.EndDrawing(); // waits for its time
    }

    public void Dispose() => Raylib.CloseWindow();

    private static unsafe bool ConnectToScreen() =>
        NativeLibrary.TryLoad("libX11.so.6", out var x11)
        && ((delegate* unmanaged[Cdecl]<nint, nint>)NativeLibrary.GetExport(x11, "XOpenDisplay"))(0) != 0;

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

    /// <param name="frameRate">The most pictures a second; 0 for any number.</param>
    private void KeepPace(int frameRate)
    {
        if (frameRate != _frameRate)
            Raylib.SetTargetFPS(_frameRate = frameRate);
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
