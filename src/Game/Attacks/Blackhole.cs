using QV.CharacterActors;
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks.Hits;

namespace Velmoor.Game.Attacks;

/// <summary>Drags the hostile characters around it toward its center, each once, for a while after it comes into play.</summary>
public sealed class Blackhole : Component, IOwnerSettable
{
    private const float SecondsBetweenScans = 0.2f;

    private readonly Dictionary<GameActor, ExternalForce> _caught = [];
    private readonly List<GameActor> _inReach = [];
    private GameActor? _owner;
    private float _startLifeTime;
    private float _lastTickedTime = float.NegativeInfinity;

    public float PullPower { get; set; } = 10f;
    public float Radius { get; set; } = 3f;

    /// <summary>Seconds for which each character is pulled.</summary>
    public float Duration { get; set; } = 2f;

    /// <summary>Seconds for which it catches.</summary>
    public float LifeTime { get; set; } = 2f;

    /// <summary>The hero behind a skill, or a foe that pulls by itself.</summary>
    private GameActor? Caster => _owner.OrNull() is { } owner ? owner.owner.OrNull() ?? owner as CharacterActor : null;

    protected override void OnActivated() => _startLifeTime = Time.Now;

    protected override void OnFrameUpdate()
    {
        if (Time.Now >= _startLifeTime + LifeTime || Time.Now <= _lastTickedTime + SecondsBetweenScans)
            return;

        _lastTickedTime = Time.Now;
        DoBlackHole();
    }

    /// <summary>Pulls that were handed out run to their own end.</summary>
    protected override void OnDeactivated()
    {
        foreach (var character in _caught.Keys)
            character.OnUnavailable.Remove(RemoveGameActor);
        _caught.Clear();
    }

    public void SetOwner(GameActor? actor) => _owner = actor;

    private void DoBlackHole()
    {
        if (Caster is not { } caster)
            return;

        _inReach.Clear();
        TargetQuery.Collect(HitArea.Ball(Transform.Position, Radius), caster.CampID, _inReach);
        foreach (var actor in _inReach)
        {
            if (actor is not CharacterActor { CharacterData.CanKnockback: true } character || _caught.ContainsKey(character))
                continue;

            var pull = new ExternalForce { PullPoint = Transform.Position, Duration = Duration, StartTime = Time.Now, Power = PullPower };
            character.AddExternalNavmeshForce(pull);
            _caught.Add(character, pull);
            character.OnUnavailable.Add(RemoveGameActor);
        }
    }

    private void RemoveGameActor(GameActor actor)
    {
        actor.OnUnavailable.Remove(RemoveGameActor);
        if (_caught.Remove(actor, out var pull))
            ((CharacterActor)actor).RemoveExternamlNavmeshForce(pull);
    }
}
