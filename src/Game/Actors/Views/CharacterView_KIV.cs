using Velmoor.Engine.Sound;

namespace Velmoor.Game.Actors.Views;

/// <summary>The look of somebody who holds weapons and rides.</summary>
public sealed class CharacterView_KIV : CharacterView
{
    public required Transform MainHand { get; init; }

    /// <summary>Holds bows.</summary>
    public required Transform OffHand { get; init; }

    /// <summary>Where a rider carries his weapon between fights.</summary>
    public required Transform WeaponHoldPoint { get; init; }

    public required SceneObject Shadow { get; init; }

    public void SetShadowActive(bool isActive) => Shadow.Active = isActive;

    public Transform GetWeaponHoldPoint() => WeaponHoldPoint;

    public void ShowRevival()
    {
        PoolingSystem.PlayEffect(Template.Named("LevelUpFX"), Transform.Position);
        Audio.Play("moments/LevelUp", Transform.Position);
    }
}
