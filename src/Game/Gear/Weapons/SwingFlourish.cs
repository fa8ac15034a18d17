using Velmoor.Engine.Drawing.Effects;
using Velmoor.Engine.Sound;

namespace Velmoor.Game.Gear.Weapons;

/// <summary>The sound of a weapon that cuts the air, and the streak behind its tip.</summary>
public sealed class SwingFlourish : Component
{
    private const float StreakSeconds = 0.26f;

    private Action? _endStreak;

    public required string Sound { get; init; }
    public Trail? Streak { get; init; }

    public void Play()
    {
        Audio.Play(Sound, Transform.Position);
        if (Streak is null)
            return;
        Streak.IsEmitting = true;
        CallAfter(StreakSeconds, _endStreak ??= EndStreak);
    }

    private void EndStreak() => Streak!.IsEmitting = false;
}
