using Velmoor.Game.Actors;

namespace Velmoor.Game.Abilities.Legacy;

/// <summary>The boost that a duelist's opponent has for as long as the duel lasts.</summary>
internal sealed class DuelistGrant
{
    private GameActor? _opponent;
    private IDisposable? _boost;

    public bool IsHeld => _boost is not null;

    public void MoveTo(GameActor? opponent)
    {
        if (opponent == _opponent)
            return;

        _boost?.Dispose();
        _opponent = opponent;
        _boost = opponent.OrNull()?.GrantAbility("DuelistBoost", opponent, opponent);
    }
}
