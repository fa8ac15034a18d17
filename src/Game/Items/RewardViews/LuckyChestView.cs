using Velmoor.Engine.Drawing.Effects;
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Tweens;
using Velmoor.Engine.Ui;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Motion;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Items.RewardViews;

/// <summary>The chest of a reward: it crouches, rattles and throws its lid open.</summary>
public sealed class LuckyChestView : Component
{
    private Tween? _motion;
    private string? _kind;

    /// <summary>Comes once for each chest, however many cards rise out of it, and for each sealed chest of the world.</summary>
    [field: ThreadStatic]
    public static event Action? OnChestOpened;

    public EventList OnOpen { get; } = new();
    public required Image Picture { get; set; }
    public required SceneObject Sparks { get; set; }

    /// <summary>Skills come out of a book.</summary>
    public bool IsBook { get; set; }

    private string Kind => _kind ?? (IsBook ? "CommonSkillBook" : "LuckyChest");

    /// <summary>Lets a chest count, for missions and offers.</summary>
    public static void TellChestOpened() => OnChestOpened?.Invoke();

    /// <summary>Makes it the chest or book whose reward this is, where that has a picture of its own.</summary>
    public void LookLike(string rewardKey)
    {
        if (Icons.Find(rewardKey + "Open") is null)
            return;
        _kind = rewardKey;
        Picture.Sprite = rewardKey;
    }

    /// <param name="rattleSeconds">Until the lid flies open.</param>
    public void OpenChest(float rattleSeconds)
    {
        _motion?.Kill();
        Picture.Sprite = Kind;
        _motion = new Sequence()
            .Append(new Tween(rattleSeconds, Rattle).With(Ease.Linear))
            .Append(HandleChestOpenedEvent)
            .Append(Tween.Value(new Vector3(0.88f, 1.2f, 1f), Vector3.One, 0.6f, scale => Picture.Transform.LocalScale = scale)
                .With(Ease.OutElastic))
            .Unscaled().On(this);
        OnOpen.Invoke();
    }

    private void Rattle(float part)
    {
        Picture.Transform.LocalScale = new Vector3(1f + 0.14f * part, 1f - 0.18f * part, 1f);
        Picture.Transform.LocalAngles = new Vector3(0f, 0f, 5f * part * MathF.Sin(part * 7f * MathF.PI));
    }

    private void HandleChestOpenedEvent()
    {
        Picture.Sprite = Kind + "Open";
        Sparks.Get<ParticleSystem>().Play();
    }

    /// <summary>Light that turns slowly behind a reward.</summary>
    internal static Image AddRays(SceneObject parent, float side)
    {
        parent.AddChild("Glow", new Image { Sprite = Sprite.Glow, Color = Palette.Gold.WithAlpha(0.35f) }).Sized(side, side).At(Spot.Center);
        var rays = parent.AddChild("Rays", new Image { Sprite = "Sunburst", Color = Palette.Gold.WithAlpha(0.25f) }).Sized(side, side)
            .At(Spot.Center);
        rays.Object.Add(new UIRotator { RotationSpeed = -18f });
        return rays;
    }

    internal static LuckyChestView Add(SceneObject parent)
    {
        var chest = parent.AddChild("LuckyChest", new Box()).Sized(600f, 600f).Object;
        var picture = chest.AddChild("Picture", new Image { Sprite = "LuckyChest" });
        picture.Box.Pivot = new Vector2(0.5f, 0.1f); // it squashes down onto its foot
        var sparks = Template.Named("ChestOpenFX").Instantiate(chest);
        Box.Of(sparks);
        var view = chest.Add(new LuckyChestView { Picture = picture, Sparks = sparks });
        view.OnOpen.Wire(chest.Add(new PlayOneShotSound { Sound = "finds/Chest" }).Play);
        return view;
    }
}
