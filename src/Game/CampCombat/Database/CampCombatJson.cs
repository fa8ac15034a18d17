/*
 * Turns JSON text from the database into membership, totals and ranking records. The public
 * readers share ReadObject, which gives null for blank text or a null tree and throws
 * InvalidOperationException for any other value that isn't an object. They differ in how they take
 * bad data: a broken ranking row is logged and dropped, while a total that isn't a number makes
 * the whole read fail.
 */
using System.Text.Json;
using System.Text.Json.Nodes;
using Velmoor.Engine.Json;
using Velmoor.Game.CampCombat.Records;

namespace Velmoor.Game.CampCombat.Database;

/// <summary>Reads the contest's nodes of the database.</summary>
public static class CampCombatJson
{
    /// <returns>Null for no node, and for one that names no camp.</returns>
    public static CampCombatMember? ReadMemberJson(string json) =>
        JsonFormat.Rows.Read<CampCombatMember>(ReadObject(json, "Camp membership is not an object.")) is { } member
        && CampCombatSeason.IsCamp(member.CampKey) ? member : null;

    /// <returns>Null for a season without totals.</returns>
    public static CampCombatTotals? ReadTotalsJson(string json, long season)
    {
        if (ReadObject(json, "Camp totals are not an object.") is not { } totals)
            return null;
        // The season is compared only if the node carries SeasonKey; totals without one are
        // accepted as they are.
        if (totals["SeasonKey"] is { } key && key.ToInt64() != season)
            throw new InvalidOperationException("Camp server result belongs to a different season.");

        // Only a JSON true makes the totals final. A missing node, false or the text "true" all
        // give false.
        var isFinal = totals["Finalized"]?.GetValueKind() == JsonValueKind.True;
        return new(ReadTotalNumber(totals, CampCombatSeason.Red), ReadTotalNumber(totals, CampCombatSeason.Blue), isFinal);
    }

    /// <summary>The best first; of two equal scores, the greater id. A row that can't be read is left out.</summary>
    public static List<CampCombatEntry> ParseRankingJson(string json) =>
    [
        .. (ReadObject(json, "Camp ranking server snapshot is not an object.") ?? [])
            .Select(row => ReadEntry(row.Key, row.Value)).OfType<CampCombatEntry>()
            .OrderByDescending(entry => entry.Score).ThenByDescending(entry => entry.PlayerGuid, StringComparer.Ordinal)
            .Select((entry, place) => entry with { Rank = place + 1 }),
    ];

    private static JsonObject? ReadObject(string json, string refusal) => (string.IsNullOrWhiteSpace(json) ? null : JsonTree.Parse(json)) switch
    {
        null => null,
        JsonObject node => node,
        _ => throw new InvalidOperationException(refusal),
    };

    /// <summary>
    /// Null marks a row that can't be read. ParseRankingJson drops it before places are given, so
    /// of three rows with one broken, the others get ranks 1 and 2.
    /// </summary>
    private static CampCombatEntry? ReadEntry(string player, JsonNode? row)
    {
        try
        {
            // The id is the row's key and replaces any PlayerGuid inside the row.
            return row is JsonObject
                ? JsonFormat.Rows.Read<CampCombatEntry>(row)! with { PlayerGuid = player }
                : throw new JsonException("Camp ranking record is not an object.");
        }
        catch (JsonException fault)
        {
            Log.Warning($"[CampCombat] Camp ranking record of '{player}' was skipped: {fault.Message}");
            return null;
        }
    }

    private static long ReadTotalNumber(JsonObject totals, string camp)
    {
        var (total, kind) = (totals[camp], totals[camp].Kind());
        if (kind is JsonKind.Object or JsonKind.Array or JsonKind.Boolean)
        {
            var keys = total is JsonObject node ? "; keys=" + string.Join(',', node.Take(4).Select(child => child.Key)) : "";
            throw new InvalidOperationException($"Camp totals.{camp} must be a numeric score, received {kind}{keys}.");
        }

        try
        {
            // A camp that has no node yet counts as 0.
            return total?.ToInt64() ?? 0;
        }
        catch (Exception fault) when (fault is FormatException or OverflowException)
        {
            throw new InvalidOperationException($"Camp totals.{camp} is not a valid 64-bit score ({kind}).", fault);
        }
    }
}
