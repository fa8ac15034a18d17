using Velmoor.Engine.Drawing.Cameras;
using Velmoor.Engine.Drawing.Models;
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Ui;
using Velmoor.Game.Actors;
using Velmoor.Game.Data;
using Velmoor.Game.Gear;
using Velmoor.Game.Gear.Rows;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Heroes.Views;

/// <summary>A hero in a frame on a screen, in what he wears. He stands on a stage of his own, far from the world.</summary>
public sealed class HeroScreenSpaceView : Component
{
    private const float StageDistance = 200f;
    private const float TallestBody = 1.5f; // taller heroes are scaled down, so that their weapons stay inside the frame

    [ThreadStatic] private static int _stagesMade;

    private readonly Dictionary<int, SceneObject> _cachedHeroViews = [];
    private SceneObject? _stage;

    public required CameraPicture Picture { get; init; }

    /// <summary>The hero and his shadow. They grow with the frame.</summary>
    public required Box Middle { get; init; }

    protected override void OnLateFrameUpdate()
    {
        var room = Box.Of(Object).Size / Middle.Size;
        Middle.Transform.LocalScale = new Vector3(MathF.Min(room.X, room.Y));
    }

    protected override void OnTeardown() => _stage.OrNull()?.Destroy();

    public void SetView(int id)
    {
        var key = PartyManager.GetHeroSourceKey(id);
        if (key.Length == 0)
            return;

        if (!_cachedHeroViews.ContainsKey(id))
            _cachedHeroViews[id] = PrepareHeroView(key);
        var (body, looks) = (_cachedHeroViews[id].Get<Model>(), LooksOf(id).Distinct().ToList());
        if (!looks.SequenceEqual(body.Worn)) // he may dress while he is shown
            body.Worn = looks;
        foreach (var (heroID, view) in _cachedHeroViews)
            view.Active = heroID == id;
    }

    public static HeroScreenSpaceView Add(Pane parent, float width, float height)
    {
        var picture = new CameraPicture((int)width, (int)height);
        var frame = parent.Object.AddChild("Hero", new Panel { Look = Palette.Frame with { Glows = true } }).Sized(width, height).Object;
        var rays = frame.AddChild("Rays", new Image { Sprite = "Rays", Color = Color.White.WithAlpha(0.22f), CoversBox = true }).Filling(9f);
        rays.CatchesPointer = false;
        var middle = frame.AddChild("Middle", new Box()).Sized(width, height);
        middle.Object.AddChild("Shadow", new Image { Sprite = Sprite.Glow, Color = Palette.Dark.WithAlpha(0.75f) }).Between(0.14f, 0.03f, 0.86f, 0.19f);
        middle.Object.AddChild("Picture", new Image { Sprite = new CameraSprite(picture) }).Filling(6f);
        return frame.Add(new HeroScreenSpaceView { Picture = picture, Middle = middle });
    }

    private SceneObject PrepareHeroView(string key)
    {
        var body = (_stage ??= BuildStage()).AddChild(key);
        body.Transform.LocalAngles = new Vector3(0f, 168f, 0f);
        var animator = People.AddBody(body, key);
        body.Transform.LocalScale = new Vector3(MathF.Min(1f, TallestBody / body.Get<Model>().Plan.Height));
        (animator.IsUnscaled, animator.KeepsStateWhenInactive) = (true, true);
        animator.Play(CharacterActor.ANIMSTATENAME_INVENTORYVIEW);
        animator.Advance(0.05f); // so that the first picture has the pose
        return body;
    }

    /// <summary>A hero who is not owned yet shows the weapon that he comes with.</summary>
    private static IEnumerable<string> LooksOf(int heroID) => HeroSaveData.Find(heroID) is { } hero
        ? from piece in hero.GetEquippedUniques()
          where piece.Row?.GetEquipmentGroup() is not (null or EquipmentGroup.Pets or EquipmentGroup.Mounts)
          select $"{piece.Row!.Key}:{piece.GetItemRarity()}"
        : [GameDataManager.Instance.GetGameDataWithID<EquipmentData>(StarterHeroABTest.GetStarterEquipmentIDForHero(heroID))!.Key];

    private SceneObject BuildStage()
    {
        var stage = new SceneObject("HeroStage");
        stage.Transform.Position = new Vector3(-4000f, 0f, StageDistance * (_stagesMade++ % 8)); // two screens may be open at once
        var camera = new Camera { Picture = Picture, FieldOfView = 24f, Far = 30f, HasFilm = false };
        stage.AddChild("Camera", camera);
        camera.Transform.LocalPosition = new Vector3(0f, 1.8f, -5.6f);
        camera.Transform.LocalAngles = new Vector3(9.5f, 0f, 0f);
        return stage;
    }
}
