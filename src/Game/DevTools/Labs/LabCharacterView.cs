using QV.CharacterViews;

namespace Velmoor.Game.DevTools.Labs;

/// <summary>Also tells the cast's own animations how fast to walk.</summary>
public sealed class LabCharacterView : CharacterViewBase
{
    protected override void ApplyAnimationSpeedParameters()
    {
        base.ApplyAnimationSpeedParameters();
        Animator.OrNull()?.SetFloat("MovementAnimSpeed", CurrentMovementAnimationSpeed);
    }
}
