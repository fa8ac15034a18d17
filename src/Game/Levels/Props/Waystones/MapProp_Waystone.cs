using Velmoor.Engine.Areas;
using Velmoor.Engine.Drawing.Effects;
using Velmoor.Engine.Pathfinding;
using Velmoor.Engine.Sound;
using Velmoor.Game.Actors;
using Velmoor.Game.Analytics;
using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Levels.Props.Labels;
using Velmoor.Game.Levels.WorldMap;
using Velmoor.Game.Startup;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Levels.Props.Waystones;

/// <summary>Saves and heals whoever walks past it. Its ring opens the world map.</summary>
public sealed class MapProp_Waystone : MapProp_PopUpUI
{
    private const int MapMission = 8; // earlier rest heals nothing, and heroes come to the stone to be healed
    private const string Pointer = "Pointer";

    /// <summary>Where a hero stands who comes by waystone: outside its ring, or the first letting go would open the map.</summary>
    public required Transform SpawnPoint { get; set; }

    public override string? MouseUpHintTerm => IsInFight() ? null : base.MouseUpHintTerm;

    public int IndexInArea { get; set; }
    public EventList SavedEvents { get; } = new();

    /// <summary>One look for each tier.</summary>
    public required List<DifficultyVisuals> Visuals { get; init; }

    public static string GetSavedDesignEventName(string areaName, int indexInArea) => $"WayStoneSaved:{areaName}:{indexInArea}";

    public static bool ShouldShowFirstTriggerPointer(string? savedWaystoneAreaKey, string? currentAreaKey, bool saveLoadCompleted) =>
        saveLoadCompleted && !string.IsNullOrWhiteSpace(currentAreaKey) && savedWaystoneAreaKey != currentAreaKey;

    protected override void OnCreated() => RefreshDifficultyVisuals();

    protected override void OnStarted()
    {
        base.OnStarted();
        LevelManager.OnDifficultyChanged += RefreshDifficultyVisuals;
        GameManager.OnAllSaveLoadedCompleted += RefreshDifficultyVisuals;
        GameManager.OnAllSaveLoadedCompleted += RefreshFirstTriggerPointer;
        PartySaveData.OnWaystoneReached += RefreshFirstTriggerPointer;
        RefreshDifficultyVisuals();
        RefreshFirstTriggerPointer();
    }

    protected override void OnTeardown()
    {
        LevelManager.OnDifficultyChanged -= RefreshDifficultyVisuals;
        GameManager.OnAllSaveLoadedCompleted -= RefreshDifficultyVisuals;
        GameManager.OnAllSaveLoadedCompleted -= RefreshFirstTriggerPointer;
        PartySaveData.OnWaystoneReached -= RefreshFirstTriggerPointer;
        base.OnTeardown();
    }

    public override void OnButtonClicked()
    {
        if (!IsInFight())
            base.OnButtonClicked();
    }

    public void SaveWaystone()
    {
        if (LevelManager.Instance is not { CurrentAreaData: { } area } level)
            return;

        var party = PartySaveData.GetPartySaveData();
        party.currentTier = level.CurrentTier;
        party.currentAct = area.Act;
        party.SaveWaystoneLocation(area.Key, SpawnPoint.Position, IndexInArea); // its event takes the pointer away
        GameAnalyticEventHandler.SendDesignEvent(GetSavedDesignEventName(area.Key, IndexInArea));
        SavedEvents.Invoke();
        PlayDifficultySaveVfx(level.CurrentTier);
        Audio.Play("moments/NewPlace", Transform.Position, volume: 0.6f);
        if (PartyManager.Instance?.LeaderHeroPlayer is { } hero)
            hero.Heal(hero.GetMaxHealth());
    }

    /// <summary>Whoever comes out of a fight wants to be healed, and the map would only be in the way.</summary>
    private static bool IsInFight() => QuietMoment.IsHunted() || PartyManager.Instance?.LeaderHeroPlayer?.Target.OrNull() is not (null or Dummy);

    private void RefreshDifficultyVisuals() => ApplyDifficultyVisuals(DifficultySystem.CurrentTier);

    private void ApplyDifficultyVisuals(int tier)
    {
        foreach (var look in Visuals)
            look.Root.Active = look.DifficultyIndex == tier;
    }

    private void PlayDifficultySaveVfx(int tier) => Visuals.Find(look => look.DifficultyIndex == tier)?.SavedVfx.Play();

    private void RefreshFirstTriggerPointer()
    {
        var isLoaded = GameManager.HasCompletedSaveLoad;
        var saved = isLoaded ? PartySaveData.GetExistingPartySaveData()?.LastWayStoneLocation : null;
        SetFirstTriggerPointerActive(ShouldShowFirstTriggerPointer(saved, LevelManager.Instance?.CurrentAreaData?.Key, isLoaded));
    }

    /// <summary>Only the arrow goes: the rest of the label is still needed for the ring's hint.</summary>
    private void SetFirstTriggerPointerActive(bool isActive) => ClonedMapPropLabel?.Object.FindChild(Pointer)!.Active = isActive;

    [Template("Waystone")]
    private static void Build(SceneObject root)
    {
        var spawnPoint = root.AddChild("SpawnPoint").Transform;
        spawnPoint.LocalPosition = Vector3.UnitZ * 2.6f;
        root.AddChild("Foot", new NavObstacle { Size = new Vector2(1.1f), IsRound = true });
        var waystone = root.Add(new MapProp_Waystone
        {
            SpawnPoint = spawnPoint,
            Visuals = [AddLook(root, 0, "Waystone"), AddLook(root, 1, "NightmareWaystone"), AddLook(root, 2, "HellWaystone")],
            UIName = nameof(AreaSwitchController),
            MouseUpUnlockMissionId = MapMission,
            MapPropLabelTemplate = Template.Named("WaystoneLabel"),
        });
        MouseUpRingTrigger.Add(waystone, radius: 1.6f).ShowWithin(7f);
        WaystoneSaveTrigger.Add(waystone);
    }

    private static DifficultyVisuals AddLook(SceneObject root, int tier, string recipe)
    {
        var look = root.AddChild(recipe);
        look.Active = tier == 0;
        PropTemplates.Furnish(look, recipe);
        var saved = look.AddChild("Saved", new ParticleSystem { EmissionEnabled = false });
        Template.Named("WaystoneSavedFX").Instantiate(saved.Object);
        return new DifficultyVisuals(tier, look, saved);
    }

    [Template("WaystoneLabel")]
    private static void BuildLabel(SceneObject root)
    {
        root.Add(new MapPropLabel { LabelText = MapPropLabel.AddText(MapPropLabel.AsColumn(root)), Offset = Vector3.UnitY * 2.4f });
        Kit.Icon(root, Pointer, "ArrowDown", 78f).Color = Color.Hex(0x7FE8F0);
    }

    /// <param name="Root">The stone with its light and what rises from it.</param>
    public sealed record DifficultyVisuals(int DifficultyIndex, SceneObject Root, ParticleSystem SavedVfx);
}
