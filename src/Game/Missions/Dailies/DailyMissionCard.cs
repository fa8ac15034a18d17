/*
 * Shows one daily mission as a row with its progress, reward and claim button. Add builds the row,
 * and RefreshView derives its whole look from the save record. A click on the row or on the claim
 * button asks the DailyMissionView above to claim, while a refused tap leads to directions for the
 * mission. ClaimMissionReward carries out the claim for this one card.
 */
using Velmoor.Engine.Drawing.Effects;
using Velmoor.Engine.Ui;
using Velmoor.Game.Items;
using Velmoor.Game.Items.FlyOuts;
using Velmoor.Game.Levels.Guidance;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Missions.Views;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Missions.Dailies;

/// <summary>One of today's missions in the list.</summary>
public sealed class DailyMissionCard : Component
{
    public const int DailyExperienceReward = 25;

    private const float ClaimedAlpha = 0.55f;

    /// <summary>
    /// Carries the amount of experience earned. Handlers are kept per thread, so subscribe on the
    /// thread that claims.
    /// </summary>
    [field: ThreadStatic]
    public static event Action<int>? OnCollectExperience;

    public required DailyMissionSaveData DailyMissionSave { get; init; }
    public required Panel Paper { get; init; }
    public required Label ProgressionText { get; init; }
    public required Label RewardValueText { get; init; }
    public required Button Button { get; init; }

    /// <summary>Shown while it can be claimed.</summary>
    public required SceneObject CheckIcon { get; init; }

    /// <summary>Shown once it is claimed.</summary>
    public required SceneObject MissionCompleted { get; init; }

    public required ParticleSystem Sparks { get; init; }

    public void RefreshView()
    {
        var mission = DailyMissionSave;
        var target = mission.GetEffectiveTargetValue();
        // A reached objective shows the target itself, so a value of 7 against a target of 5 reads
        // "5/5".
        ProgressionText.Text = $"{(mission.ObjectiveReached ? target : mission.CurrentValue)}/{target}";
        Paper.Look = mission.IsClaimable ? Palette.MarkedPanel : Palette.Panel;
        // One value drives both, so the claim button is visible just while the row accepts a
        // click.
        Button.Interactable = CheckIcon.Active = mission.IsClaimable;
        MissionCompleted.Active = mission.Completed;
        RewardValueText.Object.Active = !mission.Completed;
        Get<CanvasGroup>().Alpha = mission.Completed ? ClaimedAlpha : 1f;
    }

    /// <summary>
    /// Does nothing for a mission that is not claimable, so a caller may try it on any card.
    /// </summary>
    internal void ClaimMissionReward()
    {
        if (!DailyMissionSave.IsClaimable)
            return;

        // The record changes first, because RefreshView and the event's listeners should meet the
        // mission as completed.
        DailyMissionSave.MissionComplete();
        RefreshView();
        OnCollectExperience?.Invoke(DailyExperienceReward);
        Sparks.Play();
        // Without a burst controller the claim still counts and only the flying coins are missing.
        CoinBurstController.Instance?.PlayRewardBurst(ItemType.DailyExperience, DailyExperienceReward, Transform);
    }

    /// <summary>
    /// Leaves the progress text empty and the claimed state unset; RefreshView fills them in. The
    /// mission must have its data row, since the key, icon and text are read from it.
    /// </summary>
    internal static DailyMissionCard Add(SceneObject list, DailyMissionSaveData mission)
    {
        var data = mission.GetMissionData()!;
        var row = Kit.In(list).ListRow(data.Key, data.GetIcon(), data.GetMissionObjectiveText(), note: "");
        row.Box.MinHeight = 140f;
        row.Title.Style = row.Title.Style with { Size = 40f };
        row.Note!.Style = Letters.Text;
        // RefreshView fades the row through this group and fails without it.
        row.Object.Add<CanvasGroup>();
        var reward = row.Text($"<sprite name=\"DailyMissionIcon\">{DailyExperienceReward}", "Reward", Letters.Caption with { Wrap = false });
        var claim = Kit.Button(row.Object, "Claim", "Missions/Claim", Meaning.Spend).Sized(190f, 102f);
        var card = row.Object.Add(new DailyMissionCard
        {
            DailyMissionSave = mission,
            Paper = row.Object.Get<Panel>(),
            ProgressionText = row.Note,
            RewardValueText = reward,
            Button = row.AsButton(),
            CheckIcon = claim.Object,
            MissionCompleted = row.Icon("Check", 84f, "Claimed").Object,
            Sparks = MissionSparks.Add(row.Object, playsAtOnce: false),
        });
        row.Object.Get<TapButton>().OnRefused.Wire(card.TellWhere);
        claim.Sound = "interface/Reward";
        claim.OnClick.Wire(card.ButtonClick);
        card.Button.OnClick.Wire(card.ButtonClick);
        return card;
    }

    /// <summary>
    /// Stays silent for a completed mission. The condition is passed as a function, so it is
    /// evaluated when called and follows later progress.
    /// </summary>
    private void TellWhere()
    {
        var mission = DailyMissionSave;
        if (!mission.Completed)
            Directions.Give(mission.GetMissionData(), () => mission.ObjectiveReached, FindInParents<DailyMissionView>()!);
    }

    /// <summary>
    /// Goes through the view, so the card must sit somewhere below a DailyMissionView.
    /// </summary>
    private void ButtonClick() => FindInParents<DailyMissionView>()!.ClaimMissions();
}
