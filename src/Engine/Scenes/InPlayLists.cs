namespace Velmoor.Engine.Scenes;

/// <summary>Keeps the lists behind <see cref="Scene.InPlay{T}"/>. Only a type that somebody has asked for has one.</summary>
internal sealed class InPlayLists
{
    private readonly List<IInPlayList> _lists = [];

    private interface IInPlayList
    {
        void Update(Component component);
    }

    public IReadOnlyList<T> Of<T>() where T : Component
    {
        foreach (var list in _lists)
        {
            if (list is ListOf<T> known)
                return known.WithoutDestroyed();
        }

        var added = new ListOf<T>();
        _lists.Add(added);
        return added.WithoutDestroyed();
    }

    /// <summary>A component has come into play, or has left it.</summary>
    public void Update(Component component)
    {
        foreach (var list in _lists)
            list.Update(component);
    }

    private sealed class ListOf<T> : IInPlayList where T : Component
    {
        private readonly List<T> _members = Scene.FindAll<T>().FindAll(static member => member.IsActivated);

        public List<T> WithoutDestroyed()
        {
            _members.RemoveAll(static member => member.IsGone); // their last hooks are still to come
            return _members;
        }

        public void Update(Component component)
        {
            if (component is not T member)
                return;

            if (member.IsActivated)
                _members.Add(member);
            else
                _members.Remove(member);
        }
    }
}
