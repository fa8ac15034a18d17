using Velmoor.Game.Ui;

namespace Velmoor.Game.Heroes;

/// <summary>One figure of a hero, as every screen names and writes it.</summary>
/// <param name="StatTag">The stat that upgrades raise for it.</param>
/// <param name="Amount">By which it rises or falls.</param>
/// <param name="Text">Its value.</param>
public sealed record HeroFigure(string StatTag, string Term, string Icon, Func<StatsSnapshot, float> Amount, Func<StatsSnapshot, FormattableString> Text)
{
    public static readonly IReadOnlyList<HeroFigure> All =
    [
        new("Attack", "Attack", "Attack", stats => (float)stats.AttackMin + stats.AttackMax, stats => $"{stats.AttackMin}-{stats.AttackMax}"),
        new("MATK", "MATK", "MATK", stats => stats.MagicAttack, stats => $"+{stats.MagicAttack:0.##}%"),
        new("CriticalChance", "CriticalChance", "CriticalChance", stats => stats.CriticalChance, stats => $"{stats.CriticalChance:0.#}%"),
        new("CriticalDamage", "CriticalDamage", "CriticalDamage", stats => stats.CriticalDamage, stats => $"{stats.CriticalDamage:0.#}%"),
        new("MaxHealth", "Health", "Health", stats => stats.Health, stats => $"{stats.Health}"),
        new("Armor", "Armor", "Armor", stats => stats.Armor, stats => $"{stats.Armor:0.##}"),
        new("HealthRecovery", "Recovery", "HealthRecovery", stats => stats.Recovery, stats => $"{stats.Recovery:0.##}"),
        new("MovementSpeedBoost", "MovementSpeed", "MovementSpeed", stats => stats.MovementSpeed, stats => $"{stats.MovementSpeed:F2}"),
    ];

    public string Name => Translate.T("StatTag/" + Term);

    /// <summary>Its value for the player.</summary>
    public string Format(StatsSnapshot stats) => PlayerCulture.Write(Text(stats));

    /// <summary>Above 0 when it has risen, below when it has fallen, 0 while the player reads the same.</summary>
    public float Change(StatsSnapshot before, StatsSnapshot now) => Format(before) == Format(now) ? 0f : Amount(now) - Amount(before);

    public static HeroFigure Of(string statTag) => All.First(figure => figure.StatTag == statTag);
}
