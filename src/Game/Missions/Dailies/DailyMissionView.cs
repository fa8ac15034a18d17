using Velmoor.Engine.Assets;
using Velmoor.Engine.Text;
using Velmoor.Engine.Tweens;
using Velmoor.Engine.Ui;
using Velmoor.Game.Clock;
using Velmoor.Game.Data;
using Velmoor.Game.Items;
using Velmoor.Game.Items.FlyOuts;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Save;
using Velmoor.Game.Shop.Passes.Records;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Missions.Dailies;

/// <summary>Today's missions, the bar that they fill, and the chests along it.</summary>
public sealed class DailyMissionView : PopUpView
{
    public const int MaxDailyMissionExperience = 100;

    private const float CountSeconds = 0.5f;

    /// <summary>The chests along the bar, each with the experience that it needs. Its ID is that of its record in saves: a new chest gets a new one.</summary>
    private static readonly (int ID, int Need)[] AllChests = [(0, 25), (1, 50), (2, 75), (3, 100), (4, 150)];

    private Tween? _counting;
    private float _shownExperience;

    [field: ThreadStatic]
    public static event Action? OnViewClosed;

    public required Label UtcTimeNowText { get; set; }
    public required Label DailyTimerText { get; set; }
    public required SceneObject DailyMissionContainer { get; set; }
    public required Bar ExperienceBar { get; set; }
    public required Image DailyExperienceIcon { get; set; }

    protected override bool UsePopupOpenBounce => true;

    private static DailyMissionProgressSaveData Progress => DailyMissionProgressSaveData.GetDailyMissionProgressSaveData();
    private List<DailyMissionChest> Chests => FindAllInChildren<DailyMissionChest>();

    protected override void OnActivated()
    {
        base.OnActivated();
        GameTimerManager.OnTicked += Tick;
        DailyMissionSystem.OnDailyMissionsRerolled += RefreshView;
        DailyMissionSystem.OnDailyMissionStateChanged += RefreshMissions;
        DailyMissionCard.OnCollectExperience += GainDailyExperience;
        CoinBurstController.Instance?.RegisterBurstDestination(CoinBurstDestinationId.DailyExperience, DailyExperienceIcon.Box);
        RefreshView();
        Tick();
    }

    protected override void OnDeactivated()
    {
        base.OnDeactivated();
        GameTimerManager.OnTicked -= Tick;
        DailyMissionSystem.OnDailyMissionsRerolled -= RefreshView;
        DailyMissionSystem.OnDailyMissionStateChanged -= RefreshMissions;
        DailyMissionCard.OnCollectExperience -= GainDailyExperience;
        CoinBurstController.Instance?.UnregisterBurstDestination(CoinBurstDestinationId.DailyExperience, DailyExperienceIcon.Box);
        OnViewClosed?.Invoke();
    }

    public void SetExperienceText(string text) => ExperienceBar.Caption.Text = text;

    /// <summary>One press claims every mission that is reached.</summary>
    internal void ClaimMissions()
    {
        foreach (var card in FindAllInChildren<DailyMissionCard>().OrderBy(static card => card.DailyMissionSave.ID))
            card.ClaimMissionReward();
        DailyMissionSystem.NotifyMissionStateChanged();
    }

    /// <summary>One press opens every chest that is earned, and their rewards are shown together.</summary>
    internal void ClaimChests(DailyMissionChest pressed)
    {
        var chests = Chests.OrderBy(static chest => chest.DailyExperienceNeed).ThenBy(static chest => chest.ID);
        List<GetItem> rewards = [.. chests.SelectMany(static chest => chest.TryClaimRewards())];
        CoinBurstController.Instance?.PlayRewardBurst(rewards, pressed.Transform);
        GetItemHandler.GetItemsFromCodeAutoView(rewards);
        RefreshChests();
        DailyMissionSystem.NotifyMissionStateChanged();
    }

    private void RefreshView()
    {
        DailyMissionContainer.DestroyChildren();
        foreach (var mission in SaveHandler.GetAll<DailyMissionSaveData>())
            DailyMissionCard.Add(DailyMissionContainer, mission).RefreshView();

        _counting?.Kill();
        ExperienceBar.Value = Progress.DailyExperience / (float)MaxDailyMissionExperience;
        ShowExperience(Progress.DailyExperience);
        RefreshChests();
    }

    private void RefreshMissions() => FindAllInChildren<DailyMissionCard>().ForEach(static card => card.RefreshView());

    private void RefreshChests() => Chests.ForEach(static chest => chest.RefreshView());

    private void GainDailyExperience(int gain)
    {
        Progress.AddDailyExperience(gain);
        BattlePassSaveData.AddExperienceToAllActivePasses(gain);

        _counting?.Kill();
        ExperienceBar.Value = Progress.DailyExperience / (float)MaxDailyMissionExperience;
        _counting = Tween.Value(_shownExperience, Progress.DailyExperience, CountSeconds, ShowExperience).With(Ease.Linear).Unscaled().On(this);
        RefreshChests();
    }

    private void ShowExperience(float experience)
    {
        _shownExperience = experience;
        SetExperienceText($"{MathF.Round(experience)}/{MaxDailyMissionExperience}");
    }

    private void Tick()
    {
        DailyTimerText.Text = Translate.T("Common_RemainTime") + GameTimeUtlity.SecondToTimeSpanString(GameTimerManager.SecondsToNextDay());
        UtcTimeNowText.Text = "Time Now: " + GameTimerManager.GetTimeInDateTimeFormat(GameTimerManager.LocalTimeTick) + " UTC";
    }

    [ContentCheck]
    private static IEnumerable<string> FindMistakes() =>
        from key in AllChests.Select(static chest => DailyMissionChest.RewardKey(chest.Need))
        where !ShippedTables.RowsOf<GetItemsData>("GetItemsData").Any(row => row.Key == key)
        select $"tables/GetItemsData.json: found no row \"{key}\", expected what that chest of the daily missions holds";

    [ContentCheck]
    private static IEnumerable<string> FindChestsOutOfReach() =>
        from chest in AllChests
        let most = DailyMissionSystem.MissionsPerDay * DailyMissionCard.DailyExperienceReward
        where chest.Need > most
        select $"DailyMissionView.cs, AllChests: found a chest for {chest.Need}, expected at most the {most} that a day's missions bring";

    [Template(nameof(DailyMissionView))]
    private static void Build(SceneObject root)
    {
        var window = Kit.Window(root, "Missions/DailyTitle");
        var panel = window.Object.AddChild("Track", new Panel { Look = Palette.Panel }).Sized(height: 300f);
        var track = panel.Object.AddChild("Middle", new Box()).Sized(868f, 300f).Object;
        var bar = Bar.Add(track, "Experience", Color.Hex(0xF7B23E)).Sized(576f, 54f).At(Spot.TopLeft, 96f, -30f);
        var icon = Kit.Icon(track, "ExperienceIcon", "DailyMissionIcon", 78f, isOnPaper: true).At(Spot.TopLeft, 15f, -18f);
        var width = MathF.Min(DailyMissionChest.Width, 755f / AllChests.Length); // one chest more makes them all a little smaller
        foreach (var (place, (id, need)) in AllChests.Index())
        {
            var chest = DailyMissionChest.Add(track, id, need, rarity: place).At(Spot.BottomLeft, 104f + place * width, 18f);
            chest.Transform.LocalScale = new Vector3(width / DailyMissionChest.Width);
        }

        var missions = window.Grid("Missions", leastWidth: 800f);
        var timer = window.Text("", "TimeLeft", Letters.Heading with { Align = TextAlign.Center });
        window.Text("Missions/DailyEnd", "End", Letters.Centered);
        window.AsPopup(new DailyMissionView
        {
            ExperienceBar = bar,
            DailyExperienceIcon = icon,
            DailyMissionContainer = missions.Object,
            DailyTimerText = timer,
            UtcTimeNowText = window.Text("", "TimeNow", Letters.Centered, Palette.FadedInk),
        });
    }
}
