using System.Runtime.InteropServices;
using Velmoor.Engine.Scenes;

namespace Velmoor.Engine.Ui;

/// <summary>
/// Places the children of its object one after another. Each child says what it would like; switched off ones and those
/// that ignore layout take no room. Only what stands behind the first change is placed again.
/// </summary>
public abstract class LayoutGroup : UiComponent, IContent
{
    private readonly List<Slot> _slots = [];
    private int _nextChild;    // the first that has no slot yet
    private int _knownChildren;
    private int _collectedAt = -1;

    /// <summary>Room left free inside the edges.</summary>
    public Margins Padding { get; set => Change(ref field, value); }

    /// <summary>Where the children gather when there is more room than they take.</summary>
    public Spot Alignment { get; set => Change(ref field, value); }

    public abstract Extent Width { get; }
    public abstract Extent HeightFor(float width);

    private protected Span<Slot> Slots => CollectionsMarshal.AsSpan(_slots);

    /// <summary>How many of the first slots have heights that still hold.</summary>
    private protected int Measured { get; set; }

    /// <summary>How many of the first slots have their boxes where they belong.</summary>
    private protected int Placed { get; set; }

    internal override void PutOn(SceneObject owner)
    {
        base.PutOn(owner);
        Box.Group = this;
    }

    /// <summary>Puts every child in its place.</summary>
    internal abstract void Arrange(Vector2 size);

    /// <summary>A child has changed: it and all behind it are measured and placed again.</summary>
    internal void Forget(Box child)
    {
        if (_nextChild == 0)
            return;
        var children = Object.ChildList;
        var index = child.SlotChild;
        if ((uint)index >= (uint)children.Count || children[index] != child.Object)
            index = children.Count > 0 && children[^1] == child.Object ? children.Count - 1 : children.IndexOf(child.Object);
        ForgetFrom(Math.Max(index, 0));
    }

    protected override void OnActivated()
    {
        _knownChildren = Object.ChildList.Count;
        ForgetFrom(0);
        base.OnActivated();
    }

    protected override void OnChildrenChanged()
    {
        var children = Object.ChildList;
        var isAppended = children.Count == _knownChildren + 1 && _nextChild == _knownChildren
            && (_slots.Count == 0 || children[_slots[^1].Child] == _slots[^1].Box.Object);
        _knownChildren = children.Count;
        if (!isAppended)
            ForgetFrom(0);
        Box.MarkLayoutDirty();
    }

    private protected void Change<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        ForgetFrom(0);
        Ask(ref field, value);
    }

    /// <summary>Gives every child that takes room a slot.</summary>
    private protected void Collect()
    {
        if (!ActiveAndEnabled && _collectedAt != Changes.Layout)
            ForgetFrom(0); // out of play it hears of no change
        _collectedAt = Changes.Layout;

        var children = CollectionsMarshal.AsSpan(Object.ChildList);
        for (; _nextChild < children.Length; _nextChild++)
        {
            if (!children[_nextChild].Active || children[_nextChild].Transform.Box is not { IgnoresLayout: false } box)
                continue;
            box.SlotChild = _nextChild;
            var slot = new Slot { Box = box, Child = _nextChild };
            MeasureWidth(ref slot, _slots.Count == 0 ? default : _slots[^1]);
            _slots.Add(slot);
        }
    }

    private protected virtual void MeasureWidth(ref Slot slot, in Slot before) { }

    private protected void ForgetFrom(int child)
    {
        var kept = _slots.Count;
        while (kept > 0 && _slots[kept - 1].Child >= child)
            kept--;
        _slots.RemoveRange(kept, _slots.Count - kept);
        _nextChild = Math.Min(_nextChild, child);
        Measured = Math.Min(Measured, kept);
        Placed = Math.Min(Placed, kept);
    }

    /// <summary>What is known of a child.</summary>
    private protected struct Slot
    {
        public Box Box;
        public int Child;
        public Extent Width;
        public Extent Height;
        public Extent AllWidths;  // of all up to this one
        public Extent AllHeights;
        public float AllShares;   // of the room that is left along the group
        public float GivenWidth;
        public float End; // along the group
    }
}
