/*
 * Runs a small state machine once per frame, in order of urgency: flee from the party's leader,
 * finish the move under way, come home, or else hop or peck. Hops and flights alike go through Go,
 * which stores a start, an end and a duration that Move then plays out. A duration above zero
 * marks a move in progress, and Move resets it on arrival.
 */
using Velmoor.Engine.Animation;
using Velmoor.Engine.Drawing.Models;
using Velmoor.Game.Heroes;

namespace Velmoor.Game.Actors;

/// <summary>Hops about and pecks at crumbs. It flies up when the hero comes near, and is back when he has gone.</summary>
public sealed class Sparrow : Component
{
    private const float RoamMetres = 1.4f;
    private const float FleeMetres = 2.6f;
    private const float ReturnMetres = 7f;

    private Animator _animator = null!;
    private Vector3 _home;
    private Vector3 _from;
    private Vector3 _to;
    private float _rise; // of the way, in its middle
    private float _startTime;
    private float _seconds;
    private float _nextActionTime;
    private bool _isAway;

    protected override void OnStarted()
    {
        _animator = Get<Animator>();
        _home = _from = _to = Transform.Position;
        _nextActionTime = Time.Now + Dice.Range(0f, 2f);
    }

    protected override void OnFrameUpdate()
    {
        var hero = PartyManager.Instance?.LeaderHeroPlayer?.Transform;
        // While away the distance counts from home, not from the bird's far perch. Without a hero
        // it is infinite, so the bird never flees and an absent one returns.
        var toHero = hero is null ? float.PositiveInfinity : Vector3.Distance(hero.Position, _isAway ? _home : Transform.Position);
        if (!_isAway && toHero < FleeMetres)
            FlyAway((Transform.Position - hero!.Position).Flat().Normalized());
        else if (_seconds > 0f)
            Move();
        else if (_isAway && toHero > ReturnMetres)
            Fly(_home, isAway: false);
        else if (!_isAway && Time.Now >= _nextActionTime)
            HopOrPeck();
    }

    private void Move()
    {
        var share = MathF.Min((Time.Now - _startTime) / _seconds, 1f);
        // The added arc is zero at both ends and equals the rise halfway: 4 * 0.5 * 0.5 = 1.
        Transform.Position = Vector3.Lerp(_from, _to, share) + Vector3.UnitY * (_rise * 4f * share * (1f - share));
        if (share < 1f)
            return;
        _seconds = 0f;
        if (_isAway)
            Get<Model>().Enabled = false; // far up in some tree
        else if (_animator.CurrentState().IsName("Fly"))
            _animator.CrossFadeInSeconds(AnimatorController.DefaultState, 0.1f);
    }

    private void HopOrPeck()
    {
        // Even the shortest wait, 0.3 seconds, outlasts a hop of 0.2.
        _nextActionTime = Time.Now + Dice.Range(0.3f, 2.2f);
        if (Dice.Value < 0.4f)
        {
            _animator.CrossFadeInSeconds("Attack", 0.05f); // at a crumb
            return;
        }

        // Spots are picked around home, not around the bird, so that hops don't add up to a drift.
        var spot = _home + Vector3.Transform(Vector3.UnitZ * Dice.Range(0f, RoamMetres), Angle.AroundUp(Dice.Range(0f, 360f)));
        var hop = (spot - Transform.Position).Flat();
        Go(Transform.Position + hop.Normalized() * MathF.Min(hop.Length(), 0.35f), seconds: 0.2f, rise: 0.12f);
    }

    private void FlyAway(Vector3 way) =>
        Fly(Transform.Position + Vector3.Transform(way * 7f, Angle.AroundUp(Dice.Range(-50f, 50f))) + Vector3.UnitY * 8f, isAway: true);

    private void Fly(Vector3 to, bool isAway)
    {
        // Set at takeoff, so a bird on its way home can be scared off again.
        _isAway = isAway;
        Get<Model>().Enabled = true;
        _animator.Play("Fly");
        Go(to, seconds: Dice.Range(1.1f, 1.5f), rise: 0f);
    }

    /// <summary>
    /// Starts from the current position, so it may interrupt a move. The duration must be above
    /// zero, because Move divides by it.
    /// </summary>
    private void Go(Vector3 to, float seconds, float rise)
    {
        (_from, _to, _seconds, _rise, _startTime) = (Transform.Position, to, seconds, rise, Time.Now);
        if ((to - _from).Flat() is var way && way != Vector3.Zero)
            Transform.Rotation = Angle.Look(way);
    }

    [Template("Sparrows")]
    private static void Build(SceneObject root)
    {
        Vector2[] spots = [new(0f, 0f), new(0.8f, 0.3f), new(-0.5f, 0.7f), new(0.3f, -0.8f), new(-0.9f, -0.2f)];
        foreach (var spot in spots)
        {
            var bird = root.AddChild("Sparrow");
            bird.Transform.LocalPosition = new Vector3(spot.X, 0f, spot.Y);
            People.AddBody(bird, "Sparrow").Object.Add<Sparrow>();
        }
    }
}
