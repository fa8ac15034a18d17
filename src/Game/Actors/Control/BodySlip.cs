using Velmoor.Engine.Pathfinding;

namespace Velmoor.Game.Actors.Control;

/// <summary>
/// Leads the running hero round the bodies of large foes, on the side to which he leans. He keeps his speed, and where that side has
/// no room, he runs through them: nobody may hold him up.
/// </summary>
internal sealed class BodySlip(HeroPlayer hero)
{
    private const float SecondsToTurn = 0.1f; // before he would touch one
    private const float Straight = 15f; // degrees: so near its middle he keeps to his side, or a trembling hand would hold him there

    private bool _runsThrough; // until he is out again, or he would run to and fro
    private float _side; // as the sign of his turn; 0 while nobody is in his way

    public Vector3 Bend(Vector3 direction)
    {
        if (FindAhead(direction) is not { } ahead)
        {
            Forget();
            return direction;
        }

        var turn = _side = TurnPast(ahead, direction);
        var bent = Vector3.Transform(direction, Angle.AroundUp(turn));
        var aside = Vector3.Transform(direction.Normalized(), Angle.AroundUp(MathF.CopySign(90f, turn)));
        _runsThrough |= Navigation.RayCast(hero.Transform.Position, ahead.Transform.Position + aside * Touching(ahead), out _, hero.Agent.Areas)
            || FindAhead(bent, besides: ahead) is not null;
        return _runsThrough ? direction : bent;
    }

    /// <summary>Whoever sets out anew may find room where there was none.</summary>
    public void Forget() => (_runsThrough, _side) = (false, 0f);

    /// <summary>A large foe into whom he would run. One who rushes past avoids nobody, and is none.</summary>
    private NavAgent? FindAhead(Vector3 direction, NavAgent? besides = null)
    {
        var actors = GameActorContainer.AllGameActors;
        for (var i = 0; i < actors.Count; i++)
        {
            if (actors[i] is Enemy { Agent: { IsSolid: true, AvoidsOthers: true, ActiveAndEnabled: true } body } && body != besides
                && TurnPast(body, direction) != 0f)
                return body;
        }

        return null;
    }

    /// <summary>The degrees by which he has to turn; 0 when he doesn't run into it.</summary>
    private float TurnPast(NavAgent body, Vector3 direction)
    {
        var way = (body.Transform.Position - hero.Transform.Position).Flat();
        var gap = (way.Length() - Touching(body)) / (hero.EffectiveMovementSpeed * SecondsToTurn);
        var (lean, least) = (Angle.SignedBetween(way, direction), MathF.Acos(Math.Clamp(gap, 0f, 1f)) / Angle.ToRadians);
        var side = _side != 0f && MathF.Abs(lean) < Straight ? _side : lean;
        return MathF.Abs(lean) < least ? MathF.CopySign(least, side) - lean : 0f;
    }

    private float Touching(NavAgent body) => hero.Agent.Radius + body.Radius;
}
