/*
 * Runs the timed buffs: it loads their definitions, starts one after a rewarded show, and keeps
 * the leading hero's stats in step. No countdown is stored; RemainingSeconds works out what is
 * left from the saved start time at each call, and IsActive, Bonus and CanRequest build on it.
 * Request starts the show, CompleteReward starts the timer, and EndRequest frees the way for the
 * next one. Refresh is where clock ticks, save changes and new heroes meet: it swaps the stat
 * modifiers if something differs and then raises Changed for the views.
 */
using QV.GameActors;
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks.Deaths;
using Velmoor.Game.Clock;
using Velmoor.Game.Clock.Records;
using Velmoor.Game.Clock.Rows;
using Velmoor.Game.Data;
using Velmoor.Game.Heroes;
using Velmoor.Game.Save;
using Velmoor.Game.Shop.Rows;
using Velmoor.Game.Shop.Shows;
using Velmoor.Game.Startup;
using static Velmoor.Game.Shop.TimeLimitedBuffEffect;

namespace Velmoor.Game.Shop.Buffs;

/// <summary>The four bonuses that a show starts. They run by the game clock, also while the game is closed.</summary>
public sealed class TimeLimitedBuffManager : Singleton
{
    /// <summary>
    /// IsReady wants exactly this many definitions, so it has to grow along with the set of
    /// effects; otherwise the manager never becomes ready.
    /// </summary>
    private const int EffectCount = 4;

    /// <summary>The three that share one screen; the fourth has a button of its own.</summary>
    [SharedByAllGames]
    public static readonly TimeLimitedBuffEffect[] StandardEffects = [AttackAndMagicAttackBonus, AttackSpeedBonus, GoldBonus];

    /// <summary>
    /// With fewer entries than EffectCount, IsReady is false and even the effects that are present
    /// count as off.
    /// </summary>
    private readonly Dictionary<TimeLimitedBuffEffect, Definition> _definitions = [];
    private readonly List<StatModifier> _modifiers = [];
    /// <summary>
    /// What _modifiers stands for at the moment: the hero and both values. The default means that
    /// nothing is attached.
    /// </summary>
    private (HeroPlayer? Hero, float Attack, float AttackSpeed) _applied;

    /// <summary>Comes every second, and when a request starts or ends.</summary>
    [field: ThreadStatic]
    public static event Action? Changed;

    [field: ThreadStatic]
    public static event Action<TimeLimitedBuffEffect>? Applied;

    public static TimeLimitedBuffManager? Instance => Newest<TimeLimitedBuffManager>();

    /// <summary>What is left of the rest of beaten camps and elites.</summary>
    public static float RespawnMultiplier => 1f - Bonus(EnemyRespawnTimeReduction) / 100f;

    public bool IsReady => _definitions.Count == EffectCount && SaveHandler.IsInitialized && GameManager.HasCompletedSaveLoad;
    public bool RequestInProgress { get; private set; }

    protected override void OnActivated()
    {
        // These events belong to others, so each subscription here needs its counterpart in
        // OnDeactivated; one left over would go on calling a manager that is switched off.
        GameManager.OnAllSaveLoadedCompleted += ReloadDefinitions;
        PartyManager.OnHeroBuilt += RefreshNewHero;
        GameTimerSaveData.OnGameTimerSaveDataChanged += Refresh;
        GameTimerManager.OnTicked += Refresh;
        GameTimerManager.OnApplicationResumed += Refresh;
    }

    protected override void OnDeactivated()
    {
        GameManager.OnAllSaveLoadedCompleted -= ReloadDefinitions;
        PartyManager.OnHeroBuilt -= RefreshNewHero;
        GameTimerSaveData.OnGameTimerSaveDataChanged -= Refresh;
        GameTimerManager.OnTicked -= Refresh;
        GameTimerManager.OnApplicationResumed -= Refresh;
        // The modifiers sit on the hero's unit and would outlast this component if they were not
        // taken off here.
        RemoveModifiers();
    }

    /// <summary>
    /// Calling it again reuses the manager that is there and only loads the rows anew.
    /// </summary>
    public static void Initialize(SceneObject owner) => (Instance ?? owner.Add<TimeLimitedBuffManager>()).ReloadDefinitions();

    /// <summary>
    /// Start times are saved under this key. With another prefix, buffs that are running would no
    /// longer be found and would count as off.
    /// </summary>
    public static string GetSaveKey(string buffKey) => "TimeLimitedBuff_" + buffKey;

    /// <summary>The row's value while the effect runs, else 0.</summary>
    public static float Bonus(TimeLimitedBuffEffect effect) =>
        Instance is { } manager && manager.IsActive(effect) ? manager._definitions[effect].Row.Value : 0f;

    /// <summary>What an amount of gold from a foe or a treasure comes to right now.</summary>
    public static int WithGoldBonus(int gold) => KillRewardRules.ApplyGoldBonus(gold, Bonus(GoldBonus));

    /// <summary>The smallest above 0, else 0.</summary>
    public static long EarliestRemaining(IEnumerable<long> values) => values.Where(static seconds => seconds > 0).DefaultIfEmpty().Min();

    public long EarliestStandardRemaining() => EarliestRemaining(StandardEffects.Select(RemainingSeconds));

    public TimeLimitedBuffData? GetDefinition(TimeLimitedBuffEffect effect) => _definitions.GetValueOrDefault(effect)?.Row;

    /// <summary>
    /// Gives 0 for everything that is not surely running: not ready, no definition, no saved start,
    /// or a start time of 0.
    /// </summary>
    public long RemainingSeconds(TimeLimitedBuffEffect effect) =>
        IsReady && _definitions.TryGetValue(effect, out var buff)
        && SaveHandler.GetWithKey<GameTimerSaveData>(buff.SaveKey) is { SavedTime: > 0 } start
            ? buff.Timer.GetRemainingTime(start.SavedTime)
            : 0;

    public bool IsActive(TimeLimitedBuffEffect effect) => RemainingSeconds(effect) > 0;

    /// <summary>
    /// Goes by the row's key and not by the effect; a key that no row has gives false.
    /// </summary>
    public bool IsActive(string buffKey) => _definitions.Any(buff => buff.Value.Row.Key == buffKey && IsActive(buff.Key));

    /// <summary>A running buff is never made longer.</summary>
    public bool CanRequest(TimeLimitedBuffEffect effect) => IsReady && !RequestInProgress && _definitions.ContainsKey(effect) && !IsActive(effect);

    public void Request(TimeLimitedBuffEffect effect)
    {
        if (!CanRequest(effect) || RewardVideoManager.Instance is { IsShowingAd: true })
            return;

        // Set before Changed is raised, so that the views already find CanRequest false when they
        // redraw.
        RequestInProgress = true;
        Changed?.Invoke();
        // The first callback gives the reward and ends the request itself; the second only ends
        // it.
        RewardVideoManager.Show($"TimeLimitedBuff_{effect}", () => CompleteReward(effect), EndRequest);
    }

    /// <summary>One bad row switches all four off.</summary>
    public void ReloadDefinitions()
    {
        _definitions.Clear();
        foreach (var row in GameDataManager.Instance.GetAllGameData<TimeLimitedBuffData>() ?? [])
        {
            var timer = GameDataManager.Instance.GetGameDataWithKey<GameTimerData>(row.TimerKey);
            // The dictionary holds the rows accepted so far, so a second row for the same effect
            // is reported as a duplicate. The timer may be missing here, and the "!" below relies
            // on FindFault having named that as a fault.
            if (row.FindFault(timer, isDuplicate: _definitions.ContainsKey(row.GetEffect())) is { } fault)
            {
                Log.Error($"[TimeLimitedBuff] Invalid definition '{row.Key}': {fault}.");
                _definitions.Clear();
                break;
            }

            _definitions[row.GetEffect()] = new Definition(row, timer!, GetSaveKey(row.Key));
        }

        Refresh();
    }

    private void CompleteReward(TimeLimitedBuffEffect effect)
    {
        try
        {
            // Time has passed since Request, so readiness is checked again, and the clock must
            // have a time to start from. Even when nothing is granted, the finally block ends the
            // request; otherwise CanRequest would stay false.
            if (!this.Exists() || !IsReady || GameTimerManager.LocalTimeTick <= 0)
                return;
            // The timer is created under the very key that RemainingSeconds reads, and before
            // Applied tells the listeners.
            GameTimerManager.CreateNewGameTimerKey(_definitions[effect].SaveKey);
            Applied?.Invoke(effect);
        }
        finally
        {
            EndRequest();
        }
    }

    private void EndRequest()
    {
        RequestInProgress = false;
        if (this.Exists())
            Refresh();
    }

    /// <summary>A pool may hand out the same hero again, with fresh stats.</summary>
    private void RefreshNewHero()
    {
        // Clears _applied too. The same hero with the same values would otherwise equal what was
        // applied before, and Refresh would leave the fresh stats without the bonus.
        RemoveModifiers();
        Refresh();
    }

    private void Refresh()
    {
        var hero = PartyManager.Instance?.LeaderHeroPlayer;
        var wanted = (Hero: hero, Attack: Bonus(AttackAndMagicAttackBonus), AttackSpeed: Bonus(AttackSpeedBonus));
        // With a running value of 20, every tick compares equal and touches no stats. When the
        // time is up, 20 turns to 0, the old modifiers go, and Attach skips the zero.
        if (wanted != _applied)
        {
            RemoveModifiers();
            // Must stand between its neighbours: RemoveModifiers resets _applied, and Attach takes
            // the hero from it.
            _applied = wanted;
            Attach("Attack", wanted.Attack);
            Attach("MATK", wanted.Attack);
            Attach("AttackSpeed", wanted.AttackSpeed);
            Attach("CastSpeed", wanted.AttackSpeed); // by which staffs strike
        }

        // Raised even when no stat changed, since the views redraw their remaining time on it.
        Changed?.Invoke();
    }

    private void Attach(string statTag, float value)
    {
        // A buff that is off, a missing hero and a hero without a combat unit all end here without
        // a modifier.
        if (value == 0f || _applied.Hero?.CombatUnit is not { } unit)
            return;
        _modifiers.Add(new StatModifier { DebugName = "TimeLimitedBuff" });
        _modifiers[^1].AttachToCombatUnit(unit, statTag, value, CalculationType.Additive);
    }

    private void RemoveModifiers()
    {
        _modifiers.ForEach(static modifier => modifier.RemoveFromCombatUnit());
        _modifiers.Clear();
        _applied = default;
    }

    private sealed record Definition(TimeLimitedBuffData Row, GameTimerData Timer, string SaveKey);
}
