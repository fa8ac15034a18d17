using Velmoor.Engine.Drawing.Materials;
using Velmoor.Engine.Tweens;
using Velmoor.Game.Actors;
using Velmoor.Game.DevTools.Buttons;

namespace Velmoor.Game.Attacks.Responses;

/// <summary>Lets a character glow up to a color and back, as before it blows itself up.</summary>
public sealed class RenderersFlashTo : Component
{
    public CharacterActor? CharacterActor { get; set; }
    public Color TargetColor { get; set; } = Color.White;

    /// <summary>Seconds up, and as many down.</summary>
    public float FlashDuration { get; set; } = 1f;

    public MaterialProperty EmissionColor { get; set; } = MaterialProperty.Emissive;

    [Button]
    public void DoFlash()
    {
        if (CharacterActor.OrNull()?.View is not { } view)
            return;

        Tween.Value(Color.Black, TargetColor, FlashDuration, color => view.SetPropertyOfAll(EmissionColor, color))
            .Repeat(2, thereAndBack: true)
            .On(view)
            .EndsWithPlay(completes: true); // a pooled body must not come back glowing
    }
}
