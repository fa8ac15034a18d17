/*
 * Shows one chest and keeps its state in a save record filed under its ID. No record means not yet
 * earned, an unclaimed record means ready, and a claimed one means done. RefreshView creates the
 * record once the experience suffices, and a click on the card goes through ClaimChest to the
 * DailyMissionView. TryClaimRewards then marks the record and returns the items, but grants
 * nothing itself.
 */
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Ui;
using Velmoor.Game.Data;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Inventory;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Save;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Missions.Dailies;

/// <summary>A chest below the bar of the daily missions, which opens at some amount of daily experience.</summary>
public sealed class DailyMissionChest : Component
{
    /// <summary>With the gap to the next.</summary>
    public const float Width = 151f;

    /// <summary>
    /// Also the key of the save record, so two chests with the same ID would share one state.
    /// </summary>
    public int ID { get; set; }
    public int DailyExperienceNeed { get; set; }
    public int Rarity { get; set; }

    /// <summary>The reward row that says what is in it.</summary>
    public string GetItemKey { get; set; } = "";

    public required Card Card { get; set; }
    public required SceneObject CheckIcon { get; set; }

    /// <summary>
    /// Looked up at each use, so code that has just stored a record sees it on the next read.
    /// </summary>
    private DailyMissionChestSaveData? Record => SaveHandler.GetWithKey<DailyMissionChestSaveData>($"{ID}");
    private bool IsEarned => DailyMissionProgressSaveData.GetDailyMissionProgressSaveData().DailyExperience >= DailyExperienceNeed;
    private GetItemsData? Row => GameDataManager.Instance.GetGameDataWithKey<GetItemsData>(GetItemKey);
    private GetItem? FirstReward => GetItemsData.FetchGetItemList(Row?.GetItems).FirstOrDefault();

    public void RefreshView()
    {
        // Runs before the state is read below, so a chest earned since the last refresh shows as
        // claimable at once. An existing record is kept, which preserves its claimed mark.
        if (Record is null && IsEarned)
            SaveHandler.Set(new DailyMissionChestSaveData { KEY = $"{ID}", ID = ID });

        // False without a record too, as the pattern does not match null.
        var isClaimable = Record is { Claimed: false };
        if (FirstReward is { } first)
            Card.ShowReward(first, rarity: Rarity, isNew: isClaimable);
        else
            Card.Show("Chest", rarity: Rarity, isNew: isClaimable);
        CheckIcon.Active = Record is { Claimed: true };
    }

    /// <summary>
    /// Checks for a claimed record first, so that a finished chest never shows the hint about
    /// missing experience.
    /// </summary>
    public void ClaimChest()
    {
        if (Record is { Claimed: true })
            HintViewManager.PlayMessage("CHEST_ALREADY_CLAIMED");
        else if (!IsEarned)
            TellWhatWaits();
        else
            FindInParents<DailyMissionView>()!.ClaimChests(this);
    }

    /// <summary>Marks an earned chest as claimed and gives what the caller is to grant; else nothing.</summary>
    internal List<GetItem> TryClaimRewards()
    {
        // Needs the record that RefreshView creates: a chest that is earned but not yet refreshed
        // gives an empty list, as does a claimed one.
        if (Record is not { Claimed: false } record)
            return [];
        // Checked before the record is marked, so a missing reward row leaves the chest unclaimed
        // instead of using it up for nothing.
        if (Row is not { } row)
        {
            Log.Warning($"DailyMissionChest could not find GetItemsData for key '{GetItemKey}'.");
            return [];
        }

        record.SetToClaimed();
        return GetItemsData.FetchGetItemList(row.GetItems);
    }

    /// <summary>
    /// A need of 50 gives "DailyChest_50", which must match the key of a reward row.
    /// </summary>
    internal static string RewardKey(int need) => $"DailyChest_{need}";

    internal static DailyMissionChest Add(SceneObject parent, int id, int need, int rarity)
    {
        var root = parent.AddChild($"Chest {need}", new Box()).Sized(136f, 192f).Object;
        // If the maximum were 100, a need of 120 would read "+20" and a need of 80 just "80".
        var beyond = need - DailyMissionView.MaxDailyMissionExperience; // a full bar is not yet enough
        var threshold = $"<sprite name=\"DailyMissionIcon\">{(beyond > 0 ? "+" + beyond : need)}";
        Kit.Label(root, "Need", threshold, Letters.Caption with { Size = 36f, Wrap = false }).Sized(136f, 50f).At(Spot.Top);
        var card = Card.Add(root, "Card", 136f).At(Spot.Bottom);
        card.Foot.Style = card.Foot.Style with { Size = 36f };
        // The dim sheet is what CheckIcon switches; the tick is its child and appears with it.
        var claimed = card.Object.AddChild("Claimed", new Image { Sprite = new PanelSprite(27f), Color = Palette.Dim }).Filling();
        Kit.Icon(claimed.Object, "Check", "Check", 84f);

        var chest = root.Add(new DailyMissionChest
        {
            ID = id,
            DailyExperienceNeed = need,
            Rarity = rarity,
            GetItemKey = RewardKey(need),
            Card = card,
            CheckIcon = claimed.Object,
        });
        card.OnClick.Wire(chest.ClaimChest);
        return chest;
    }

    /// <summary>
    /// Shows the first reward as a preview when there is one; the message about missing experience
    /// comes either way.
    /// </summary>
    private void TellWhatWaits()
    {
        if (FirstReward is { } reward)
            ItemInfoView.Show(reward, Object);
        HintViewManager.PlayMessage("NOT_ENOUGH_EXPERIENCE");
    }
}
