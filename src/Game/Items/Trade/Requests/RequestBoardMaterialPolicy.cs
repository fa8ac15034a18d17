using Velmoor.Game.Actors;
using Velmoor.Game.Actors.Rows;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Levels;

namespace Velmoor.Game.Items.Trade.Requests;

/// <summary>Which materials a request may ask for, by who drops them: gladly those of regular foes, few of elites, none of bosses.</summary>
public sealed class RequestBoardMaterialPolicy
{
    private readonly HashSet<string> _bossOnly;
    private readonly HashSet<string> _eliteOnly;
    private readonly EnemyRewardBalanceSettings _settings;

    /// <summary>So many slots of a board ask for a regular material.</summary>
    public int MinimumRegular => _settings.MinimumRegularMaterialRequests;

    public RequestBoardMaterialPolicy(IReadOnlyList<CharacterData> characters, EnemyRewardBalanceSettings settings)
    {
        var regular = DropsOf(type => type is not (EnemyType.Boss or EnemyType.MidBoss));
        _eliteOnly = [.. DropsOf(type => type == EnemyType.MidBoss).Except(regular)];
        _bossOnly = [.. DropsOf(type => type == EnemyType.Boss).Except(regular).Except(_eliteOnly)];
        _settings = settings;

        List<string> DropsOf(Func<EnemyType, bool> isOfKind) =>
            [.. characters.Where(row => isOfKind(row.IsBoss)).SelectMany(row => row.GetRawItemDropList()).Where(key => key != "CoreEmbryo")];
    }

    public bool IsBossMaterial(string key) => _bossOnly.Contains(key);

    public bool IsEliteMaterial(string key) => _eliteOnly.Contains(key);

    public bool IsRegularMaterial(string key) => !IsBossMaterial(key) && !IsEliteMaterial(key);

    public bool IsAllowed(string key) => !_settings.ExcludeBossMaterialCosts || !IsBossMaterial(key);

    public int GetCostAmount(RandomAuctionData template, RawItemData item) =>
        Math.Min(template.GetCostAmount(item), IsEliteMaterial(item.Key) ? _settings.MaxEliteMaterialCost : int.MaxValue);

    public List<RawItemData> GetCostCandidates(RandomAuctionData template, IEnumerable<RawItemData> items, string regionKey, bool regularOnly) =>
        template.GetCostCandidates(items, regionKey).FindAll(item => IsAllowed(item.Key) && (!regularOnly || IsRegularMaterial(item.Key)));

    /// <summary>A limited kind asks for every material once before it repeats one.</summary>
    public List<RawItemData> GetNextCostCandidates(
        RandomAuctionData template, IEnumerable<RawItemData> items, string regionKey, string[] requestedKeys, bool regularOnly)
    {
        var all = GetCostCandidates(template, items, regionKey, regularOnly);
        var fresh = all.FindAll(item => !requestedKeys.Contains(item.Key));
        return template.LimitEachRegion > 0 && fresh.Count > 0 ? fresh : all;
    }
}
