/*
 * Keeps cards on the HUD for what is at work on one actor at a time. SetOwner drops the former
 * actor through Detach, subscribes to the new one and then catches up with the buffs and abilities
 * it already has. From there events make, rebind and remove cards, while OnFrameUpdate decides
 * which buff cards are visible and asks the blade guard skill for its state. The abilities
 * listened to are listed in _heardAbilities, so that Detach can undo those subscriptions along
 * with the actor's own.
 */
using QV.Buffs;
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Ui;
using Velmoor.Game.Abilities.Rows;
using Velmoor.Game.Actors;
using Velmoor.Game.CoreRunes;
using Velmoor.Game.CoreRunes.Catalog;
using Velmoor.Game.CoreRunes.Effects;
using Velmoor.Game.Heroes.Skills.Swords;
using Velmoor.Game.Hud;

namespace Velmoor.Game.Abilities.Views;

/// <summary>The row of cards that shows what is at work on the hero: buffs with an icon, older abilities, a skill's guard, a rune's boost.</summary>
public sealed class AbilityCardPanel : Component, IOwnerSettable
{
    /// <summary>By key; a stack with a timer of its own is its own key.</summary>
    private readonly Dictionary<object, AbilityCard> _buffCards = [];

    private readonly Dictionary<string, AbilityCard> _abilityCards = [];
    /// <summary>
    /// The stat is part of the key, so one effect that raises two stats gets two cards.
    /// </summary>
    private readonly Dictionary<(string EffectKey, string StatTag), AbilityCard> _coreRuneCards = [];
    /// <summary>
    /// Every ability in here has a card under its key in _abilityCards, perhaps shared with others
    /// of that key. ShowAbilityCard looks the card up without a check because of this.
    /// </summary>
    private readonly List<Ability> _heardAbilities = [];
    private AbilityCard? _bladeGuardCard;
    private GameActor? _actor;

    public required SceneObject cardContainer { get; init; }

    protected override void OnFrameUpdate()
    {
        // Visibility hangs on the stack count and the first tick. The add and remove handlers
        // don't follow those, so they are tested anew each frame.
        foreach (var card in _buffCards.Values)
            card.Object.Active = IsWorthShowing(card.buff!);
        if (_actor?.GetSkill(SkillController_BladeGuard.Key) is SkillController_BladeGuard { HasActiveGuard: true } guard)
            ShowBladeGuard(guard.Icon, guard.GuardDuration, guard.GuardRemaining);
        else
            HideBladeGuard();
    }

    protected override void OnTeardown() => Detach();

    public void SetOwner(GameActor? actor)
    {
        // Runs for null and for the same actor too: null just empties the panel, and no handler is
        // attached twice.
        Detach();
        _actor = actor;
        if (actor is null)
            return;

        CoreRuneEffectController.TemporaryBuffChanged += FollowCoreRuneBuff;
        actor.OnDoAbility.Add(SpawnAbilityCard);
        actor.OnBuffAdded += AddBuff;
        actor.OnBuffRemoved += RemoveBuff;
        foreach (var buff in actor.ActiveBuffs)
            AddBuff(buff);
        // Abilities that already have stacks get both steps of an execution by hand. The spawn
        // must come first, since ShowAbilityCard ignores an ability that isn't heard; one without
        // ShowBuffView is passed over by both.
        foreach (var ability in actor.GetAbilityGroups().Values.SelectMany(group => group).Where(ability => ability.stackCount > 0))
        {
            SpawnAbilityCard(ability);
            ShowAbilityCard(ability);
        }
    }

    public void ShowBladeGuard(Sprite? icon, float totalSeconds, float remainingSeconds) =>
        (_bladeGuardCard ??= NewCard("BladeGuard(SkillBuffCard)")).BindSkillBuff(icon, totalSeconds, remainingSeconds);

    /// <summary>
    /// The card is only hidden, and ShowBladeGuard takes it up again at the next guard.
    /// </summary>
    public void HideBladeGuard() => _bladeGuardCard?.Object.Active = false;

    public void ShowCoreRuneBuff(string effectKey, string statTag, Sprite? icon, int percent, float seconds)
    {
        if (!_coreRuneCards.TryGetValue((effectKey, statTag), out var card))
            _coreRuneCards[(effectKey, statTag)] = card = NewCard($"CoreRune_{effectKey}(AbilityCard)");
        card.BindCoreRuneBuff(icon, percent, seconds);
    }

    /// <summary>
    /// The card stays in the dictionary, so the same effect and stat use it again when they return.
    /// </summary>
    public void EndCoreRuneBuff(string effectKey, string statTag) => _coreRuneCards.GetValueOrDefault((effectKey, statTag))?.EndCoreRuneBuff();

    /// <summary>
    /// A buff without stacks has a card but stays hidden, and so does one with ShowAfterFirstTick
    /// until it has ticked. Root data of another type, or none, passes the second test.
    /// </summary>
    private static bool IsWorthShowing(Buff buff) =>
        buff.CurrentStacks >= 1 && buff.RootBuffData is not KivBuffData { ShowAfterFirstTick: true, HasTicked: false };

    /// <summary>
    /// With IndependentStackTimers the buff itself is the key, so three such buffs give three
    /// cards. Otherwise they share their BuffKey and give one.
    /// </summary>
    private static object CardKeyOf(Buff buff) => buff.RootBuffData is KivBuffData { IndependentStackTimers: true } ? buff : buff.BuffKey;

    private void FollowCoreRuneBuff(CoreRuneTemporaryBuffSignal buff)
    {
        // The event belongs to the class and not to an actor, so signals meant for others have to
        // be dropped here.
        if (buff.DisplayOwner != _actor)
            return;

        var family = CoreRuneContentCatalog.FindCandidate(buff.CoreKey)?.Family ?? CoreRuneFamily.None;
        if (buff.Active)
            ShowCoreRuneBuff(buff.EffectKey, buff.StatTag, family.GetFamilyIcon(), buff.Value, buff.DurationSeconds);
        else
            EndCoreRuneBuff(buff.EffectKey, buff.StatTag);
    }

    /// <summary>
    /// Undoes SetOwner. A null _actor means there is nothing to undo, so teardown after
    /// SetOwner(null) returns at once.
    /// </summary>
    private void Detach()
    {
        if (_actor is null)
            return;

        // The event is static: a panel that stayed subscribed would be kept in memory and go on
        // being called.
        CoreRuneEffectController.TemporaryBuffChanged -= FollowCoreRuneBuff;
        _actor.OnDoAbility.Remove(SpawnAbilityCard);
        _actor.OnBuffAdded -= AddBuff;
        _actor.OnBuffRemoved -= RemoveBuff;
        _actor = null;
        // StopHearing takes the ability out of the list, so the loop needs a copy.
        foreach (var ability in _heardAbilities.ToArray())
            StopHearing(ability);
        foreach (var card in _buffCards.Values.Concat(_abilityCards.Values).Concat(_coreRuneCards.Values).Append(_bladeGuardCard))
            card?.Object.Destroy();
        _buffCards.Clear();
        _abilityCards.Clear();
        _coreRuneCards.Clear();
        _bladeGuardCard = null;
    }

    private AbilityCard NewCard(string name)
    {
        // Made inactive, so that nothing is seen before the caller has bound something to it.
        var card = Template.Named("AbilityCard").Instantiate(cardContainer, active: false);
        card.Name = name;
        return card.Get<AbilityCard>();
    }

    private void AddBuff(Buff buff)
    {
        var key = CardKeyOf(buff);
        // Without an icon there is no card. If the key has a card already, the stack it shows
        // keeps it, and the new one is found by RemoveBuff when its turn comes.
        if (string.IsNullOrWhiteSpace(buff.RootBuffData?.IconPath) || _buffCards.ContainsKey(key))
            return;

        var card = _buffCards[key] = NewCard(buff.BuffKey + (key is Buff ? "(IndependentBuffCard)" : "(BuffCard)"));
        card.Bind(buff);
        card.Object.Active = IsWorthShowing(buff);
    }

    /// <summary>The card of a key shows its oldest stack, and goes with the last.</summary>
    private void RemoveBuff(Buff buff)
    {
        var key = CardKeyOf(buff);
        // A stack that isn't the one shown leaves the card as it is. Buffs that got no card for
        // want of an icon end here too.
        if (!_buffCards.TryGetValue(key, out var card) || card.buff != buff)
            return;

        // Takes the first remaining stack of the same key. This relies on the removed buff being
        // off ActiveBuffs by now, or the search could return that very buff.
        if (_actor!.ActiveBuffs.FirstOrDefault(other => CardKeyOf(other).Equals(key)) is { } next)
        {
            card.Bind(next);
            return;
        }

        _buffCards.Remove(key);
        card.Object.Destroy();
    }

    /// <summary>The card is made hidden; the same execution goes on to show it.</summary>
    private void SpawnAbilityCard(Ability ability)
    {
        var key = ability.abilityData.Key;
        // An ability already heard keeps its one set of handlers, however often it executes.
        if (!ability.abilityData.ShowBuffView || _heardAbilities.Contains(ability))
            return;

        if (!_abilityCards.ContainsKey(key))
            (_abilityCards[key] = NewCard(key + "(AbilityCard)")).Bind(ability);
        _heardAbilities.Add(ability);
        ability.OnAbilityDoFunction += ShowAbilityCard;
        ability.OnAbilityEnded += HideAbilityCard;
        ability.OnAbilityDestroyed += RemoveAbilityCard;
    }

    private void StopHearing(Ability ability)
    {
        _heardAbilities.Remove(ability);
        ability.OnAbilityDoFunction -= ShowAbilityCard;
        ability.OnAbilityEnded -= HideAbilityCard;
        ability.OnAbilityDestroyed -= RemoveAbilityCard;
    }

    /// <summary>
    /// Abilities with the same key share a card, and only the one bound to it may hide it or give
    /// it up. If A and B share it and B ran last, the end of A leaves it visible.
    /// </summary>
    private AbilityCard? CardShowing(Ability ability) =>
        _abilityCards.TryGetValue(ability.abilityData.Key, out var card) && card.ability == ability ? card : null;

    private void ShowAbilityCard(Ability ability)
    {
        if (!_heardAbilities.Contains(ability))
            return;

        var card = _abilityCards[ability.abilityData.Key];
        // Whichever ability ran last takes over the shared card.
        card.Bind(ability);
        card.Object.Active = true;
    }

    private void HideAbilityCard(Ability ability) => CardShowing(ability)?.Object.Active = false;

    private void RemoveAbilityCard(Ability ability)
    {
        // Must come before the search below, which could otherwise hand the card back to the
        // ability being destroyed.
        StopHearing(ability);
        if (CardShowing(ability) is not { } card)
            return;

        var key = ability.abilityData.Key;
        if (_heardAbilities.Find(other => other.abilityData.Key == key) is { } next)
        {
            card.Bind(next);
            return;
        }

        _abilityCards.Remove(key);
        card.Object.Destroy();
    }

    [Template("AbilityCardPanel(Hero)", Labels = "Init")]
    private static void Build(SceneObject root)
    {
        // The width holds four cards and four gaps, though only three gaps lie between them. A
        // fifth card would still need a whole Side more, so it can't slip into the row.
        const int CardsInRow = 4; // more would reach the buttons beside them
        const float Gap = 18f;

        var cards = root.AddChild("Cards", new GridLayout
        {
            CellSize = new Vector2(AbilityCard.Side),
            Spacing = new Vector2(Gap),
            Alignment = Spot.BottomLeft,
            StartCorner = Spot.BottomLeft,
        }).Sized(width: CardsInRow * (AbilityCard.Side + Gap));
        StepBackInFight.AddTo(HudLayout.Cards.Put(cards).Object);
        root.Add(new AbilityCardPanel { cardContainer = cards.Object });
        Box.Of(root).CoversWindow = true;
    }
}
