using Velmoor.Engine.Scenes;
using Velmoor.Engine.Sprites;

namespace Velmoor.Engine.Ui;

/// <summary>Shows what lies below it in the tree only inside its box, or only where a picture is solid.</summary>
public sealed class Mask : UiComponent
{
    /// <summary>Its cover is the window one looks through; null is the whole box.</summary>
    public Sprite? Shape { get; set => Show(ref field, value); }

    internal override void PutOn(SceneObject owner)
    {
        base.PutOn(owner);
        Box.Mask = this;
    }
}
