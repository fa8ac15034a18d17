using Velmoor.Engine.Text;
using Velmoor.Game.Actors;
using Velmoor.Game.Data;
using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Rows;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Following;

namespace Velmoor.Game.Attacks.Numbers;

/// <summary>The number of a hit, or of all hits of one cast. It jumps away from whoever dealt the blow.</summary>
public sealed class CombatMessage : FloatingNumber
{
    private const float HeavyHitScale = 2f;
    private const float TotalScale = 1.25f;
    private const float LeastWeight = 0.7f;
    private const float MostWeight = 1.2f;
    private const float HeavyShare = 0.1f; // of the defender's health

    private static readonly Color Yellow = new(255, 235, 4);

    private Vector3 _baseOffset;
    private Vector2 _projectileVelocity;

    /// <summary>Metres by which a total stands above a single hit's offset.</summary>
    public float CombinedTextYOffset { get; set; } = 1f;

    public bool UseProjectileMotion { get; set; } = true;

    // In canvas units and seconds; the pairs are the least and the most
    public Vector2 ProjectileHorizontalSpeedRange { get; set; } = new(45f, 90f);
    public Vector2 ProjectileVerticalSpeedRange { get; set; } = new(165f, 230f);
    public float ProjectileGravity { get; set; } = 300f;

    public Color NormalDamageColor { get; set; } = Color.White;
    public Color DodgeMessageColor { get; set; } = Color.Hex(0xA8E4FF);
    public Color CrushingBlowColor { get; set; } = Color.Hex(0xFF8A2E);

    /// <summary>The more of the defender's health a hit takes, the larger is its number.</summary>
    public bool ShowsWeight { get; init; }

    protected override Vector2 Flight =>
        UseProjectileMotion ? _projectileVelocity * Age - Vector2.UnitY * (ProjectileGravity * Age * Age / 2f) : Vector2.Zero;

    protected override void OnCreated() => _baseOffset = Offset;

    /// <summary>It stays where the defender stood, at twice its offset.</summary>
    public void Bind(AttackMessage hit)
    {
        var color = hit.isCrushingBlow ? CrushingBlowColor : hit.isCritical ? Yellow : NormalDamageColor;
        if (hit.isDodge)
            Write("Dodge", DodgeMessageColor, 1f, hit);
        else
            Write(Describe(hit.damage, hit), color, (hit.isCritical || hit.isCrushingBlow ? HeavyHitScale : 1f) * Weigh(hit), hit);
        SetTrackingPosition(hit.defenderPosition + Offset);
    }

    public void BindCombinedValue(int total, AttackMessage hit)
    {
        Write(Describe(total, hit), Yellow, TotalScale, hit);
        Offset += Vector3.UnitY * CombinedTextYOffset;
    }

    public void SetValue(int value) => Write(Digits.Of(value), NormalDamageColor, 1f, hit: null);

    private float Weigh(AttackMessage hit) => ShowsWeight && hit.defender is { } defender
        ? float.Lerp(LeastWeight, MostWeight, MathF.Min(hit.damage / (HeavyShare * Math.Max(defender.GetMaxHealth(), 1)), 1f))
        : 1f;

    private static string Describe(int damage, AttackMessage hit)
    {
        var skill = (hit.attacker as SkillControllerBase)?.SkillData
            ?? (hit.combatMessageGroupKey is { } key ? GameDataManager.Instance.GetGameDataWithKey<SkillData>(key) : null);
        return DamageTagPrefixSettings.ApplyConfiguredPrefix(hit, skill, hit.attackData, Digits.Of(damage).Abbreviate());
    }

    private void Write(string text, Color color, float scale, AttackMessage? hit)
    {
        (Text.Text, TextColor, TextScale, Offset) = (text, color, scale, _baseOffset);
        IsOfFoe = hit?.defender is Enemy;
        var away = hit?.attacker.OrNull() is { } attacker ? Math.Sign(hit.defenderPosition.X - attacker.Transform.Position.X) : 0;
        var side = away != 0 ? away : Dice.Range(0, 2) * 2 - 1;
        _projectileVelocity = new Vector2(
            side * Dice.Range(ProjectileHorizontalSpeedRange.X, ProjectileHorizontalSpeedRange.Y),
            Dice.Range(ProjectileVerticalSpeedRange.X, ProjectileVerticalSpeedRange.Y));
    }

    [TemplateFamily]
    private static IEnumerable<Template> All() =>
    [
        Number("DamageNumber", 44f, Color.White),
        Number("DamageNumber_Hero", 50f, Color.Hex(0xFF6A5A), showsWeight: true),
        Number("DamageNumber_DOT", 34f, Color.Hex(0xE6C8FF)),
        Number("ManaNumber", 44f, Color.Hex(0x7FC4FF)),
    ];

    private static Template Number(string name, float size, Color color, bool showsWeight = false) => new(name, root => root.Add(new CombatMessage
    {
        Text = AddText(root, size),
        NormalDamageColor = color,
        ShowsWeight = showsWeight,
        ProjectileHorizontalSpeedRange = new Vector2(50f, 380f), // wide apart, so that a flurry does not pile up on the face of its victim
        ProjectileVerticalSpeedRange = new Vector2(160f, 400f),
        Offset = new Vector3(0f, 1.1f, 0f),
        UiLayer = ScreenSpaceLayers.Numbers,
    }));
}
