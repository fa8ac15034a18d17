using Velmoor.Engine.Drawing;
using Velmoor.Game.Attacks;
using Velmoor.Game.Missions.Tutorial;

namespace Velmoor.Game.Actors.Control;

/// <summary>The faint ring that shows how far the hero's weapon reaches. It shines while he stands there and is hurt from beyond it.</summary>
public sealed class ReachRing : Component
{
    private const float ShineSeconds = 3.5f; // from one shot to the next, so that it doesn't flicker

    private static readonly Color Shining = Color.Hex(0xFFB81C); // on snow, too

    private Color _faint;
    private float _shinesUntil;

    public required HeroPlayer Hero { get; init; }
    public required GroundMark Mark { get; init; }

    protected override void OnCreated() => _faint = Mark.Color;

    protected override void OnActivated() => Hero.OnDamageTaken.Add(ShineWhenOutOfReach);

    protected override void OnFrameUpdate()
    {
        var share = Math.Clamp((_shinesUntil - Time.Now) / ShineSeconds, 0f, 1f);
        Mark.Color = Color.Lerp(_faint, Shining, MathF.Sqrt(share));
    }

    protected override void OnDeactivated() => Hero.OnDamageTaken.Remove(ShineWhenOutOfReach);

    private void ShineWhenOutOfReach(AttackMessage hit)
    {
        var isStruck = hit is { attacker: Enemy { IsDead: false }, statusEffectKey: null }; // poison works on after a fight
        if (!isStruck || Hero.isMoving || Hero.isAttacking || Hero.Target.Exists())
            return;

        _shinesUntil = Time.Now + ShineSeconds;
        FirstSight.Explain("Reach");
    }
}
