using Velmoor.Engine.Assets;
using Velmoor.Engine.Behaviours;
using Velmoor.Game.Actors.Behaviours.Tasks;
using Velmoor.Game.Actors.Enemies;
using Velmoor.Game.Attacks.Actions;

namespace Velmoor.Game.Actors.Behaviours;

/// <summary>Drives a foe by its script in content/behaviours. <see cref="EnemyTasks"/> lists what a script can say.</summary>
public sealed class EnemyTreeBehavior : Component, IEnemyBehavior
{
    private TaskRunner? _runner;
    private TextAsset? _compiledScript;
    private EnemyCombatRules? _rules;

    public TextAsset? Script { get; set; }

    private Enemy? Owner { get => field ?? FindInParents<Enemy>(includeInactive: true); set; }

    protected override void OnFrameUpdate()
    {
        if (Time.Delta > 0f && _runner is { Owner: { CanRunEnemyBehavior: true } foe } && Time.Now >= foe.ActsFrom) // nobody begins an attack while the player reads
            Tick();
    }

    protected override void OnDeactivated() => CancelExecution();

    /// <summary>Throws when the script is missing or broken; the foe then does nothing.</summary>
    public void InitializeBehavior(Enemy enemy)
    {
        CancelExecution();
        Owner = enemy;
        if (_runner?.Owner != enemy || _compiledScript != Script) // a foe from the pool has passed the checks already
        {
            _runner = null;
            var compiled = ValidateConfiguration();
            _runner = new TaskRunner(enemy, compiled, GetActionBindings().ToDictionary(binding => binding.ActionId, binding => binding.Action!));
            (_compiledScript, _rules) = (Script, EnemyAIScriptValidation.ReadCombatRules(Script!));
        }

        _runner.ResetCountersAndCooldowns();
        enemy.ConfigureCombatRules(_rules);
        enemy.RegisterEnemyBehavior(this);
    }

    public void Tick() => _runner?.Tick();

    /// <summary>Stops all tasks. The script begins at its root again; counters and cooldowns stay.</summary>
    public void CancelExecution() => _runner?.Cancel();

    public List<EnemyAIActionBinding> GetActionBindings() => EnemyAIActionSources.Collect(Owner?.Object ?? Object);

    /// <summary>Checks the script against the foe's actions and compiles it. Throws at the first mistake.</summary>
    public BehaviourScript ValidateConfiguration()
    {
        if (Script is null || string.IsNullOrWhiteSpace(Script.Text))
            throw new InvalidOperationException(Object.Name + ": assign exactly one enemy AI TXT.");

        EnemyAIScriptValidation.Validate(Script, GetActionBindings(), Owner?.Transform);
        var compiled = Compile(Script);
        return compiled.Errors.Count == 0
            ? compiled
            : throw new InvalidOperationException($"Invalid behaviour TXT on {(Owner?.Object ?? Object).Name}: {compiled.Errors[0]}");
    }

    /// <summary>Fills the cache, on any thread: compiling a boss's script at its first spawn would take several frames.</summary>
    internal static void CompileAllScripts()
    {
        foreach (var file in Content.List("behaviours", ".txt"))
            Compile(Assets.Load<TextAsset>(file)!);
    }

    private static BehaviourScript Compile(TextAsset script) => BehaviourScript.Compile(script.Name + ".txt", script.Text, typeof(EnemyTasks));
}
