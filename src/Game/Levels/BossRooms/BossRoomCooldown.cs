using Velmoor.Engine.Assets;
using Velmoor.Game.Clock;
using Velmoor.Game.Clock.Records;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Save;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Levels.BossRooms;

/// <summary>How long a beaten boss rests.</summary>
public sealed record BossRoomCooldownSettings
{
    public float CooldownMinutes { get; init; } = 15f;

    /// <summary>A victory closes the room only in its own tier.</summary>
    public bool SeparateDifficulties { get; init; } = true;

    public float CooldownSeconds => MathF.Max(0f, CooldownMinutes) * 60f;
}

/// <summary>Keeps a boss room or ring closed for a while after a victory, by the game clock and across restarts.</summary>
public static class BossRoomCooldown
{
    public const string SettingsResource = "BossRoomCooldownSettings";
    public const string TimerPrefix = "BossRoomVictory_";

    /// <summary>Without settings every room is always open.</summary>
    public static BossRoomCooldownSettings? Settings => Assets.Load<BossRoomCooldownSettings>(SettingsResource);

    private static bool IsInForce => Settings is { CooldownSeconds: > 0f } && SaveHandler.IsInitialized && GameTimerManager.LocalTimeTick > 0;

    public static string GetTimerKey(string areaKey, int tier) =>
        Settings is { SeparateDifficulties: false } ? TimerPrefix + areaKey : $"{TimerPrefix}{tier}_{areaKey}";

    /// <summary>0 when the room or ring is open, and for everything else.</summary>
    public static int GetRemainingSeconds(string areaKey, int tier) =>
        IsInForce && SaveHandler.GetWithKey<GameTimerSaveData>(GetTimerKey(areaKey, tier)) is { } victory
            ? CalculateRemainingSeconds(victory.SavedTime, GameTimerManager.LocalTimeTick, Settings!.CooldownSeconds)
            : 0;

    /// <param name="defeatedAt">In Unix milliseconds, as <paramref name="now"/>.</param>
    public static int CalculateRemainingSeconds(long defeatedAt, long now, float cooldownSeconds)
    {
        if (defeatedAt < 1 || cooldownSeconds <= 0f)
            return 0;
        var elapsed = MathF.Max(0f, (now - defeatedAt) / 1000f);
        return Math.Max(0, (int)MathF.Ceiling(cooldownSeconds - elapsed));
    }

    /// <summary>A cooldown that runs is never extended.</summary>
    public static void RecordVictory(AreaData area, int tier)
    {
        if (area.GetGameMode() == GameMode.TimedBoss)
            RecordVictory(area.Key, tier);
    }

    /// <param name="key">Of a boss room, or of the pack that a <see cref="BossRing"/> calls.</param>
    /// <inheritdoc cref="RecordVictory(AreaData, int)"/>
    public static void RecordVictory(string key, int tier)
    {
        if (IsInForce && GetRemainingSeconds(key, tier) == 0)
            new GameTimerSaveData { KEY = GetTimerKey(key, tier) }.SetTime(GameTimerManager.LocalTimeTick);
    }

    public static string FormatTime(int remainingSeconds) =>
        remainingSeconds < 60 ? $"{Math.Max(0, remainingSeconds)}s" : $"{remainingSeconds / 60}m{remainingSeconds % 60}s";

    /// <summary>Tells the player when a beaten foe returns.</summary>
    public static string DescribeWait(int remainingSeconds) => Translate.T("EliteSpawnPoint_TimeCount", FormatTime(remainingSeconds));
}
