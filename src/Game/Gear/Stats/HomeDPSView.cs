/*
 * Keeps the hits of the last five seconds in a queue and shows their sum divided by the age of the
 * oldest. A hit on the dummy is queued at once, but the text is worked out only on activation and
 * then every half second. Old hits are dropped on both paths, which relies on the queue being in
 * order of time.
 */
using Velmoor.Engine.Ui;
using Velmoor.Game.Actors;
using Velmoor.Game.Heroes;
using Velmoor.Game.Levels.Props.Labels;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Gear.Stats;

/// <summary>The damage per second that the training scarecrow has taken of late. It counts game time, so a pause ages no hit.</summary>
public sealed class HomeDPSView : Component
{
    private const float UpdateInterval = 0.5f;
    private const float SampleDuration = 5f;
    private const float ReadingDistance = 5f;

    private readonly Queue<(float Time, int Amount)> _damageEvents = [];
    private float _nextUpdateTime;
    /// <summary>
    /// Below any real figure, so that the first redraw writes the text even for 0.
    /// </summary>
    private float _shown = -1f;

    public required Label ValueText { get; init; }

    private bool IsHeroNear => Get<MapPropLabel>().Target is { } post && PartyManager.Instance?.LeaderHeroPlayer is { } hero
        && Vector3.Distance(post.Position, hero.Transform.Position) < ReadingDistance;

    protected override void OnActivated()
    {
        Dummy.OnDummyDamageTaken += AccumulateDamage;
        Redraw();
    }

    protected override void OnFrameUpdate()
    {
        if (Time.Now >= _nextUpdateTime)
            Redraw();
    }

    protected override void OnDeactivated() => Dummy.OnDummyDamageTaken -= AccumulateDamage;

    private void AccumulateDamage(int amount)
    {
        _damageEvents.Enqueue((Time.Now, amount));
        DropOldEvents();
    }

    private void DropOldEvents()
    {
        while (_damageEvents.TryPeek(out var oldest) && Time.Now - SampleDuration > oldest.Time)
            _damageEvents.Dequeue();
    }

    private void Redraw()
    {
        _nextUpdateTime = Time.Now + UpdateInterval;
        DropOldEvents();
        var sum = 0L;
        foreach (var hit in _damageEvents)
            sum += hit.Amount;
        // Hits of 100 and 200, made 2.5 and 0.5 seconds ago, give 300 / 2.5 = 120. A lone hit made
        // at this very moment has no age yet and gives 0 instead of a division by zero.
        var window = _damageEvents.TryPeek(out var oldest) ? Time.Now - oldest.Time : 0f;
        var value = window > 0f ? sum / window : 0f;
        // Without damage the label shows only while the leader is within reading distance.
        ValueText.Enabled = value > 0f || IsHeroNear;
        if (value != _shown)
            (_shown, ValueText.Text) = (value, Translate.T("EquipmentView_Dps", value));
    }

    /// <summary>A label for <see cref="MapPropLabel.Show"/>.</summary>
    [Template(nameof(HomeDPSView))]
    private static void Build(SceneObject root)
    {
        var text = MapPropLabel.AddText(MapPropLabel.AsColumn(root));
        // IsHeroNear looks this component up, so both belong on the same object.
        root.Add(new MapPropLabel { LabelText = text, Offset = Vector3.UnitY * 3.9f }); // above its bar
        root.Add(new HomeDPSView { ValueText = text });
    }
}
