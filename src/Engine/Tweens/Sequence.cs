/*
 * Holds tweens with their start times and plays them by setting their time itself. Insert
 * stretches Seconds to the latest end, which is where Append puts the next one; GoTo of the base
 * class then calls Apply with the part of the run, from which PlayTo moves the active tweens whose
 * start has been reached.
 */
namespace Velmoor.Engine.Tweens;

/// <summary>Several tweens as one: <c>new Sequence().Append(rise).Join(fade).Wait(0.2f).Append(fall)</c>.</summary>
public sealed class Sequence : Tween
{
    private readonly List<(float At, Tween Part)> _parts = [];
    private float _lastStart;
    private int _run;

    public Sequence() : base(seconds: 0f)
    {
    }

    /// <summary>After everything so far.</summary>
    public Sequence Append(Tween tween) => Insert(Seconds, tween);

    /// <summary>Together with the one added last.</summary>
    public Sequence Join(Tween tween) => Insert(_lastStart, tween);

    public Sequence Insert(float atSeconds, Tween tween)
    {
        tween.IsPartOfSequence = true;
        _parts.Add((atSeconds, tween));
        _lastStart = atSeconds;
        Seconds = MathF.Max(Seconds, atSeconds + tween.Length);
        return this;
    }

    public Sequence Append(Action method) => Append(Call(0f, method));

    public Sequence Insert(float atSeconds, Action method) => Insert(atSeconds, Call(0f, method));

    public Sequence Wait(float seconds)
    {
        // A Join after a wait starts with it, not behind it: 0.5 s so far and Wait(0.2) put Join
        // at 0.5 and Append at 0.7.
        _lastStart = Seconds;
        Seconds += seconds;
        return this;
    }

    private protected override void Apply(float part, int run)
    {
        if (run != _run)
        {
            // Finishes the old run first, so end callbacks that a long frame jumped over still
            // come.
            PlayTo(Seconds);
            _run = run;
            Rewind();
        }

        PlayTo(part * Seconds);
    }

    private protected override void Rewind()
    {
        foreach (var (_, part) in _parts)
            part.Restart();
    }

    private void PlayTo(float time)
    {
        foreach (var (at, part) in _parts)
        {
            if (part.IsActive && time >= at)
                part.GoTo(time < Seconds ? time - at : part.Length); // the difference may round to just below
        }
    }
}
