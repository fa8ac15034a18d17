using System.Reflection;
using Velmoor.Game.Abilities.Rows;
using Velmoor.Game.Abilities.Tables;
using Velmoor.Game.Actors.Rows;
using Velmoor.Game.Attacks.Rows;
using Velmoor.Game.Clock.Rows;
using Velmoor.Game.Data.Sources;
using Velmoor.Game.EndlessDungeon.Rows;
using Velmoor.Game.Gear.Rows;
using Velmoor.Game.Gear.Tables;
using Velmoor.Game.Heroes.Rows;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Missions.Rows;
using Velmoor.Game.Shop.Rows;

namespace Velmoor.Game.Data;

/// <summary>
/// The tables of the running game. The start-up loads them once; from then on everybody finds their rows here, by key,
/// by ID or all of them. The rows themselves are read once in a process and shared by all games.
/// </summary>
public sealed class GameDataManager : Component
{
    [ThreadStatic] private static GameDataManager? _instance;

    private readonly Dictionary<Type, object> _tables = [];
    private Dictionary<string, KivAbilityData>? _buffRules;

    public static bool IsInitialized => _instance is not null;

    public static GameDataManager Instance =>
        _instance ?? throw new InvalidOperationException("The game's tables are not there yet: the start-up initialises them");

    /// <summary>Where the texts come from; without one, from the game's own content.</summary>
    /// <remarks>Published tables need a <see cref="LayeredGameDataSource"/> around their source.</remarks>
    public IGameDataSource? Source { get; set; }

    public Task PrepareAsync()
    {
        Initialize();
        return Task.CompletedTask;
    }

    /// <summary>Makes this the store that everybody asks.</summary>
    public void Initialize()
    {
        _instance = this;
        EnsureGameDataSource();
    }

    /// <summary>Loads all tables in the order in which they need each other.</summary>
    /// <param name="onLoaded">Told after each table that the game needs.</param>
    public void LoadAll(Action? onLoaded = null)
    {
        if (EnsureGameDataSource() is LocalTxtGameDataSource)
            ShippedTables.ReadAll();
        Load<CharacterData>();
        LoadOptionalGameData<EnemyBehaviorData>("EnemyBehaviorData");
        Load<AttackData>();
        Load<AffixData>();
        Load<EquipmentData>();
        LoadCombatDefinitions();
        onLoaded?.Invoke();
        Load<SkillData>();
        EquipmentAffixTable.LoadOptional(this);
        SkillAffixTable.LoadOptional(this);
        EquipmentSetAffixTable.LoadOptional(this);
        Load<AreaData>();
        LoadOptionalGameData<RegionData>("RegionData");
        LoadOptionalGameData<DifficultyData>("DifficultyData");
        Load<EnemyGroupData>();
        Load<GetItemsData>();
        Load<DropItemsData>();
        Load<UpgradeData>();
        Load<GameTimerData>();
        LoadOptionalGameData<TimeLimitedBuffData>("TimeLimitedBuffData");
        onLoaded?.Invoke();
        Load<BattlePassRewardsData>();
        Load<BattlePassDefinitionData>();
        Load<BattlePassMonthlyUniqueEquipmentData>();
        Load<LeaderboardRewardTierData>();
        Load<EndlessDungeonFirstClearRewardSheetData>();
        Load<MissionData>();
        Load<TutorialDialogueData>();
        Load<DailyStageNpcData>("DailyStageNpcAssignmentSaveData");
        Load<IAPData>();
        Load<RawItemData>();
        Load<CraftingData>();
        Load<GateData>();
        LoadOptionalGameData<ClosedPlaceData>("ClosedPlaceData");
        Load<AuctionHouseData>();
        LoadOptionalGameData<RandomAuctionData>("RandomAuctionData");

        void Load<T>(string? tableKey = null) where T : class, IGameData
        {
            LoadGameData<T>(tableKey ?? typeof(T).Name);
            onLoaded?.Invoke();
        }
    }

    /// <summary>Reads a table that the game needs, unless it is loaded already, and gives its rows.</summary>
    public IReadOnlyList<T> LoadGameData<T>(string tableKey, bool force = false) where T : class, IGameData
    {
        if (typeof(T) == typeof(KivBuffData)) // a game without buffs has no text for them
            return force || !_tables.ContainsKey(typeof(T)) ? LoadOptionalGameData<T>(tableKey) : GetAllGameData<T>()!;

        Log.Info($"LoadGameData: {typeof(T).Name}, ForceUpdate: {force}");
        return LoadGameDataTest<T>(tableKey, force);
    }

    /// <summary>Reads a table unless it is loaded already, and gives one of its rows.</summary>
    public T? LoadGameData<T>(string tableKey, int id, bool force = false) where T : class, IGameData
    {
        LoadGameData<T>(tableKey, force);
        return GetGameDataWithID<T>(id);
    }

    /// <summary>The bare load: it logs nothing, and every table must have a text.</summary>
    public IReadOnlyList<T> LoadGameDataTest<T>(string tableKey, bool force = false) where T : class, IGameData
    {
        if (force || !_tables.ContainsKey(typeof(T)))
            Put(typeof(T), Read<T>(tableKey) ?? throw Missing(tableKey));
        return GetAllGameData<T>()!;
    }

    /// <summary>Reads a table that the game can do without: it is empty then.</summary>
    /// <param name="validate">Throws when the rows are wrong; then the table stays as it was.</param>
    public IReadOnlyList<T> LoadOptionalGameData<T>(string tableKey, Action<IReadOnlyList<T>>? validate = null) where T : class, IGameData
    {
        var table = Read<T>(tableKey) ?? new Table<T>([]);
        validate?.Invoke(table.Rows);
        Put(typeof(T), table);
        return table.Rows;
    }

    /// <summary>Reads abilities and buffs, which must fit each other and the attacks. A mistake throws and leaves all as it was.</summary>
    public void LoadCombatDefinitions()
    {
        var definitions = (CombatDefinitions?)Read(typeof(CombatDefinitions), "") ?? throw Missing("AbilityData");
        definitions.Validate(GetAllGameData<AttackData>());
        Put(typeof(AbilityData), definitions.Legacy);
        Put(typeof(KivAbilityData), definitions.Canonical);
        Put(typeof(KivBuffData), definitions.Buffs);
    }

    /// <summary>Reads the abilities alone, without testing them against buffs and attacks.</summary>
    public void LoadCombatAbilities()
    {
        var (legacy, canonical) = AbilityTable.Parse(TableText.Find(EnsureGameDataSource(), "AbilityData") ?? throw Missing("AbilityData"));
        Put(typeof(AbilityData), new Table<AbilityData>(legacy));
        Put(typeof(KivAbilityData), new Table<KivAbilityData>(canonical));
    }

    /// <summary>The ability that says how a buff lives, or null when it just runs out.</summary>
    public KivAbilityData? FindBuffLifetimeRule(string buffKey) => (_buffRules ??= IndexBuffRules()).GetValueOrDefault(buffKey);

    /// <summary>The first row of exactly this key.</summary>
    public T? GetGameDataWithKey<T>(string? key) where T : class, IGameData => key is null ? null : TableOf<T>()?.WithKey(key);

    public T? GetGameDataWithID<T>(int id) where T : class, IGameData => TableOf<T>()?.WithID(id);

    /// <summary>All rows in the order of the file, or null when the table was never loaded.</summary>
    public IReadOnlyList<T>? GetAllGameData<T>() where T : class, IGameData =>
        _tables.TryGetValue(typeof(T), out var table) ? ((Table<T>)table).Rows : null;

    /// <summary>The keys of the tables that belong to the start and are not there.</summary>
    public IEnumerable<string> FindUnloadedTables()
    {
        foreach (var (key, rowType, _) in GameDataTableRegistry.ReadTables)
        {
            if (!_tables.ContainsKey(rowType) && rowType.GetCustomAttribute<TableAttribute>() is { IsLoadedAtStart: true })
                yield return key;
        }
    }

    internal bool HasRow(Type rowType, string key) => _tables.TryGetValue(rowType, out var table) && ((ITable)table).FindRow(key) is not null;

    internal IReadOnlyList<IGameData> AllRowsOf(Type rowType) => ((ITable)_tables[rowType]).AllRows;

    internal object TableOf(Type rowType) => _tables[rowType];

    /// <summary>Takes a table in place of the one before.</summary>
    internal void Put(Type rowType, object table)
    {
        _tables[rowType] = table;
        if (rowType == typeof(KivAbilityData))
            _buffRules = null;
    }

    /// <summary>Forgets all tables.</summary>
    public void Clear()
    {
        _tables.Clear();
        _buffRules = null;
    }

    private IGameDataSource EnsureGameDataSource()
    {
        if (Source is null)
        {
            Source = new LocalTxtGameDataSource();
            Log.Info("[GameData] Source: bundled NewGameData TXT exports (no Sheet or Hosting request).");
        }

        return Source;
    }

    private Dictionary<string, KivAbilityData> IndexBuffRules()
    {
        var rules = new Dictionary<string, KivAbilityData>(StringComparer.Ordinal);
        foreach (var row in GetAllGameData<KivAbilityData>() ?? [])
        {
            if (KivAbilityData.BuffScopeKey(row) is { } buff && !rules.TryAdd(buff, row))
                throw new ArgumentException($"Ambiguous AbilityData Buff lifetime scope: {buff}");
        }

        return rules;
    }

    private Table<T>? TableOf<T>() where T : class, IGameData
    {
        if (_tables.TryGetValue(typeof(T), out var table))
            return (Table<T>)table;
        Log.Error($"{typeof(T).Name} can't be found, use LoadGameData first");
        return null;
    }

    private static InvalidOperationException Missing(string tableKey)
    {
        Log.Error($"Can't find NewGameData TXT export for {tableKey} in Resources.");
        return new InvalidOperationException($"The game needs the table {tableKey}");
    }

    private Table<T>? Read<T>(string tableKey) where T : class, IGameData => (Table<T>?)Read(typeof(T), tableKey);

    private object? Read(Type rowType, string tableKey) =>
        EnsureGameDataSource() is LocalTxtGameDataSource ? ShippedTables.Find(rowType, tableKey) : Table.Read(Source!, rowType, tableKey);
}
