namespace Velmoor.Game.Tests.Foes;

public sealed class ForesightTests
{
    /// <summary>Else whoever runs in rings beats every pack without looking at it.</summary>
    [Fact]
    public void Shots_find_a_hero_who_runs_in_a_ring()
    {
        using var duel = new Duel("Filer", framesPerSecond: 30);
        duel.Script("PlayAction(\"Plane\", 0)\nAttackCooldown(0.3)");
        for (var end = Time.Now + 10f; Time.Now < end; duel.Game.Step())
            duel.Hero.WarpTo(duel.Foe.Transform.Position + Vector3.Transform(Vector3.UnitZ * 6f, Angle.AroundUp(Time.Now * 45f)));

        Assert.InRange(duel.Hits.Count, duel.Begun.Count / 2, duel.Begun.Count);
    }
}
