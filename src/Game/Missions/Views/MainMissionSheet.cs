using Velmoor.Engine.Drawing.Effects;
using Velmoor.Engine.Ui;
using Velmoor.Game.Hud;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Inventory;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.Guidance;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Missions.Rows;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Missions.Views;

/// <summary>What is seen of the main mission: its number, what to do, how far that is, and the reward.</summary>
public sealed class MainMissionSheet : UiComponent
{
    public const float Width = 780f;
    public const float Height = 200f;

    private const float CompletedCrossoutThickness = 3f;
    private static readonly PanelLook OpenLook = Palette.Paper with { Radius = 33f, EdgeWidth = 5f };
    private static readonly PanelLook ReachedLook = OpenLook with { Body = Palette.MarkedPanel.Body };

    private GetItem? _reward;

    public required Panel Paper { get; set; }
    public required Label QuestNumber { get; set; }
    public required Label MissionText { get; set; }
    public required Bar Progress { get; set; }
    public required Card Reward { get; set; }

    /// <summary>
    /// The price of a closed gate on the way. Otherwise the mission's area while the hero is in another one, with its difficulty while
    /// that is not the one that is played.
    /// </summary>
    public required Label Whereabouts { get; set; }

    public required Button ClaimButton { get; set; }

    /// <summary>All that is seen only while the mission is reached.</summary>
    public required SceneObject Completed { get; set; }

    public required ParticleSystem Sparks { get; set; }

    public void Show(MainMissionSaveData save, MissionData row)
    {
        QuestNumber.Text = "Q" + MainMissionSequence.GetDisplayNumber(save.ID, MainMissionSaveData.Rows);
        MissionText.Text = row.GetMainMissionObjectiveDesc(save.CurrentValue, save.GetEffectiveTargetValue());
        var progress = MissionProgress.Of(save, row);
        Progress.Value = progress.Share;
        Progress.Caption.Text = progress.FormatMissionProgressText(row.GetMissionObjective());
        ShowReward(row.ResolveRewardItems().FirstOrDefault());
        ShowWhereabouts(save.ObjectiveReached ? null : row);

        Paper.Look = save.ObjectiveReached ? ReachedLook : OpenLook;
        Completed.Active = save.ObjectiveReached;
        ClaimButton.Object.Active = !MainObjectiveFeature.HasPosterToStamp(); // it comes first
        ClaimButton.Get<MainMissionClaimButtonFeedback>().SetCompleted(save.ObjectiveReached);
        MissionText.Object.DestroyChildren();
        if (save.ObjectiveReached)
            CrossOutText();
    }

    public void Celebrate()
    {
        Sparks.StopAndClear();
        Sparks.Play();
    }

    internal static MainMissionSheet Add(SceneObject parent)
    {
        var paper = parent.AddChild("Sheet", new Panel { Look = OpenLook });
        var sheet = paper.Object;
        var number = Kit.Label(sheet, "Number", "", Letters.Caption with { Size = 46f, Wrap = false }, Palette.Cream, outline: 5f)
            .Sized(132f, 70f).At(Spot.BottomLeft, 18f, 14f);
        var text = Kit.Label(sheet, "Text", "", Letters.Text with { Size = 42f, Weight = 900, LineSpacing = 0.92f })
            .Filling(new Margins(28f, 12f, 186f, 82f));
        var bar = Bar.Add(sheet, "Progress", color: null).Sized(438f, 54f).At(Spot.BottomLeft, 158f, 22f);
        var reward = Card.Add(sheet, "Reward", 152f).At(Spot.Right, -22f);
        reward.Foot.Style = reward.Foot.Style with { Size = 38f };

        var tag = sheet.AddChild("Whereabouts", new Panel { Look = Palette.Banner with { Radius = 21f } }).Sized(height: 48f);
        tag.At(Spot.BottomLeft, 158f, -28f).Object.Add(new RowLayout { Padding = new Margins(21f, 0f), Alignment = Spot.Center });
        tag.Object.Add<HudPiece>();
        var whereabouts = Kit.Label(tag.Object, "Text", "", Letters.Caption with { Size = 32f, Wrap = false }, Palette.Cream, outline: 3f);

        var completed = sheet.AddChild("Completed", new Box()).Object;
        ReflectionSweep.Add(completed, OpenLook.Radius);
        Kit.Icon(completed, "Check", "Check", 76f).At(Spot.TopRight, 20f, 20f).Color = Color.Hex(0x6FCB4E);
        // On the full bar: below the sheet a press that comes too late would open something else.
        var claim = Kit.Button(completed, "Claim", "Missions/Claim", Meaning.Spend).Sized(230f, 96f).At(Spot.BottomRight, -288f, -14f);
        claim.Object.Add<MainMissionClaimButtonFeedback>();
        completed.Active = false;

        var view = sheet.Add(new MainMissionSheet
        {
            Paper = paper,
            QuestNumber = number,
            MissionText = text,
            Progress = bar,
            Reward = reward,
            Whereabouts = whereabouts,
            ClaimButton = claim,
            Completed = completed,
            Sparks = MissionSparks.Add(sheet, playsAtOnce: false),
        });
        reward.OnClick.Wire(view.TellAboutReward);
        return view;
    }

    private void TellAboutReward() => ItemInfoView.Show(_reward!, Object);

    private void ShowReward(GetItem? reward)
    {
        _reward = reward;
        Reward.Object.Active = reward is not null;
        if (reward is not null)
            Reward.ShowReward(reward);
    }

    private void ShowWhereabouts(MissionData? row)
    {
        var way = row is { AreaKey.Length: > 0 } && LevelManager.Instance?.CurrentAreaData is { } here
            && (here.GetGameMode() == GameMode.None || TravelStep.ToMission() is not null)
                ? DescribeWay(row, here.Key)
                : "";
        Whereabouts.Object.Parent!.Active = way.Length > 0;
        Whereabouts.Text = way;
    }

    /// <returns>Nothing where the hero is there, and no closed gate is in his way.</returns>
    private static string DescribeWay(MissionData row, string hereKey)
    {
        if (GpsManager.Instance?.Toll is { } gate)
            return Translate.T("Missions/OpenGateFirst", gate.PriceText);
        if (row.AreaKey == hereKey && row.CountsInCurrentTier())
            return "";

        var (area, tier) = (AreaData.GetTranslatedAreaName(row.AreaKey), row.GetTier() ?? 0);
        return tier == DifficultySystem.CurrentTier
            ? Translate.T(row.CountsInAnyArea ? "Missions/GoodHunting" : "Missions/GoTo", area)
            : Translate.T("Missions/GoToDifficulty", area, Translate.T("Difficulty_" + DifficultySystem.GetDisplayName(tier)));
    }

    private void CrossOutText()
    {
        foreach (var line in MissionText.Layout.Lines)
        {
            if (line.Right <= line.Left)
                continue;
            MissionText.Object.AddChild("CompletedCrossoutLine", new Image { Color = Color.Black, CatchesPointer = false })
                .Sized(line.Right - line.Left, CompletedCrossoutThickness)
                .At(Spot.TopLeft, line.Left, -(line.Top + line.Bottom) / 2f);
        }
    }
}
