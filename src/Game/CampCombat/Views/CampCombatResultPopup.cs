/*
 * Presents a finished season: the winning camp, the player's side and the final scores. Show opens
 * the template that Build lays out, stores the callback and binds the finalized totals. Closing
 * through the button or CloseView ends in Dismiss, which reports the result as viewed before it
 * removes the popup.
 */
using Velmoor.Engine.Sound;
using Velmoor.Engine.Tweens;
using Velmoor.Engine.Ui;
using Velmoor.Game.CampCombat.Records;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Motion;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.CampCombat.Views;

/// <summary>Tells how the player's last season has ended.</summary>
public sealed class CampCombatResultPopup : PopUpView
{
    private const string TemplateName = "PopUPMenuUI_CampCombat_Result";

    /// <summary>
    /// Held until Dismiss has called it, then cleared, so a second Dismiss cannot report the same
    /// viewing again.
    /// </summary>
    private Action? _viewed;

    public required Label Title { get; init; }
    public required Panel Stage { get; init; }
    public required SceneObject VictoryRays { get; init; }
    public required Image VictoryIcon { get; init; }
    public required Label Winner { get; init; }
    public required Label Words { get; init; }
    public required CampHeading Heading { get; init; }
    public required CampCombatScoreBar ScoreBar { get; init; }

    /// <param name="isPaid">Promises the mail that a season brings.</param>
    /// <param name="onViewed">Comes once, when the player closes it, and not when it goes in any other way.</param>
    public static CampCombatResultPopup? Show(CampCombatTotals totals, string previousCamp, bool isPaid, Action? onViewed)
    {
        // Opening can yield no popup. The null-conditional steps below then do nothing, the
        // callback is dropped uncalled and the caller gets null.
        var popup = UIController.PopupUI(Template.Named(TemplateName), UILayers.Notices, fadeOtherUIs: true)?.Get<CampCombatResultPopup>();
        popup?._viewed = onViewed;
        popup?.Words.Object.Active = isPaid;
        popup?.BindResult(totals.FinalizeResult(), previousCamp);
        return popup;
    }

    /// <summary>
    /// Replaces the inherited closing, so that this way out also reports the viewing.
    /// </summary>
    public override void CloseView() => Dismiss();

    public void Dismiss()
    {
        _viewed?.Invoke();
        _viewed = null;
        UIController.CloseUIImmediately(Object);
    }

    private void BindResult(CampCombatTotals totals, string previousCamp)
    {
        // Victory is judged by the camp the player had in that season, passed in by the caller,
        // not by the present membership.
        var (winner, hasWon) = (CampLook.Of(totals.Winner), totals.Winner == previousCamp);
        LocalizedText.Write(Title, hasWon ? "CampCombat/Victory" : "CampCombat/Defeat");
        // Defeat is decided first. A win counts as uncontested when the smaller score is 0: 500 to
        // 0 gives the \"alone\" text, 500 to 1 the ordinary one. The text is written even when
        // Show has hidden the label.
        LocalizedText.Write(Words, !hasWon ? "CampCombat/DefeatText"
            : Math.Min(totals.Red, totals.Blue) == 0 ? "CampCombat/VictoryAloneText" : "CampCombat/VictoryText");
        Winner.Text = Translate.T("CampCombat/Winner", Translate.T(winner.NameTerm));
        Stage.Look = winner.Panel with { Radius = 36f, Glows = true };
        VictoryRays.Active = hasWon;
        VictoryIcon.Sprite = winner.Icon;
        VictoryIcon.Transform.PunchScale(new Vector3(0.3f, 0.3f, 0f), 0.7f, swings: 4).Unscaled();
        Heading.BindPickedSide(previousCamp);
        // Naming the winner makes the bar enlarge that camp's number and shrink the other.
        ScoreBar.Bind(totals, totals.Winner);
        Audio.Play(hasWon ? "moments/Victory" : "moments/Defeat");
    }

    [Template(TemplateName)]
    private static void Build(SceneObject root)
    {
        var window = Kit.Window(root, "CampCombat/Victory");
        var stage = window.Panel("Stage", padding: 36f).Object;
        var sky = stage.AddChild("Sky", new Mask()).Filling(6f).Object;
        // Larger than its surroundings and turning, so it hangs under the Sky mask, which trims it
        // to the stage.
        var rays = sky.AddChild("Rays", new Image { Sprite = "Sunburst", Color = Palette.Gold.WithAlpha(0.35f) }).Sized(900f, 900f);
        rays.At(Spot.Center, 0f, 40f).Object.Add(new UIRotator { RotationSpeed = 12f });
        var popup = window.AsPopup(new CampCombatResultPopup
        {
            Title = window.Title,
            Stage = stage.Get<Panel>(),
            VictoryRays = rays.Object,
            VictoryIcon = Kit.Icon(stage, "Lantern", CampLook.Red.Icon, 300f),
            Winner = Kit.Label(stage, "Winner", "", Letters.Title, Palette.Cream, outline: 4.5f),
            Words = window.Text("", "Words", Letters.Centered),
            Heading = CampHeading.Add(window),
            ScoreBar = CampCombatScoreBar.Add(window.Object, height: 90f, textSize: 44f),
        });
        // Wired to Dismiss directly, which runs the callback and closes at once.
        window.Button("Continue", "CampCombat/Continue", Meaning.Go).OnClick.Wire(popup.Dismiss);
    }
}
