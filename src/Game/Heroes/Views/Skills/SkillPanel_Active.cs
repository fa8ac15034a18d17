/*
 * Extends the slot panel for play with gameplay cards, which the base refresh also binds to the
 * hero's skill controllers. It adds HeroPlayer.OnSkillRefreshed as a trigger, so that those
 * bindings are renewed when the hero's skills are.
 */
using Velmoor.Engine.Ui;
using Velmoor.Game.Actors;

namespace Velmoor.Game.Heroes.Views.Skills;

/// <summary>The skill bar of the HUD, which also follows the skills in play.</summary>
public sealed class SkillPanel_Active : SkillPanelBase
{
    protected override void OnActivated()
    {
        HeroPlayer.OnSkillRefreshed += RefreshView;
        base.OnActivated();
    }

    protected override void OnDeactivated()
    {
        base.OnDeactivated();
        HeroPlayer.OnSkillRefreshed -= RefreshView;
    }

    internal static SkillPanel_Active Add(SceneObject parent)
    {
        var row = parent.AddChild("SkillBar", new RowLayout { Spacing = 9f }).Sized().Object;
        return row.Add(new SkillPanel_Active { Cards = AddCards(row, SkillCard_Equipped_Gameplay.Add) });
    }
}
