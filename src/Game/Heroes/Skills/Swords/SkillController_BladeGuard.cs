using QV.GameActors;
using Velmoor.Engine.Input;
using Velmoor.Engine.Sprites;
using Velmoor.Game.Actors;
using Velmoor.Game.Data.Columns;
using Velmoor.Game.Heroes.Rows;

namespace Velmoor.Game.Heroes.Skills.Swords;

/// <summary>With a foe near, blades circle the hero for a while and take a share off all damage. The cast itself takes no time.</summary>
public sealed class SkillController_BladeGuard : SkillControllerBase
{
    [KeyOf(typeof(SkillData))] public const string Key = "BladeGuard";

    private const float VisualScale = 0.7f;

    private StatModifier? _reduction;
    private SceneObject? _visual;

    public float proximityRange { get; set; } = 3f;
    public float GuardDuration { get; set; } = 3f;
    public Template? guardVisualTemplate { get; set; }
    public float GuardRemaining { get; private set; }
    public int GuardReductionPercent { get; private set; }
    public bool HasActiveGuard => GuardRemaining > 0f;
    public Sprite? Icon => field ??= SkillData?.GetIcon();
    public override bool CanAutoCastWhileMoving => true;

    protected override void OnFrameUpdate()
    {
        base.OnFrameUpdate();
        if (_reduction is null || owner is { isPaused: true, IsDead: false })
            return;

        GuardRemaining -= Time.Delta;
        if (!HasActiveGuard || !SwordSkillTargets.CanUse(owner))
            ClearGuard();
    }

    protected override void OnDeactivated()
    {
        ClearGuard();
        base.OnDeactivated();
    }

    public override bool ShouldCancelOnMove() => false;

    public override bool CanCastSKill() =>
        SwordSkillTargets.CanUse(owner) && !HasActiveGuard && base.CanCastSKill() && SwordSkillTargets.Find(owner, proximityRange) is not null;

    public override void StartSkill()
    {
        base.StartSkill();
        ClearGuard();
        RaiseGuard(owner!);
        DoActionPointEvents();
        EndSkill();
    }

    protected override void OnSkillUnequipping() => ClearGuard();

    private void RaiseGuard(GameActor hero)
    {
        GuardReductionPercent = Math.Clamp(GetSkillValue(), 0, 100);
        GuardRemaining = GuardDuration;
        _reduction = new StatModifier { DebugName = Key };
        _reduction.AttachToCombatUnit(hero.CombatUnit, "DamageReduction", GuardReductionPercent, CalculationType.Additive);

        _visual = guardVisualTemplate?.Instantiate(hero.Object);
        _visual?.Transform.LocalPosition = Vector3.UnitY;
        _visual?.Transform.LocalScale = new Vector3(VisualScale);
    }

    private void ClearGuard()
    {
        _reduction?.RemoveFromCombatUnit();
        _visual.OrNull()?.Destroy();
        (_reduction, _visual, GuardRemaining, GuardReductionPercent) = (null, null, 0f, 0);
    }
}
