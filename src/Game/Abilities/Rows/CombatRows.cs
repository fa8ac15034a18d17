using Velmoor.Game.Data;

namespace Velmoor.Game.Abilities.Rows;

/// <summary>Looks rows up for fights. Where a table is not loaded, there is nothing to find and nothing to complain of.</summary>
internal static class CombatRows
{
    public static IReadOnlyList<KivBuffData> AllBuffs => All<KivBuffData>();

    public static IReadOnlyList<T> All<T>() where T : class, IGameData =>
        (GameDataManager.IsInitialized ? GameDataManager.Instance.GetAllGameData<T>() : null) ?? [];

    public static T? Find<T>(string? key) where T : class, IGameData =>
        All<T>().Count > 0 ? GameDataManager.Instance.GetGameDataWithKey<T>(key) : null;
}
