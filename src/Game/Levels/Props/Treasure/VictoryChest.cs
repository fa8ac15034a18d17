using Velmoor.Engine.Drawing;
using Velmoor.Engine.Tweens;
using Velmoor.Game.Actors;
using Velmoor.Game.Items;
using Velmoor.Game.Levels.Modes;

namespace Velmoor.Game.Levels.Props.Treasure;

/// <summary>Brings out a free chest at the victory. Rooms are shared between bosses, so the boss names the reward.</summary>
internal sealed class VictoryChest : Component
{
    public required GetItemHandler Chest { get; init; }

    protected override void OnActivated() => GameMode_TimedBoss.OnVictory += Appear;

    protected override void OnDeactivated() => GameMode_TimedBoss.OnVictory -= Appear;

    private void Appear(Boss fallen)
    {
        Chest.SourceKey = "Boss_" + fallen.SourceKey;
        Chest.Object.Active = true;
        Chest.Transform.PunchScale(new Vector3(-0.4f, 0.8f, -0.4f), 0.7f, swings: 5);
        Template.Named("GateOpenFX").Instantiate(Transform.Position).DestroyAfter(2f);
    }

    [Template(nameof(VictoryChest))]
    private static void Build(SceneObject root)
    {
        var chest = root.AddChild("Chest");
        chest.Active = false;
        chest.Transform.LocalScale = new Vector3(1.25f);
        chest.AddChild("Light", new Lamp { Range = 5f }).Transform.LocalPosition = new Vector3(0f, 1.5f, 1f);
        root.Add(new VictoryChest { Chest = InteractiveProp_TreasureChest.AddTo(chest, "OpenButton") });
    }
}
