/*
 * Chooses what the test player does in the world, one action at each call of Act, in order of
 * urgency: danger, health, foes, loot, then the mission. Nearly every choice ends in WalkTo or
 * Wait, which set the stick and note what is being done for ToString. The warnings gathered at the
 * start of Act are shared with WalkTo, which halts before stepping into one. Camps visited,
 * defeats, training and lack of gold are remembered between calls, so that he doesn't waver.
 */
using System.Runtime.CompilerServices;
using Velmoor.Engine.Drawing;
using Velmoor.Game.Actors;
using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Drops.Kinds;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.Guidance;
using Velmoor.Game.Levels.Props;
using Velmoor.Game.Levels.Spawns;
using Velmoor.Game.Missions;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Missions.Rows;

namespace Velmoor.Game.DevTools.Autoplay;

/// <summary>What the test player does in the world: step out of warnings, fight, pick up, and go where the mission leads.</summary>
internal sealed class Adventurer
{
    private const float ThreatDistance = 7f;
    private const float HuntDistance = 14f;
    private const float LootDistance = 9f;
    private const float ReactionShare = 0.25f; // of a warning's time passes before a person moves
    /// <summary>
    /// Counts choices of the same drop, not metres walked.
    /// </summary>
    private const int MostStepsToLoot = 60;
    private const int DefeatsUntilTraining = 2;

    private readonly Legs _legs = new();
    private readonly Atlas _atlas = new();
    /// <summary>
    /// Weak keys, so that counting a drop doesn't keep it in memory after the game has let it go.
    /// </summary>
    private readonly ConditionalWeakTable<Component, StrongBox<int>> _stepsToLoot = [];
    private List<GroundMark> _warnings = [];
    private string _doing = "nothing yet";
    /// <summary>
    /// Goes on rising across hunts; the remainder by the number of camps picks the next.
    /// </summary>
    private int _campsVisited;
    private (int Mission, int Count) _defeats;
    /// <summary>
    /// Camps are hunted while the party's level is below this; at zero there is no training.
    /// </summary>
    private int _trainsUntilLevel;
    private bool _earnsGold;

    /// <summary>No foe is after the hero, so there is time for a screen.</summary>
    public bool IsCalm => Level.CurrentGameMode == GameMode.None && FindFoe(ThreatDistance * 2f, static foe => foe.isAlerted) is null;

    /// <summary>
    /// Hero and Level take party, leader and area manager for granted, so Act may be called only
    /// when they are there.
    /// </summary>
    private static HeroPlayer Hero => PartyManager.Instance!.LeaderHeroPlayer!;
    private static LevelManager Level => LevelManager.Instance!;
    private static int PlayerLevel => PartySaveData.GetPartySaveData().currentLevel;

    public void Rest() => Legs.Steer(Vector3.Zero);

    /// <summary>Who keeps losing gains a level first, at the camps.</summary>
    public void NoteDefeat()
    {
        var mission = MainMissionSaveData.CurrentMissionId;
        // Counts defeats in a row on one mission. The second at level 7 sets training until level
        // 8, the fourth sets it anew, and a defeat on another mission starts again at 1.
        _defeats = (mission, _defeats.Mission == mission ? _defeats.Count + 1 : 1);
        if (_defeats.Count % DefeatsUntilTraining == 0)
            _trainsUntilLevel = PlayerLevel + 1;
    }

    /// <summary>
    /// The order is the rule: the first case that fits takes the call. Moving loot above foes, for
    /// example, would have him pick things up while under attack.
    /// </summary>
    public void Act()
    {
        // Taken anew each time, because WalkTo tests against this list.
        _warnings = Scene.FindAll<GroundMark>().FindAll(static mark => mark.Color == GroundMark.Danger && mark.Fill > ReactionShare);
        if (Legs.FindWayOut(Hero.Transform.Position, _warnings) is { } wayOut)
            Legs.Steer(wayOut);
        else if (Hero.GetHealthRemainRatio() < 0.5f && FindLoot(potion: true) is { } potion)
            WalkTo(potion, "fetching a potion");
        else if (FindFoe(ThreatDistance, static foe => foe.isAlerted) is { } foe)
            Fight(foe);
        else if (FindLoot(potion: false) is { } loot)
            WalkTo(loot, "picking up loot");
        else if (Level.CurrentAreaData!.Key == LevelManager.CampSelectionAreaKey)
            LetGoAt(Scene.Find<MouseUpRingTrigger>(), "choosing a camp");
        else if (Level.CurrentGameMode != GameMode.None)
            ClearRoom();
        else if (MainMissionSaveData.GetSave()?.GetMissionData() is { } mission)
            Pursue(mission);
    }

    public override string ToString() =>
        PartyManager.Instance?.LeaderHeroPlayer is { } hero ? $"{_doing} at {hero.Transform.Position.X:0.#}, {hero.Transform.Position.Z:0.#}" : _doing;

    private void ClearRoom()
    {
        // Range is unlimited here, and only when no foe can be reached does he make for the
        // portal.
        if (FindFoe(float.PositiveInfinity, static _ => true) is { } foe)
            Fight(foe);
        else
            LetGoAt(Scene.Find<MapProp_AreaSwitchPortal>()?.FindInChildren<MouseUpRingTrigger>(), "taking the portal");
    }

    private void Pursue(MissionData mission)
    {
        var here = Level.CurrentAreaData!.Key;
        // An empty key means that the mission is bound to no area, so he stays.
        if (mission.AreaKey.Length > 0 && mission.AreaKey != here)
        {
            Travel(_atlas.FindNextArea(here, mission.AreaKey));
            return;
        }

        var goal = GpsManager.Instance!.GuidancePoint?.Position;
        // Without a goal, under level or short of gold, he hunts round the waystone, or round the
        // spawn point where there is none.
        if (goal is not { } place || PlayerLevel < _trainsUntilLevel || IsShortOfGold(mission))
            Hunt(Hero.Transform.Position, foeKey: null, near: Level.ClonedArea!.WaystonePosition ?? Level.ClonedArea.SpawnPoint.Position);
        else if (Scene.FindAll<AreaSwitchTrigger>().Exists(passage => Vector3.Distance(passage.Transform.Position, place) < 3f))
            WalkTo(place, "following the arrow to a passage");
        else if (mission.GetMissionObjective() is MissionObjective.DefeatEnemy or MissionObjective.CollectGold or MissionObjective.CollectRaw)
            Hunt(place, foeKey: null, near: place);
        else if (mission.GetMissionObjective() is MissionObjective.DefeatSpecificEnemy)
            Hunt(place, mission.DataID, near: place);
        else
            WalkTo(place, "following the arrow");
    }

    /// <summary>Pays into a gate what it has, and comes back with more.</summary>
    private bool IsShortOfGold(MissionData mission)
    {
        var price = Errands.GoldToKeep(mission);
        // Two thresholds keep him from turning back for each coin. At a price of 300 he starts
        // earning with nothing left and stops at 100; a price of zero never sends him off.
        _earnsGold = price > 0 && Errands.Gold < (_earnsGold ? price / 3 : 1);
        return _earnsGold;
    }

    private void Travel(string? nextArea)
    {
        // A passage that isn't in the scene makes him stand and look again at the next call.
        if (Scene.FindAll<AreaSwitchTrigger>().Find(passage => passage.AreaKey == nextArea) is { } passage)
            WalkTo(passage.Transform.Position, $"walking to {nextArea}");
        else
            Wait("looking for a way to the mission's area");
    }

    /// <summary>Fights what it meets, and goes round the camps near a place, which fill again meanwhile.</summary>
    private void Hunt(Vector3 fallback, string? foeKey, Vector3 near)
    {
        const int CampsInRound = 3;
        // Without a key only foes of the normal kind are prey, so he doesn't seek out bosses; with
        // a key, rank doesn't matter.
        if (FindFoe(HuntDistance, foe => foeKey is null ? foe.CharacterData!.IsBoss == EnemyType.Normal : foe.CharacterData!.Key == foeKey) is { } prey)
        {
            Fight(prey);
            return;
        }

        // Sorted by distance from the given place and not from the hero, so the round stays the
        // same while he walks it. Unreachable camps are passed over, and the fallback keeps the
        // list from being empty, which the remainder below needs.
        var camps = Scene.FindAll<EnemySpawnPoint_ProjectBase>()
            .Where(camp => foeKey is null || camp.SpawnsEnemy(foeKey))
            .Select(camp => camp.Transform.Position).Distinct()
            .OrderBy(camp => Vector3.Distance(camp, near))
            .Where(camp => float.IsFinite(_legs.DistanceTo(Hero, camp, within: 2f)))
            .Take(CampsInRound).DefaultIfEmpty(fallback).ToList();
        // With 3 camps and 4 visited, the index is 1.
        var next = camps[_campsVisited % camps.Count];
        // Arrival moves the count on, but this call still walks to the old camp; the next one
        // turns to the new.
        if (Vector3.Distance(Hero.Transform.Position, next) < 2.5f)
            _campsVisited++;
        WalkTo(next, $"hunting {foeKey ?? "anything"}");
    }

    private void Fight(Enemy foe)
    {
        // Without a weapon the range is 0, so he walks right up to the foe. With a range of 2 he
        // stops at 1.8 from its edge, a margin for a foe that shifts, and stands to strike.
        var range = Hero.uniqueWeapon?.EquipmentData?.GetAttackRange() ?? 0f;
        if (GameActorContainer.GetDistanceToTargetEdge(Hero.Transform.Position, foe) > range * 0.9f)
            WalkTo(foe.Transform.Position, $"fighting {foe.CharacterData!.Key}");
        else
            Wait($"fighting {foe.CharacterData!.Key}");
    }

    private void LetGoAt(MouseUpRingTrigger? ring, string doing)
    {
        if (ring is null)
            Wait($"waiting before {doing}");
        else if (!ring.IsPlayerInTrigger)
            WalkTo(ring.Transform.Position, doing);
        else if (Time.UnscaledNow % 2f < 0.2f) // who stood there already has to move before letting go
            Legs.Steer(ring.Transform.Position - Hero.Transform.Position + Vector3.UnitX * 0.01f);
        else
            Wait(doing);
    }

    private void WalkTo(Vector3 place, string doing)
    {
        _doing = doing;
        var direction = _legs.DirectionTo(Hero, place).Normalized();
        // Looks 0.7 metres ahead and stands still if that spot is under a warning, until the mark
        // is gone.
        Legs.Steer(Legs.IsThreatened(Hero.Transform.Position + direction * 0.7f, _warnings) ? Vector3.Zero : direction);
    }

    private void Wait(string doing)
    {
        _doing = doing;
        Rest();
    }

    /// <summary>
    /// Filters by straight distance, then by the length of the path, up to twice that range, which
    /// rules out foes behind a long wall. With unlimited range an unreachable foe still fails,
    /// because infinity is not less than infinity.
    /// </summary>
    private Enemy? FindFoe(float within, Func<Enemy, bool> counts) => GameActorContainer.AllGameActors.OfType<Enemy>()
        .Where(foe => foe is { IsDead: false, IsRetreating: false, ActiveAndEnabled: true } and not Dummy && counts(foe) && Distance(foe) < within)
        .OrderBy(Distance)
        .FirstOrDefault(foe => _legs.DistanceTo(Hero, foe.Transform.Position, within: 2f) < within * 2f);

    /// <summary>Gives up on what it has not got after a while, or it would swing between that and its way for ever.</summary>
    private Vector3? FindLoot(bool potion)
    {
        // Drops nearer than 0.4 metres are left out, as walking can bring him no closer. The path
        // may be up to 13.5 metres, half as long again as the straight limit of 9.
        var loot = DropItemManager.AllDropItems
            .Where(drop => drop.Exists() && drop.IsDropItemLanded && drop is DropItem_Potion == potion && Distance(drop) is > 0.4f and < LootDistance)
            .Where(drop => _stepsToLoot.GetOrCreateValue(drop).Value < MostStepsToLoot)
            .OrderBy(Distance)
            .FirstOrDefault(drop => _legs.DistanceTo(Hero, drop.Transform.Position) < LootDistance * 1.5f);
        // Only the drop chosen is counted. After 60 choices it is passed over for good and the
        // next nearest gets its turn.
        if (loot is not null)
            _stepsToLoot.GetOrCreateValue(loot).Value++;
        return loot?.Transform.Position;
    }

    private static float Distance(Component thing) => (thing.Transform.Position - Hero.Transform.Position).Flat().Length();
}
