using Velmoor.Engine.Drawing;
using Velmoor.Game.Actors;
using Velmoor.Game.Actors.Enemies;
using Velmoor.Game.Levels.Props.Labels;

namespace Velmoor.Game.Levels.Spawns;

/// <summary>How much a camp has noticed of the hero: the nearer the hero, the faster its meter fills.</summary>
internal sealed class CampAlert(EnemySpawnPoint_ProjectBase camp)
{
    private const float Full = 100f;
    private const float GainPerMetreAndSecond = 10f;
    private const float LossPerSecond = 20f;

    private readonly ReachCheck _reach = new();
    private float _detectRadius;
    private float _groupAlertRadius;
    private float _alertMeter;

    public bool IsFull => _alertMeter >= Full;

    /// <summary>Until the pack wakes, if the hero stays where he is. Infinite while he is out of sight.</summary>
    public float SecondsToWake { get; private set; } = float.PositiveInfinity;

    private MapPropLabel_EnemySpawnPoint? Label => camp.Label;

    /// <summary>The meter fills for a pack that is about to come back, too, but an empty place shows no eyes.</summary>
    private bool IsAnyoneThere => camp.Enemies.Count > 0;

    /// <summary>A camp sees as far as its keenest foe. A range of 0 has no limit.</summary>
    public void Widen(EnemyCombatRules rules)
    {
        _detectRadius = MathF.Max(_detectRadius, rules.AlertRange > 0f ? rules.AlertRange : float.PositiveInfinity);
        _groupAlertRadius = MathF.Max(_groupAlertRadius, rules.GroupAlertRange > 0f ? rules.GroupAlertRange : float.PositiveInfinity);
    }

    /// <returns>Whether the meter has just filled.</returns>
    public bool Watch(HeroPlayer hero)
    {
        if (Time.Delta == 0f)
            return false;

        var distance = DistanceTo(hero);
        var isNoticed = distance < _detectRadius && _reach.IsReachable(hero, camp.Transform.Position);
        var wasFull = IsFull;
        var gain = isNoticed ? (_detectRadius - distance) * GainPerMetreAndSecond : -LossPerSecond;
        _alertMeter = Math.Clamp(_alertMeter + gain * Time.Delta, 0f, Full);
        SecondsToWake = isNoticed ? (Full - _alertMeter) / gain : float.PositiveInfinity;

        if (!isNoticed)
            Label?.SetToIdleColor();
        ShowMeter();
        Point(camp.AlertIndicator, isNoticed && !IsFull && IsAnyoneThere, hero, distance);
        return IsFull && !wasFull;
    }

    /// <summary>The pack was woken. The meter follows only when the hero is near.</summary>
    public void Raise(HeroPlayer hero)
    {
        if (DistanceTo(hero) >= _groupAlertRadius)
            return;

        _alertMeter = Full;
        Label?.SetToAlert();
        ShowMeter();
    }

    private void Point(GroundMark? indicator, bool isShown, HeroPlayer hero, float distance)
    {
        indicator?.Enabled = isShown;
        if (indicator is null || !isShown || distance == 0f)
            return;

        indicator.Transform.Forward = (hero.Transform.Position - indicator.Transform.Position).Flat();
        indicator.Radius = distance * 0.75f;
        indicator.Fill = _alertMeter / Full;
    }

    private float DistanceTo(HeroPlayer hero) => Vector3.Distance(hero.Transform.Position, camp.Transform.Position);

    private void ShowMeter()
    {
        Label?.SetFillEye(_alertMeter / Full);
        Label?.SetEyeVisible(_alertMeter > 0f && IsAnyoneThere);
    }
}
