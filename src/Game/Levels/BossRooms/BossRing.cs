using Velmoor.Engine.Collisions;
using Velmoor.Engine.Drawing;
using Velmoor.Game.Attacks.Telegraphs;
using Velmoor.Game.Clock;
using Velmoor.Game.Levels.Props.Labels;
using Velmoor.Game.Levels.Props.Tasks;

namespace Velmoor.Game.Levels.BossRooms;

/// <summary>Who steps into its ring calls a boss. A beaten one rests as those in rooms do, and some wait for the story; then the ring is there.</summary>
public sealed class BossRing : Component
{
    private SceneObject? _ring;
    private MapPropLabel? _reason;

    /// <summary>Never wakes: each fight gets a copy. The area's file gives it the boss and the reward.</summary>
    public required MapProp_SpawnKillReward Pattern { get; set; }

    private string PackKey => Pattern.EnemyGroupSourceKey;

    protected override void OnActivated() => GameTimerManager.OnTicked += Refresh;

    protected override void OnStarted() => Refresh();

    protected override void OnDeactivated()
    {
        GameTimerManager.OnTicked -= Refresh;
        _reason.OrNull()?.Object.Destroy();
    }

    private void Refresh()
    {
        if (ClosedPlaces.FindReason(PackKey, DifficultySystem.CurrentTier) is { } reason)
        {
            if (!_reason.Exists())
                _reason = MapPropLabel.Show(Template.Named("MapPropLabel"), Transform);
            _reason.SetLabelText(reason);
        }
        else if (!_ring.Exists())
        {
            _reason.OrNull()?.Object.Destroy();
            _ring = Pattern.Object.Clone(Object);
            _ring.Get<MapProp_SpawnKillReward>().OnRewardGranted.Add(Rest);
            _ring.Active = true;
        }
    }

    private void Rest()
    {
        BossRoomCooldown.RecordVictory(PackKey, DifficultySystem.CurrentTier);
        Refresh();
    }

    /// <summary>The place itself stays when the ring is gone: missions point at it.</summary>
    [Template("BossRing")]
    private static void Build(SceneObject root)
    {
        const float Radius = 2.8f;
        var ring = root.AddChild("Ring", new SphereCollider { Radius = Radius - 0.4f, IsTrigger = true }).Object;
        ring.Active = false;
        ring.AddChild("Circle", new DynamicCircle { Radius = Radius, CurrentColor = Color.Hex(0xD9A0FF) });
        ring.AddChild("Glow", new GroundMark { Form = MarkForm.Spot, Radius = Radius, Color = Color.Hex(0x9A5AF0, 130) });
        var pattern = ring.Add(new MapProp_SpawnKillReward
        {
            MinDonut = 4.5f,
            MaxDonut = 6f,
            TriggerOnce = false,
            HideObjectOnFinish = true,
            AllowSpawnedEnemyDrops = true,
            MapPropLabelTemplate = Template.Named("BossRingLabel"),
        });
        root.Add(new BossRing { Pattern = pattern });
    }

    [Template("BossRingLabel")]
    private static void BuildLabel(SceneObject root)
    {
        MapPropLabel_EnemySpawnPoint.Build(root);
        root.FindChild("Level")!.Active = false;
    }
}
