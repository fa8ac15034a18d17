namespace Velmoor.Game.CampCombat.Views;

/// <summary>Rocks the lanterns while the player waits, to show that the game has not frozen.</summary>
internal sealed class LanternSway : Component
{
    private const float Degrees = 8f;
    private const float SecondsPerSwing = 2f;

    protected override void OnFrameUpdate() =>
        Transform.LocalRotation = Angle.Rotation(Vector3.UnitZ * Degrees * MathF.Sin(Time.UnscaledNow * MathF.Tau / SecondsPerSwing));
}
