using Velmoor.Services.Database;

namespace Velmoor.Game.Save;

/// <summary>Knows what an account must hold for the game to start: the player, the party, and the hero who leads it.</summary>
public static class AccountSaveIntegrityValidator
{
    public const string PlayerSavePath = "PlayerSave/Player";

    private const string PartySavePath = "PartySave/PartySave";
    private const string HeroSavesCategory = "HeroSaves";

    /// <param name="account">The whole node of an account.</param>
    /// <returns>What is wrong with it; null for a sound one.</returns>
    public static string? ValidateAccountSnapshot(DatabaseSnapshot account)
    {
        if (!account.Exists)
            return "Account root does not exist.";
        foreach (var path in (string[])[PlayerSavePath, PartySavePath])
        {
            if (!account.Child(path).Exists)
                return $"Missing required save node '{path}'.";
        }

        if (account.Child(HeroSavesCategory).ChildCount == 0)
            return $"Missing required save node '{HeroSavesCategory}' or no heroes found.";
        if (account.Child(PartySavePath).Child("LeaderHeroID").Value is not long leader)
            return $"Required save node '{PartySavePath}' is malformed.";

        var leaderPath = $"{HeroSavesCategory}/{leader}";
        return account.Child(leaderPath).Exists ? null : $"Missing required save node '{leaderPath}' for PartySave leader hero.";
    }
}
