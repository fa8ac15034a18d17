namespace Velmoor.Game.Actors.Enemies;

/// <summary>
/// Knows where a foe has to strike to hit a running hero. Whoever runs straight at it comes to fight, and stops where his weapon reaches
/// it. But if he ran past it the last time, it reckons with that.
/// </summary>
internal sealed class Foresight(Enemy enemy)
{
    private const float StraightAngle = 15f; // degrees
    private const float StepWithinReach = 0.6f; // metres; whoever comes nearer at a run won't stop

    private bool _ranPast; // when he came near last

    public void Forget() => _ranPast = false;

    /// <summary>For every frame. How he runs off again doesn't count.</summary>
    public void Watch()
    {
        if (enemy.Target is HeroPlayer hero && MetresOutOfReach(hero) < -StepWithinReach
            && (!hero.isMoving || Vector3.Dot(hero.dragDirection, WayFrom(hero)) > 0f))
            _ranPast = hero.isMoving;
    }

    public Vector3 PlaceOf(HeroPlayer hero, float seconds)
    {
        var place = hero.PlaceIn(seconds);
        var way = (place - hero.Transform.Position).Flat();
        var isComing = LeadsHere(place) && LeadsHere(hero.PlaceIn(seconds / 2f)); // whoever runs round it may end up right behind it
        return isComing && !_ranPast ? hero.PlaceIn(seconds * Math.Clamp(MetresOutOfReach(hero) / way.Length(), 0f, 1f)) : place;

        bool LeadsHere(Vector3 spot) => Angle.Between((spot - hero.Transform.Position).Flat(), WayFrom(hero)) <= StraightAngle;
    }

    private Vector3 WayFrom(HeroPlayer hero) => (enemy.Transform.Position - hero.Transform.Position).Flat();

    private float MetresOutOfReach(HeroPlayer hero) =>
        GameActorContainer.GetDistanceToTargetEdge(hero.Transform.Position, enemy) - (hero.uniqueWeapon?.EquipmentData?.GetAttackRange() ?? 0f);
}
