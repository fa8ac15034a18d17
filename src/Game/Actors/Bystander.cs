using Velmoor.Engine.Animation;
using Velmoor.Engine.Assets;
using Velmoor.Engine.Sound;
using Velmoor.Game.Heroes;

namespace Velmoor.Game.Actors;

/// <summary>Lives here: passes the time in a way of their own, greets a hero who comes by, and keeps an eye on him.</summary>
public sealed class Bystander : Component
{
    private const string Greeting = "Greet";
    private const string Idling = "LookAbout";
    private const float NoticeMetres = 3.8f;
    private const float LoseSightMetres = 5f;
    private const float NeckDegrees = 62f; // what is farther round takes a turn of the whole body
    private const float TurnDegreesPerSecond = 260f;
    private const float GlanceSeconds = 0.16f;
    private const float SecondsUntilForgotten = 25f;

    private static readonly int Forward = AnimatorParameter.HashOf("y");

    private Animator _animator = null!;
    private Rig _rig = null!;
    private Quaternion _home;
    private Quaternion _facing;
    private bool _isWatching;
    private float _glance; // degrees to the right
    private float _nextGreetingTime;
    private float _nextActionTime;

    /// <summary>The state in which its animator shows what this one does all day.</summary>
    public string Pastime { get; set; } = Idling;

    /// <summary>The sound of the pastime; empty for none.</summary>
    public string Sound { get; set; } = "";

    protected override void OnStarted()
    {
        _animator = Get<Animator>();
        _rig = Get<Rig>();
        _home = _facing = Transform.Rotation;
        _nextActionTime = Time.Now + Dice.Range(0.5f, 4f);
    }

    protected override void OnFrameUpdate()
    {
        var hero = PartyManager.Instance?.LeaderHeroPlayer?.Transform;
        var way = hero is null ? Vector3.Zero : (hero.Position - Transform.Position).Flat();
        var isWatching = hero is not null && way.Length() < (_isWatching ? LoseSightMetres : NoticeMetres);
        if (isWatching && !_isWatching && Time.Now >= _nextGreetingTime)
            Perform(Greeting);
        if (isWatching)
            _nextGreetingTime = Time.Now + SecondsUntilForgotten;
        _isWatching = isWatching;

        Turn(way);
        if (Time.Now >= _nextActionTime)
            Perform(_isWatching || Dice.Value < 0.35f ? Idling : Pastime);
    }

    /// <summary>After the animation: the head follows the hero whatever the rest is doing.</summary>
    protected override void OnLateFrameUpdate()
    {
        if (MathF.Abs(_glance) < 0.5f)
            return;
        _rig.Turn("chest", Angle.AroundUp(_glance * 0.3f));
        _rig.Turn("head", Angle.AroundUp(_glance * 0.7f));
    }

    private void Perform(string state)
    {
        _animator.CrossFadeInSeconds(state, 0.2f);
        _nextActionTime = Time.Now + Dice.Range(3.6f, 7f);
    }

    /// <summary>Looks as far round as a neck goes; the feet do the rest, and bring the body home again.</summary>
    private void Turn(Vector3 toHero)
    {
        if (!_isWatching)
            _facing = _home;
        else if (MathF.Abs(Angle.SignedBetween(Transform.Forward, toHero)) > NeckDegrees)
            _facing = Angle.Look(toHero);

        var isTurning = Transform.Rotation != _facing;
        if (isTurning)
            Transform.Rotation = Angle.Toward(Transform.Rotation, _facing, TurnDegreesPerSecond * Time.Delta);
        _animator.SetFloat(Forward, isTurning ? 0.3f : 0f, 0.1f, Time.Delta);

        var glance = _isWatching ? Math.Clamp(Angle.SignedBetween(Transform.Forward, toHero), -NeckDegrees, NeckDegrees) : 0f;
        _glance = float.Lerp(glance, _glance, MathF.Exp(-Time.UnscaledDelta / GlanceSeconds));
    }

    /// <summary>The clip of the pastime calls it at the right moments.</summary>
    private void Sounds()
    {
        if (Sound.Length > 0)
            Audio.Play(Sound, Transform.Position, volume: 0.5f);
    }

    [ContentCheck]
    private static IEnumerable<string> FindMistakes() => ContentCheck.TryEach(Assets.WithLabel("Area"), static area =>
    {
        var file = $"areas/{area.Name}.json";
        foreach (var person in area.Sample.FindAllInChildren<Bystander>(includeInactive: true))
        {
            if (!person.Get<Animator>().HasState(person.Pastime))
                throw new InvalidDataException($"{file}, Bystander.Pastime: found \"{person.Pastime}\", expected a state of its animator");
            if (person.Sound.Length > 0 && !Audio.Has(person.Sound))
                throw new InvalidDataException($"{file}, Bystander.Sound: found \"{person.Sound}\", expected a sound");
        }
    });
}
