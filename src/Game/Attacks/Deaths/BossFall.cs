using Velmoor.Engine.Sound;
using Velmoor.Game.Actors;
using Velmoor.Game.Actors.Cameras;
using Velmoor.Game.Attacks.Looks;

namespace Velmoor.Game.Attacks.Deaths;

/// <summary>A boss does not just fall: it pops here and there while it reels, and the ground shakes when it lands.</summary>
public sealed class BossFall : DeathResponseBase
{
    private const int Pops = 7;
    private const float SecondsBetweenPops = 0.2f;
    private const float SecondsAtRest = 0.2f; // it speaks its last words lying down, before it bursts

    private static readonly AttackLook Dust = new(LookFamily.ShockRing, Color.Hex(0xFFE9A8), Size: 4.5f);

    [ThreadStatic] private static float _endsAt;

    /// <summary>Whatever would pause the game or cover the fall waits for its end.</summary>
    public static bool IsUnderway => Time.Now < _endsAt;

    public required float Height { get; init; }

    protected override void DoDeathAction(AttackMessage? attackInfo)
    {
        GameActorContainer.UnRegister(CharacterActor);
        _endsAt = Time.Now + Boss.FallSeconds + SecondsAtRest;
        RollDrops();
        if (Object.ActiveInHierarchy)
            Start(Reel());
    }

    private IEnumerator<Wait> Reel()
    {
        for (var i = 0; i < Pops; i++)
        {
            var spot = Transform.Position + NavmeshUltility.RandomDirection() * CharacterActor.Agent.Radius;
            spot.Y += Dice.Range(0.2f, 0.9f) * Height;
            PoolingSystem.PlayEffect(Template.Named("DeathPuffFX"), spot, seconds: 1f);
            Audio.Play("hits/Burst", spot);
            yield return Wait.Seconds(SecondsBetweenPops);
        }

        Dust.Play(Transform.Position);
        Audio.Play("hits/Stone", Transform.Position);
        CameraController.Instance?.ShakeCamera(0.3f, 0.35f);
    }
}
