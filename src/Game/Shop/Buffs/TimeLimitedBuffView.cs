using Velmoor.Engine.Ui;
using Velmoor.Game.Clock;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Shop.Buffs;

/// <summary>The cards of the three usual buffs.</summary>
public sealed class TimeLimitedBuffView : PopUpView
{
    /// <summary>The same for the one buff that isn't among them.</summary>
    internal const string RespawnTemplateName = "RespawnBuffView";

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

    public static void Open(string template = nameof(TimeLimitedBuffView))
    {
        if (!UIController.IsShowing(template))
            UIController.PopupUI(Template.Named(template), UILayers.Screens);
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

    [Template(RespawnTemplateName)]
    private static void BuildRespawn(SceneObject root)
    {
        var window = Kit.Window(root, "Shop/FasterFoes");
        TimeLimitedBuffPanel.Add(window, TimeLimitedBuffEffect.EnemyRespawnTimeReduction, rarity: 3);
        window.AsPopup(new PopUpView());
    }
}
