using Velmoor.Game.Actors.Views;

namespace Velmoor.Game.Gear.Weapons;

/// <summary>Moves a weapon between the hand and the back: a rider puts it away, but not between two blows.</summary>
internal sealed class WeaponHolster(UniqueWeapon weapon)
{
    private const float DelaySeconds = 2f;

    private bool _isAttackingFromSaddle;
    private bool _isDelayed;

    private CharacterView_KIV? View => weapon.Hero?.View as CharacterView_KIV;

    public void Show(bool mounted, bool attacking)
    {
        var hasJustAttacked = _isAttackingFromSaddle;
        _isAttackingFromSaddle = mounted && attacking;
        if (!mounted || attacking)
        {
            CancelDelay();
            TakeInHand();
        }
        else if (hasJustAttacked)
        {
            _isDelayed = true;
            weapon.CallAfter(DelaySeconds, PutAway);
        }
        else if (!_isDelayed)
        {
            PutAway();
        }
    }

    public void TakeInHand() => HangOn(weapon.Kind == EquipmentType.Bow ? View?.OffHand : View?.MainHand);

    public void CancelDelay()
    {
        if (_isDelayed)
            weapon.CancelCall(PutAway);
        _isDelayed = false;
    }

    private void PutAway()
    {
        _isDelayed = false;
        HangOn(View?.WeaponHoldPoint);
    }

    private void HangOn(Transform? place)
    {
        if (place is null || weapon.Object.Parent == place.Object)
            return;
        weapon.Object.SetParent(place.Object, keepWorldPlacement: false);
        weapon.Transform.LocalPosition = Vector3.Zero;
        weapon.Transform.LocalRotation = Quaternion.Identity;
    }
}
