/*
 * Builds the page of one pass and keeps it current. Each timer tick renews the time left and, when
 * the month differs from the one shown, calls BeginSeason, which empties the tier list and loads
 * its rows. OnFrameUpdate then makes the missing tier panels a few per frame, taking the number
 * already made as the index of the next row. RefreshView redraws the head, the panels made so far
 * and the claim button, and runs again after every claim or unlock.
 */
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Text;
using Velmoor.Engine.Ui;
using Velmoor.Game.Clock;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Items.Cards;
using Velmoor.Game.Save;
using Velmoor.Game.Shop.Offers.Views;
using Velmoor.Game.Shop.Passes.Records;
using Velmoor.Game.Shop.Rows;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Shop.Passes.Views;

/// <summary>The page of one pass: how far the player is, what it features, and all its tiers.</summary>
public sealed class BattlePassPanelBinding : Component
{
    /// <summary>
    /// Same order as _rows, and its count is the index of the next row to build, so both must be
    /// renewed together.
    /// </summary>
    private readonly List<BattlePassTierPanel> _tiers = [];
    private List<BattlePassRewardsData> _rows = [];
    /// <summary>
    /// Starts at 0, which is no calendar month, so the first Tick begins a season.
    /// </summary>
    private int _shownMonth;
    /// <summary>
    /// The last tier that the list scrolls to while its panels are being made.
    /// </summary>
    private int _openingTier;

    public required string PassKey { get; init; }
    public required Label TimerText { get; init; }
    public required Label TierText { get; init; }
    public required Bar ExperienceFillBar { get; init; }
    public required Image FeaturedRewardImage { get; init; }
    public required Label FeaturedText { get; init; }
    public required ItemCardReference PreviewRewardButton { get; init; }
    public required ScrollView TierList { get; init; }
    public required KitButton ClaimAllButton { get; init; }
    public required Label Help { get; init; }

    /// <summary>Fifty at once would make the screen stall as it opens.</summary>
    public int TierPanelsCreatedPerFrame { get; set; } = 2;

    protected override void OnActivated()
    {
        GameTimerManager.OnTicked += Tick;
        BattlePassRewards.OnBattlepassTierUnlocked += RefreshView;
        BattlePassRewards.OnBattlepassRewardClaimed += RefreshView;
        // Tick comes first because it may load the rows. RefreshView follows for a page reopened
        // in the same month, where Tick renews only the time.
        Tick();
        RefreshView();
    }

    protected override void OnFrameUpdate()
    {
        // Fifty rows at two per frame take 25 frames. Building pauses while the content is
        // inactive and goes on at the same row afterwards.
        for (var made = 0; made < TierPanelsCreatedPerFrame && _tiers.Count < _rows.Count && TierList.Content!.Object.Active; made++)
            AddTierPanel(_rows[_tiers.Count]);
    }

    protected override void OnDeactivated()
    {
        // The panels stay when the page closes; only the static events are let go, so that a
        // closed page is not redrawn.
        GameTimerManager.OnTicked -= Tick;
        BattlePassRewards.OnBattlepassTierUnlocked -= RefreshView;
        BattlePassRewards.OnBattlepassRewardClaimed -= RefreshView;
    }

    public void RefreshView()
    {
        var pass = BattlePassSaveData.GetBattlePassSaveData(PassKey);
        var (progress, need) = (pass.GetCurrentBattlepassRankProgress(), BattlePassSaveData.GetBattlepassExperienceNeedPerTier(PassKey));
        ShowFeaturedReward();
        // Tiers count from 0 in the save and from 1 on the page.
        TierText.Text = $"{pass.BattlePassTier() + 1}";
        ExperienceFillBar.Caption.Text = $"<sprite name=\"DailyMissionIcon\">{progress}/{need}";
        // Without the cast, whole-number division would leave the bar at 0 until the tier is full;
        // 20 of 50 gives 0.4.
        ExperienceFillBar.Value = progress / (float)need;
        // Reaches only the panels that exist by now. The others are bound to their rows when they
        // are made.
        _tiers.ForEach(static tier => tier.RefreshState());
        // Shown from two waiting rewards on, counted over all tracks, so one tier with its free
        // and premium reward due is enough. A switched-off pass has none due and hides it.
        ClaimAllButton.Object.Active = BattlePassRewards.FindDue(PassKey).Count > 1;
        // The help text and the button take turns, so exactly one of them is active.
        Help.Object.Active = !ClaimAllButton.Object.Active;
    }

    private void ClaimAll() => BattlePassRewards.ClaimAll(PassKey, ClaimAllButton.Transform);

    private void Tick()
    {
        TimerText.Text = Translate.T("Common_RemainTime") + GameTimeUtlity.SecondToTimeSpanString(BattlePassManager.GetSecondsToNextMonth());
        // Also catches a month that ends while the page is open.
        if (BattlePassManager.GetTargetMonth() != _shownMonth)
            BeginSeason();
    }

    private void BeginSeason()
    {
        _shownMonth = BattlePassManager.GetTargetMonth();
        // Cleared along with the scene objects. Otherwise RefreshView would reach destroyed panels
        // and OnFrameUpdate would start at the wrong row.
        _tiers.Clear();
        TierList.Content!.Object.DestroyChildren();
        _rows = BattlePassManager.GetRewardData(PassKey);

        var next = BattlePassSaveData.GetBattlePassSaveData(PassKey).BattlePassTier() + 1;
        // Opens two tiers past the first claimable one, but no further than the next tier. At tier
        // 4 with tier 1 unclaimed this is min(5, 3) = 3; with nothing to claim it is min(5, 7) =
        // 5.
        _openingTier = Math.Min(next, (BattlePassManager.FindFirstClaimableTier(PassKey) ?? next) + 2);
        RefreshView();
    }

    private void ShowFeaturedReward()
    {
        var companion = BattlePassManager.GetFeaturedUniqueEquipmentData(PassKey);
        // Tries the companion's own icon, then the pass's featured sprite, and shows none if both
        // are missing.
        FeaturedRewardImage.Sprite = Icons.Find("EquipmentIcons/" + companion?.AlternativeIconPath)
            ?? BattlePassManager.GetFeaturedRewardSprite(PassKey) ?? Sprite.None;
        var owned = SaveHandler.GetAll<UniqueEquipmentSaveData>().Count(piece => piece.ID == companion?.ID);
        // A companion gives its name and the number owned. Without one the main pass says nothing,
        // and a resource pass tells what it is about.
        FeaturedText.Text = companion is not null
            ? Translate.T(owned > 0 ? "Passes/CompanionOwned" : "Passes/Companion", ItemLook.Of(companion, tier: 0).Name, owned)
            : BattlePassManager.IsMainPass(PassKey) ? ""
            : Translate.T("Passes/About_" + PassKey);
        // The preview needs a companion to show, so the card is hidden without one and the rest is
        // skipped.
        PreviewRewardButton.Object.Active = companion is not null;
        if (companion is null)
            return;

        PreviewRewardButton.Show(companion, tier: 0);
        PreviewRewardButton.SetSprite("Eye");
    }

    private void AddTierPanel(BattlePassRewardsData row)
    {
        var panel = Template.Named(nameof(BattlePassTierPanel)).Instantiate(TierList.Content!.Object).Get<BattlePassTierPanel>();
        // Bound before its tier is read below, and before it joins the list that RefreshView goes
        // through.
        panel.Bind(row, PassKey);
        _tiers.Add(panel);
        // With an opening tier of 3, the list follows the panels of tiers 0 to 3 as they appear,
        // and stays put for those after.
        if (panel.Tier <= _openingTier)
            TierList.Reveal(Box.Of(panel.Object)); // the list runs down to where something is to be done
    }

    internal static BattlePassPanelBinding Add(SceneObject parent, string passKey, PanelLook look)
    {
        var page = Kit.In(parent.AddChild(passKey, new Box()).Filling().Object);
        // Inactive while its parts are put together; OnActivated needs the finished binding.
        page.Object.Active = false;
        var head = page.Row("Head", spacing: 24f);
        var picture = Showpiece.Add(head.Object, look, pictureSide: 200f, width: 270f);
        var about = head.Column("About", spacing: 9f, alignment: Spot.Left);
        about.Box.FlexibleWidth = 1f;
        about.Text("Passes/Name_" + passKey, "Name", Letters.Heading with { Size = 48f });
        var featured = about.Text("", "Featured", Letters.Small with { Size = 30f });
        var timer = about.Text("", "TimeLeft", Letters.Small, Palette.FadedInk);

        var progress = about.Row("Progress", spacing: 12f);
        var medal = progress.Object.AddChild("Medal", new Panel { Look = Palette.ChosenTab with { Radius = 39f, HasShadow = true } })
            .Sized(78f, 78f);
        var bar = progress.Bar("Experience", Color.Hex(0x5FB3F2)).Flexible(width: 1f);

        // The left margin leaves out the rank column, so that the track titles stand over the
        // reward columns.
        var tracks = page.Object.AddChild("Legend", new Box()).Sized(height: 36f).Flexible(width: 1f).Object
            .AddChild("Tracks", new Box()).Filling(new Margins(BattlePassTierPanel.RankWidth + 36f, 0f, 36f, -9f)).Object;
        // The titles are placed by the tier panel's own InColumn, so they move along if its
        // columns change.
        foreach (var track in Enum.GetValues<BattlePassRewardTierType>())
            BattlePassTierPanel.InColumn(Kit.Label(tracks, $"{track}", $"Passes/Track_{track}", Letters.Caption with { Size = 32f }), track);

        var list = page.Scroll("Tiers");
        var help = page.Text("Passes/Help", "Help", Letters.Small with { Align = TextAlign.Center }, Palette.FadedInk);
        var claimAll = page.Button("ClaimAll", "Passes/TakeAll", Meaning.Spend);

        var binding = page.Object.Add(new BattlePassPanelBinding
        {
            PassKey = passKey,
            TimerText = timer,
            TierText = Kit.Label(medal.Object, "Tier", "", Letters.Caption with { Wrap = false }, Palette.Cream, outline: 3.5f),
            ExperienceFillBar = bar,
            FeaturedRewardImage = picture,
            FeaturedText = featured,
            PreviewRewardButton = ItemCardReference.Add(picture.Object.Parent!, "Preview", side: 84f).At(Spot.BottomRight, 6f, -6f),
            TierList = list.View,
            ClaimAllButton = claimAll,
            Help = help,
        });
        // Wired last, since the handler belongs to the binding that was just made.
        claimAll.OnClick.Wire(binding.ClaimAll);
        return binding;
    }
}
