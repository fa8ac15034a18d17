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

    /// <summary>Whoever presses next knows what lies there, however soon that comes.</summary>
    [field: ThreadStatic]
    public static bool IsNextPressDeliberate { get; set; }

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
