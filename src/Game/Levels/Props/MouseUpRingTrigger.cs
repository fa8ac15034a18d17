using Velmoor.Engine.Collisions;
using Velmoor.Engine.Drawing;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Steering;

namespace Velmoor.Game.Levels.Props;

/// <summary>A ring on the ground around a prop. The prop acts when the player lets go while the hero stands in it.</summary>
public sealed class MouseUpRingTrigger : Component
{
    private readonly HashSet<Collider> _playerTriggerOverlaps = [];

    public required MapPropBase TargetMapProp { get; set; }
    public required GroundMark Circle { get; set; }
    public Color DefaultCircleColor { get; set; } = Color.Hex(0xFFF6E0, 170);
    public Color InRangeCircleColor { get; set; } = Color.Hex(0x9BE05A);

    /// <summary>Without it the ring shows only while the hero stands in it.</summary>
    public bool KeepCircleVisible { get; set; }

    /// <summary>Comes before the prop acts.</summary>
    public EventList TriggerEvents { get; } = new();

    public bool IsPlayerInTrigger => _playerTriggerOverlaps.Count > 0;

    /// <summary>Gives a prop its trigger and its ring.</summary>
    public static MouseUpRingTrigger Add(MapPropBase prop, float radius)
    {
        prop.Object.Add(new SphereCollider { Radius = radius, IsTrigger = true });
        var circle = prop.Object.AddChild("Ring", new GroundMark { Form = MarkForm.Ring, Radius = radius });
        return prop.Object.Add(new MouseUpRingTrigger { TargetMapProp = prop, Circle = circle });
    }

    protected override void OnActivated()
    {
        InputController.OnLetGo += Act;
        Refresh();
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
        InputController.OnLetGo -= Act;
        _playerTriggerOverlaps.Clear();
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
        Circle.Enabled = ActiveAndEnabled && (KeepCircleVisible || isInside);
        Circle.Color = isInside ? InRangeCircleColor : DefaultCircleColor;
        if (isInside && TargetMapProp.MouseUpHintTerm is { } term)
            TargetMapProp.ShowMouseUpHint(Translate.T(term), InRangeCircleColor);
        else
            TargetMapProp.HideMouseUpHint();
    }
}
