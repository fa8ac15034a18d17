using Velmoor.Engine.Areas;
using Velmoor.Engine.Behaviours;
using Velmoor.Game.Actors.Behaviours.Tasks;
using Velmoor.Game.Levels;

namespace Velmoor.Game.Actors.Behaviours;

/// <summary>
/// All that a foe's script can say. Times are seconds and distances metres; a limit or a cast range of 0 is none.
/// Where a range may be a text, it is "CharacterData" and means the value of the foe's row.
/// </summary>
internal sealed class EnemyTasks(TaskRunner runner)
{
    /// <summary>Without it, chance would say whether a cooldown of 6 seconds is over after two rounds of 3.</summary>
    private const float Rounding = 0.001f;

    private readonly Dictionary<string, int> _counters = [];
    private readonly Dictionary<string, float> _cooldownUntil = [];
    private readonly Dictionary<int, int[]> _shuffledBranches = [];

    private Enemy Owner => runner.Owner;
    private float AttackRange => Owner.CharacterData!.GetAttackRange();

    public void ResetCountersAndCooldowns()
    {
        _counters.Clear();
        _cooldownUntil.Clear();
    }

    public void ResetShuffles() => _shuffledBranches.Clear();

    /// <summary>Its numbers are read from the text, before the script runs.</summary>
    [ScriptTask]
    private bool CombatRules(float spawnLeash, float targetLeash, float alertRange, float groupAlertRange = 0f) => true;

    // Moving and waiting

    [ScriptTask(typeof(ChaseTask))]
    private void ChaseTarget(float time, float distance) => ChaseTarget(time, distance, AttackRange, succeedOnLimit: true);

    [ScriptTask(typeof(ChaseTask))]
    private void ChaseTarget(float time, float distance, string arrivalRange, bool succeedOnLimit, bool keepMovingOnLimit = false) =>
        ChaseTarget(time, distance, AttackRange, succeedOnLimit, keepMovingOnLimit);

    [ScriptTask(typeof(ChaseTask))]
    private void ChaseTarget(float time, float distance, float arrivalRange, bool succeedOnLimit, bool keepMovingOnLimit = false) =>
        runner.BeginTask<ChaseTask>().Run(time, distance, arrivalRange >= 0f ? arrivalRange : AttackRange, succeedOnLimit, keepMovingOnLimit);

    [ScriptTask(typeof(CircleTask))]
    private void CircleTarget(float seconds, float radius = 0f) =>
        runner.BeginTask<CircleTask>().Run(seconds, radius > 0f ? radius : AttackRange);

    [ScriptTask(typeof(CircleTask))]
    private void CircleTarget(float seconds, string radius) => CircleTarget(seconds);

    [ScriptTask(typeof(FaceTask))]
    private void FaceTarget(float seconds, float speed = 100f) => FaceTarget(seconds, speed, 0f, "");

    [ScriptTask(typeof(FaceTask))]
    private void FaceTarget(float seconds, float speed, float angle, string transformPath) =>
        runner.BeginTask<FaceTask>().Run(seconds, speed, angle, transformPath);

    [ScriptTask(typeof(FleeTask))]
    private void Flee(float seconds) => runner.BeginTask<FleeTask>().Run(seconds);

    [ScriptTask(typeof(WaitTask))]
    private void Delay(float seconds) => AttackCooldown(seconds, keepLooking: false);

    [ScriptTask(typeof(WaitTask))]
    private void Delay(float minimum, float maximum) => runner.BeginTask<WaitTask>().Run(minimum, maximum, keepLooking: false);

    [ScriptTask(typeof(WaitTask))]
    private void AttackCooldown(float seconds, bool keepLooking = true) => runner.BeginTask<WaitTask>().Run(seconds, seconds, keepLooking);

    [ScriptTask(typeof(WaitTask))]
    private void AttackCooldown(string source, bool keepLooking = true) => AttackCooldown(Owner.CharacterData!.GetAttackCooldown(), keepLooking);

    // Actions; several ids are joined by "|"

    [ScriptTask(typeof(ActionTask))]
    private void PlayAction(string id, float range = 0f) => runner.BeginTask<ActionTask>().Run(id, range, isRandom: false);

    [ScriptTask(typeof(ActionTask))]
    private void PlayAction(string id, string range) => PlayAction(id, AttackRange);

    [ScriptTask(typeof(ActionTask))]
    private void PlayActions(string ids, float range = 0f) => PlayAction(ids, range);

    [ScriptTask(typeof(ActionTask))]
    private void PlayActions(string ids, string range) => PlayAction(ids, AttackRange);

    [ScriptTask(typeof(ActionTask))]
    private void PlayRandomAction(string ids, float range = 0f) => runner.BeginTask<ActionTask>().Run(ids, range, isRandom: true);

    [ScriptTask(typeof(ActionTask))]
    private void PlayRandomAction(string ids, string range) => PlayRandomAction(ids, AttackRange);

    /// <summary>
    /// Plays the action that begins a phase, once, as soon as health is below this share, and never after a later phase. The
    /// counter "Phase" has the number of the last one.
    /// </summary>
    [ScriptTask(typeof(ActionTask))]
    private void BeginPhase(int phase, string id, float healthBelow = 0f)
    {
        var isDue = !CounterAtLeast("Phase", phase) && (healthBelow <= 0f || HealthBelow(healthBelow));
        if (runner.Tree.IsStarting && !isDue)
            runner.Tree.Complete(false);
        else if (runner.BeginTask<ActionTask>().Run(id, castRange: 0f, isRandom: false))
            _counters["Phase"] = phase;
    }

    // Conditions

    [ScriptTask]
    private bool NoAction() => !runner.TakingDamage;

    [ScriptTask]
    private bool IsAlert() => Owner.isAlerted;

    [ScriptTask]
    private bool HasTarget() => runner.LivingTarget is not null;

    [ScriptTask]
    private bool HealthBelow(float ratio) => !Owner.IsDead && Owner.GetMaxHealth() >= 1 && Owner.GetHealthRatio() < ratio;

    [ScriptTask]
    private bool TargetWithinDistance(float distance) =>
        Owner.Target.Exists() && Slopes.Distance(Owner.Transform.Position, Owner.Target.Transform.Position) < distance;

    /// <summary>For what a foe keeps for a hero whom it meets again: 1 is Nightmare, and 2 Hell.</summary>
    [ScriptTask]
    private bool TierAtLeast(int tier) => DifficultySystem.CurrentTier >= tier;

    // Counters and cooldowns

    [ScriptTask]
    private bool CounterAtLeast(string name, int count) => _counters.GetValueOrDefault(name) >= count;

    [ScriptTask]
    private bool IncrementCounter(string name)
    {
        _counters[name] = int.CreateSaturating(_counters.GetValueOrDefault(name) + 1L);
        return true;
    }

    [ScriptTask]
    private bool ResetCounter(string name)
    {
        _counters.Remove(name);
        return true;
    }

    [ScriptTask]
    private bool CooldownReady(string name) => runner.Now + Rounding >= _cooldownUntil.GetValueOrDefault(name);

    [ScriptTask]
    private bool StartCooldown(string name, float seconds)
    {
        _cooldownUntil[name] = runner.Now + MathF.Max(0f, seconds);
        return true;
    }

    // Structure

    /// <summary>Runs two trees side by side, and ends as the first of them ends.</summary>
    [ScriptTask]
    private void CompleteAny(string first, string second) =>
        ((ParallelState)(runner.Tree.Data ??= new ParallelState(runner, first, second))).Run();

    [ScriptTask]
    private bool ShuffleBranches(int group, int count)
    {
        if (!_shuffledBranches.TryGetValue(group, out var order) || order.Length != count)
            _shuffledBranches[group] = order = new int[Math.Max(0, count)];
        for (var i = 0; i < order.Length; i++)
            order[i] = i;
        for (var n = order.Length; n >= 2; n--)
        {
            var drawn = Dice.Range(0, n);
            (order[n - 1], order[drawn]) = (order[drawn], order[n - 1]);
        }

        return true;
    }

    [ScriptTask]
    private bool IsBranch(int group, int position, int child) =>
        _shuffledBranches.TryGetValue(group, out var order) && position >= 0 && position < order.Length && order[position] == child;
}
