using Velmoor.Engine.Scenes;

namespace Velmoor.Engine.Tweens;

/// <summary>
/// A change over time: <c>Tween.Value(0f, 1f, 0.3f, alpha => group.Alpha = alpha).On(group).OnEnd(Show)</c>. It runs by
/// itself from the frame it was made in, in game time unless <see cref="Unscaled"/>.
/// </summary>
public class Tween
{
    private readonly Action<float>? _apply;
    private readonly Action? _onBegin;
    private Func<float, float> _curve = static time => Ease.OutQuad.At(time);
    private Action? _onEnd;
    private EngineObject? _owner;
    private int _ownerTimesLeftPlay;
    private bool _endsWithPlay;
    private bool _completesWithPlay;
    private bool _hasBegun;
    private float _delay;
    private float _time;
    private int _loops = 1;
    private bool _isThereAndBack;

    /// <summary>How long one run lasts.</summary>
    public float Seconds { get; set; }

    /// <summary>Neither ended nor killed. A pausing one is active, too.</summary>
    public bool IsActive { get; private set; } = true;

    public bool IsPaused { get; private set; }
    internal bool IsUnscaled { get; private set; }
    internal bool IsPartOfSequence { get; set; }

    /// <summary>The runner still has it on its list.</summary>
    internal bool IsListed { get; set; }

    internal object? Target { get; private set; }
    internal float Length => _delay + Seconds * Math.Max(_loops, 1);

    /// <param name="apply">Gets how far the change is, 0 to 1 and beyond where the ease overshoots.</param>
    /// <param name="onBegin">Reads where it starts, once the delay is over.</param>
    public Tween(float seconds, Action<float> apply, Action? onBegin = null) : this(seconds)
    {
        _apply = apply;
        _onBegin = onBegin;
    }

    private protected Tween(float seconds)
    {
        Seconds = seconds;
        TweenRunner.Current.Add(this);
    }

    public static Tween Value(float from, float to, float seconds, Action<float> set) =>
        new(seconds, part => set(from + (to - from) * part));

    public static Tween Value(Vector3 from, Vector3 to, float seconds, Action<Vector3> set) =>
        new(seconds, part => set(Vector3.Lerp(from, to, part)));

    public static Tween Value(Vector2 from, Vector2 to, float seconds, Action<Vector2> set) =>
        new(seconds, part => set(Vector2.Lerp(from, to, part)));

    public static Tween Value(Color from, Color to, float seconds, Action<Color> set) =>
        new(seconds, part => set(Color.Lerp(from, to, part)));

    /// <summary>From wherever the value is when it begins.</summary>
    public static Tween To(Func<float> get, Action<float> set, float to, float seconds)
    {
        var from = 0f;
        return new Tween(seconds, part => set(from + (to - from) * part), () => from = get());
    }

    /// <inheritdoc cref="To(Func{float}, Action{float}, float, float)"/>
    public static Tween To(Func<Vector3> get, Action<Vector3> set, Vector3 to, float seconds)
    {
        var from = Vector3.Zero;
        return new Tween(seconds, part => set(Vector3.Lerp(from, to, part)), () => from = get());
    }

    /// <summary>Swings around where the value is and comes back to it.</summary>
    /// <param name="swings">How often it swings a second.</param>
    /// <param name="elasticity">How much it swings beyond its place on the way back, 0 to 1.</param>
    public static Tween Punch(Func<Vector3> get, Action<Vector3> set, Vector3 strength, float seconds, int swings = 10, float elasticity = 1f)
    {
        var rest = Vector3.Zero;
        return new Tween(
            seconds,
            part =>
            {
                var wave = MathF.Sin(part * MathF.PI * MathF.Max(1f, swings * seconds));
                set(rest + strength * ((1f - part) * (wave < 0f ? wave * elasticity : wave)));
            },
            () => rest = get()).With(Ease.Linear);
    }

    /// <summary>Trembles around where the value is, ever less, and comes back to it.</summary>
    public static Tween Shake(Func<Vector3> get, Action<Vector3> set, Vector3 strength, float seconds, int swings = 10, bool fadesOut = true)
    {
        var rest = Vector3.Zero;
        var (from, to, last) = (Vector3.Zero, Vector3.Zero, -1);
        return new Tween(
            seconds,
            part =>
            {
                var at = part * MathF.Max(1f, swings * seconds);
                if ((int)at != last)
                {
                    last = (int)at;
                    (from, to) = (to, part >= 1f ? Vector3.Zero : Dice.Direction * strength);
                }

                set(rest + Vector3.Lerp(from, to, at - last) * (fadesOut ? 1f - part : part >= 1f ? 0f : 1f));
            },
            () => rest = get()).With(Ease.Linear);
    }

    /// <summary>Calls a method later; unlike a planned call it can run in real time and be part of a sequence.</summary>
    public static Tween Call(float afterSeconds, Action method) => new Tween(0f, static _ => { }).After(afterSeconds).OnEnd(method);

    /// <summary>Ends everything that runs on a target, without its end callbacks.</summary>
    public static void KillAll(object target) => TweenRunner.Current.ForTarget(KeyOf(target), static tween => tween.Kill());

    /// <summary>Jumps to the end of everything that runs on a target, with its end callbacks.</summary>
    public static void CompleteAll(object target) => TweenRunner.Current.ForTarget(KeyOf(target), static tween => tween.Complete());

    public Tween With(Ease ease) => With(time => ease.At(time));

    public Tween With(Func<float, float> curve)
    {
        _curve = curve;
        return this;
    }

    /// <summary>Real time: it goes on while the game is paused.</summary>
    public Tween Unscaled()
    {
        IsUnscaled = true;
        return this;
    }

    public Tween After(float seconds)
    {
        _delay = seconds;
        return this;
    }

    /// <summary>Runs several times, or for ever with -1.</summary>
    public Tween Repeat(int times, bool thereAndBack = false)
    {
        _loops = times;
        _isThereAndBack = thereAndBack;
        return this;
    }

    /// <summary>What it changes: <see cref="KillAll"/> finds it by this, and it ends when the target is destroyed.</summary>
    public Tween On(object target)
    {
        Target = KeyOf(target);
        _owner = Target as EngineObject;
        return this;
    }

    /// <summary>Also ends when the target leaves play, jumping to its end values if asked.</summary>
    public Tween EndsWithPlay(bool completes = false)
    {
        _endsWithPlay = true;
        _completesWithPlay = completes;
        _ownerTimesLeftPlay = _owner?.TimesLeftPlay ?? 0;
        return this;
    }

    /// <summary>Called once, when it has ended by itself or was completed.</summary>
    public Tween OnEnd(Action method)
    {
        _onEnd += method;
        return this;
    }

    public void Pause() => IsPaused = true;
    public void Play() => IsPaused = false;

    /// <summary>Ends it where it stands, without its end callback.</summary>
    public void Kill() => IsActive = false;

    /// <summary>Jumps to the end.</summary>
    public void Complete()
    {
        if (!IsActive)
            return;
        if (_loops < 0)
            _loops = 1;
        GoTo(Length);
    }

    public void Restart()
    {
        IsActive = true;
        TweenRunner.Current.Add(this);
        _time = 0f;
        _hasBegun = false;
        IsPaused = false;
        Rewind();
    }

    /// <summary>Jumps to a time, its delay included, and goes on from there.</summary>
    public void GoTo(float seconds)
    {
        _time = seconds;
        if (_time < _delay)
            return;
        if (!_hasBegun)
        {
            _hasBegun = true;
            _onBegin?.Invoke();
        }

        var played = _time - _delay;
        var runs = Seconds > 0f ? played / Seconds : float.MaxValue;
        var isOver = _loops >= 0 && (runs >= _loops || _time >= Length); // the division may round to just below
        var run = isOver ? _loops - 1 : (int)MathF.Min(runs, int.MaxValue / 2);
        var part = isOver ? 1f : runs - run;
        if (_isThereAndBack && run % 2 == 1)
            part = 1f - part;
        if (isOver)
            IsActive = false; // before the callbacks: they may start or kill others on the same target
        Apply(part, run);
        if (isOver)
            _onEnd?.Invoke();
    }

    internal void Step(float seconds)
    {
        if (_owner is not null && LetsGoOfOwner())
            return;
        if (!IsPaused)
            GoTo(_time + seconds);
    }

    private protected virtual void Apply(float part, int run) => _apply!(_curve(part));

    private protected virtual void Rewind() { }

    private static object KeyOf(object target) => target is Transform transform ? transform.Object : target;

    private bool LetsGoOfOwner()
    {
        if (_owner!.IsGone)
        {
            Kill();
            return true;
        }

        if (!_endsWithPlay || _owner.TimesLeftPlay == _ownerTimesLeftPlay)
            return false;
        if (_completesWithPlay)
            Complete();
        else
            Kill();
        return true;
    }
}
