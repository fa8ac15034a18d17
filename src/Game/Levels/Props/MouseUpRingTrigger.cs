using Velmoor.Engine.Collisions;
using Velmoor.Game.Attacks.Telegraphs;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Steering;

namespace Velmoor.Game.Levels.Props;

/// <summary>A ring on the ground around a prop. The prop acts when the player lets go while the hero stands in it.</summary>
public sealed class MouseUpRingTrigger : Component
{
    private readonly HashSet<Collider> _playerTriggerOverlaps = [];
    private bool _isPlayerNear;
    private string? _hintTerm; // what the label says now; null for its own words

    public required MapPropBase TargetMapProp { get; set; }
    public required DynamicCircle Circle { get; set; }
    public Color DefaultCircleColor { get; set; } = Color.Hex(0xFFF6E0, 170);
    public Color InRangeCircleColor { get; set; } = Color.Hex(0x9BE05A);

    /// <summary>Degrees a second that it turns while the hero stands in it.</summary>
    public float InRangeRotationSpeed { get; set; } = 30f;

    /// <summary>Without it the ring shows only while the hero stands in it, or near it: see <see cref="ShowWithin"/>.</summary>
    public bool KeepCircleVisible { get; set; }

    /// <summary>Comes before the prop acts.</summary>
    public EventList TriggerEvents { get; } = new();

    public bool IsPlayerInTrigger => _playerTriggerOverlaps.Count > 0;

    /// <summary>Gives a prop its trigger and its ring.</summary>
    public static MouseUpRingTrigger Add(MapPropBase prop, float radius)
    {
        prop.Object.Add(new SphereCollider { Radius = radius, IsTrigger = true });
        var circle = prop.Object.AddChild("Ring", new DynamicCircle { Radius = radius });
        return prop.Object.Add(new MouseUpRingTrigger { TargetMapProp = prop, Circle = circle });
    }

    protected override void OnActivated()
    {
        InputController_Touch.OnLetGo += Act;
        Refresh();
    }

    protected override void OnFrameUpdate()
    {
        if (!IsPlayerInTrigger)
            return;

        Circle.Transform.LocalRotation *= Angle.AroundUp(InRangeRotationSpeed * Time.Delta);
        RefreshHint();
    }

    // The ring may be switched on with the hero inside.
    protected override void OnOverlapStay(Collider other) => OnOverlapBegin(other);

    protected override void OnOverlapBegin(Collider other)
    {
        if (MapPropBase.IsPlayerCollider(other) && _playerTriggerOverlaps.Add(other))
            Refresh();
    }

    protected override void OnOverlapEnd(Collider other)
    {
        if (_playerTriggerOverlaps.Remove(other))
            Refresh();
    }

    protected override void OnDeactivated()
    {
        InputController_Touch.OnLetGo -= Act;
        _playerTriggerOverlaps.Clear();
        Refresh();
    }

    /// <summary>Lets the ring show to a hero who has come within so many metres.</summary>
    public void ShowWithin(float radius)
    {
        var near = Object.AddChild("Near", new SphereCollider { Radius = radius, IsTrigger = true }).Object;
        near.Add(new MouseUpCircleVisibilityTrigger { Owner = this });
    }

    internal void SetPlayerNear(bool isNear)
    {
        _isPlayerNear = isNear;
        Refresh();
    }

    private void Act()
    {
        if (!IsPlayerInTrigger || !ActiveAndEnabled)
            return;

        TriggerEvents.Invoke();
        TargetMapProp.OnButtonClicked();
    }

    private void Refresh()
    {
        var isInside = ActiveAndEnabled && IsPlayerInTrigger;
        Circle.Object.Active = ActiveAndEnabled && (KeepCircleVisible || _isPlayerNear || isInside);
        Circle.SetSpriteColor(isInside ? InRangeCircleColor : DefaultCircleColor);
        RefreshHint();
    }

    /// <summary>It asks to let go only while something is held: after a closed window, or in another program, nothing is.</summary>
    private void RefreshHint()
    {
        var isAsking = ActiveAndEnabled && IsPlayerInTrigger && InputManager.Instance is { Controller.IsPressed: true };
        var term = isAsking ? TargetMapProp.MouseUpHintTerm : null;
        if (term == _hintTerm)
            return;

        _hintTerm = term;
        TargetMapProp.HideMouseUpHint();
        if (term is not null)
            TargetMapProp.ShowMouseUpHint(Translate.T(term), InRangeCircleColor);
    }
}
