using Velmoor.Engine.Scenes;

namespace Velmoor.Engine.Ui;

/// <summary>A component that works in a rectangle on the screen. Its object gets a <see cref="Ui.Box"/> by itself.</summary>
public abstract class UiComponent : Component
{
    private Box? _box;

    public Box Box => _box ?? throw new InvalidOperationException($"{this} has no place yet");

    internal override void PutOn(SceneObject owner)
    {
        base.PutOn(owner);
        _box = Box.Of(owner);
    }

    /// <summary>Takes a value that others see.</summary>
    protected static void Show<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        Changes.MarkLook();
    }

    /// <summary>Takes a value that decides how much room the content likes.</summary>
    protected void Ask<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        _box?.MarkLayoutDirty();
    }

    protected override void OnActivated() => _box!.MarkLayoutDirty();
    protected override void OnDeactivated() => _box!.MarkLayoutDirty();
}
