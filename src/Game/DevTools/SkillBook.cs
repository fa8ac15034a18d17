using Velmoor.Game.Actors;
using Velmoor.Game.Actors.Behaviours;
using Velmoor.Game.Data;
using Velmoor.Game.Gear;
using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Heroes.Rows;
using Velmoor.Game.Save;

namespace Velmoor.Game.DevTools;

/// <summary>Hands out skills for tests and test scenes. In an arena they cast after <see cref="Arena.LetSkillsCast"/>.</summary>
public static class SkillBook
{
    public static SkillData RowOf(string key) =>
        GameDataManager.Instance.GetGameDataWithKey<SkillData>(key)
        ?? throw new ArgumentException($"No skill has the key \"{key}\"", nameof(key));

    /// <summary>A leader whose weapon can cast it, without skills.</summary>
    public static HeroPlayer AddHeroFor(SkillData skill)
    {
        var kind = skill.GetRequiredEquipmentType();
        var hero = Arena.AddHero(Wardrobe.HeroFor(kind), isUnlocked: true);
        if (kind == EquipmentType.Staff)
            Wardrobe.Wear("HazelStaff");
        hero.RefreshSkills([]);
        return hero;
    }

    /// <summary>The player owns it from now on, and it is the hero's only skill until he is rebuilt.</summary>
    /// <param name="level">Left out, the one at which it is found.</param>
    public static SkillControllerBase Teach(HeroBase hero, SkillData skill, int? level = null)
    {
        var record = SkillSaveData.Create(skill, cards: 0, isNew: false);
        record.Level = level ?? record.Level;
        SaveHandler.Set(record);
        hero.RefreshSkills([record]);
        return hero.GetSkillControllerBySkillID(skill.ID)!;
    }

    /// <summary>Equips any skill on anybody. It is on no list, so it casts only when it is told to.</summary>
    public static SkillControllerBase Lend(CharacterActor caster, SkillData skill)
    {
        var controller = Template.Named(skill.TemplatePath).Instantiate(caster.Object).Get<SkillControllerBase>();
        controller.EquipSkill(SkillSaveData.Create(skill, cards: 0, isNew: false), skill, caster);
        controller.SetOwner(caster);
        return controller;
    }

    /// <summary>Lets a foe stand still and take a lot.</summary>
    public static void MakeTarget(Enemy foe, int health = 400)
    {
        foe.Find<EnemyTreeBehavior>()?.Destroy();
        foe.SetPauseState(true);
        foe.GetStat("MaxHealth").SetBaseValue(health);
        foe.SetHealthByRatio(100);
    }
}
