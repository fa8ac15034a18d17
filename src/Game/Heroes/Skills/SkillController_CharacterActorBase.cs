using Velmoor.Game.Actors;
using Velmoor.Game.Ui.Steering;

namespace Velmoor.Game.Heroes.Skills;

/// <summary>A skill that takes its owner's whole attention: no other of its kind starts meanwhile. If it took the stick, it gives it back.</summary>
public class SkillController_CharacterActorBase : SkillControllerBase
{
    protected CharacterActor? characterActor { get => field.OrNull(); private set; }

    protected override void OnDeactivated()
    {
        RestoreOwnerControlIfCaptured();
        base.OnDeactivated();
    }

    protected override void OnTeardown()
    {
        RestoreOwnerControlIfCaptured();
        base.OnTeardown();
    }

    public override void SetOwner(GameActor? actor)
    {
        base.SetOwner(actor);
        characterActor = actor as CharacterActor;
    }

    public void SetCharacterActorOverride(CharacterActor? character) => characterActor = character;

    public override bool CanCastSKill() => characterActor is not { isCastingSkill: true } && base.CanCastSKill();

    public override void StartSkill()
    {
        base.StartSkill();
        (characterActor as HeroBase)?.ReleaseAttackState();
        characterActor?.SetCastingState(true);
    }

    public override void EndSkill()
    {
        base.EndSkill();
        characterActor?.SetCastingState(false);
        RestoreOwnerControlIfCaptured();
    }

    /// <summary>For a skill that can be steered: takes the stick, if its owner has it.</summary>
    protected void TakeControl()
    {
        if (InputManager.Instance is not { Controllable: { } steered } || steered != characterActor as IControllable)
            return;

        steered.MouseUp(); // he would not hear of a thumb that is lifted meanwhile
        SetControlTarget(Object);
    }

    /// <summary>A skill that is no <see cref="IControllable"/> counts as holding the stick while nobody has it.</summary>
    protected bool HasCapturedInputControl() => InputManager.Instance is { } input && input.Controllable == this as IControllable;

    protected void RestoreOwnerControlIfCaptured()
    {
        if (HasCapturedInputControl() && characterActor is IControllable)
            SetControlTarget(characterActor.Object);
    }

    private static void SetControlTarget(SceneObject target)
    {
        InputManager.Instance!.SetIControllable(target);
        InputManager.Instance.SetControlReady(true);
    }
}
