/*
 * Fills a row with a skill's icon, name and damage range. The template builds the row and puts the
 * view on it; Bind then writes a skill into it. The damage comes from the attack that the skill
 * names and from the unit passed in, whose SkillDamage stat also decides the colour.
 */
using QV.GameActors;
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Ui;
using Velmoor.Game.Attacks.Numbers;
using Velmoor.Game.Attacks.Rows;
using Velmoor.Game.Data;
using Velmoor.Game.Gear.Cards;
using Velmoor.Game.Heroes.Rows;
using Velmoor.Game.Items.Cards;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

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
        // Set both ways, so that a view last bound to a skill without an attack shows its damage
        // again.
        DamageText.Object.Active = attack is not null;
        if (attack is null)
            return;

        var damage = GameValue.GetSkillMinMaxDamage(skillData, combatUnit);
        // Both ends are rounded up before they are compared: 11.2 and 11.9 give a single "12",
        // 11.2 and 12.5 give "12-13".
        var (min, max) = (MathF.Ceiling(damage.Min), MathF.Ceiling(damage.Max));
        var text = DamageTagPrefixSettings.ApplyConfiguredPrefix(skillData, attack, min == max ? $"{min}" : $"{min}-{max}");
        // Without a unit this compares null with 0, which is false, so the text stays plain.
        var isRaised = combatUnit?.GetStatByTag("SkillDamage").GetFinalValueFloat() > 0f;
        DamageText.Text = isRaised ? text.ColorChange("#" + EquipmentColorManager.Blue) : text;
    }

    [Template(nameof(SkillInfoView))]
    private static void Build(SceneObject root)
    {
        root.Add(new ColumnLayout());
        var row = new Pane(root).Row();
        root.Add(new SkillInfoView
        {
            SkillIcon = row.Icon(null),
            SkillNameText = row.Heading("", "Name").Flexible(width: 1f),
            DamageText = row.Text("", "Damage"),
        });
    }
}
