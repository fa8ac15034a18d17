using QV.GameActors;
using QV.Skills;
using Velmoor.Engine.Assets;
using Velmoor.Game.Data;
using Velmoor.Game.Gear;
using Velmoor.Game.Gear.Rows;
using Velmoor.Game.Heroes.Records;

using SkillControllerBase = Velmoor.Game.Heroes.SkillControllerBase;
using SkillData = Velmoor.Game.Heroes.Rows.SkillData;

namespace Velmoor.Game.Actors.Loadout;

/// <summary>A hero's skills, his own and those of his gear.</summary>
/// <remarks>Of several skills with one key only the one that is registered first with the hero is cast.</remarks>
internal sealed class HeroSkills(HeroBase hero)
{
    private const string SkillControllerPrefix = "SkillController_";

    private readonly OrderedDictionary<int, OwnSkill> _own = [];
    private readonly List<SkillControllerBase> _ofGear = [];
    private readonly List<SkillControllerBase> _casting = [];

    /// <summary>A skill that keeps its record and its level goes on with whatever it does.</summary>
    public void Refresh(IEnumerable<SkillSaveData> records)
    {
        var wanted = records.ToList();
        var kept = new Dictionary<int, OwnSkill>();
        foreach (var (id, own) in _own)
        {
            if (own.Skill.Exists() && wanted.Exists(own.IsFor))
                kept[id] = own;
            else
                Unequip(own.Skill);
        }

        _own.Clear();
        foreach (var record in wanted)
        {
            if (kept.TryGetValue(record.ID, out var own))
                _own[record.ID] = own;
            else
                Equip(record);
        }
    }

    public void AddOfGear(SkillControllerBase skill)
    {
        if (_ofGear.Contains(skill))
            return;
        _ofGear.Add(skill);
        skill.OnSkillStarted += HandleSkillStarted;
    }

    public void RemoveOfGear(SkillControllerBase skill)
    {
        skill.OnSkillStarted -= HandleSkillStarted;
        _ofGear.Remove(skill);
    }

    public SkillControllerBase? Find(int id)
    {
        if (_own.TryGetValue(id, out var own))
            return Selected(own.Skill) ?? own.Skill.OrNull();

        foreach (var skill in _ofGear)
        {
            if (skill.SkillData?.ID == id)
                return Selected(skill);
        }

        return null;
    }

    /// <summary>The player's own, also when it is in no slot, or that of his gear if it is better.</summary>
    public int GetLevel(int id)
    {
        var level = SkillSaveData.Find(id)?.Level ?? 0;
        foreach (var skill in _ofGear)
        {
            if (skill.SkillData?.ID == id)
                level = Math.Max(level, skill.SkillSave!.Level);
        }

        return level;
    }

    /// <summary>Each skill once: his own in the order of their slots, then those of his gear.</summary>
    public List<SkillControllerBase> ListAvailable(List<SkillControllerBase> into)
    {
        into.Clear();
        foreach (var (id, _) in _own)
            Add(id);
        foreach (var skill in _ofGear)
        {
            if (skill.SkillData is { } row)
                Add(row.ID);
        }

        return into;

        void Add(int id)
        {
            if (Find(id) is { } skill && !into.Contains(skill))
                into.Add(skill);
        }
    }

    /// <summary>All that can start do, in the same frame.</summary>
    public void CastAll(EquipmentDataBase weapon)
    {
        foreach (var skill in ListAvailable(_casting))
        {
            if (skill.Exists() && (!hero.isMoving || skill.CanAutoCastWhileMoving)
                && skill.SkillData?.EquipmentTypeCanCastThisSkill(weapon) == true)
                skill.InitSkill();
        }
    }

    public void EndCasts()
    {
        foreach (var skill in ListAvailable([]))
        {
            if (skill.isCasting)
                skill.EndSkill();
        }
    }

    private void Equip(SkillSaveData record)
    {
        if (GameDataManager.Instance.GetGameDataWithID<SkillData>(record.ID) is not { Available: true } row)
        {
            Log.Warning($"Skill:{record.ID} data is null or not available");
            return;
        }

        if (SkillControllerBase.FindTemplate(row) is not { } template)
        {
            Log.Error($"SkillControllerBase component is missing on {row.TemplatePath}");
            return;
        }

        var skill = template.Instantiate(hero.SkillsContainer).Get<SkillControllerBase>();
        skill.Object.Name = SkillControllerPrefix + row.Key;
        skill.EquipSkill(record, hero);
        skill.OnSkillStarted += HandleSkillStarted;
        foreach (var part in skill.Object.FindAll<IOwnerSettable>())
            part.SetOwner(hero);
        _own[row.ID] = new OwnSkill(skill, record, record.Level);
    }

    private void Unequip(SkillControllerBase skill)
    {
        if (!skill.Exists())
            return;

        skill.OnSkillStarted -= HandleSkillStarted;
        skill.UnEquipSkill();
        skill.Object.Destroy();
    }

    private SkillControllerBase? Selected(SkillControllerBase skill) => hero.GetSkill(skill.SkillKey) as SkillControllerBase;

    private void HandleSkillStarted(SkillControllerBase skill) => hero.HeroBar?.PlayCastSkill(skill.SkillData?.GetIcon());

    /// <summary>With the level at which it was equipped: what a skill grants by itself depends on it.</summary>
    private sealed record OwnSkill(SkillControllerBase Skill, SkillSaveData Record, int Level)
    {
        public bool IsFor(SkillSaveData record) => record == Record && record.Level == Level;
    }
}
