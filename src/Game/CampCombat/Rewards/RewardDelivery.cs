/*
 * Settles the player's finished seasons one by one and mails what they earned. DeliverAsync picks
 * the seasons, SettleAllAsync reads the receipts once for all of them, and SettleAsync pays the
 * rank and the win before it stores the fingerprint that closes a season. The tiers and the
 * fingerprint are fixed in the constructor, so a whole round works from one state of the reward
 * table.
 */
using Velmoor.Game.CampCombat.Database;
using Velmoor.Game.CampCombat.Records;
using Velmoor.Game.Data;
using Velmoor.Game.EndlessDungeon.Rows;
using Velmoor.Game.Mail;
using Velmoor.Game.Save;
using Velmoor.Services.Database;
using static Velmoor.Game.CampCombat.Rewards.CampCombatSeasonRewards;

namespace Velmoor.Game.CampCombat.Rewards;

/// <summary>
/// One round of a player's own game through its finished seasons. A mail has a fixed key, goes only into an empty place and
/// leaves a receipt, so a round may be cut short or run on two devices.
/// </summary>
internal sealed class RewardDelivery
{
    private const string Configuration = "Configuration";

    private readonly CampCombatFeature _camp;
    private readonly string _player = SaveHandler.UserGuid;
    private readonly List<LeaderboardRewardTierData> _rankTiers;
    private readonly LeaderboardRewardTierData? _winTier;
    private readonly string _fingerprint;

    private DatabaseReference Receipts => FirebaseCampCombatRepository.Root.Child($"users/{_player}/CampCombatRewardDelivery");

    public RewardDelivery(CampCombatFeature camp)
    {
        var rows = GameDataManager.Instance.GetAllGameData<LeaderboardRewardTierData>() ?? [];
        _camp = camp;
        _rankTiers = GetTiers(rows, RankBoard);
        // The first tier that covers rank 1 serves the whole winning camp; null if there is none.
        _winTier = GetTiers(rows, WinAllBoard).Find(tier => tier.MatchesRank(1));
        // Taken from the unfiltered rows, so a tier that has no items yet counts too, and filling
        // it in later reopens the seasons.
        _fingerprint = GetFingerprint(rows);
    }

    /// <returns>False while a season is still to be settled.</returns>
    public async Task<bool> DeliverAsync()
    {
        var now = _camp.ServerNow;
        var current = CampCombatSeason.GetKey(now);
        var isComplete = await SettleAllAsync(GetRewardEligibleSelections(CampCombatFeature.SelectionHistory, now));
        await _camp.Results.GetSeasonResultAsync(current - CampCombatSeason.WeekSeconds); // finalizes it for everybody, also without an own prize
        return isComplete && current >= _camp.SeasonKey; // the game may have come to Monday meanwhile, or before the database's clock
    }

    private async Task<bool> SettleAllAsync(List<CampSeasonSelection> seasons)
    {
        if (seasons.Count == 0)
            return true;

        // Leaves no receipt, so a round that does find tiers will still look at these seasons.
        if (_rankTiers.Count == 0 && _winTier is null)
        {
            Log.Info("[CampCombat] Reward delivery skipped: no configured CampCombat reward tiers.");
            return true;
        }

        var isComplete = true;
        // A receipt that another device writes after this read goes unnoticed in this round. The
        // transaction in DeliverMailAsync then keeps the mail from being stored over.
        var receipts = await Receipts.ReadAsync();
        foreach (var season in seasons.Select(past => past.SeasonKey))
        {
            try
            {
                // The operator doesn't short-circuit, so a season is settled even after an earlier
                // one returned false, and that false stays.
                isComplete &= await SettleAsync(season, receipts.Child(CampCombatSeason.KeyString(season)));
            }
            catch (Exception failure)
            {
                isComplete = false;
                Log.Warning($"[CampCombat] Season {season} reward delivery pending: {failure.Message}");
            }
        }

        return isComplete;
    }

    /// <summary>The last two are of an older scheme.</summary>
    private static bool HasRankRewardReceipt(DatabaseSnapshot receipts) =>
        receipts.Child(RankBoard).Exists || receipts.Child("CampCombat_Win").Exists || receipts.Child("CampCombat_Lose").Exists;

    private async Task<bool> SettleAsync(long season, DatabaseSnapshot receipts)
    {
        // After a change of the reward table the season is gone through again, but the receipts of
        // the boards still bar what was paid before.
        if (receipts.Child(Configuration).Value as string == _fingerprint)
            return true;

        if (await _camp.Repository.GetMemberAsync(season, _player) is not { } member)
        {
            Log.Info($"[CampCombat] Reward skipped: season={season}, membership is missing or invalid.");
            return false;
        }

        if (await _camp.Results.GetSeasonResultAsync(season) is not { } totals)
        {
            Log.Info($"[CampCombat] Reward skipped: season={season}, no scored season totals.");
            // Without totals, a member with no gold has nothing to come and is done. One with a
            // score of 500 is not, so the season stays open.
            return member.Score <= 0;
        }

        if (!HasRankRewardReceipt(receipts))
            await RewardRankAsync(season, member);
        if (totals.Winner == member.CampKey && !receipts.Child(WinAllBoard).Exists)
            await RewardWinAsync(season);
        // Comes last: if a payment above throws, the fingerprint is missing and the next round
        // takes up the season again. It is also written when no tier matched, which closes the
        // season until the table changes.
        await Receipts.Child($"{CampCombatSeason.KeyString(season)}/{Configuration}").SetValueAsync(_fingerprint);
        return true;
    }

    private async Task RewardRankAsync(long season, CampCombatMember member)
    {
        var skipped = $"[CampCombat] Rank reward skipped: season={season}, board={RankBoard}, score={member.Score}";
        if (member.Score <= 0 || _rankTiers.Count == 0)
        {
            Log.Info($"{skipped}, configuredTiers={_rankTiers.Count}.");
            return;
        }

        // The query sorts by score upwards, so its last rows are the best. With a last rank of 100
        // it brings at most the 100 best of those who have at least the player's score. A tier
        // open to int.MaxValue lifts the limit.
        var lastRank = _rankTiers.Max(tier => tier.LastRank);
        var atLeastAsGood = await FirebaseCampCombatRepository.Root.Child(FirebaseCampCombatRepository.EntriesPath(season, member.CampKey))
            .ReadAsync(new DatabaseQuery("Score") { StartAt = member.Score, LimitToLast = lastRank < int.MaxValue ? lastRank : null });
        var ranking = CampCombatJson.ParseRankingJson(atLeastAsGood.RawJson);
        var own = ranking.Find(entry => entry.PlayerGuid == _player)?.Rank;
        // A list shorter than the limit is taken as not cut off, so counting the better scores
        // gives the rank: with three of them it is 4. In a full list the player may stand below
        // the last rewarded rank, and gets none.
        if (own is null && ranking.Count < lastRank) // the save has moved since, and the place is the old id's
            own = ranking.Count(entry => entry.Score > member.Score) + 1;
        // The tiers are sorted from the best rank down, so where two overlap the better one is
        // found first.
        if (own is { } rank && _rankTiers.Find(tier => tier.MatchesRank(rank)) is { } earned)
            await DeliverMailAsync(season, RankBoard, earned, rank);
        else
            Log.Info($"{skipped}, rank={own?.ToString() ?? "entry not found within reward ranks"}, no matching reward tier.");
    }

    private async Task RewardWinAsync(long season)
    {
        // Without a tier no receipt is written for this board, so a later table that has one can
        // still pay it.
        if (_winTier is not null)
            await DeliverMailAsync(season, WinAllBoard, _winTier, rank: 0);
        else
            Log.Info($"[CampCombat] Winner bonus skipped: season={season}, no CampCombat_CampWin tier with RewardItems covering rank 1.");
    }

    private async Task DeliverMailAsync(long season, string board, LeaderboardRewardTierData tier, int rank)
    {
        var mail = BuildMail(season, board, tier, _camp.ServerNow, rank);
        await FirebaseCampCombatRepository.Root.Child($"users/{_player}/{mail.GetSavePath()}")
            .TransactAsync(stored => stored.Exists ? Transaction.Abort : Transaction.Commit(mail.ToNode()));
        // The mail went straight to the database, so the local mail data is read again before the
        // mailbox is told.
        await SaveHandler.ReloadDataAsync<MailSaveData>();
        // Must follow the mail: a receipt without one would bar this board from being paid in
        // later rounds.
        await Receipts.Child($"{CampCombatSeason.KeyString(season)}/{board}").SetValueAsync(true);
        Log.Info($"[CampCombat] Reward mail delivered: season={season}, board={board}, uid={_player}, key={mail.KEY}.");
        MailSaveData.NotifyMailboxChanged();
    }
}
