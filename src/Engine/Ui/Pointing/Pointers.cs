using Velmoor.Engine.Input;

namespace Velmoor.Engine.Ui.Pointing;

/// <summary>Turns what the fingers do into the pointer hooks of what they meet.</summary>
internal sealed class Pointers : EngineSystem
{
    [ThreadStatic] private static Pointers? _current;

    private readonly List<Contact> _contacts = [];

    public override FramePhase Phase => FramePhase.Input;

    /// <summary>Begins when there is something on the screen to touch.</summary>
    public static void EnsureRunning() => _current ??= GameHost.Current.Join(new Pointers());

    /// <summary>The next press is no second half of a double click, however soon it comes.</summary>
    public static void ForgetLastPress() => _current?._contacts.ForEach(static contact => contact.ForgetLastPress());

    protected internal override void Step()
    {
        var fingers = Controls.Fingers;
        for (var i = 0; i < fingers.Count; i++)
        {
            if (i == _contacts.Count)
                _contacts.Add(new Contact(fingers[i]));
            _contacts[i].Step();
        }
    }
}
