/*
 * Shows the running contest in the menu and opens the leaderboard on a tap. Add builds the bar
 * under a parent, and Attach later finds it there and ties it to a feature. From then on each
 * Changed event redraws it until teardown. Refresh and the tap both rely on Attach having set the
 * feature.
 */
using Velmoor.Engine.Ui;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.CampCombat.Views;

/// <summary>The contest on the HUD: how the camps stand, and for how much longer. A tap opens the ranking.</summary>
public sealed class CampCombatMenuBar : Component
{
    private CampCombatFeature? _feature;

    /// <summary>All that is seen of it. A game without the contest shows nothing.</summary>
    public required Button LeaderboardButton { get; init; }

    public required CampCombatScoreBar ScoreBar { get; init; }
    public required Image OwnLantern { get; init; }

    protected override void OnTeardown() => _feature?.Changed -= Refresh;

    public static void Attach(SceneObject menu, CampCombatFeature owner)
    {
        if (menu.FindInChildren<CampCombatMenuBar>(includeInactive: true) is not { } bar)
        {
            Log.Error("[CampCombat] MenuButtons is missing its authored CampCombat bindings.");
            return;
        }

        // Detaching first keeps a repeated Attach from leaving two subscriptions, or one to an
        // earlier owner.
        bar._feature?.Changed -= bar.Refresh;
        bar._feature = owner;
        owner.Changed += bar.Refresh;
        bar.Refresh();
    }

    /// <summary>The caller places it.</summary>
    public static CampCombatMenuBar Add(SceneObject parent)
    {
        var root = parent.AddChild("CampBar", new Box()).Sized(680f, 100f).Object;
        var plate = root.AddChild("Camps", new Panel { Look = Palette.Chip }).Filling().Object;
        // Hidden until the first Refresh. The component sits on the root, so switching the plate
        // off does not switch off the bar itself.
        plate.Active = false;
        var time = Kit.Label(plate, "Time", "", Letters.Caption with { Size = Letters.Smallest, Wrap = false }, Palette.Gold);
        time.Between(0f, 0f, 1f, 0f, new Margins(78f, -39f, 12f, 6f)).Object.Add<SeasonCountdown>();
        var bar = root.Add(new CampCombatMenuBar
        {
            LeaderboardButton = plate.Add(new TapButton { TargetGraphic = plate.Get<Panel>() }),
            ScoreBar = CampCombatScoreBar.Add(plate, height: 52f, textSize: 32f).Filling(new Margins(78f, 9f, 12f, 39f)),
            OwnLantern = Kit.Icon(plate, "Lantern", CampLook.Red.Icon, 72f).At(Spot.Left, 6f),
        });
        bar.LeaderboardButton.OnClick.Wire(bar.OpenLeaderboard);
        return bar;
    }

    private void Refresh()
    {
        var camp = _feature!;
        // Hides the whole plate before the feature is ready and before a new player's first
        // choice. A choice that is due later leaves it visible but not tappable.
        LeaderboardButton.Object.Active = camp.Ready && !CampCombatFeature.NeedsInitialSelection;
        LeaderboardButton.Interactable = !camp.NeedsSelection;
        // Without a membership there is no camp to look up, so a neutral sprite stands in.
        OwnLantern.Sprite = camp.Member is { } member ? CampLook.Of(member.CampKey).Icon : "CampSelection";
        ScoreBar.Bind(camp.Totals);
    }

    private void OpenLeaderboard() => CampLeaderboardView.Show(_feature!);
}
