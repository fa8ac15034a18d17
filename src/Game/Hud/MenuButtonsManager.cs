using Velmoor.Engine.Drawing.Effects;
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Ui;
using Velmoor.Game.Clock;
using Velmoor.Game.Clock.Records;
using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Heroes.Views.Party;
using Velmoor.Game.Hud.Lessons;
using Velmoor.Game.Hud.Unlocks;
using Velmoor.Game.Items;
using Velmoor.Game.Items.FlyOuts;
using Velmoor.Game.Items.RewardViews;
using Velmoor.Game.Levels;
using Velmoor.Game.Missions;
using Velmoor.Game.Missions.Dailies;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Missions.Tutorial;
using Velmoor.Game.Shop;
using Velmoor.Game.Shop.Passes;
using Velmoor.Game.Shop.Passes.Views;
using Velmoor.Game.Shop.Products;
using Velmoor.Game.Shop.Rows;
using Velmoor.Game.Shop.Sections;
using Velmoor.Game.Startup;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Hud;

/// <summary>
/// Keeps the buttons of the HUD in step with the account: it locks them until their missions, announces those that open, and
/// lets lessons point at them. It stores nothing. <see cref="MenuButtons"/> builds it.
/// </summary>
public sealed class MenuButtonsManager : Singleton
{
    private readonly Dictionary<SceneObject, bool> _missionLockStates = [];
    private readonly NewFunctionUnlockQueue _unlocks = new();
    private readonly HashSet<int> _welcomedHeroes = []; // who were looked at as soon as they were bought

    public static MenuButtonsManager? Instance => Newest<MenuButtonsManager>();

    public required MissionLockedMenuButton StatsButton { get; init; }
    public required MissionLockedMenuButton SkillsButton { get; init; }
    public required MissionLockedMenuButton EquipmentButton { get; init; }
    public required MissionLockedMenuButton ShopButton { get; init; }
    public required MissionLockedMenuButton CraftingButton { get; init; }
    public required MissionLockedMenuButton MapButton { get; init; }
    public required SceneObject DailyFreeGemsButton { get; init; }
    public required Box InventoryButton { get; init; }
    public required ParticleSystem InventoryArrivalFx { get; init; }
    public required DailyMissionManager DailyMissionManager { get; init; }
    public required TopFunctionPanel TopFunctionPanel { get; init; }
    public required Image MapDifficultyIcon { get; init; }
    public Color NightmareDifficultyColor { get; set; } = Color.Hex(0xFF00A5);
    public Color HellDifficultyColor { get; set; } = Color.Hex(0xFF4D1A);

    /// <summary>The column at the right for what comes and goes: dailies, passes, free gems.</summary>
    public required SceneObject Features { get; init; }

    /// <summary>The column at the left, which wraps into a second: offers, and heroes for sale.</summary>
    public required SceneObject Offers { get; init; }

    /// <summary>The row above the menu bar: buffs and timed rewards.</summary>
    public required SceneObject Buffs { get; init; }

    public List<MissionUnlockBinding> MissionUnlocks { get; init; } = [];
    public List<HeroShopButton> HeroShopButtons { get; init; } = [];

    public List<BattlePassButton> BattlePassButtons { get; init; } = [];

    /// <summary>One is on the screen or waits for it.</summary>
    public bool HasPendingNewFunctionUnlockPopup => _unlocks.HasWaiting || PopUPMenuUI_NewFunctionUnlock.IsOpen;

    private MenuLessons Lessons => field ??= new MenuLessons(this);

    protected override void OnActivated()
    {
        LevelManager.OnDifficultyChanged += RefreshDifficultyVisuals;
        LevelManager.OnDungeonCreated += RefreshButtons;
        DifficultySystem.AvailabilityChanged += RefreshDifficultyUnlocks;
        HeroSaveData.OnHeroUnlocked += HandleHeroUnlocked;
        Checkout.OnOfferTaken += ShowBoughtHero;
        MainMissionSaveData.OnMainMissionProgressChanged += RefreshButtons;
        SkillSaveData.OnSaveDataChanged += RefreshButtons;
        GetItemView_Chest.OnClose += RefreshButtons;
        TutorialSaveData.SkillShopTutorialProgressChanged += HandleSkillShopTutorialProgressChanged;
        TutorialSaveData.EquipmentShopTutorialProgressChanged += RefreshButtons;
        TutorialSaveData.EquipmentEquipTutorialProgressChanged += RefreshButtons;
        UIController.OnPressBack += RefreshButtons;
        BattlePassFeatureGate.OnAvailabilityChanged += FollowPassSwitches;
        RoutineManager.OnMonthPassed += RefreshButtons;
        GameTimerManager.OnTicked += RefreshFreeGemsButton;
        GameTimerSaveData.OnGameTimerSaveDataChanged += RefreshFreeGemsButton;
        CoinBurstController.Instance?.RegisterInventoryDestination(InventoryButton, InventoryArrivalFx);
        RefreshAll();
    }

    protected override void OnFrameUpdate() => Lessons.Update();

    protected override void OnDeactivated()
    {
        LevelManager.OnDifficultyChanged -= RefreshDifficultyVisuals;
        LevelManager.OnDungeonCreated -= RefreshButtons;
        DifficultySystem.AvailabilityChanged -= RefreshDifficultyUnlocks;
        HeroSaveData.OnHeroUnlocked -= HandleHeroUnlocked;
        Checkout.OnOfferTaken -= ShowBoughtHero;
        MainMissionSaveData.OnMainMissionProgressChanged -= RefreshButtons;
        SkillSaveData.OnSaveDataChanged -= RefreshButtons;
        GetItemView_Chest.OnClose -= RefreshButtons;
        TutorialSaveData.SkillShopTutorialProgressChanged -= HandleSkillShopTutorialProgressChanged;
        TutorialSaveData.EquipmentShopTutorialProgressChanged -= RefreshButtons;
        TutorialSaveData.EquipmentEquipTutorialProgressChanged -= RefreshButtons;
        UIController.OnPressBack -= RefreshButtons;
        BattlePassFeatureGate.OnAvailabilityChanged -= FollowPassSwitches;
        RoutineManager.OnMonthPassed -= RefreshButtons;
        GameTimerManager.OnTicked -= RefreshFreeGemsButton;
        GameTimerSaveData.OnGameTimerSaveDataChanged -= RefreshFreeGemsButton;
        CoinBurstController.Instance?.UnregisterInventoryDestination(InventoryButton);
        Lessons.Stop();
        _unlocks.Clear();
    }

    public static bool ShouldLockMenuButton(int currentMissionId, bool saveLoadCompleted, int unlockMissionId) =>
        !saveLoadCompleted || !MainMissionSequence.HasStartedMission(currentMissionId, unlockMissionId);

    /// <summary>Something has opened and was not announced yet.</summary>
    public static bool HasNews() => Instance is { _unlocks.HasWaiting: true };

    public static bool CanShowNews() => Instance!._unlocks.CanShow;

    public static void ShowNews() => Instance!._unlocks.ShowNext();

    /// <summary>A lesson holds the game until its button is pressed.</summary>
    public static bool HasLesson() => Instance?.Lessons.FindNext(blocksGame: true) is not null;

    public static void ShowLesson() => Instance!.Lessons.FindNext(blocksGame: true)!.Show();

    /// <summary>A hint is a hand that only points.</summary>
    public static bool HasHint() => Instance?.Lessons.FindNext(blocksGame: false) is not null;

    public static void ShowHint() => Instance!.Lessons.FindNext(blocksGame: false)!.Show();

    /// <summary>Locks come first: whether a button shows, and a lesson on it, depends on them.</summary>
    public void RefreshButtons()
    {
        RefreshMissionUnlocks();
        foreach (var pass in BattlePassButtons)
            RefreshManagedButton(pass.Object, pass.CanShow);
        RefreshFreeGemsButton();
        foreach (var hero in HeroShopButtons)
            RefreshManagedButton(hero.Object, hero.IsOffered);
        Lessons.Refresh();
    }

    /// <summary>Shows a button while its feature is available, unless a lock without a cover hides it.</summary>
    public void RefreshManagedButton(SceneObject button, bool isAvailable) => button.Active = isAvailable && !IsHiddenByMissionLock(button);

    /// <summary>Announces a function that has no button.</summary>
    /// <param name="isRelevant">Asked when its turn has come; false drops it without <paramref name="closed"/>.</param>
    public void QueueFunctionUnlockPopup(Sprite? icon, string titleTermKey, Func<bool>? isRelevant = null, Action? closed = null)
    {
        var title = ResolveNewFunctionUnlockPopupTitle(titleTermKey);
        _unlocks.Add(new NewFunctionUnlockPresentation(icon, title) { IsRelevant = isRelevant, Closed = closed });
    }

    public static string ResolveNewFunctionUnlockPopupTitle(string? termKey) =>
        string.IsNullOrWhiteSpace(termKey) ? "" : Terms.Find(termKey) is { Length: > 0 } title ? title : termKey;

    private void RefreshAll()
    {
        RefreshButtons();
        RefreshDifficultyUnlocks();
        RefreshDifficultyVisuals();
    }

    private void FollowPassSwitches(bool isAnyOn) => RefreshButtons();

    private void RefreshFreeGemsButton() => RefreshManagedButton(DailyFreeGemsButton, DailyAdsGemBundleController.HasFreeStep);

    /// <summary>Welcomes who has joined elsewhere than on the hero screen, and leads there.</summary>
    private void HandleHeroUnlocked(int heroID)
    {
        RefreshButtons();
        if (UIController.IsShowing(nameof(PartyView)))
            return;

        var title = Translate.T("PartyView/Joins", PartyManager.GetHeroName(heroID));
        _unlocks.Add(new NewFunctionUnlockPresentation(UIController.GetHeroIcon(heroID), title)
        {
            FlyTarget = Box.Of(TopFunctionPanel.Opener),
            Closed = () =>
            {
                if (!_welcomedHeroes.Contains(heroID) && !UIController.HasOpenUI()) // or the player is busy, and knows by now where to look
                    PartyView.Welcome(heroID);
            },
        });
    }

    /// <summary>Nobody waits for the end of his shopping to see whom he has paid for.</summary>
    private void ShowBoughtHero(IAPData offer)
    {
        if (offer.GetContentType() != ContentType.Hero || UIController.IsShowing(nameof(PartyView)))
            return;
        _welcomedHeroes.Add(offer.ItemID);
        PartyView.Welcome(offer.ItemID);
    }

    private void HandleSkillShopTutorialProgressChanged()
    {
        if (SkillShopTutorialGate.IsCurrentStage(SkillShopTutorialStage.ShopClosed))
            Lessons.DelaySkillEquip();
        RefreshButtons();
    }

    /// <summary>The first pass only takes note, so a start announces nothing.</summary>
    private void RefreshMissionUnlocks()
    {
        foreach (var binding in MissionUnlocks)
        {
            var isEarly = IsBeforeMission(binding);
            binding.UnlockText?.Object.Active = isEarly; // once that mission is done, only a lesson keeps it locked
            var isLocked = isEarly || IsKeptLockedByLesson(binding.Target);
            if (_missionLockStates.TryGetValue(binding.Target, out var wasLocked) && wasLocked == isLocked)
                continue;

            _missionLockStates[binding.Target] = isLocked;
            binding.ApplyMissionLock(isLocked);
            if (binding.Target == DailyMissionManager.Object)
                DailyMissionManager.SetNotificationDotSuppressed(isLocked);
            if (wasLocked && binding.UnlockPopupIconSource is { } icon)
            {
                var title = ResolveNewFunctionUnlockPopupTitle(binding.UnlockPopupTitleTermKey);
                var isKnown = false;
                binding.Target.Find<Button>()?.OnClick.Add(() => isKnown = true); // by whoever is quicker than the news
                _unlocks.Add(new NewFunctionUnlockPresentation(icon.Sprite, title) { FlyTarget = Box.Of(binding.Target), IsRelevant = () => !isKnown });
            }
        }
    }

    private static bool IsBeforeMission(MissionUnlockBinding binding) =>
        ShouldLockMenuButton(MainMissionSaveData.CurrentMissionId, GameManager.HasCompletedSaveLoad, binding.UnlockMissionId);

    /// <summary>Skills and equipment open only after the tour of the shop that gives the first of them.</summary>
    private bool IsKeptLockedByLesson(SceneObject target)
    {
        var mission = MainMissionSaveData.CurrentMissionId;
        if (target == SkillsButton.Object)
            return SkillShopTutorialGate.ShouldKeepSkillsLocked(mission, SkillShopTutorialGate.GetCurrentStage());
        return target == EquipmentButton.Object
            && EquipmentShopTutorialGate.ShouldKeepEquipmentLocked(mission, EquipmentShopTutorialGate.GetCurrentStage());
    }

    private bool IsHiddenByMissionLock(SceneObject target)
    {
        foreach (var binding in MissionUnlocks) // asked at every tick of the clock
        {
            if (binding.Target == target && binding.Blocker is null && IsBeforeMission(binding))
                return true;
        }

        return false;
    }

    private void RefreshDifficultyUnlocks() => _unlocks.AddNewDifficulties();

    private void RefreshDifficultyVisuals() => ApplyDifficultyVisuals(DifficultySystem.CurrentTier);

    private void ApplyDifficultyVisuals(int tier)
    {
        MapDifficultyIcon.Object.Active = tier is 1 or 2;
        MapDifficultyIcon.Color = tier == 1 ? NightmareDifficultyColor : HellDifficultyColor;
    }
}
