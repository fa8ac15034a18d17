using QV.StylizedAnimation;
using Velmoor.Game.Attacks.Actions;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Heroes.Rows;
using Velmoor.Game.Heroes.Skills;
using static Velmoor.Game.Tests.Levels.Travel;

namespace Velmoor.Game.Tests.Heroes;

/// <summary>What all skills share: the gate, the charges and the course of a cast.</summary>
public sealed class SkillControllerTests : IDisposable
{
    private static readonly SkillData ThreeCharges = new() { Key = "Trial", Cooldown = 1500, MaxCharges = 3, CanMoveCancel = true };

    private readonly GameHost _game = MissionScene.Play(5);

    public void Dispose() => _game.Dispose();

    [Theory]
    [InlineData(0f, 1.9f, 0)] // the cooldown is rounded up to 2 seconds
    [InlineData(0f, 2.1f, 1)]
    [InlineData(0f, 6.1f, 3)]
    [InlineData(50f, 2.7f, 2)]
    [InlineData(-50f, 2.1f, 1)]
    public void Charges_come_back_one_at_a_time(float recoveryRate, float seconds, int charges)
    {
        Hero.GetStat("CooldownRecoveryRate").SetBaseValue(recoveryRate);
        var skill = Equip(ThreeCharges);
        var casts = 0;
        skill.ActionPointEvents.Add(() => casts++);
        for (var i = 0; i < 5; i++)
            skill.InitSkill();

        _game.Run(seconds);

        Assert.Equal((3, charges), (casts, skill.GetCurrentCharges()));
    }

    [Fact]
    public void A_cut_cooldown_carries_over_to_the_next_charge_and_to_the_next_controller()
    {
        var skill = Equip(ThreeCharges);
        skill.RestoreCooldownState(remaining: 0.5f, charges: 0);

        skill.ChangeElasedCooldown(-3f);
        var successor = Equip(ThreeCharges);
        successor.RestoreRuntimeState(skill.CaptureRuntimeState());

        Assert.Equal((2, 1.5f), (successor.GetCurrentCharges(), successor.GetCooldownRemaining()));
    }

    [Fact]
    public void A_skill_waits_for_its_target_its_condition_and_its_turn()
    {
        var aimed = Equip(new SkillData { RequireWeaponTarget = true });
        var lastResort = Equip(new SkillData { InitCondition = "GameActorHealthRatioLessThan", InitConditionValue = "50", CastDuration = 1500 });
        var other = Equip(ThreeCharges);
        Assert.False(aimed.CanCastSKill() || lastResort.CanCastSKill());

        Hero.SetHealthByRatio(40);
        lastResort.InitSkill();
        _game.Run(1.4f);
        Assert.False(other.CanCastSKill());
        _game.Run(0.2f);
        Assert.True(other.CanCastSKill());
    }

    [Theory]
    [InlineData("nothing", 2)]
    [InlineData("a step", 3)]
    [InlineData("its removal", 3)]
    public void An_animated_cast_pays_at_its_action_point_and_always_frees_the_hero(string interruption, int chargesLeft)
    {
        var skill = Equip(ThreeCharges);
        var timing = new StylizedAnimationInfo { StateName = "Cast" };
        skill.stylizedAnimatedEvent = skill.Object.Add(new StylizedAnimationState_CharacterActorBase { AnimationData = timing });
        skill.stylizedAnimatedEvent.SetOwner(Hero);
        skill.InitSkill();
        _game.Run(0.1f);
        Assert.True(Hero.isCastingSkill);

        if (interruption == "a step")
            Hero.OnStartMoving.Invoke();
        else if (interruption == "its removal")
            skill.Object.Destroy();
        _game.Run(1.5f);

        Assert.False(Hero.isCastingSkill || skill.isCasting);
        Assert.Equal(chargesLeft, skill.GetCurrentCharges());
    }

    private static SkillController_StylizedAnimationBase Equip(SkillData row)
    {
        var skill = Hero.Object.AddChild("Skill", new SkillController_StylizedAnimationBase());
        skill.EquipSkill(new SkillSaveData(), row, Hero);
        skill.SetOwner(Hero);
        return skill;
    }
}
