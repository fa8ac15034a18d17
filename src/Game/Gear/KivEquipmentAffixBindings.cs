/*
 * Gives an actor what an affix grants, and ties each grant to a handle that takes it back.
 * CreateHandle wraps the parties in a Context and passes it to the service, which picks ApplyStat,
 * ApplyAbility, ApplyBuff or ApplySkill by the registered type. A rolled affix is first split into
 * definitions, whose handles are gathered under one. Apply also stores that handle on the
 * equipable, while callers of CreateHandle must keep and dispose theirs.
 */
using QV.Affixes;
using QV.GameActors;
using Velmoor.Game.Actors;
using Velmoor.Game.Data;
using Velmoor.Game.Gear.Rows;
using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Heroes.Rows;

namespace Velmoor.Game.Gear;

/// <summary>Turns the grants of pieces, sets and skills into stats, abilities, buffs and skills. Each gives a handle that undoes it.</summary>
public static class KivEquipmentAffixBindings
{
    /// <summary>For a hero who has no better one.</summary>
    private const int GrantedSkillLevel = 1;

    [SharedByAllGames]
    private static readonly AffixService<Context> Service = CreateService();

    /// <param name="equipment">Who gives it: a piece, a skill, or the hero himself for a set.</param>
    /// <param name="owner">Who gets it. Once he is gone there is no handle.</param>
    public static AffixHandle? CreateHandle(
        AffixDefinition definition, GameActor equipment, GameActor owner, IAffixEquipable equipable, AffixSave? save = null) =>
        Service.Apply(definition, new Context(equipment, owner, equipable, save));

    /// <summary>One handle for all that a rolled affix gives.</summary>
    public static AffixHandle? CreateHandle(
        AffixData affix, GameActor equipment, GameActor owner, IAffixEquipable equipable, AffixSave? save = null)
    {
        // An affix may say None on purpose, and then it quietly gives nothing; " none " counts as
        // well, for spaces and case are ignored. Any other text that still reads as None is an
        // unknown type and is logged.
        if (affix.GetAffixType() == AffixType.None)
        {
            if (!affix.AffixType.Trim().Equals(nameof(AffixType.None), StringComparison.OrdinalIgnoreCase))
                Log.Warning("EquipAffix: Unknown AffixType for affix " + affix.Key);
            return null;
        }

        var all = new AffixHandle();
        // All or nothing: if the third definition fails, the first two are undone before the error
        // goes on to the caller, who has no handle to undo them with.
        try
        {
            foreach (var definition in EquipmentAffixData.Project(affix))
                all.Track(CreateHandle(definition, equipment, owner, equipable, save));
        }
        catch
        {
            all.Dispose();
            throw;
        }

        return all;
    }

    /// <summary>Grants a rolled affix until the equipable's affixes are taken off.</summary>
    public static void Apply(AffixData affix, GameActor equipment, GameActor owner, IAffixEquipable equipable, AffixSave? save)
    {
        if (CreateHandle(affix, equipment, owner, equipable, save) is { } handle)
            equipable.Equipped_AffixHandles.Add(handle);
    }

    /// <summary>
    /// Value wins over ValueKey unless it is blank. Rows of EquipmentAffixData work out their own
    /// key.
    /// </summary>
    public static string GrantKey(AffixDefinition definition) => definition switch
    {
        EquipmentAffixData row => row.GetGrantKey(),
        _ => string.IsNullOrWhiteSpace(definition.Value) ? definition.ValueKey : definition.Value,
    };

    /// <summary>Ends a grant together with the handle. Null stands for a grant that gave nothing.</summary>
    public static void Track(this AffixHandle handle, IDisposable? grant)
    {
        if (grant is not null)
            handle.Track(grant.Dispose);
    }

    /// <summary>What a stat grant changes, and by how much.</summary>
    /// <param name="save">The roll; without one the affix gives its least.</param>
    internal static (string Tag, int Amount, CalculationType Calculation) ReadStat(AffixDefinition definition, AffixSave? save)
    {
        // A definition made from a rolled affix takes its amount from that affix, since the roll
        // decides it. Others must carry a readable stat grant, or this throws.
        if (definition is EquipmentAffixData { SourceRow: { } affix })
            return (affix.StatTag, save is null ? affix.MinValue : affix.GetRolledMinMaxValue(save), affix.GetCalculationType());
        return definition.TryGetStatGrant(out var tag, out var amount)
            ? (tag, amount, definition.GetCalculationType())
            : throw new InvalidOperationException("Invalid stat grant: " + definition.Key);
    }

    private static AffixService<Context> CreateService()
    {
        var service = new AffixService<Context>(static context => context.Owner);
        service.Register(QvAffixType.StatGrant, ApplyStat);
        service.Register(QvAffixType.AbilityGrant, ApplyAbility);
        service.Register(QvAffixType.BuffGrant, ApplyBuff);
        service.Register(QvAffixType.SkillGrant, ApplySkill);
        return service;
    }

    private static void ApplyStat(AffixDefinition definition, Context context, AffixHandle handle)
    {
        var (tag, amount, calculation) = ReadStat(definition, context.Save);
        var modifier = new StatModifier { DebugName = definition.Key };
        var modifiers = context.Equipable.Equipped_StatModifiers;
        // The undo is tracked before the modifier is added and attached, so the handle can also
        // clear up after an attachment that fails.
        handle.Track(() =>
        {
            modifiers.Remove(modifier);
            modifier.RemoveFromCombatUnit();
        });
        modifiers.Add(modifier);
        modifier.AttachToCombatUnit(context.Owner.CombatUnit, tag, amount, calculation);
    }

    private static void ApplyAbility(AffixDefinition definition, Context context, AffixHandle handle)
    {
        // One rolled affix can name several abilities; any other definition names one. A refused
        // ability gives null and is passed over, and the rest are still granted.
        var keys = definition is EquipmentAffixData { SourceRow: { } affix } ? affix.GetAbilityKeys() : [GrantKey(definition)];
        foreach (var key in keys)
        {
            if (context.Owner.GrantAbility(key, context.Equipment, context.Owner, context.Save) is { } grant)
                handle.Track(grant.Dispose);
        }
    }

    private static void ApplyBuff(AffixDefinition definition, Context context, AffixHandle handle)
    {
        var key = GrantKey(definition);
        // The source key is the definition's own key, except for an EquipmentAffixData without a
        // source row, where the buff's key serves as both.
        var sourceKey = definition is EquipmentAffixData { SourceRow: null } ? key : definition.Key;
        handle.Track(context.Owner.AcquireBuff(key, context.Equipment, sourceKey, context.Save).Dispose);
    }

    private static void ApplySkill(AffixDefinition definition, Context context, AffixHandle handle)
    {
        var key = GrantKey(definition);
        // Both checks come before anything is created, so a missing skill or template leaves
        // nothing to undo.
        if (GameDataManager.Instance.GetGameDataWithKey<SkillData>(key) is not { Available: true } skill)
            throw new InvalidOperationException("Missing or unavailable equipment skill: " + key);
        var template = SkillControllerBase.FindTemplate(skill)
            ?? throw new InvalidOperationException("Missing skill prefab/controller: " + skill.TemplatePath);

        var owner = context.Owner;
        // A character carries the skill in his action container, any other actor on his own
        // object.
        var instance = template.Instantiate((owner as CharacterActor)?.ActionContainer.Object ?? owner.Object);
        var controller = instance.Get<SkillControllerBase>();
        handle.Track(() => // before the skill is bound, which may fail
        {
            // The owner or the skill may be destroyed before the handle ends, hence OrNull. Only
            // heroes keep a list of equipment skills, so for other actors the cast gives null and
            // that step falls away.
            controller.OrNull()?.UnEquipSkill();
            (owner as HeroBase)?.RemoveEquipmentSkill(controller);
            instance.OrNull()?.Active = false;
            instance.Destroy();
        });

        // The save data is made for this grant alone, at level 1, and does not come from the
        // hero's records.
        controller.EquipSkill(new SkillSaveData { ID = skill.ID, Level = GrantedSkillLevel }, skill, owner);
        // Inactive parts are included, or one that wakes later would not know its owner. The
        // hero's list takes the skill last, once it is fully bound.
        foreach (var settable in instance.FindAllInChildren<IOwnerSettable>(includeInactive: true))
            settable.SetOwner(owner);
        (owner as HeroBase)?.AddEquipmentSkill(controller);
    }

    private sealed record Context(GameActor Equipment, GameActor Owner, IAffixEquipable Equipable, AffixSave? Save);
}
