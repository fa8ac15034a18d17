using Velmoor.Engine.Animation;
using Velmoor.Engine.Drawing.Effects;
using Velmoor.Engine.Sound;
using Velmoor.Game.Actors;
using Velmoor.Game.Actors.Views;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Gear.Rows;

namespace Velmoor.Game.Gear;

/// <summary>Appears under a hero who has run for a while and carries his body. The hero himself still does the walking.</summary>
public sealed class Mount : UniqueEquipment
{
    private HeroBase? _rider;

    /// <summary>Where the hero's feet would be if he stood.</summary>
    public required Transform mountPoint { get; init; }

    /// <summary>Its body, seen only while it is ridden.</summary>
    public required SceneObject mountCharacter { get; init; }

    public required Animator mountAnimator { get; init; }
    public required ParticleSystem walkSmoke { get; init; }

    /// <summary>Hides its coming and going.</summary>
    public required ParticleSystem Puff { get; init; }

    protected override void OnTeardown()
    {
        ThrowRider();
        base.OnTeardown();
    }

    public override void Equip(EquipmentSaveData save, EquipmentDataBase data, GameActor wearer)
    {
        base.Equip(save, data, wearer);
        mountCharacter.Active = false;
    }

    public override void UnEquip()
    {
        ThrowRider();
        base.UnEquip();
    }

    public void Mout()
    {
        if (owner.OrNull() is not HeroBase hero)
            return;

        _rider = hero;
        walkSmoke.Play();
        Puff.Play();
        Audio.Play("swings/Dash", Transform.Position);
        mountCharacter.Active = true;
        hero.RidingStatsBarOffset = hero.StatsBarOffset + Vector3.UnitY * (mountPoint.Position.Y - hero.Transform.Position.Y);
        Seat(hero, mountPoint, isRiding: true);
    }

    public void UnMount()
    {
        if (_rider.OrNull() is not { } hero)
            return;

        _rider = null;
        walkSmoke.Stop();
        Puff.Play();
        Seat(hero, hero.Root, isRiding: false);
        mountCharacter.Active = false;
    }

    public bool SupportsDirectionalMovement() => mountAnimator.HasFloat(CharacterActor.anim_x) && mountAnimator.HasFloat(CharacterActor.anim_y);

    public void SetDirectionalMovementBlend(float x, float y)
    {
        if (!SupportsDirectionalMovement())
            return;

        mountAnimator.SetFloat(CharacterActor.anim_x, x);
        mountAnimator.SetFloat(CharacterActor.anim_y, y);
    }

    private static void Seat(HeroBase hero, Transform place, bool isRiding)
    {
        var view = hero.View;
        view.Object.SetParent(place.Object, keepWorldPlacement: false);
        view.Transform.LocalPosition = Vector3.Zero;
        view.Transform.LocalRotation = Quaternion.Identity;
        (view as CharacterView_KIV)?.SetShadowActive(!isRiding);
        hero.SetRidingAnimation(isRiding);
    }

    /// <summary>The hero's body hangs on the mount and would be destroyed with it.</summary>
    private void ThrowRider()
    {
        _rider.OrNull()?.isMounted = false;
        UnMount();
    }
}
