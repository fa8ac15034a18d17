using Velmoor.Game.Save;

namespace Velmoor.Game.Startup.Records;

/// <summary>Who the player is. There is one in each account.</summary>
[SavedIn("PlayerSave")]
public sealed class PlayerSaveData : ISaveDataInstance
{
    private const string Key = "Player";

    /// <summary>Of the login that the account is bound to; empty for a guest.</summary>
    public string Email = "";

    public string KEY { get; set; } = Key;

    /// <summary>Null before the account is loaded.</summary>
    public static PlayerSaveData? GetPlayerSaveData() => SaveHandler.GetWithKey<PlayerSaveData>(Key);

    public void BindAccount(string email)
    {
        Email = email;
        SaveHandler.Set(this);
    }
}
