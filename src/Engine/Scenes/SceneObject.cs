using System.Runtime.InteropServices;

namespace Velmoor.Engine.Scenes;

/// <summary>
/// Everything that lives in the world or on screen: a named place in the tree that carries components.
/// </summary>
/// <remarks>
/// Before a call that makes, adds or activates something returns, everything that came into play has run
/// <c>OnCreated</c>, then <c>OnActivated</c>, parents before children. <see cref="Destroy"/> takes the object out at
/// once for every look-up, layout and liveness test; its last hooks run at the end of the frame and still find their
/// own tree whole.
/// </remarks>
public sealed class SceneObject : EngineObject
{
    private readonly List<Component> _components = [];
    private bool _active = true;
    private bool _isRooted;
    private bool _inPlay;

    internal List<SceneObject> ChildList { get; } = [];
    internal ReadOnlySpan<Component> ComponentSpan => CollectionsMarshal.AsSpan(_components);

    public string Name { get; set; }

    /// <summary>0 to 31; <see cref="Collisions.Layers"/> names them.</summary>
    public int Layer { get; set; }

    public string Tag { get; set; } = "";

    public Transform Transform { get; }
    public SceneObject? Parent { get; private set; }
    public IReadOnlyList<SceneObject> Children => ChildList;
    public IReadOnlyList<Component> Components => _components;

    /// <summary>Stays when another scene is loaded.</summary>
    public bool SurvivesSceneLoads { get; set; }

    /// <summary>The template it was made from.</summary>
    public Template? Template { get; internal set; }

    /// <summary>The object's own switch; see <see cref="ActiveInHierarchy"/> for whether it is in play.</summary>
    public bool Active
    {
        get => _active;
        set
        {
            if (_active == value)
                return;
            _active = value;
            RefreshActivation();
        }
    }

    /// <summary>The object and all above it are active, and it is part of the running scene.</summary>
    public bool ActiveInHierarchy => _inPlay && !IsGone;

    /// <summary>The place among its parent's children. Setting it moves the object there, at most to the end.</summary>
    public int SiblingIndex
    {
        get => Siblings.IndexOf(this);
        set
        {
            var siblings = Siblings;
            var from = siblings.IndexOf(this);
            if (from < 0)
                return; // destroyed, or not in the scene yet
            var to = Math.Clamp(value, 0, siblings.Count - 1);
            if (from == to)
                return;
            siblings.RemoveAt(from);
            siblings.Insert(to, this);
            Parent?.CallChildrenChanged();
        }
    }

    /// <summary>"Canvas/Window/Title", for messages.</summary>
    public string Path => Parent is null ? Name : $"{Parent.Path}/{Name}";

    private bool BelongsInPlay => _active && !IsGone && (Parent is null ? _isRooted : Parent.ActiveInHierarchy);
    private List<SceneObject> Siblings => Parent?.ChildList ?? GameHost.Current.Roots;

    /// <summary>Makes an empty object in the running scene.</summary>
    public SceneObject(string name, SceneObject? parent = null) : this(name)
    {
        Attach(parent);
        _inPlay = BelongsInPlay;
        parent?.CallChildrenChanged();
    }

    private SceneObject(string name)
    {
        Name = name;
        Transform = new Transform(this);
    }

    /// <summary>An object outside the scene, where nothing wakes until it is attached.</summary>
    internal static SceneObject Outside(string name) => new(name);

    public T Add<T>() where T : Component, new() => Add(new T());

    /// <summary>Adds a component that was made with its values. Its first hooks run before this returns, if the object is in play.</summary>
    public T Add<T>(T component) where T : Component
    {
        component.PutOn(this);
        _components.Add(component);
        if (ActiveInHierarchy)
        {
            component.Create();
            component.RefreshActivation();
        }

        return component;
    }

    public SceneObject AddChild(string name) => new(name, this);

    /// <summary>Adds a child object with one component and gives back the component.</summary>
    public T AddChild<T>(string name, T component) where T : Component => new SceneObject(name, this).Add(component);

    public void SetParent(SceneObject? parent, bool keepWorldPlacement = true)
    {
        if (IsGone || (parent == Parent && (parent is not null || _isRooted)))
            return; // what is destroyed must not come back into the scene
        if (parent is not null && parent.IsWithin(this))
            throw new InvalidOperationException($"{Path} can't become a child of itself");

        var (position, rotation, scale) = (Transform.Position, Transform.Rotation, Transform.Scale);
        var left = Parent;
        Siblings.Remove(this);
        Attach(parent);
        Transform.MarkStale();
        if (keepWorldPlacement)
            Transform.KeepWorldPlacement(position, rotation, scale);

        left?.CallChildrenChanged();
        parent?.CallChildrenChanged();
        RefreshActivation();
        using var below = Subtree.Of(this);
        foreach (var component in below.Components)
        {
            if (component.IsCreated && component.Hooks.HasAny(Hook.ParentChanged))
                component.CallParentChanged();
        }
    }

    /// <summary>Whether it is another object or lies below it.</summary>
    public bool IsWithin(SceneObject whole) => this == whole || Parent?.IsWithin(whole) == true;

    public void MoveToFront() => SiblingIndex = int.MaxValue;

    /// <summary>The component that must be there.</summary>
    public T Get<T>() where T : class =>
        Find<T>() ?? throw new InvalidOperationException($"{Path} has no {typeof(T).Name}");

    public T? Find<T>() where T : class
    {
        foreach (var component in CollectionsMarshal.AsSpan(_components))
        {
            if (component is T found)
                return found;
        }

        return null;
    }

    /// <summary>The component that is there, else a new one.</summary>
    public T GetOrAdd<T>() where T : Component, new() => Find<T>() ?? Add<T>();

    public List<T> FindAll<T>() where T : class => _components.OfType<T>().ToList();

    /// <summary>On the object itself, else on its nearest ancestor.</summary>
    public T? FindInParents<T>(bool includeInactive = false) where T : class
    {
        for (var at = this; at is not null; at = at.Parent)
        {
            if ((includeInactive || at._active) && at.Find<T>() is { } found)
                return found;
        }

        return null;
    }

    /// <summary>On the object itself, else below it, parents before children.</summary>
    public T? FindInChildren<T>(bool includeInactive = false) where T : class
    {
        if (!includeInactive && !_active)
            return null;
        if (Find<T>() is { } own)
            return own;
        foreach (var child in CollectionsMarshal.AsSpan(ChildList))
        {
            if (child.FindInChildren<T>(includeInactive) is { } found)
                return found;
        }

        return null;
    }

    public T GetInChildren<T>(bool includeInactive = true) where T : class =>
        FindInChildren<T>(includeInactive) ?? throw new InvalidOperationException($"{Path} has no {typeof(T).Name} below it");

    /// <summary>All on the object and below it, in hierarchy order.</summary>
    public List<T> FindAllInChildren<T>(bool includeInactive = false) where T : class
    {
        var found = new List<T>();
        FindAllInChildren(found, includeInactive);
        return found;
    }

    /// <summary>The same into the caller's list, which is not emptied first.</summary>
    public void FindAllInChildren<T>(List<T> found, bool includeInactive = false) where T : class
    {
        if (!includeInactive && !_active)
            return;
        foreach (var component in CollectionsMarshal.AsSpan(_components))
        {
            if (component is T fitting)
                found.Add(fitting);
        }

        foreach (var child in CollectionsMarshal.AsSpan(ChildList))
            child.FindAllInChildren(found, includeInactive);
    }

    /// <summary>The child at a path such as "Window/Title".</summary>
    public SceneObject? FindChild(string path)
    {
        var at = this;
        foreach (var name in path.Split('/'))
        {
            at = at.ChildList.Find(child => child.Name == name);
            if (at is null)
                return null;
        }

        return at;
    }

    /// <summary>The object itself or the first one below it with exactly this name.</summary>
    public SceneObject? FindByName(string name)
    {
        if (Name == name)
            return this;
        foreach (var child in CollectionsMarshal.AsSpan(ChildList))
        {
            if (child.FindByName(name) is { } found)
                return found;
        }

        return null;
    }

    /// <summary>Sets the layer here and on everything below.</summary>
    public void SetLayerOfAll(int layer)
    {
        Layer = layer;
        foreach (var child in CollectionsMarshal.AsSpan(ChildList))
            child.SetLayerOfAll(layer);
    }

    /// <summary>Gone at once for everyone who looks; the last hooks run at the end of the frame.</summary>
    public void Destroy()
    {
        if (IsGone)
            return;
        MarkDestroyed();
        GameHost.Current.Destruction.Add(this);
    }

    /// <summary>Runs the last hooks inside this call.</summary>
    public void DestroyNow()
    {
        if (IsGone)
            return;
        MarkDestroyed();
        Destruction.Finish(this);
    }

    public void DestroyAfter(float seconds) => GameHost.Current.Calls.Plan(this, Destroy, seconds, every: 0f);

    public void DestroyChildren()
    {
        while (!IsGone && ChildList.Count > 0) // a destroyed object keeps its tree for the last hooks
            ChildList[^1].Destroy();
    }

    public override string ToString() => Path;

    internal void EnterScene(SceneObject? parent)
    {
        Attach(parent);
        Transform.MarkStale();
        parent?.CallChildrenChanged();
        RefreshActivation();
    }

    internal void Drop(Component component) => _components.Remove(component);

    /// <summary>The components that answer one of some hooks.</summary>
    internal Answering Answering(Hook hooks) => new(_components, hooks);

    /// <summary>Runs what a change of this object's place or switch means for everything below it.</summary>
    private void RefreshActivation()
    {
        var inPlay = BelongsInPlay;
        if (inPlay == _inPlay)
            return;

        MarkInPlay(inPlay);
        using var below = Subtree.Of(this);
        foreach (var component in below.Components)
        {
            if (inPlay)
                component.Create();
            else
                GameHost.Current.Routines.StopAll(component);
        }

        foreach (var component in below.Components)
            component.RefreshActivation();
    }

    private void MarkInPlay(bool inPlay)
    {
        _inPlay = inPlay;
        if (!inPlay)
            TimesLeftPlay++;
        foreach (var child in CollectionsMarshal.AsSpan(ChildList))
        {
            if (child._active && child._inPlay != inPlay)
                child.MarkInPlay(inPlay);
        }
    }

    private void MarkDestroyed()
    {
        Siblings.Remove(this);
        MarkGone();
        using var below = Subtree.Of(this);
        foreach (var component in below.Components)
            component.MarkDestroyed();
        Parent?.CallChildrenChanged();
    }

    private void MarkGone()
    {
        IsGone = true;
        TimesLeftPlay++;
        GameHost.Current.Calls.CancelAll(this);
        foreach (var child in CollectionsMarshal.AsSpan(ChildList))
            child.MarkGone();
    }

    /// <summary>Puts it last among the children of a parent or, without one, among the roots.</summary>
    private void Attach(SceneObject? parent)
    {
        Parent = parent;
        _isRooted = parent is null;
        Siblings.Add(this);
        if (Transform.Box is not null)
            Ui.Changes.MarkLayout();
    }

    private void CallChildrenChanged()
    {
        if (IsGone)
            return;
        foreach (var component in Answering(Hook.ChildrenChanged))
        {
            if (component.IsCreated)
                component.CallChildrenChanged();
        }
    }
}
