using Velmoor.Engine.Sprites;
using Velmoor.Engine.Tweens;
using Velmoor.Engine.Ui;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Missions.Wanted;

/// <summary>The small poster on the HUD: who is to be hunted next, in shadow until they are met.</summary>
public sealed class WantedButton : Component
{
    public required Button Button { get; set; }
    public required Image TargetIcon { get; set; }

    public void RefreshMenu()
    {
        var target = WantedList.GetCurrentObjective();
        Object.Active = target is not null;
        if (target is null)
            return;
        TargetIcon.Sprite = WantedList.LoadEnemyIcon(target) ?? TargetIcon.Sprite;
        TargetIcon.Color = WantedList.GetProgress(target) is { Encountered: true } ? Color.White : MainObjectiveCardView.HiddenTargetColor;
    }

    public void PlayMenuIconBounce()
    {
        if (!ActiveAndEnabled)
            return;
        Tween.CompleteAll(TargetIcon.Transform);
        TargetIcon.Transform.PunchScale(new Vector3(0.25f), 0.42f, swings: 6, elasticity: 0.6f).Unscaled().EndsWithPlay(completes: true);
    }

    /// <summary>Gives the HUD its wanted panel, and the feature behind it.</summary>
    public static WantedButton Add(SceneObject menuButtons)
    {
        var paper = menuButtons.AddChild("Wanted", new Panel { Look = Palette.Paper with { Radius = 27f, EdgeWidth = 5f } }).Sized(170f, 200f);
        var icon = paper.Object.AddChild("Target", new Image { Sprite = Sprite.None, KeepsAspect = true })
            .Filling(new Margins(10f, 8f, 10f, 48f));
        Kit.Label(paper.Object, "Caption", "Missions/WantedTitle", Letters.Caption with { Size = 36f, Wrap = false }).Sized(150f, 48f)
            .At(Spot.Bottom, 0f, 8f);
        var panel = paper.Object.Add(new WantedButton { Button = paper.Object.Add(new TapButton { TargetGraphic = paper }), TargetIcon = icon });
        panel.Button.OnClick.Wire(menuButtons.Add(new MainObjectiveFeature { MenuPanel = panel }).HandleMenuButtonClicked);
        return panel;
    }
}
