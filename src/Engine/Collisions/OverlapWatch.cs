using Velmoor.Engine.Scenes;
using Velmoor.Engine.Timing;

namespace Velmoor.Engine.Collisions;

/// <summary>Lets triggers see who is inside them. It goes on while the game is paused.</summary>
internal sealed class OverlapWatch : EngineSystem
{
    private const Hook AnyOverlap = Hook.OverlapBegin | Hook.OverlapStay | Hook.OverlapEnd;

    [ThreadStatic] private static OverlapWatch? _current;

    private readonly ColliderSet _colliders = new();
    private readonly List<Collider> _triggers = [];
    private readonly ColliderSet _inside = new();

    public static OverlapWatch Current => _current ??= GameHost.Current.Join(new OverlapWatch());

    public override FramePhase Phase => FramePhase.Overlaps;

    public void Add(Collider collider) => _colliders.Add(collider);

    /// <summary>Whoever leaves play leaves every trigger at once, while its tree still stands.</summary>
    public void Remove(Collider collider)
    {
        _colliders.Remove(collider);
        collider.Inside.EndAll();
        for (var i = 0; i < _colliders.Count && collider.TimesMet > 0; i++)
            _colliders[i].Inside.End(collider);
    }

    /// <summary>In a long frame nothing fast may slip through a trigger between two looks.</summary>
    protected internal override void StepPhysics()
    {
        if (Time.Delta >= 2f * Time.StepDelta)
            Step();
    }

    protected internal override void Step()
    {
        _triggers.Clear();
        for (var i = 0; i < _colliders.Count; i++)
        {
            if (_colliders[i].IsTrigger && _colliders[i].Object.Answering(AnyOverlap).MoveNext())
                _triggers.Add(_colliders[i]);
        }

        foreach (var trigger in _triggers)
        {
            if (!trigger.ActiveAndEnabled)
                continue;
            Physics.Space.FindTouching(trigger, _inside);
            trigger.Inside.Update(_inside);
        }
    }
}
