using Velmoor.Game.Attacks.Launchers;
using Velmoor.Game.Heroes.Skills.Looks;

namespace Velmoor.Game.Heroes.Skills.Transformations;

/// <summary>One turn that sends lightning all around. It is no cast and pays nothing, so only an event may start it.</summary>
public sealed class LightningWhirlwind : SkillController_CharacterActorBase
{
    public const string ANIM_LightningWhirlwind = "LightningWhirlwind";

    public required BulletLauncher bulletLauncher { get; init; }
    public required Gesture Turn { get; init; }

    protected override void OnLateFrameUpdate() => ManaTargeting.Refresh(characterActor, canChoose: true);

    public override void StartSkill()
    {
        if (!CanCastSKill())
            return;

        Turn.Play();
        AimAtOwnerTarget(bulletLauncher);
        bulletLauncher.Launch();
    }
}
