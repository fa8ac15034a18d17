using Velmoor.Game.CampCombat.Records;
using Velmoor.Game.Clock;
using Velmoor.Game.Save;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Startup.Records;

/// <summary>Who the player is. There is one in each account.</summary>
[SavedIn("PlayerSave")]
public sealed class PlayerSaveData : ISaveDataInstance
{
    private const string Key = "Player";

    private static readonly IReadOnlyList<string> Names =
    [
        "Nikea", "Arinek", "Ipe", "Nima", "Ira", "Tetren", "Tarek", "Bitrit", "Mepit", "Latrelu",
        "Nimari", "Setri", "Epi", "Nauvat", "Oulere", "Ratu", "Mukima", "Metin", "Meri", "Bulura",
    ];

    /// <summary>Of the last entry.</summary>
    public string GameVersion = "";

    public string LastShownAnnouncementKey = "";

    /// <summary>The game clock when the account was last played before this entry.</summary>
    [Moment] public long PreviousOnline = -1;

    /// <summary>The game clock at this entry, and then every few minutes of play.</summary>
    [Moment] public long LastOnline = -1;

    /// <summary>The player wrote it: show it without markup.</summary>
    public string playerName = "";

    /// <summary>Only operators set it.</summary>
    public bool isBlackListed;

    /// <summary>Of the login that the account is bound to; empty for a guest.</summary>
    public string Email = "";

    public int TotalDeathCount;

    /// <summary>Such as 20260504.</summary>
    [Moment] public int LastDailyAdReviveDateKey;

    public bool HasCompletedInitialCampSelection;
    public List<CampSeasonSelection> CampSeasonSelections = [];
    public List<long> ViewedCampCombatResultSeasons = [];

    [field: ThreadStatic]
    public static event Action? OnSaveDataChanged;

    public string KEY { get; set; } = Key;

    /// <summary>Null before the account is loaded.</summary>
    public static PlayerSaveData? GetPlayerSaveData() => SaveHandler.GetWithKey<PlayerSaveData>(Key);

    /// <summary>The player's name as texts show it; null without one.</summary>
    public static string? FindShownName() =>
        GetPlayerSaveData()?.playerName is { } name && !string.IsNullOrWhiteSpace(name) ? name.EscapeRichText() : null;

    /// <summary>A player with a name. The caller stores it.</summary>
    public static PlayerSaveData NewSave() => new() { playerName = GetRandomName() };

    public static string GetRandomName() => Dice.Pick(Names);

    public static int GetCurrentUtcDateKey() => Time.UtcNow.Year * 10000 + Time.UtcNow.Month * 100 + Time.UtcNow.Day;

    public static void NotifySaveDataChanged() => OnSaveDataChanged?.Invoke();

    public void SetName(string name)
    {
        playerName = name;
        SaveAndNotify();
    }

    public void BindAccount(string email)
    {
        Email = email;
        SaveHandler.Set(this);
    }

    public bool CanUseDailyAdRevive() => LastDailyAdReviveDateKey != GetCurrentUtcDateKey();

    public void MarkDailyAdReviveUsed()
    {
        LastDailyAdReviveDateKey = GetCurrentUtcDateKey();
        SaveAndNotify();
    }

    /// <returns>All deaths so far.</returns>
    public int RegisterDeath()
    {
        TotalDeathCount++;
        SaveAndNotify();
        return TotalDeathCount;
    }

    /// <returns>The milliseconds since the account was last played; 0 for the first, and when the clock has gone back.</returns>
    internal long StampEntry(long now)
    {
        GameVersion = App.Version;
        (PreviousOnline, LastOnline) = (LastOnline, now);
        SaveHandler.Set(this);
        return PreviousOnline > 0 && PreviousOnline < now ? now - PreviousOnline : 0;
    }

    internal void StampPlay(long now)
    {
        LastOnline = now;
        SaveHandler.Set(this);
    }

    private void SaveAndNotify()
    {
        SaveHandler.Set(this);
        NotifySaveDataChanged();
    }
}
