using Velmoor.Game.Clock;
using Velmoor.Game.Data;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Items.Trade.Records;
using Velmoor.Game.Save;

namespace Velmoor.Game.Items.Trade.Requests;

/// <summary>Makes up the requests of one board.</summary>
internal sealed class RequestWriter(AuctionHouseSaveData house, Func<int, int> indexRoll)
{
    private const int TitleCount = AuctionHouseManager.RequestTitleKeyMaxExclusive - AuctionHouseManager.RequestTitleKeyMinInclusive;

    private readonly string _region = RequestLimits.GetAuctionRegionKey(house.AreaKey);
    private readonly IReadOnlyList<RawItemData> _items = GameDataManager.Instance.GetAllGameData<RawItemData>() ?? [];
    private readonly RequestBoardMaterialPolicy _policy = RandomAuctionService.CreateMaterialPolicy();

    public void FillBoard(Func<float> unitRoll)
    {
        foreach (var old in AuctionHouseManager.GetHouseItems(house.KEY))
        {
            RequestLimits.ReleaseDailyRequest(old);
            SaveHandler.Remove(old);
        }

        var templates = (GameDataManager.Instance.GetAllGameData<RandomAuctionData>() ?? [])
            .Where(template => RequestLimits.CanPickRequest(template, house.AreaKey) && CanReward(template))
            .ToList();
        for (var slot = 0; slot < RandomAuctionService.SlotCount; slot++)
        {
            var regularOnly = slot < _policy.MinimumRegular;
            var eligible = templates.FindAll(template => CanAsk(template, regularOnly));
            if (eligible.Count == 0 || RandomAuctionData.SelectWeighted(eligible, unitRoll()) is not { } drawn)
                break;

            Write(drawn, slot, regularOnly);
            if (drawn.LimitEachRegion > 0 || drawn.DailyOnceOnly)
                templates.Remove(drawn);
        }

        house.RandomAuctionVersion = RandomAuctionService.BoardVersion;
        house.MaterialPolicyVersion = RandomAuctionService.MaterialPolicyVersion;
        house.LastRefreshTime = GameTimerManager.LocalTimeTick;
        SaveHandler.Set(house);
    }

    /// <summary>For a board that was filled before there was a policy on materials.</summary>
    public void RepairMaterialCosts()
    {
        var requests = AuctionHouseManager.GetHouseItems(house.KEY).FindAll(request => request.IsRandomAuction);
        var rareSlotsLeft = RandomAuctionService.SlotCount - _policy.MinimumRegular - requests.Count(request =>
            request.CostItemType == nameof(ItemType.Gold) || (request.Purchased && !_policy.IsRegularMaterial(request.CostRawItemKey)));
        var isComplete = true;
        foreach (var request in requests.Where(request => request is { Purchased: false, CostItemType: nameof(ItemType.RawItem) }))
        {
            if (RequestLimits.GetTemplate(request) is not { } template || RawItemData.Find(request.CostRawItemKey) is not { } material)
                continue;
            if (_policy.IsRegularMaterial(material.Key))
                continue;

            if (_policy.IsAllowed(material.Key) && rareSlotsLeft-- > 0)
                CapEliteCost(request, template, material);
            else
                isComplete &= TryReplaceMaterial(request, template);
        }

        if (!isComplete)
            return;

        house.MaterialPolicyVersion = RandomAuctionService.MaterialPolicyVersion;
        SaveHandler.Set(house);
    }

    private bool CanReward(RandomAuctionData template) =>
        template.TryGetReward(out var type, out _) && (type != ItemType.RawItem || template.GetRewardCandidates(_items).Count > 0);

    private bool CanAsk(RandomAuctionData template, bool regularOnly) =>
        (template.HasGoldCost && !regularOnly) || _policy.GetCostCandidates(template, _items, _region, regularOnly).Count > 0;

    private void Write(RandomAuctionData template, int slot, bool regularOnly)
    {
        template.TryGetReward(out var rewardType, out _);
        var material = Pick(NextMaterials(template, regularOnly));
        var reward = PickReward(template, material);
        var request = new AuctionItemSaveData
        {
            KEY = Guid.NewGuid().ToString(),
            HouseKey = house.KEY,
            AreaKey = house.AreaKey,
            IsRequest = true,
            IsRandomAuction = true,
            SlotIndex = slot,
            ID = template.ID,
            TitleKey = template.OverrideTitleKey.Length > 0 ? template.OverrideTitleKey : $"{indexRoll(TitleCount) + 1}",
            DisplayRank = template.DisplayRank,
            RegionKey = _region,
            PickedAtTime = GameTimerManager.LocalTimeTick,
            CostItemType = material is null ? nameof(ItemType.Gold) : nameof(ItemType.RawItem),
            CostRawItemKey = material?.Key ?? "",
            CostAmount = material is null ? template.GoldCost : _policy.GetCostAmount(template, material),
            RewardItemType = rewardType.ToString(),
            RewardRawItemKey = reward?.Key ?? "",
            RewardAmount = template.RewardAmount,
        };
        SaveHandler.Set(request);
        RequestLimits.ReserveDailyRequest(template, request);
        if (material is not null)
            RecordRequestedItem(template, material);
    }

    private void CapEliteCost(AuctionItemSaveData request, RandomAuctionData template, RawItemData material)
    {
        var most = _policy.GetCostAmount(template, material);
        if (!_policy.IsEliteMaterial(material.Key) || request.CostAmount <= most)
            return;

        request.CostAmount = most;
        SaveHandler.Set(request);
    }

    private bool TryReplaceMaterial(AuctionItemSaveData request, RandomAuctionData template)
    {
        if (Pick(NextMaterials(template, regularOnly: true)) is not { } material)
        {
            Log.Warning("[RequestBoard] No regular material can replace request " + request.KEY);
            return false;
        }

        (request.CostRawItemKey, request.CostAmount) = (material.Key, _policy.GetCostAmount(template, material));
        SaveHandler.Set(request);
        RecordRequestedItem(template, material);
        return true;
    }

    private List<RawItemData> NextMaterials(RandomAuctionData template, bool regularOnly) => _policy.GetNextCostCandidates(
        template, _items, _region, RequestLimits.GetRegionProgress(template, house.AreaKey).RequestedRawItemKeys, regularOnly);

    /// <summary>Nobody gives a thing for the same thing.</summary>
    private RawItemData? PickReward(RandomAuctionData template, RawItemData? material)
    {
        var rewards = template.GetRewardCandidates(_items);
        var reward = Pick(rewards);
        return reward is not null && reward == material ? rewards[(rewards.IndexOf(reward) + 1) % rewards.Count] : reward;
    }

    private RawItemData? Pick(List<RawItemData> materials) => materials.Count > 0 ? materials[indexRoll(materials.Count)] : null;

    private void RecordRequestedItem(RandomAuctionData template, RawItemData material)
    {
        if (template.LimitEachRegion < 1)
            return;

        var progress = RequestLimits.GetRegionProgress(template, house.AreaKey, house.KEY);
        var pool = _policy.GetCostCandidates(template, _items, _region, regularOnly: false).Select(item => item.Key).ToHashSet();
        var kept = progress.RequestedRawItemKeys.Where(pool.Contains).ToHashSet();
        if (kept.SetEquals(pool))
            kept.Clear(); // all have had their turn
        kept.Add(material.Key);
        progress.RequestedRawItemKeys = [.. kept.Order(StringComparer.Ordinal)];
        SaveHandler.Set(progress);
    }
}
