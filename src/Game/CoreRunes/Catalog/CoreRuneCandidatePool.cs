/*
 * Keeps cores and supports in separate lists, so that a search for one kind can't return the
 * other.
 */
namespace Velmoor.Game.CoreRunes.Catalog;

/// <summary>What rolls draw from.</summary>
public sealed class CoreRuneCandidatePool
{
    public List<CoreRuneAffixCandidate> CoreAffixes { get; init; } = [];
    public List<CoreRuneAffixCandidate> SupportAffixes { get; init; } = [];

    public CoreRuneAffixCandidate? FindCoreAffix(string? key) => Find(CoreAffixes, key);

    public CoreRuneAffixCandidate? FindSupportAffix(string? key) => Find(SupportAffixes, key);

    /// <summary>
    /// Takes the first match in list order, ignoring case; a null key matches nothing.
    /// </summary>
    private static CoreRuneAffixCandidate? Find(List<CoreRuneAffixCandidate> candidates, string? key) =>
        candidates.Find(candidate => candidate.Key.Equals(key, StringComparison.OrdinalIgnoreCase));
}
