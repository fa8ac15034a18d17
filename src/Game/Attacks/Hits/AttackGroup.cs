using Velmoor.Game.Actors;
using Velmoor.Game.Attacks.Rows;

namespace Velmoor.Game.Attacks.Hits;

/// <summary>The live volumes of one attack row. Their damage goes straight to the defender: it is not dodged, blocked or leeched.</summary>
internal sealed class AttackGroup(AttackData attackData, GameActor? attacker)
{
    private readonly List<AttackGroupedDOT> _attacks = [];
    private readonly List<GameActor> _defenders = [];
    private GameActor? _attacker = attacker;
    private float _lastAttackedTime;

    public AttackData AttackData => attackData;

    public void AddAttack(AttackGroupedDOT attack)
    {
        if (!_attacks.Contains(attack))
            _attacks.Add(attack);
    }

    public void RemoveAttack(AttackGroupedDOT attack) => _attacks.Remove(attack);

    public void DoAttack()
    {
        var due = _lastAttackedTime + attackData.GetTickRate();
        if (Time.Now <= due)
            return;

        _lastAttackedTime = Time.RecentOrNow(due);
        _defenders.Clear();
        foreach (var attack in _attacks)
        {
            _attacker = _attacker.OrNull() ?? attack.Attacker; // the first keeps the credit for as long as it exists
            attack.GetDefenders(_defenders);
        }

        foreach (var defender in _defenders)
        {
            if (defender.IsDead || Attack.CreateAttackMessage(_attacker, defender, attackData, default, bullet: null, 0) is not { } message)
                continue;
            message.isDamageOverTime = true;
            defender.TakeDamage(message);
        }
    }
}
