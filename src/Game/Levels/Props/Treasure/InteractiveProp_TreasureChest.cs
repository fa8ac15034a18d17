using Velmoor.Engine.Collisions;
using Velmoor.Engine.Drawing.Models;
using Velmoor.Engine.Pathfinding;
using Velmoor.Engine.Sound;
using Velmoor.Engine.Tweens;
using Velmoor.Game.Items;
using Velmoor.Game.Items.RewardViews;

namespace Velmoor.Game.Levels.Props.Treasure;

/// <summary>A chest that opens once a visit. What it gives is wired to <see cref="InteractionActions"/>.</summary>
public sealed class InteractiveProp_TreasureChest : InteractiveProp
{
    private const float OpenDegrees = -110f;
    private const float OpenSeconds = 0.35f;

    public required Transform Lid { get; init; }

    /// <summary>Tells from afar that there is something in it.</summary>
    public required SceneObject Glimmer { get; init; }

    /// <summary>Then a quest for chests counts it, once, however much is in it.</summary>
    public bool IsSealed { get; set; }

    public EventList InteractionActions { get; } = new();

    public override void DoInteraction()
    {
        base.DoInteraction();
        InteractionActions.Invoke();
        if (IsSealed)
            LuckyChestView.TellChestOpened();
        Glimmer.Active = false;
        Audio.Play("finds/Chest", Transform.Position);
        Template.Named("GateOpenFX").Instantiate(Transform.Position).DestroyAfter(2f);

        // Unscaled: the view of the reward pauses the game.
        Tween.Value(0f, OpenDegrees, OpenSeconds, degrees => Lid.LocalRotation = Angle.Around(Vector3.UnitX, degrees))
            .With(Ease.OutBack).Unscaled().On(this);
    }

    /// <summary>Makes an object a chest that grants the row of its <see cref="GetItemHandler"/>.</summary>
    internal static GetItemHandler AddTo(SceneObject chest, string button, string paint = "")
    {
        chest.Add(new SphereCollider { Radius = 1.8f, IsTrigger = true });
        var trunk = chest.AddChild("Trunk", new Model { Recipe = paint + "ChestTrunk" }).Object;
        trunk.Add(new NavObstacle { Size = new Vector2(1f), IsRound = true });
        var lid = chest.AddChild("Lid", new Model { Recipe = paint + "ChestLid" }).Transform;
        lid.LocalPosition = new Vector3(0f, 0.6f, -0.4f);
        var reward = chest.Add<GetItemHandler>();
        chest.Add(new InteractiveProp_TreasureChest
        {
            InteractiveButtonTemplate = Template.Named(button),
            Lid = lid,
            Glimmer = Template.Named("DropGlimmerFX").Instantiate(chest),
        }).InteractionActions.Wire(reward.GetItems);
        return reward;
    }

    /// <summary>For area files: <c>"template": "SealedChest", "set": { "GetItemHandler.SourceKey": "SealedChest_Act0" }</c>.</summary>
    [Template("SealedChest")]
    private static void BuildSealed(SceneObject root) => AddSealedTo(root);

    [Template("NightChest")]
    private static void BuildForNight(SceneObject root) =>
        AddSealedTo(AreaDifficultyContent.AddChildFrom(root, "Chest", ChapterDifficulty.Nightmare), paint: "Night");

    private static void AddSealedTo(SceneObject chest, string paint = "")
    {
        AddTo(chest, "UnsealButton", paint).WaitsForPeace = true;
        chest.Get<InteractiveProp_TreasureChest>().IsSealed = true;
    }
}
