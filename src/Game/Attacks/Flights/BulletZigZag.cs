/*
 * Moves a projectile along a straight line while it swings from side to side, with a new random
 * width for each turn. The point on the line and the sideways offset are kept apart, and the place
 * is rebuilt from both, so the swing never bends the line.
 */
namespace Velmoor.Game.Attacks.Flights;

/// <summary>Darts left and right along a straight line.</summary>
public sealed class BulletZigZag : Bullet
{
    private Vector3 _centerLine;
    private Vector3 _currentPosition;
    private float _cachedZigzagAmount;
    private float _lateralOffset;
    private float _side;

    /// <summary>The least and the most metres to either side.</summary>
    public Vector2 ZigzagAmount { get; set; } = Vector2.One;

    /// <summary>How fast it moves sideways, compared with its speed.</summary>
    public float ZigZagSpeedMultiplier { get; set; } = 1f;

    protected override bool SimulatesInPhysicsStep => false;

    public void RollCachedZigzagAmount() => _cachedZigzagAmount = Dice.Range(ZigzagAmount.X, ZigzagAmount.Y);

    protected override void InitializeFlight(Vector3 position, Vector3 direction)
    {
        Transform.Forward = direction;
        (_centerLine, _currentPosition, _lateralOffset, _side) = (direction, position, 0f, 1f);
        RollCachedZigzagAmount();
    }

    protected override void ProcessBullet()
    {
        _currentPosition += _centerLine * (Speed * StepDeltaTime);
        _lateralOffset += _side * StepDeltaTime * Speed * ZigZagSpeedMultiplier;
        // Multiplying by the side lets one test serve both: at side -1, an offset of -1.2 counts
        // as 1.2.
        if (_lateralOffset * _side >= _cachedZigzagAmount)
        {
            RollCachedZigzagAmount();
            // The new width counts at once, on this side and for the next turn: with 0.6, the
            // swing runs from 0.6 to -0.6.
            _lateralOffset = _side * _cachedZigzagAmount;
            _side = -_side;
        }

        Place = _currentPosition + Vector3.Cross(Vector3.UnitY, _centerLine).Normalized() * _lateralOffset;
    }
}
