using Velmoor.Engine.Drawing;
using Velmoor.Game.Attacks;
using Velmoor.Game.Missions.Tutorial;

namespace Velmoor.Game.Actors.Control;

/// <summary>
/// The faint ring that shows how far the hero's weapon reaches. It shines while he stands there and is hurt from beyond it, or waits
/// a step short of a foe.
/// </summary>
public sealed class ReachRing : Component
{
    private const float ShineSeconds = 3.5f; // from one shot to the next, so that it doesn't flicker
    private const float StepMetres = 1.5f;
    private const float PatienceSeconds = 1f; // a foe on its way to him is past the ring by then
    private const float TellSeconds = 1f; // once it goes out sooner, there is nothing to explain

    private static readonly Color Shining = Color.Hex(0xFFB81C); // on snow, too

    private Color _faint;
    private float _shinesUntil;
    private float _waitedSeconds;
    private float _shoneSeconds;

    public required HeroPlayer Hero { get; init; }
    public required GroundMark Mark { get; init; }

    private bool IsIdle => !Hero.isMoving && !Hero.isAttacking && !Hero.Target.Exists();

    protected override void OnCreated() => _faint = Mark.Color;

    protected override void OnActivated() => Hero.OnDamageTaken.Add(ShineWhenOutOfReach);

    protected override void OnFrameUpdate()
    {
        _waitedSeconds = IsIdle && IsStepShortOfFoe() ? _waitedSeconds + Time.Delta : 0f;
        if (_waitedSeconds >= PatienceSeconds)
            Shine();

        if (Hero.Target.Exists())
            _shinesUntil = 0f; // he has come close enough, or had none only for a moment between two foes
        var share = Math.Clamp((_shinesUntil - Time.Now) / ShineSeconds, 0f, 1f);
        Mark.Color = Color.Lerp(_faint, Shining, MathF.Sqrt(share));

        var before = _shoneSeconds;
        _shoneSeconds = share > 0f ? before + Time.Delta : 0f;
        if (before < TellSeconds && _shoneSeconds >= TellSeconds)
            FirstSight.Explain("Reach");
    }

    protected override void OnDeactivated() => Hero.OnDamageTaken.Remove(ShineWhenOutOfReach);

    private void ShineWhenOutOfReach(AttackMessage hit)
    {
        var isStruck = hit is { attacker: Enemy { IsDead: false }, statusEffectKey: null }; // poison works on after a fight
        if (isStruck && IsIdle)
            Shine();
    }

    private bool IsStepShortOfFoe() => Hero.uniqueWeapon?.EquipmentData?.GetAttackRange() is { } reach
        && GameActorContainer.GetClosestCharacterActor(Hero.Transform.Position, reach + StepMetres, Hero) is Enemy { IsHunting: true };

    private void Shine() => _shinesUntil = Time.Now + ShineSeconds;
}
