using Velmoor.Game.Actors.Rows;
using Velmoor.Game.Data;
using Velmoor.Game.Data.Columns;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Levels.Rows;

/// <summary>A place of the world that is loaded as a whole.</summary>
[Table("AreaData")]
public sealed class AreaData : IGameData
{
    public const string AreaNameTermPrefix = "AreaNames/AreaName_";

    public int ID { get; init; }

    [Term(AreaNameTermPrefix)]
    public string Key { get; init; } = "";

    [Icon("AreaView/")]
    public string IconPath { get; init; } = "";

    /// <summary>Trade boards are shared by all areas of a region.</summary>
    [KeyOf(typeof(RegionData))]
    public string RegionKey { get; init; } = "";

    [KeyOf(typeof(DropItemsData))]
    public string DropItemsData { get; init; } = "";

    public string PrefabPath { get; init; } = "";

    /// <summary>The pack of content that must have been fetched before the area can be entered.</summary>
    public string ContentRegionKey { get; init; } = "";

    [MadeFrom]
    public string PrefabAddress { get; init; } = "";

    public bool HaveWaystone { get; init; }
    public int Act { get; init; }

    /// <summary>The level of its foes, before difficulty.</summary>
    [Within(0)]
    public int AreaLevel { get; init; }

    public int MusicID { get; init; }

    [OneOf(typeof(GameMode))]
    public string GameMode { get; init; } = "";

    [KeyOf(typeof(CharacterData))]
    public string BossKey { get; init; } = "";

    /// <summary>It is dark, and the hero carries a light.</summary>
    public bool UseLightRadius { get; init; }

    /// <summary>Where the hero goes on once this area is beaten.</summary>
    [KeyOf(typeof(AreaData))]
    public string NextAreaKey { get; init; } = "";

    /// <summary>Null for a blank or unknown key, and while the tables are not there.</summary>
    public static AreaData? Find(string? key) =>
        GameDataManager.IsInitialized && !string.IsNullOrWhiteSpace(key) ? GameDataManager.Instance.GetGameDataWithKey<AreaData>(key) : null;

    public static string GetTranslatedAreaName(string areaKey) => Translate.T(AreaNameTermPrefix + areaKey);

    public GameMode GetGameMode() => Names.Parse<GameMode>(GameMode);
}
