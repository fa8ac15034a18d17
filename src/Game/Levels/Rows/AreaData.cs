using Velmoor.Game.Data;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Levels.Rows;

/// <summary>A place of the world that is loaded as a whole.</summary>
[Table("AreaData")]
public sealed class AreaData : IGameData
{
    public int ID { get; init; }
    public string Key { get; init; } = "";
    public string IconPath { get; init; } = "";

    /// <summary>Trade boards are shared by all areas of a region.</summary>
    public string RegionKey { get; init; } = "";

    public string DropItemsData { get; init; } = "";
    public string PrefabPath { get; init; } = "";

    /// <summary>The pack of content that must have been fetched before the area can be entered.</summary>
    public string ContentRegionKey { get; init; } = "";

    public string PrefabAddress { get; init; } = "";
    public bool HaveWaystone { get; init; }
    public int Act { get; init; }

    /// <summary>The level of its foes, before difficulty.</summary>
    public int AreaLevel { get; init; }

    public int MusicID { get; init; }
    public string GameMode { get; init; } = "";
    public string BossKey { get; init; } = "";

    /// <summary>It is dark, and the hero carries a light.</summary>
    public bool UseLightRadius { get; init; }

    /// <summary>Where the hero goes on once this area is beaten.</summary>
    public string NextAreaKey { get; init; } = "";

    public static string GetTranslatedAreaName(string areaKey) => Translate.T("AreaNames/AreaName_" + areaKey);

    public GameMode GetGameMode() => Names.Parse<GameMode>(GameMode);
}
