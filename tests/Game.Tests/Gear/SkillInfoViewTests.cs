using QV.GameActors;
using Velmoor.Game.DevTools;
using Velmoor.Game.Gear.Cards;
using Velmoor.Game.Gear.Stats;

namespace Velmoor.Game.Tests.Gear;

public class SkillInfoViewTests
{
    [Theory]
    [InlineData(0f, false)]
    [InlineData(20f, true)]
    public void The_damage_turns_blue_when_gear_raises_it(float skillDamage, bool isBlue)
    {
        using var game = new GameHost();
        Arena.Open();
        var unit = new CombatUnit();
        unit.GetStatByTag("SkillDamage").SetBaseValue(skillDamage);
        var view = game.Instantiate(nameof(SkillInfoView)).Get<SkillInfoView>();

        view.Bind(SkillBook.RowOf("Gatecrash"), unit);

        Assert.Matches(@"\d", view.DamageText.Layout.Text);
        Assert.Equal(isBlue, view.DamageText.Text.Contains(EquipmentColorManager.Blue));
    }
}
