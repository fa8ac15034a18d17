using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Raylib_cs;
using Velmoor.Engine.Sound.Synthesis;

namespace Velmoor.Engine.Sound.Playing;

/// <summary>
/// The sound output of the machine. It opens on a worker thread, since some take longer than the first picture. Where
/// there is none, nothing is ever played.
/// </summary>
internal sealed unsafe class Loudspeaker : IDisposable
{
    [SharedByAllGames] private static volatile Mixer? _mixer; // the library's callback knows no objects, and a process has one window

    private const float MiddleGain = 0.6875f; // what the library leaves of a stream that plays in the middle

    private static readonly TimeSpan LongestFade = TimeSpan.FromSeconds(0.4); // a loudspeaker that was unplugged never asks for more
    private static readonly TimeSpan LongestClosing = TimeSpan.FromSeconds(2); // a sound server that has ended never answers

    private readonly Task _opening;
    private Action? _closeStream; // a field of the library's own type would load it in games without a window, too
    private volatile bool _isOpen;

    public Loudspeaker(Mixer mixer)
    {
        _mixer = mixer;
        _opening = Task.Run(Open);
    }

    public bool IsOpening => !_opening.IsCompleted;

    /// <summary>Stays false on a machine without sound output.</summary>
    public bool IsOpen => _isOpen;

    public void Dispose()
    {
        _opening.Wait();
        if (!_isOpen)
            return;

        _mixer!.Close();
        SpinWait.SpinUntil(static () => _mixer.IsSilent, LongestFade);
        Task.Run(Close).Wait(LongestClosing);
        _mixer = null;
    }

    private void Open()
    {
        if (OperatingSystem.IsLinux())
        {
            if (NativeLibrary.TryLoad("libasound.so.2", out var alsa))
                SilenceErrors(alsa);
            else if (!NativeLibrary.TryLoad("libpulse.so.0", out _))
                Log.Warning("There is no sound: this machine lacks ALSA; on Debian it is the package libasound2");
        }

        Raylib.InitAudioDevice();
        if (!Raylib.IsAudioDeviceReady())
            return; // any other call would end the process

        var stream = Raylib.LoadAudioStream(Synth.Rate, sampleSize: 32, channels: 2);
        Raylib.SetAudioStreamCallback(stream, &Fill);
        Raylib.SetAudioStreamVolume(stream, 1f / MiddleGain);
        Raylib.PlayAudioStream(stream);
        _closeStream = () => Raylib.UnloadAudioStream(stream);
        _isOpen = true;
    }

    private void Close()
    {
        _closeStream!();
        Raylib.CloseAudioDevice();
    }

    /// <summary>Where there is no sound card, this library fills the terminal with dozens of lines about it.</summary>
    private static void SilenceErrors(nint alsa)
    {
        if (NativeLibrary.TryGetExport(alsa, "snd_lib_error_set_handler", out var setHandler))
            ((delegate* unmanaged[Cdecl]<delegate* unmanaged[Cdecl]<void>, int>)setHandler)(&Ignore);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void Ignore() { }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void Fill(void* buffer, uint frames) => _mixer?.Mix(new Span<float>(buffer, (int)frames * 2));
}
