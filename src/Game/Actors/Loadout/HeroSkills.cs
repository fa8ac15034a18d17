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

/// <summary>A hero's skills, his own and those of his gear. Their cooldowns outlast every rebuild.</summary>
/// <remarks>Of several skills with one key only the one that is registered first with the hero is cast.</remarks>
internal sealed class HeroSkills(HeroBase hero)
{
    private const string SkillControllerPrefix = "SkillController_";

    private readonly OrderedDictionary<int, SkillControllerBase> _own = [];
    private readonly OrderedDictionary<SkillControllerBase, Origin> _ofGear = [];
    private readonly List<SkillControllerBase> _casting = [];
    private readonly Dictionary<int, (SkillRuntimeSnapshot State, float Time)> _recharging = [];

    /// <summary>Also a skill that he went without for a while is no readier than it would be.</summary>
    public void Refresh(IEnumerable<SkillSaveData> records)
    {
        var selected = _own.Where(own => own.Value.Exists() && Selected(own.Value) == own.Value).Select(own => own.Key).ToHashSet();
        foreach (var (id, skill) in _own.Where(own => own.Value.Exists()))
        {
            if (!IsReady(skill))
                _recharging[id] = (skill.CaptureRuntimeState(), Time.Now);
            skill.OnSkillStarted -= HandleSkillStarted;
            skill.UnEquipSkill();
        }

        hero.SkillsContainer.DestroyChildren();
        _own.Clear();
        foreach (var record in records)
        {
            if (Equip(record) is not { } skill)
                continue;
            if (_recharging.Remove(record.ID, out var old))
                skill.RestoreRuntimeState(old.State, old.Time);
            if (selected.Contains(record.ID))
                Select(skill);
        }
    }

    public void AddOfGear(SkillControllerBase skill, GameActor source, string affixKey)
    {
        var origin = source is Equipment { SaveDataBase: { } save } && !string.IsNullOrWhiteSpace(save.KEY)
            ? new Origin(save.KEY, save.ID, affixKey, skill.SkillKey)
            : new Origin(null, source.Id, affixKey, skill.SkillKey);
        if (_ofGear.TryAdd(skill, origin))
            skill.OnSkillStarted += HandleSkillStarted;
    }

    public void RemoveOfGear(SkillControllerBase skill)
    {
        skill.OnSkillStarted -= HandleSkillStarted;
        _ofGear.Remove(skill);
    }

    /// <summary>Before the gear is rebuilt.</summary>
    public List<(Origin Origin, State State)> CaptureOfGear() => [.. _ofGear.Select(granted => (granted.Value, Capture(granted.Key)))];

    /// <summary>Skills of the same origin get the states in the order in which they were taken.</summary>
    public void RestoreOfGear(List<(Origin Origin, State State)> states)
    {
        foreach (var (skill, origin) in _ofGear.ToList())
        {
            var index = states.FindIndex(known => known.Origin == origin);
            if (index < 0)
                continue;

            var state = states[index].State;
            states.RemoveAt(index);
            if (state.Original == skill)
                continue;

            skill.RestoreRuntimeState(state.Runtime);
            if (state.WasSelected)
                Select(skill);
        }
    }

    public SkillControllerBase? Find(int id)
    {
        if (_own.TryGetValue(id, out var own))
            return Selected(own) ?? own.OrNull();

        foreach (var (skill, _) in _ofGear)
        {
            if (skill.SkillData?.ID == id)
                return Selected(skill);
        }

        return null;
    }

    /// <summary>Each skill once: his own in the order of their slots, then those of his gear.</summary>
    public List<SkillControllerBase> ListAvailable(List<SkillControllerBase> into)
    {
        into.Clear();
        foreach (var (id, _) in _own)
            Add(id);
        foreach (var (skill, _) in _ofGear)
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

    private static bool IsReady(SkillControllerBase skill) => skill.GetCooldownRemaining() <= 0f && !skill.IsRecharging();

    private SkillControllerBase? Equip(SkillSaveData record)
    {
        if (GameDataManager.Instance.GetGameDataWithID<SkillData>(record.ID) is not { Available: true } row)
        {
            Log.Warning($"Skill:{record.ID} data is null or not available");
            return null;
        }

        if (SkillControllerBase.FindTemplate(row) is not { } template)
        {
            Log.Error($"SkillControllerBase component is missing on {row.TemplatePath}");
            return null;
        }

        var skill = template.Instantiate(hero.SkillsContainer).Get<SkillControllerBase>();
        skill.Object.Name = SkillControllerPrefix + row.Key;
        skill.EquipSkill(record, hero);
        skill.OnSkillStarted += HandleSkillStarted;
        foreach (var part in skill.Object.FindAll<IOwnerSettable>())
            part.SetOwner(hero);
        return _own[row.ID] = skill;
    }

    private SkillControllerBase? Selected(SkillControllerBase skill) => hero.GetSkill(skill.SkillKey) as SkillControllerBase;

    private State Capture(SkillControllerBase skill) => new(skill, skill.CaptureRuntimeState(), Selected(skill) == skill);

    /// <summary>Moves it before the others of its key.</summary>
    private void Select(SkillControllerBase skill)
    {
        var registered = new List<IActorSkill>();
        while (hero.GetSkill(skill.SkillKey) is { } first)
        {
            registered.Add(first);
            hero.UnregisterSkill(first);
        }

        foreach (var each in registered.OrderBy(each => each != skill))
            hero.RegisterSkill(each);
    }

    private void HandleSkillStarted(SkillControllerBase skill) => hero.HeroBar?.PlayCastSkill(skill.SkillData?.GetIcon());

    /// <summary>What tells a skill of gear from others, also when the piece is built anew.</summary>
    internal readonly record struct Origin(string? PieceKey, int Number, string AffixKey, string SkillKey);

    internal readonly record struct State(SkillControllerBase Original, SkillRuntimeSnapshot Runtime, bool WasSelected);
}
