using QV.GameActors;
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Ui;
using Velmoor.Game.Attacks.Rows;
using Velmoor.Game.Data;
using Velmoor.Game.Gear.Cards;
using Velmoor.Game.Heroes.Rows;
using Velmoor.Game.Items.Cards;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Gear.Stats;

/// <summary>A skill in short: icon, name and damage, which is blue when the hero's gear raises it.</summary>
public sealed class SkillInfoView : Component
{
    public required Label SkillNameText { get; init; }
    public required Image SkillIcon { get; init; }
    public required Label DamageText { get; init; }

    public void Bind(SkillData skillData, CombatUnit? combatUnit)
    {
        SkillNameText.Text = ItemLook.Of(skillData).Name;
        SkillIcon.Sprite = skillData.GetIcon() ?? Sprite.None;
        var attack = GameDataManager.Instance.GetGameDataWithKey<AttackData>(skillData.AttackData);
        DamageText.Object.Active = attack is not null;
        if (attack is null)
            return;

        var damage = GameValue.GetSkillMinMaxDamage(skillData, combatUnit);
        var (min, max) = (MathF.Ceiling(damage.Min), MathF.Ceiling(damage.Max));
        var text = DamageTagPrefixSettings.ApplyConfiguredPrefix(skillData, attack, min == max ? $"{min}" : $"{min}-{max}");
        var isRaised = combatUnit?.GetStatByTag("SkillDamage").GetFinalValueFloat() > 0f;
        DamageText.Text = isRaised ? text.ColorChange("#" + EquipmentColorManager.Blue) : text;
    }
}
