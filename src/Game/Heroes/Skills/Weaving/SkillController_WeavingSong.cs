/*
 * Runs the song as a buff held through a lease. SpellweaverRuntime calls TryTriggerFromBasicAttack
 * when a blow is committed, which leads through the base to StartSkill. The runtime reads
 * HasActiveSong and ActiveAttackSpeed to set the staff's speed, so it is bound on equipping and
 * released on unequipping.
 */
using Velmoor.Engine.Input;
using Velmoor.Game.Abilities;
using Velmoor.Game.Abilities.Rows;
using Velmoor.Game.Actors;
using Velmoor.Game.Data;
using Velmoor.Game.Gear;

namespace Velmoor.Game.Heroes.Skills.Weaving;

/// <summary>A tune that a blow of the staff starts, never the hero by himself. While its buff lasts the staff is faster.</summary>
public sealed class SkillController_WeavingSong : SkillControllerBase
{
    private BuffGrantLease? _activeSong;

    /// <summary>Percent; the skill's value at the last cast.</summary>
    public float ActiveAttackSpeed { get; private set; }

    /// <summary>
    /// The lease can outlast its buff, so holding one is not enough to count as playing.
    /// </summary>
    public bool HasActiveSong => _activeSong?.Buff?.RootBuffData is not null;
    public override bool CanAutoCastWhileMoving => true;

    protected override void OnDeactivated()
    {
        CancelSong();
        base.OnDeactivated();
    }

    /// <summary>
    /// Left empty so that an ordinary cast does nothing; the staff's blow calls the base version
    /// instead.
    /// </summary>
    public override void InitSkill() { }

    public void TryTriggerFromBasicAttack(UniqueWeapon weapon)
    {
        if (ActiveAndEnabled && owner is HeroBase { IsDead: false } hero && hero.uniqueWeapon == weapon && weapon.Kind == EquipmentType.Staff)
            base.InitSkill();
    }

    public override void StartSkill()
    {
        const string Key = SpellweaverRuntime.SongKey;
        // Checked before anything starts, so a missing row leaves a running song alone.
        if (GameDataManager.Instance.GetGameDataWithKey<KivBuffData>(Key) is not { } row)
        {
            Log.Error("Missing WeavingSong BuffData.", this);
            return;
        }

        base.StartSkill();
        DoActionPointEvents();
        // The old lease goes before the new one is taken, so songs never stack.
        CancelSong();
        ActiveAttackSpeed = GetSkillValue();
        var values = row.Values with
        {
            Duration = BuffDefinitionResolver.ResolveDuration(row, this),
            Value = ActiveAttackSpeed.ToString(),
        };
        _activeSong = owner!.AcquireBuff(Key, this, Key, resolvedDefinitions: [row.CopyForGrant(row, save: null, values)]);
        EndSkill();
        // Applies the new speed now instead of at the runtime's next frame.
        SpellweaverRuntime.Of(owner)?.RefreshBasicSpeed();
    }

    public void CancelSong()
    {
        _activeSong?.Dispose();
        _activeSong = null;
    }

    protected override void OnSkillEquipped()
    {
        if (owner is HeroBase hero)
            SpellweaverRuntime.GetOrCreate(hero).BindSong(this);
    }

    protected override void OnSkillUnequipping()
    {
        CancelSong();
        SpellweaverRuntime.Of(owner)?.UnbindSong(this);
    }
}
