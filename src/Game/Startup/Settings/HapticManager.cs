using Velmoor.Engine.Input;
using Velmoor.Game.Attacks;
using Velmoor.Game.Items.Drops;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Startup.Settings;

/// <summary>Lets the pad rumble when a hit or a pick-up asks for it, if the player likes that.</summary>
public sealed class HapticManager : Component
{
    protected override void OnActivated()
    {
        DropItem.DropItemHaptic += Play;
        Attack.AttackHaptic += Play;
    }

    protected override void OnDeactivated()
    {
        DropItem.DropItemHaptic -= Play;
        Attack.AttackHaptic -= Play;
    }

    public static void Play(HapticType hapticType)
    {
        if (!HapticPreference.AreHapticsEnabled())
            return;

        switch (hapticType)
        {
            case HapticType.Light: Rumble.Play(strength: 0.25f, seconds: 0.04f); break;
            case HapticType.Medium: Rumble.Play(strength: 0.55f, seconds: 0.08f); break;
            case HapticType.Heavy: Rumble.Play(strength: 1f, seconds: 0.16f); break;
        }
    }
}
