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

    private static readonly AttackLook Dust = new(LookFamily.ShockRing, Color.Hex(0xFFE9A8), Size: 4.5f);

    public required float Height { get; init; }

    protected override void DoDeathAction(AttackMessage? attackInfo)
    {
        GameActorContainer.UnRegister(CharacterActor);
        if (Object.ActiveInHierarchy)
            Start(Reel());
    }

    private IEnumerator<Wait> Reel()
    {
        for (var i = 0; i < Pops; i++)
        {
            var spot = Transform.Position + NavmeshUltility.RandomDirection() * CharacterActor.Agent.Radius + Vector3.UnitY * Dice.Range(0.2f, 0.9f) * Height;
            PoolingSystem.PlayEffect(Template.Named("DeathPuffFX"), spot, seconds: 1f);
            Audio.Play("hits/Burst", spot);
            yield return Wait.Seconds(SecondsBetweenPops);
        }

        Dust.Play(Transform.Position);
        Audio.Play("hits/Stone", Transform.Position);
        CameraController.Instance?.ShakeCamera(0.3f, 0.35f);
    }
}
