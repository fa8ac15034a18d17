using Velmoor.Engine.Input;
using Velmoor.Engine.Windows;

namespace Velmoor.Game.Ui;

/// <summary>
/// Shows short messages that rise and fade over everything without being in the way: refusals, errors, small news. Before
/// the interface is up nobody sees them.
/// </summary>
public sealed class HintViewManager : Singleton
{
    private const float UsualSeconds = 1.5f;
    private const float SecondsToReadALetter = 0.06f;
    private const float SecondsForSurprised = 4f;
    private const float SameMessageRepeatProgress = 0.3f; // so much of its time a message keeps its like away

    private readonly List<HintMessage> _hints = [];
    private HintMessage? _diagnostic;

    protected override void OnFrameUpdate()
    {
        if (Controls.WasPressed(Key.F11) && Screen.IsFull)
            PlayRawMessage(Translate.T("HintMessage/FullScreen"), SecondsForSurprised); // who came there by mistake finds no cross to close it
    }

    /// <summary>Shows the text of the term "HintMessage/" + key, with up to three values in its gaps.</summary>
    public static void PlayMessage(string key, object? first = null, object? second = null, object? third = null)
    {
        var term = "HintMessage/" + key;
        var text = Translate.T(term, first, second, third);
        if (key is "Unknown" or "WrongPassword")
            Log.Error($"[HintViewManager] PlayMessage key='{key}', term='{term}', text='{text}'.\nCaller stack:\n{Environment.StackTrace}");
        PlayRawMessage(text);
    }

    /// <summary>Shows a text as it is.</summary>
    /// <param name="displayDurationSeconds">Without it, a text that takes longer to read than usual also stays longer.</param>
    /// <param name="expandToFit">Makes room for many lines.</param>
    /// <param name="replaceActiveDiagnostic">For what a player reads out to support: it takes the place of the one before.</param>
    public static void PlayRawMessage(
        string message, float? displayDurationSeconds = null, bool expandToFit = false, bool replaceActiveDiagnostic = false)
    {
        if (Newest<HintViewManager>() is not { } manager || string.IsNullOrWhiteSpace(message))
            return;
        manager._hints.RemoveAll(static hint => !hint.Exists());
        if (!replaceActiveDiagnostic && manager._hints.Exists(IsRepeat))
            return;

        var hint = Template.Named("HintMessage").Instantiate(manager.Object).Get<HintMessage>();
        hint.SetMessage(message, expandToFit);
        hint.SetDisplayDuration(displayDurationSeconds ?? MathF.Max(UsualSeconds, hint.Label.Layout.Text.Length * SecondsToReadALetter));
        manager._hints.ForEach(earlier => earlier.MakeRoomFor(hint));
        if (replaceActiveDiagnostic)
        {
            manager._diagnostic.OrNull()?.Object.Destroy();
            manager._diagnostic = hint;
        }
        else
        {
            manager._diagnostic.OrNull()?.MakeRoomFor(hint);
            manager._hints.Add(hint);
        }

        bool IsRepeat(HintMessage earlier) => earlier.Message == message && earlier.Progress < SameMessageRepeatProgress;
    }

    /// <summary>Takes away what was for support, since the player tries anew.</summary>
    public static void DropDiagnostic() => Newest<HintViewManager>()?._diagnostic.OrNull()?.Object.Destroy();
}
