using Velmoor.Game.Clock;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.Records;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Save;

namespace Velmoor.Game.Heroes.Records;

/// <summary>The player's progress that belongs to no single hero: who leads, the player level, and where the party stands.</summary>
[SavedIn("PartySave")]
public sealed class PartySaveData : ISaveDataInstance
{
    private const string OnlyKey = "PartySave";
    private const int ExperiencePerLevel = 100;

    public int LeaderHeroID;

    // What the experiments have assigned to this save. PartyExperiments writes these.
    public int StarterHeroABTestHeroID = -1;
    public string StarterHeroABTestID = "";
    public string StarterHeroABTestVariantID = "";
    public int StarterHeroABTestRevision;
    [Moment(MomentUnit.Seconds)] public long StarterHeroABTestAssignedAtUnix;
    public string PopupBundleFrequencyABTestID = "";
    public string PopupBundleFrequencyABTestVariantID = "";
    public int PopupBundleFrequencyABTestRevision;
    public int PopupBundleFrequencyABTestProfile;
    [Moment(MomentUnit.Seconds)] public long PopupBundleFrequencyABTestAssignedAtUnix;
    public bool PopupBundleFrequencyABTestExposureRecorded;
    [Moment(MomentUnit.Seconds)] public long PopupBundleFrequencyABTestExposedAtUnix;
    public Mission1EnrollmentState Mission1EnrollmentState;
    public string Mission1ABTestID = "";
    public string Mission1ABTestVariantID = "";
    public int Mission1ABTestRevision;
    public int Mission1ABTestAssignedTargetValue;
    [Moment(MomentUnit.Seconds)] public long Mission1ABTestAssignedAtUnix;
    [Moment(MomentUnit.Seconds)] public long Mission1ABTestValidatedAtUnix;
    [Moment(MomentUnit.Seconds)] public long Mission1ABTestExposedAtUnix;
    public bool Mission1ABTestExposureRecorded;

    /// <summary>Percent. A hero who is built gets this much of his health.</summary>
    public int HeroHealth = 100;

    public int ReviveCount;

    /// <summary>The key of the area that was built last.</summary>
    public string CurrentLocation = "";

    // Where a fallen or returning player begins
    public string LastWayStoneLocation = "";
    public bool HasLastWaystonePosition;
    public float LastWaystonePositionX;
    public float LastWaystonePositionY;
    public float LastWaystonePositionZ;

    public int currentAct;
    public int currentTier;

    /// <summary>The keys of the recipes that the player has bought or found.</summary>
    public List<string> RecipeKeys = [];

    /// <summary>Counts from 0 in each level.</summary>
    public int currentExperience;

    public int currentLevel = 1;

    /// <summary>The leader, experience, level or health has changed.</summary>
    [field: ThreadStatic]
    public static event Action? OnPartySaveChanged;

    [field: ThreadStatic]
    public static event Action? OnWaystoneReached;

    public string KEY { get; set; } = OnlyKey;

    public static int LeaderID => GetPartySaveData().LeaderHeroID;
    public static int PlayerLevel => GetPartySaveData().currentLevel;

    public static PartySaveData? GetExistingPartySaveData() => SaveHandler.GetWithKey<PartySaveData>(OnlyKey);

    /// <summary>A new account has no record yet: this one is stored with its first change.</summary>
    public static PartySaveData GetPartySaveData() => GetExistingPartySaveData() ?? new PartySaveData();

    public static void NotifyPartySaveChanged() => OnPartySaveChanged?.Invoke();

    public int GetExperienceNeed() => currentLevel * ExperiencePerLevel;

    /// <summary>The experience that would raise the player by so many levels from here.</summary>
    public int GetExperienceForLevelGain(float levelsToGain)
    {
        var levels = MathF.Max(0.01f, levelsToGain);
        if (float.IsNaN(levels))
            return 0;

        var need = Math.Max(1, currentLevel) * ExperiencePerLevel;
        var remaining = Math.Max(0, need - Math.Max(0, currentExperience));
        var sum = 0L;
        for (; levels >= 1f; levels -= 1f)
        {
            sum += remaining;
            need += ExperiencePerLevel;
            remaining = need;
        }

        return int.CreateSaturating(sum + (long)MathF.Ceiling(levels * remaining));
    }

    public void AddExperience(int amount)
    {
        if (amount < 1)
            return;

        var experience = (long)currentExperience + amount;
        for (; experience >= GetExperienceNeed(); currentLevel++)
            experience -= GetExperienceNeed();
        currentExperience = (int)experience;
        SaveAndNotify();
    }

    /// <summary>Only the record. <see cref="PartyManager.ChangeHero"/> also brings the hero into play.</summary>
    public void ChangeHero(int heroID)
    {
        LeaderHeroID = heroID;
        SaveAndNotify();
    }

    public void SaveHeroHealth(int health)
    {
        HeroHealth = health;
        SaveAndNotify();
    }

    /// <summary>Comes before the leader is rebuilt in a new area, so that his wounds travel with him.</summary>
    public void SaveCurrentLocation(AreaData currentAreaData)
    {
        CurrentLocation = currentAreaData.Key;
        currentAct = currentAreaData.Act;
        currentTier = LevelManager.Instance?.CurrentTier ?? currentTier;
        HeroHealth = PartyManager.Instance?.LeaderHealthPercent ?? 100;
        SaveHandler.Set(this);
    }

    public void SaveWaystoneLocation(string key, Vector3 position, int? indexInArea = null)
    {
        SetWaystone(key, position);
        DifficultySystem.RecordWaystone(currentTier, currentAct, key, position, indexInArea);
        SaveHandler.Set(this);
        OnWaystoneReached?.Invoke();
    }

    public bool TryGetLastWaystonePosition(out Vector3 position)
    {
        position = HasLastWaystonePosition ? new Vector3(LastWaystonePositionX, LastWaystonePositionY, LastWaystonePositionZ) : Vector3.Zero;
        return HasLastWaystonePosition;
    }

    /// <summary>Each tier remembers a waystone of its own.</summary>
    public void ChangeTier(int to)
    {
        if (to != currentTier)
        {
            var tier = LevelSaveData.OfTier(to);
            var areaKey = string.IsNullOrWhiteSpace(tier?.LastWaystoneAreaKey) ? DifficultySystem.FirstWaystoneAreaKey : tier.LastWaystoneAreaKey;
            SetWaystone(areaKey, tier?.LastWaystonePosition);
        }

        currentTier = to;
        SaveHandler.Set(this);
    }

    public void KeepRecipes(IEnumerable<string> keys)
    {
        var all = RecipeKeys.Union(keys).ToList();
        if (all.Count == RecipeKeys.Count)
            return;
        RecipeKeys = all;
        SaveHandler.Set(this);
    }

    public void ChangeAct(int to)
    {
        currentAct = to;
        SaveHandler.Set(this);
    }

    private void SetWaystone(string areaKey, Vector3? position)
    {
        LastWayStoneLocation = areaKey;
        HasLastWaystonePosition = position is not null;
        var at = position ?? Vector3.Zero;
        (LastWaystonePositionX, LastWaystonePositionY, LastWaystonePositionZ) = (at.X, at.Y, at.Z);
    }

    private void SaveAndNotify()
    {
        SaveHandler.Set(this);
        OnPartySaveChanged?.Invoke();
    }
}
