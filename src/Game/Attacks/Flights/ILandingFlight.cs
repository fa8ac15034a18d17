namespace Velmoor.Game.Attacks.Flights;

/// <summary>A flight that knows where it will come down.</summary>
public interface ILandingFlight
{
    Vector3 Destination { get; }

    /// <summary>0 at the launch, 1 on the ground.</summary>
    float Progress { get; }
}
