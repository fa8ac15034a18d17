using Velmoor.Game.Attacks.Hits;

namespace Velmoor.Game.Attacks;

/// <summary>Ticks the groups of volumes that must not stack, and can show developers where area attacks strike.</summary>
public sealed class AttackManager : Singleton
{
    private const float GizmoSeconds = 0.3f;

    private readonly List<AttackGroup> _attackGroups = [];

    public static AttackManager? Instance => Newest<AttackManager>();

    /// <summary>Draws the footprint of each area attack for a moment.</summary>
    public bool Debugging { get; set; }

    protected override void OnFrameUpdate()
    {
        for (var i = 0; i < _attackGroups.Count; i++)
            _attackGroups[i].DoAttack();
    }

    internal void AddAttackGroupToProcess(AttackGroupedDOT attack)
    {
        var group = FindGroup(attack);
        if (group is null)
            _attackGroups.Add(group = new AttackGroup(attack.AttackData!, attack.Attacker));
        group.AddAttack(attack);
    }

    internal void RemoveAttackGroupToProcess(AttackGroupedDOT attack) => FindGroup(attack)?.RemoveAttack(attack);

    internal void SpawnGizmo(in HitArea area)
    {
        if (Debugging)
            area.DrawFootprint(Color.Hex(0x3EE0FF)).DestroyAfter(GizmoSeconds);
    }

    private AttackGroup? FindGroup(AttackGroupedDOT attack) => _attackGroups.Find(group => group.AttackData == attack.AttackData);
}
