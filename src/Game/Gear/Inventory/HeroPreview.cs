/*
 * Draws a dressed, turning hero into a picture within a screen. Activation builds a stage whose
 * camera feeds the Image on the same object, and deactivation destroys that stage. Show picks the
 * pieces, lets Stand keep or replace the bodies of hero and pet, and lets Dress put on the looks
 * and choose the moves; the frame update turns the hero. Show needs the stage, so call it only
 * while this is active, and again after a new activation.
 */
using Velmoor.Engine.Animation;
using Velmoor.Engine.Drawing;
using Velmoor.Engine.Drawing.Cameras;
using Velmoor.Engine.Drawing.Models;
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Ui;
using Velmoor.Game.Actors;
using Velmoor.Game.Actors.Rows;
using Velmoor.Game.Gear.Records;

namespace Velmoor.Game.Gear.Inventory;

/// <summary>A hero who turns in what he wears, with his pet at his side. He stands far from every area, before a camera of his own.</summary>
public sealed class HeroPreview : Component
{
    private const float FacingCamera = 180f;
    private const float FrontDegreesPerSecond = 14f;
    private const float BackDegreesPerSecond = 130f;

    private static readonly Vector3 StagePlace = new(0f, 0f, -600f);
    /// <summary>
    /// Scaled by the height in the hero's plan, so that tall and short heroes fill the picture
    /// alike. A height of 2 puts the camera at (0, 2.8, -8.7).
    /// </summary>
    private static readonly Vector3 CameraPlacePerMetre = new(0f, 1.4f, -4.35f); // of his height
    private static readonly Vector3 PetPlace = new(0.74f, 0f, 0.2f);
    private static readonly Mood Light = new() { HazeStrength = 0f, SunDirection = new Vector3(0.5f, -0.7f, 0.8f), SunStrength = 1.3f };

    private readonly CameraPicture _picture = new(720, 720);
    private SceneObject? _stage;
    private Transform? _camera;
    private Animator? _hero;
    private Animator? _pet;
    private float _turn; // from facing the camera

    /// <summary>Null until a hero is shown.</summary>
    public Model? Body => _hero?.Get<Model>();

    protected override void OnActivated()
    {
        _stage = new SceneObject("HeroPreview");
        _stage.Transform.Position = StagePlace;
        _camera = _stage.AddChild("Camera", new Camera { Picture = _picture, Mood = Light, FieldOfView = 20f, Far = 20f }).Transform;
        _camera.LocalAngles = new Vector3(11f, 0f, 0f);
        Get<Image>().Sprite = new CameraSprite(_picture);
    }

    /// <summary>He lingers with his face to the player.</summary>
    protected override void OnFrameUpdate()
    {
        // Goes from 0 when he faces the camera to 1 when his back is to it. At 90 degrees it is
        // 0.5, which makes 72 degrees per second, halfway between 14 and 130.
        var away = (1f - MathF.Cos(float.DegreesToRadians(_turn))) / 2f;
        _turn -= float.Lerp(FrontDegreesPerSecond, BackDegreesPerSecond, away) * Time.UnscaledDelta;
        // Only the hero turns. The pet keeps the angle that Stand gave it.
        _hero?.Transform.LocalRotation = Angle.AroundUp(FacingCamera + _turn);
    }

    protected override void OnDeactivated()
    {
        // The bodies are children of the stage and go with it. Their fields are cleared too, or
        // Stand could take a destroyed body for one worth keeping.
        _stage.OrNull()?.Destroy();
        (_stage, _hero, _pet) = (null, null, null);
    }

    public void Show(CharacterData hero, IReadOnlyList<UniqueEquipmentSaveData> worn)
    {
        var pieces = worn.Where(piece => !piece.EquipmentBalancedUpdated().NeedsReset).ToList();
        _hero = Stand(_hero, hero.Key, Vector3.Zero, shadowRadius: 0.75f);
        _camera!.LocalPosition = CameraPlacePerMetre * RecipeBook.Plan(hero.Key, []).Height;
        Dress(_hero!, hero, pieces.FindAll(piece => piece.EquipmentPosition is not (EquipmentPosition.Pet or EquipmentPosition.Mount)));
        var pet = pieces.Find(piece => piece.EquipmentPosition == EquipmentPosition.Pet);
        _pet = Stand(_pet, pet is null ? null : LookOf(pet), PetPlace, shadowRadius: 0.4f);
    }

    private void Dress(Animator body, CharacterData hero, List<UniqueEquipmentSaveData> pieces)
    {
        var looks = pieces.Select(LookOf).Distinct().ToList();
        var model = body.Get<Model>();
        // Show runs on any redraw of the screen; without this test each would swing him back to
        // the front.
        if (!looks.SequenceEqual(model.Worn))
            (model.Worn, _turn) = (looks, 25f); // he shows what is new from the front

        var kind = pieces.Find(piece => piece.EquipmentPosition == EquipmentPosition.MainHand)?.Row!.GetEquipmentType();
        var moves = kind is null ? null : AnimatorController.Find(UniqueWeapon.MovesName(hero, kind.Value));
        // With an empty main hand, or no controller for that kind of weapon, the moves in the
        // body's plan apply, and "Person" if it names none.
        body.Controller = moves ?? AnimatorController.Named(model.Plan.Moves ?? "Person");
    }

    /// <summary>Keeps a body that is the right one already. Without a recipe nobody stands there.</summary>
    private Animator? Stand(Animator? present, string? recipe, Vector3 place, float shadowRadius)
    {
        // Also true when there is neither body nor recipe. A pet's recipe contains its rarity, so
        // the same pet in another rarity gets a new body.
        if (present?.Get<Model>().Recipe == recipe)
            return present;
        present?.Object.Destroy();
        if (recipe is null)
            return null;

        var body = _stage!.AddChild(recipe);
        body.Active = false; // its parts wake together
        var animator = People.AddBody(body, recipe);
        animator.IsUnscaled = true;
        body.AddChild("Shadow", new GroundMark { Form = MarkForm.Spot, Color = Color.Hex(0x1A1428, 90), Radius = shadowRadius });
        (body.Transform.LocalPosition, body.Transform.LocalRotation) = (place, Angle.AroundUp(FacingCamera + 25f));
        body.Active = true;
        return animator;
    }

    private static string LookOf(UniqueEquipmentSaveData piece) => $"{piece.Row!.Key}:{piece.GetItemRarity()}";

    /// <summary>Fills its parent.</summary>
    public static HeroPreview Add(SceneObject parent) =>
        parent.AddChild("Hero", new Image { Sprite = Sprite.None, KeepsAspect = true, CatchesPointer = false }).Filling().Object.Add<HeroPreview>();
}
