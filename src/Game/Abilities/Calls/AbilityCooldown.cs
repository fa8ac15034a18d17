namespace Velmoor.Game.Abilities.Calls;

/// <summary>The rest that an ability takes after each execution.</summary>
/// <param name="initialDelay">It rests before the first one, too.</param>
internal sealed class AbilityCooldown(float seconds, bool initialDelay)
{
    private float _secondsLeft = initialDelay ? seconds : 0f;

    public bool IsCooling => _secondsLeft > 0f;

    public void Start() => _secondsLeft = seconds;
    public void Tick(float deltaTime) => _secondsLeft = MathF.Max(0f, _secondsLeft - deltaTime);
}
