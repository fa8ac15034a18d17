/*
 * Shows one actor's health, level, attack and name on a BarBody. Create makes the object from a
 * template and ties it to its owner; Init binds the actor, and until then SetView does nothing.
 * SetView reads the current values, while a change of the attack stat also reaches its label
 * through RefreshAttackValue.
 */
using QV.GameActors;
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Text;
using Velmoor.Engine.Tweens;
using Velmoor.Engine.Ui;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Following;

namespace Velmoor.Game.Actors.Bars;

/// <summary>A character's bar: its health with a trail that shows what was just lost, its level, its attack and its name.</summary>
public class StatsBarBase : Component
{
    private Stat? _attack;
    private Tween? _trail;
    /// <summary>
    /// CatchUp reads this at each step instead of a captured value, so that one Tween can be
    /// restarted for every change.
    /// </summary>
    private float _trailStart;

    public required BarBody Body { get; init; }
    public bool ShowName { get; set; }
    public float DelayedStartDelay { get; set; } = 0.25f;
    public float DelayedCatchupDuration { get; set; } = 0.12f;

    /// <summary>Null for a bar that has its place on the screen.</summary>
    public ScreenSpaceUIElement? Follower => Find<ScreenSpaceUIElement>();

    protected GameActor? Actor { get; private set; }

    protected override void OnDeactivated()
    {
        // When the bar is shown again, trail and health agree and no old loss is played out.
        _trail?.Kill();
        Body.Trail.Fill = Body.Health.Fill;
    }

    protected override void OnTeardown() => _attack?.UnRegister(RefreshAttackValue);

    public void Init(GameActor actor)
    {
        // A bar given another actor must stop listening to the former one's attack.
        _attack?.UnRegister(RefreshAttackValue);
        Actor = actor;
        _attack = actor.GetStat("Attack").Register(RefreshAttackValue);

        var row = ShowName ? (actor as CharacterActor)?.CharacterData : null;
        Body.Name.Object.Active = row is not null;
        if (row is not null)
            WriteName("CharacterNames/" + row.Key);

        Body.Level.Text = $"{actor.level}";
        // The trail starts level with the health, so that damage taken earlier isn't shown as a
        // fresh loss.
        Body.Trail.Fill = new Fill(Share(actor.GetCurrentHealth(), actor.GetMaxHealth()));
    }

    public virtual void SetView()
    {
        if (Actor is null)
            return;

        var health = Math.Max(0, Actor.GetCurrentHealth());
        var share = Share(health, Actor.GetMaxHealth());
        // Must be set before MoveTrail, which copies this fill or lets the trail run towards it.
        Body.Health.Fill = new Fill(share);
        Write(Body.HealthText, health);
        WriteAttack();
        Write(Body.Level, Actor.level);
        MoveTrail(share);
    }

    /// <summary>
    /// Only the body is switched off; the root stays active.
    /// </summary>
    public virtual void SetVisibility(bool visible) => Body.Object.Active = visible;

    /// <summary>Over its owner, or on the boss's layer when it follows nobody.</summary>
    internal static StatsBarBase Create(Template template, CharacterActor owner)
    {
        var root = template.Instantiate(active: false);
        root.Name = $"statsBar({owner.Object.Name})";
        if (root.Find<ScreenSpaceUIElement>() is { } follower)
        {
            follower.SetOffset(owner.StatsBarOffset);
            follower.SetTarget(owner.Transform);
        }
        else if (UIController.IsInitialized)
        {
            root.SetParent(UIController.GetRectTransformWithLayer(UILayers.BossBar), keepWorldPlacement: false);
        }

        // The root is still inactive here, so the parts know their owner before the bar is first
        // activated.
        foreach (var part in root.FindAllInChildren<IOwnerSettable>(includeInactive: true))
            part.SetOwner(owner);
        root.Active = owner.Object.ActiveInHierarchy;
        return root.Get<StatsBarBase>();
    }

    /// <summary>
    /// A max below 1 gives 0, which also avoids dividing by zero. Otherwise 150 of 100 gives 1, and
    /// a negative value gives 0.
    /// </summary>
    internal static float Share(float value, float max) => max < 1f ? 0f : Math.Clamp(value / max, 0f, 1f);

    /// <summary>What a blow of its owner is worth.</summary>
    protected virtual void WriteAttack() => Write(Body.Attack, _attack!.GetFinalValueInt());

    private static void Write(Label label, int number)
    {
        // A label that is switched off keeps its old text.
        if (label.Object.Active)
            label.Text = Digits.Of(number);
    }

    private void WriteName(string term)
    {
        LocalizedText.Write(Body.Name, term);
        // An empty text, or one that still contains the key's prefix, counts as untranslated. It
        // has been written to the label all the same.
        if (Translate.T(term) is var name && (name.Length == 0 || name.Contains("CharacterNames/")))
            Log.Warning("Character name translation missing for key: " + term);
    }

    private void RefreshAttackValue() => WriteAttack();

    private void MoveTrail(float share)
    {
        // Each call starts again from where the trail stands. After a drop from 1 to 0.7 it waits
        // 0.25 seconds and then closes up in 0.12; a second blow during the wait begins the wait
        // anew, still from 1.
        _trail?.Kill();
        _trailStart = Body.Trail.Fill.Amount;
        // At death, or on a bar that isn't active, the trail jumps to the health at once.
        if (share <= 0f || !ActiveAndEnabled)
            Body.Trail.Fill = Body.Health.Fill;
        else if (share != _trailStart)
            (_trail ??= new Tween(DelayedCatchupDuration, CatchUp).After(DelayedStartDelay).Unscaled().On(this)).Restart();
    }

    private void CatchUp(float part) => Body.Trail.Fill = new Fill(float.Lerp(_trailStart, Body.Health.Fill.Amount, part));
}
