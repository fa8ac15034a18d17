using Velmoor.Engine.Drawing;
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Tweens;
using Velmoor.Engine.Ui;

namespace Velmoor.Game.Startup.Views;

/// <summary>
/// A blurred still behind the splash screen, from which the <see cref="TitlePicture"/> comes into focus. The first frames of any
/// world are long ones, with shaders to compile, so they wait until the loading bar has run.
/// </summary>
public sealed class TitleCurtain : Component
{
    private const float FadeSeconds = 0.6f;
    private const int LongFrames = 2;

    /// <summary>Made from <c>./play --scene TitlePicture --size 1728x720 --frames 20 --screenshot FILE</c>, blurred and shrunk.</summary>
    internal static readonly Sprite BlurredTitle = new FileSprite("title-blurred.png", 240, 100);

    private SceneObject? _picture;
    private Routine? _lifting;

    protected override void OnDeactivated() => _picture.OrNull()?.Destroy();

    public void Lift() => _lifting ??= Start(ShowPicture());

    internal static TitleCurtain Add(SceneObject splash)
    {
        var cloth = splash.AddChild("Curtain", new Image { Sprite = BlurredTitle, CoversBox = true, CatchesPointer = false });
        cloth.Box.CoversWindow = true;
        cloth.Object.Add<WorldCover>();
        return cloth.Object.Add<TitleCurtain>();
    }

    private IEnumerator<Wait> ShowPicture()
    {
        _picture = TitlePicture.Show();
        do
            yield return Wait.Frame;
        while (WorldCover.IsGroundInTheMaking);
        Get<WorldCover>().Enabled = false;
        for (var frame = 0; frame < LongFrames; frame++) // the fade would leap over them
            yield return Wait.Frame;
        Tween.Value(1f, 0f, FadeSeconds, alpha => Get<Image>().Color = Color.White.WithAlpha(alpha)).Unscaled().On(this);
    }
}
