using Velmoor.Engine.Ui;
using Velmoor.Game.Clock;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Shop.Buffs;

/// <summary>The cards of the three usual buffs.</summary>
public sealed class TimeLimitedBuffView : PopUpView
{
    public required Label TimeCountText { get; init; }

    protected override void OnActivated()
    {
        base.OnActivated();
        TimeLimitedBuffManager.Changed += Refresh;
        Refresh();
    }

    protected override void OnDeactivated()
    {
        TimeLimitedBuffManager.Changed -= Refresh;
        base.OnDeactivated();
    }

    public static void Open()
    {
        if (!UIController.IsShowing(nameof(TimeLimitedBuffView)))
            UIController.PopupUI(Template.Named(nameof(TimeLimitedBuffView)), UILayers.Screens);
    }

    private void Refresh()
    {
        var seconds = TimeLimitedBuffManager.Instance?.EarliestStandardRemaining() ?? 0;
        TimeCountText.Object.Active = seconds > 0;
        TimeCountText.Text = Translate.T("Shop/NextEnds", GameTimeUtlity.SecondToTimeSpanString(seconds));
    }

    [Template(nameof(TimeLimitedBuffView))]
    private static void Build(SceneObject root)
    {
        var window = Kit.Window(root, "Shop/BuffsTitle");
        window.Text("Shop/BuffsNote", "Note", Letters.Centered);
        TimeLimitedBuffPanel.Add(window, TimeLimitedBuffEffect.AttackAndMagicAttackBonus, rarity: 5);
        TimeLimitedBuffPanel.Add(window, TimeLimitedBuffEffect.AttackSpeedBonus, rarity: 2);
        TimeLimitedBuffPanel.Add(window, TimeLimitedBuffEffect.GoldBonus, rarity: 1);
        window.AsPopup(new TimeLimitedBuffView { TimeCountText = window.Text("", "NextEnds", Letters.Centered, Palette.FadedInk) });
    }
}
