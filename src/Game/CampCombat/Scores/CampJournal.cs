using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using Velmoor.Engine.Json;
using Velmoor.Engine.Storage;
using Velmoor.Game.CampCombat.Database;
using Velmoor.Game.CampCombat.Records;
using Velmoor.Game.Save;

namespace Velmoor.Game.CampCombat.Scores;

/// <summary>What this device knows of the contest and the database may not. It outlasts a lost line and a killed game.</summary>
public sealed class CampJournal
{
    /// <summary>Not confirmed yet, the oldest first.</summary>
    public List<CampCombatPendingScore> Scores = [];

    /// <summary>Their season ended before they were confirmed. They are kept, and never sent.</summary>
    public List<CampCombatPendingScore> ExpiredScores = [];

    public List<long> ViewedResultSeasons = [];

    /// <summary>Of the preference. Each account has its own, on each database.</summary>
    public static string Key => "CampCombat.Pending." + Digest($"{FirebaseCampCombatRepository.Root.Url}|{SaveHandler.UserGuid}");

    public static CampJournal Load()
    {
        var text = Preferences.GetText(Key);
        try
        {
            var journal = (text.Length == 0 ? null : JsonFormat.Records.Read<CampJournal>(text)) ?? new();
            if (!journal.Scores.TrueForAll(static score => score is { Delta: > 0 and <= CampCombatPendingScore.MostGold }))
                throw new JsonException("A score without gold, or with more than there is.");

            journal.Scores.ForEach(static score => score.SubmissionStarted = true); // any may have left before the game stopped
            return journal;
        }
        catch (JsonException fault)
        {
            Log.Warning($"[CampCombat] The journal can't be read, and was kept as '{Key}.bad': {fault.Message}");
            Preferences.SetText(Key + ".bad", text);
            var empty = new CampJournal();
            empty.Persist();
            return empty;
        }
    }

    public void Persist()
    {
        Preferences.SetText(Key, JsonFormat.Records.Write(this));
        Preferences.Save();
    }

    /// <summary>32 hexadecimal digits that stand for a text.</summary>
    internal static string Digest(string text) => Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(text)).AsSpan(0, 16));
}
