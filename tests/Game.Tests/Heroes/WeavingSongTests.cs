using Velmoor.Game.Abilities;
using Velmoor.Game.Actors;
using Velmoor.Game.DevTools;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Heroes.Skills.Weaving;

namespace Velmoor.Game.Tests.Heroes;

public sealed class WeavingSongTests : IDisposable
{
    private readonly SkillFight _fight = new("WeavingSong");

    private HeroPlayer Hero => _fight.Hero;
    private SpellweaverRuntime Weaver => SpellweaverRuntime.GetOrCreate(Hero);

    public void Dispose() => _fight.Dispose();

    [Fact]
    public void A_blow_starts_the_song_which_hurries_the_staff_until_it_ends()
    {
        _fight.AddFoe(0f, 4f);
        _fight.RunUntilCast();
        var speed = 1f + _fight.Row.GetSkillValue(_fight.Skill.SkillSave!.Level) / 100f;

        _fight.Game.RunUntil(() => Hero.isAttacking);
        Assert.Equal(speed, Hero.GetModifiedAnimationSpeed(), tolerance: 0.001f);
        Assert.Equal(1f, Hero.View.AttackAnimSpeedMultiplier); // or the song would count twice

        _fight.Game.Run(6.1f);
        Assert.Equal((false, 1f), (Weaver.SongActive, Hero.GetModifiedAnimationSpeed()));
    }

    [Theory]
    [InlineData(35f, 0f, 1.35f)]
    [InlineData(20f, 50f, 1.5f)]
    [InlineData(0f, 50f, 1f)]
    public void A_blow_charges_the_next_damage_skill_and_only_that(float charge, float empower, float factor)
    {
        Grant(SpellweaverFeature.Charge, charge / 2f);
        Grant(SpellweaverFeature.Charge, charge);
        Grant(SpellweaverFeature.Empower, empower);
        var (heal, sparks) = (SkillBook.Lend(Hero, SkillBook.RowOf("SecondWind")), SkillBook.Lend(Hero, SkillBook.RowOf("ArcaneVolley")));
        var foe = _fight.AddFoe(0f, 4f);
        _fight.Game.RunUntil(() => foe.GetCurrentHealth() < SkillFight.FoeHealth);

        heal.StartSkill();
        sparks.StartSkill();

        Assert.Equal(factor, SpellweaverRuntime.DamageMultiplier(sparks, sparks.ActiveCombatMessageChainId), tolerance: 0.001f);
        Assert.False(Weaver.HasCharge);
    }

    [Fact]
    public void Lightning_that_jumps_later_has_the_charge_of_its_cast()
    {
        Grant(SpellweaverFeature.Charge, 50f);
        var lightning = SkillBook.Lend(Hero, SkillBook.RowOf("ChainLightning"));
        var factors = new List<float>();
        lightning.OnAttackAfterHit.Add(hit => factors.Add(SpellweaverRuntime.DamageMultiplier(lightning, hit.combatMessageChainId)));
        _fight.AddFoe(0f, 4f);
        _fight.AddFoe(1.5f, 5f);
        _fight.Game.RunUntil(() => Weaver.HasCharge);

        lightning.StartSkill();
        _fight.Game.RunUntil(() => factors.Count == 3);

        Assert.Equal([1.5f, 1.5f, 1.5f], factors);
    }

    [Fact]
    public void Damage_heals_once_in_its_interval()
    {
        Weaver.Acquire(SpellweaverFeature.HealOnDamage, 10f, 0f, interval: 60f);
        var heals = new List<int>();
        Hero.OnHeal.Add(heals.Add);
        Hero.SetHealthByRatio(10);
        _fight.AddFoe(0f, 4f);

        _fight.Game.Run(3f);

        Assert.Equal([Hero.GetMaxHealth() / 10], heals);
    }

    [Fact]
    public void A_blow_that_hits_three_shortens_the_other_cooldowns_once()
    {
        Hero.RefreshSkills([_fight.Skill.SkillSave!, SkillSaveData.Create(SkillBook.RowOf("SecondWind"), cards: 0, isNew: false)]);
        Weaver.Acquire(SpellweaverFeature.CooldownOnBasic, 100f, secondary: 2f, interval: 0f);
        var cut = new List<string>();
        Hero.AvailableSkillControllers().ForEach(skill => skill.OnSkillCooldownReduced += reduced => cut.Add(reduced.SkillKey));
        Hero.AvailableSkillControllers()[1].ConsumeCharge();
        Enemy[] foes = [_fight.AddFoe(0f, 4f), _fight.AddFoe(0.8f, 4.2f), _fight.AddFoe(-0.8f, 4.2f)];

        _fight.Game.RunUntil(() => foes.All(foe => foe.GetCurrentHealth() < SkillFight.FoeHealth));

        Assert.Equal(["SecondWind"], cut);
    }

    [Theory]
    [InlineData("Set_Tune", 1.25f, false, false)]
    [InlineData("Set_Tune Set_Mend", 1.25f, true, false)]
    [InlineData("Set_Tune Set_Mend Set_Chorus", 1.6f, true, true)]
    public void The_abilities_of_the_choir_set_do_what_its_card_says(string keys, float factor, bool heals, bool shortensCooldowns)
    {
        Hero.RefreshSkills([_fight.Skill.SkillSave!, SkillSaveData.Create(SkillBook.RowOf("SecondWind"), cards: 0, isNew: false)]);
        var (resting, cuts) = (Hero.AvailableSkillControllers()[1], 0);
        resting.RestoreCooldownState(1000f);
        resting.OnSkillCooldownReduced += _ => cuts++;
        foreach (var key in keys.Split(' '))
            Hero.GrantAbility(key, Hero, Hero);
        Hero.SetHealthByRatio(10);
        var health = Hero.GetCurrentHealth();
        var foe = _fight.AddFoe(0f, 4f);
        _fight.Game.RunUntil(() => foe.GetCurrentHealth() < SkillFight.FoeHealth);

        var sparks = SkillBook.Lend(Hero, SkillBook.RowOf("ArcaneVolley"));
        sparks.StartSkill();
        Assert.Equal(factor, SpellweaverRuntime.DamageMultiplier(sparks, sparks.ActiveCombatMessageChainId), tolerance: 0.001f);

        _fight.Game.Run(40f);
        Assert.Equal((heals, shortensCooldowns), (Hero.GetCurrentHealth() > health, cuts > 0));
    }

    private void Grant(SpellweaverFeature feature, float value)
    {
        if (value > 0f)
            Weaver.Acquire(feature, value, 0f, 0f);
    }
}
