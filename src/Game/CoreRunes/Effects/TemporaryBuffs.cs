/*
 * Raises a stat of each recipient for a limited time and announces it through
 * CoreRuneEffectController.Publish. Grant starts or renews a buff, and the other ways out all lead
 * to End, which takes the modifier off again. Time alone ends nothing: EndExpired has to be called
 * regularly, and until then a buff past its end still counts as running.
 */
using QV.GameActors;
using Velmoor.Game.Actors;

namespace Velmoor.Game.CoreRunes.Effects;

/// <summary>The stats that a core has raised for a while. Firing again renews a buff; it never stacks.</summary>
internal sealed class TemporaryBuffs(GameActor wearer)
{
    private readonly List<Running> _running = [];

    public bool IsRunningFor(GameActor recipient) => _running.Exists(buff => buff.Signal.Recipient == recipient);

    public void Grant(GameActor recipient, CoreRuneEffectSignal signal, string statTag, float seconds)
    {
        if (recipient.CombatUnit is null)
            return;

        // A renewal keeps the first stat, value and signal and moves only the end: 5 seconds
        // granted at 10 and again at 13 end at 18.
        var buff = _running.Find(running => running.Signal.Recipient == recipient);
        if (buff is null)
        {
            buff = new Running(new(signal.CoreKey, signal.EffectKey, statTag, signal.Magnitude, seconds, Active: true, recipient, wearer));
            buff.Modifier.AttachToCombatUnit(recipient.CombatUnit, statTag, signal.Magnitude, CalculationType.Additive);
            _running.Add(buff);
        }

        buff.EndsAt = Time.Now + seconds;
        CoreRuneEffectController.Publish(buff.Signal);
    }

    public void EndExpired()
    {
        // Runs backwards because End removes the entry from this list.
        for (var i = _running.Count - 1; i >= 0; i--)
        {
            if (Time.Now >= _running[i].EndsAt)
                End(_running[i]);
        }
    }

    public void EndFor(GameActor recipient) => _running.FindAll(buff => buff.Signal.Recipient == recipient).ForEach(End);

    public void EndAll() => _running.ToList().ForEach(End);

    /// <summary>
    /// The buff leaves the list before the count is tested, so with three recipients only the last
    /// to end publishes the inactive signal.
    /// </summary>
    private void End(Running buff)
    {
        _running.Remove(buff);
        buff.Modifier.RemoveFromCombatUnit();
        if (_running.Count == 0) // a whole pack has one card
            CoreRuneEffectController.Publish(buff.Signal with { Active = false, DurationSeconds = 0f });
    }

    private sealed class Running(CoreRuneTemporaryBuffSignal signal)
    {
        public CoreRuneTemporaryBuffSignal Signal => signal;
        public StatModifier Modifier { get; } = new();
        public float EndsAt { get; set; }
    }
}

/// <summary>A rune's buff has begun, was renewed or has ended.</summary>
/// <param name="DisplayOwner">Whose cards show it.</param>
public sealed record CoreRuneTemporaryBuffSignal(
    string CoreKey, string EffectKey, string StatTag, int Value, float DurationSeconds, bool Active, GameActor Recipient, GameActor DisplayOwner);
