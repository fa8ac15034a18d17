using Velmoor.Engine.Areas;
using Velmoor.Engine.Collisions;
using Velmoor.Engine.Drawing;
using Velmoor.Engine.Pathfinding;
using Velmoor.Engine.Tweens;
using Velmoor.Game.Actors;
using Velmoor.Game.Heroes;
using Velmoor.Game.Items;
using Velmoor.Game.Levels.Modes;
using Velmoor.Game.Levels.Records;
using Velmoor.Game.Save;

namespace Velmoor.Game.Levels.Props.Treasure;

/// <summary>
/// Brings out a free chest at the victory. Rooms are shared between bosses, so the boss names the reward. A chest that nobody has
/// opened waits for the hero wherever he goes next, also after a restart.
/// </summary>
internal sealed class VictoryChest : Component
{
    private const float RoomAround = 3f;

    private static readonly float[] Distances = [3f, 4.5f, 6f];
    private static readonly float[] Directions = [90f, -90f, 45f, -45f, 135f, -135f, 0f, 180f];

    public required GetItemHandler Chest { get; init; }

    /// <summary>It stands there, and nobody has opened it.</summary>
    public bool IsWaiting => Chest.Object.Active && !Chest.Get<InteractiveProp_TreasureChest>().IsUsed;

    protected override void OnActivated() => GameMode_TimedBoss.OnVictory += Win;

    protected override void OnDeactivated() => GameMode_TimedBoss.OnVictory -= Win;

    private void Win(Boss fallen)
    {
        var reward = "Boss_" + fallen.SourceKey;
        VictoryChestSaveData.ChangeUnopened(reward, 1);
        Appear(reward);
    }

    private void Appear(string reward)
    {
        Chest.SourceKey = reward;
        Chest.Object.Active = true;
        Chest.Transform.PunchScale(new Vector3(-0.4f, 0.8f, -0.4f), 0.7f, swings: 5);
        Template.Named("GateOpenFX").Instantiate(Transform.Position).DestroyAfter(2f);
    }

    /// <summary>In the frame of the reward, so that a game which ends here has stored both or neither.</summary>
    private void Forget() => VictoryChestSaveData.ChangeUnopened(Chest.SourceKey, -1);

    [AtStart]
    private static void FollowHero() => LevelManager.OnDungeonCreated += BringUnopened;

    private static void BringUnopened()
    {
        if (LevelManager.Instance is not { CurrentGameMode: GameMode.None } level || PartyManager.Instance?.LeaderHeroPlayer is not { } hero)
            return;

        foreach (var won in SaveHandler.GetAll<VictoryChestSaveData>())
        {
            for (var i = 0; i < won.Unopened; i++)
            {
                Template.Named(nameof(VictoryChest)).Instantiate(FindPlaceBeside(hero.Transform.Position), parent: level.ClonedArea!.Object)
                    .Get<VictoryChest>().Appear(won.KEY);
            }
        }
    }

    /// <summary>In sight, with a free way there, and in the way of nothing else that he may want to use.</summary>
    private static Vector3 FindPlaceBeside(Vector3 hero)
    {
        var props = Scene.InPlay<MapPropBase>();
        var places =
            from distance in Distances
            from degrees in Directions
            select Slopes.Follow(hero, Vector3.Transform(Vector3.UnitZ * distance, Angle.AroundUp(degrees)));
        return places.FirstOrDefault(
            place => !Navigation.RayCast(hero, place, out _) && props.All(prop => Vector3.Distance(prop.Transform.Position, place) > RoomAround),
            defaultValue: hero);
    }

    [Template(nameof(VictoryChest))]
    private static void Build(SceneObject root)
    {
        var chest = root.AddChild("Chest");
        chest.Active = false;
        chest.Transform.LocalScale = new Vector3(1.25f);
        chest.AddChild("Light", new Lamp { Range = 5f }).Transform.LocalPosition = new Vector3(0f, 1.5f, 1f);
        var victory = root.Add(new VictoryChest { Chest = InteractiveProp_TreasureChest.AddTo(chest, "OpenButton") });
        chest.Get<InteractiveProp_TreasureChest>().InteractionActions.Wire(victory.Forget);
        chest.Get<SphereCollider>().Radius = 2.2f; // it is large, and whoever stands before it sees no gap
    }
}
