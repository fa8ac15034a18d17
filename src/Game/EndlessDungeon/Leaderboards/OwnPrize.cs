using Velmoor.Game.Clock;
using Velmoor.Game.EndlessDungeon.Records;
using Velmoor.Game.EndlessDungeon.Rows;
using Velmoor.Game.Mail;
using Velmoor.Game.Save;

namespace Velmoor.Game.EndlessDungeon.Leaderboards;

/// <summary>What this player gets for one season of a board. Others may have written the letter, but the player's own game has the last word.</summary>
internal sealed class OwnPrize(
    ILeaderboardRepository repository, ILeaderboardSeasonRepository seasonRepository, LeaderboardQuery board, List<LeaderboardRewardTierData> tiers)
{
    private readonly string _keyStart = PrizeLetters.BuildKeyStart(board.BoardId, board.SeasonId);

    /// <summary>This game has looked after it before, and the tables have not changed since.</summary>
    public bool IsPaid =>
        EndlessDungeonProgressSaveData.IsPaidSeason(board.SeasonId) && (FindUnclaimed() is not { } letter || PrizeLetters.IsInOrder(letter));

    /// <summary>Of the board it reads only the places that are better than the letter's: a stranger may have written that.</summary>
    /// <returns>False when there is no letter with a rank.</returns>
    public async Task<bool> CheckLetterAsync()
    {
        await SaveHandler.ReloadDataAsync<MailSaveData>(); // another player's game may have been first
        if (GetLetters().Exists(IsClaimedPrize))
            return true;
        if (FindUnclaimed() is not { } letter || !tiers.Exists(tier => tier.MatchesRank(letter.RewardRank)))
            return false;

        var rank = await FindBetterRankAsync(letter) ?? letter.RewardRank;
        if (rank != letter.RewardRank || !PrizeLetters.IsInOrder(letter) || letter.IsExpired(LeaderboardConstants.GetCurrentUnixTimeSeconds()))
            await SendAsync(rank);
        return true;
    }

    /// <summary>Takes the place of a letter that is there.</summary>
    public async Task SendAsync(int rank)
    {
        if (tiers.Find(tier => tier.MatchesRank(rank)) is not { HasReward: true } tier)
            return;

        var key = _keyStart + SaveHandler.UserGuid;
        if (FindUnclaimed() is { } letter)
            key = letter.KEY;
        else if (GetLetters().Exists(letter => letter.KEY == key))
            key += "_prize"; // for the first is claimed
        await seasonRepository.SendMailAsync(SaveHandler.UserGuid, tier.CreateMail(key, rank, LeaderboardConstants.GetCurrentUnixTimeSeconds()));
    }

    /// <returns>Null also where the line is too slow to tell: then the letter is better than nothing.</returns>
    private async Task<int?> FindBetterRankAsync(MailSaveData letter)
    {
        var betterPlaces = Math.Min(letter.RewardRank, tiers[^1].FirstRank) - 1; // the last prize is the same for all, however many they are
        if (betterPlaces < 1)
            return null;

        try
        {
            var top = await repository.GetTopAsync(board with { Limit = betterPlaces });
            return top.FirstOrDefault(entry => entry.PlayerGuid == SaveHandler.UserGuid)?.Rank;
        }
        catch (TimeoutException)
        {
            return null;
        }
    }

    private List<MailSaveData> GetLetters() =>
        [.. SaveHandler.GetAll<MailSaveData>().Where(letter => letter.KEY.StartsWith(_keyStart, StringComparison.Ordinal))];

    private MailSaveData? FindUnclaimed() => GetLetters().Find(letter => !letter.IsEffectivelyClaimed());

    /// <summary>What was claimed before the season's end, in an older game, was a stranger's letter.</summary>
    private bool IsClaimedPrize(MailSaveData letter) => GiftClaimSaveData.FindMailClaim(letter.KEY) is { } receipt
        ? receipt.ClaimedAtUnix >= GameTimeUtlity.ToUnixSeconds(LeaderboardConstants.FindSeasonEndDateUtc(board.SeasonId) ?? default)
        : letter.Claimed;
}
