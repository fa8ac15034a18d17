using Velmoor.Game.Actors;

namespace Velmoor.Game.Attacks.Numbers;

/// <summary>Floats the damage that one actor takes: a number for each hit, and a running total for the hits of one cast.</summary>
public abstract class DamageNumbers : Component
{
    private readonly List<CombinedDamageEntry> _combinedDamageEntries = [];

    public required GameActor GameActor { get; init; }
    public Template DamageNumberTemplate { get; set; } = Template.Named("DamageNumber");
    public Template DotDamageNumberTemplate { get; set; } = Template.Named("DamageNumber_DOT");

    /// <summary>Logs which kind of number each burn and each hit over time gets.</summary>
    public bool DebugCombatMessageSelection { get; set; }

    protected override void OnDeactivated()
    {
        foreach (var entry in _combinedDamageEntries)
            PoolingSystem.Instance.ReturnObjectToPool(entry.Message?.Object, 0f, childOfPoolingSystem: false);
        _combinedDamageEntries.Clear();
    }

    public void ShowDamageNumber(AttackMessage hit)
    {
        if (!hit.showDamageText)
            return;

        var isOverTime = hit.UsesDamageOverTimeCombatMessage();
        if (DebugCombatMessageSelection)
            LogSelection(hit, isOverTime);
        var number = FloatingNumber.Rent<CombatMessage>(isOverTime ? DotDamageNumberTemplate : DamageNumberTemplate);
        number.Bind(hit);
        number.Show();
        if (!isOverTime && !hit.isDodge && hit.damage >= 1 && !string.IsNullOrWhiteSpace(hit.combatMessageGroupKey))
            ShowCombinedDamageNumber(hit, number.FadeAwayTime);
    }

    private void LogSelection(AttackMessage hit, bool isOverTime)
    {
        var keys = $"attackKey={hit.attackData?.Key}, groupKey={hit.combatMessageGroupKey}";
        if (hit.isDamageOverTime || keys.Contains("Ignite", StringComparison.OrdinalIgnoreCase))
            Log.Info($"[{GetType().Name}] {keys}, isDamageOverTime={hit.isDamageOverTime}, choice={(isOverTime ? "DOT" : "Normal")}");
    }

    /// <summary>A group adds up for as long as each hit comes before the last number has faded. Its first hit shows no total.</summary>
    private void ShowCombinedDamageNumber(AttackMessage hit, float fadeAwayTime)
    {
        _combinedDamageEntries.RemoveAll(static entry => Time.Now >= entry.EndsAt);
        var entry = new CombinedDamageEntry((hit.attacker, hit.combatMessageGroupKey, hit.combatMessageChainId), hit.damage, Time.Now + fadeAwayTime);
        if (TakeEntry(entry.Key) is { } before)
        {
            var total = (int)Math.Min((long)before.TotalDamage + hit.damage, int.MaxValue);
            var number = before.Message ?? FloatingNumber.Rent<CombatMessage>(DamageNumberTemplate);
            number.BindCombinedValue(total, hit);
            number.SetTarget(GameActor.Transform);
            number.Show();
            entry = entry with { TotalDamage = total, Widget = number.Lease() };
        }

        _combinedDamageEntries.Add(entry);
    }

    private CombinedDamageEntry? TakeEntry((GameActor?, string?, int) key)
    {
        for (var i = 0; i < _combinedDamageEntries.Count; i++)
        {
            var entry = _combinedDamageEntries[i];
            if (entry.Key != key)
                continue;
            _combinedDamageEntries.RemoveAt(i);
            return entry;
        }

        return null;
    }

    private readonly record struct CombinedDamageEntry(
        (GameActor? Attacker, string? Group, int Chain) Key, int TotalDamage, float EndsAt, Lease<CombatMessage>? Widget = null)
    {
        /// <summary>Null before the second hit, and once the pool has it back.</summary>
        public CombatMessage? Message => Widget is { } widget && widget.TryGet(out var message) ? message : null;
    }
}
