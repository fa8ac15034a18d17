using Velmoor.Services.Database;

namespace Velmoor.Game.Save;

/// <summary>Knows what an account must hold for the game to start: the player, the party, and the hero who leads it.</summary>
public static class AccountSaveIntegrityValidator
{
    private const string Player = "PlayerSave/Player", Party = "PartySave/PartySave", Heroes = "HeroSaves";

    /// <param name="account">The whole node of an account.</param>
    /// <returns>What is wrong with it; null for a sound one.</returns>
    public static string? ValidateAccountSnapshot(DatabaseSnapshot account)
    {
        if (!account.Exists)
            return "Account root does not exist.";
        foreach (var path in (string[])[Player, Party])
        {
            if (!account.Child(path).Exists)
                return $"Missing required save node '{path}'.";
        }

        if (account.Child(Heroes).ChildCount == 0)
            return $"Missing required save node '{Heroes}' or no heroes found.";
        if (account.Child(Party).Child("LeaderHeroID").Value is not long leader)
            return $"Required save node '{Party}' is malformed.";
        return account.Child($"{Heroes}/{leader}").Exists ? null : $"Missing required save node '{Heroes}/{leader}' for PartySave leader hero.";
    }
}
