using QV.Abilities;
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks;
using Velmoor.Game.Attacks.Rows;
using Velmoor.Game.Gear;

namespace Velmoor.Game.Abilities.Calls;

/// <summary>What conditions and effects know of one execution. It is used again for the next, so nobody keeps it.</summary>
internal sealed class AbilityContext(KivAbility ability)
{
    public KivAbility Ability => ability;
    public GameActor Owner => ability.Owner;
    public GameActor? SourceActor { get; private set; }
    public AffixSave? Save { get; private set; }
    public AttackMessage? Attack { get; private set; }
    public GameActor? Attacker { get; private set; }
    public GameActor? Defender { get; private set; }
    public AttackData? AttackData { get; private set; }
    public bool RepeatInitialization { get; private set; }
    public bool ExecutionNotified { get; set; }

    /// <summary>Asked once for the execution, since asking rolls dice and uses up distance.</summary>
    public bool ConditionsHold { get; set; }

    /// <summary>The affix or ability that value expressions are about.</summary>
    public string ValueKey => Save?.Key ?? ability.Data.Key;

    public void Begin(GameActor source, AffixSave? save, AttackMessage? message, GameActor? attacker, GameActor? defender, bool isRepeat)
    {
        SourceActor = source;
        Save = save;
        Attack = message;
        Attacker = message?.attacker ?? attacker;
        Defender = message?.defender ?? defender;
        AttackData = message?.attackData ?? (attacker is null ? null : AttackBuffScope.Current?.AttackData);
        RepeatInitialization = isRepeat;
        ExecutionNotified = false;
    }

    /// <summary>Gives the framework the same answer however often it asks.</summary>
    internal sealed class Verdict : IAbilityCondition<AbilityContext>
    {
        public int Consume(AbilityContext context) => context.ConditionsHold ? 1 : 0;
    }
}
