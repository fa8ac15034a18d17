using Velmoor.Engine.Ui;
using Velmoor.Game.Abilities;
using Velmoor.Game.Actors;
using Velmoor.Game.Actors.Cameras;
using Velmoor.Game.Attacks;
using Velmoor.Game.Attacks.Feel;
using Velmoor.Game.Data;
using Velmoor.Game.Heroes;
using Velmoor.Game.Items;
using Velmoor.Game.Items.RewardViews;
using Velmoor.Game.Items.Trade;
using Velmoor.Game.Levels;
using Velmoor.Game.Missions;
using Velmoor.Game.Shop.Offers;
using Velmoor.Game.Shop.Shows;
using Velmoor.Game.Startup.Entry;
using Velmoor.Game.Startup.ServerGate;
using Velmoor.Game.Startup.Settings;

namespace Velmoor.Game.Startup;

/// <summary>
/// The game's one scene, which <c>./play</c> starts: every manager that lives for the whole run, one line each. All of them
/// are active before the tables load, so none may read a row or a record when it wakes; they wait for the events of
/// <see cref="GameManager"/>.
/// </summary>
public static class BootScene
{
    public const string Name = "game";

    /// <summary>Marks the scenes that hold this one, and so open an account.</summary>
    public const string Label = "Game";

    internal const string AccountManagers = "AccountManagers";

    [Template(Name, Labels = $"Scene {Label}")]
    private static void Build(SceneObject root)
    {
        root.Add(new GameManager
        {
            Tables = root.Add<GameDataManager>(),
            Abilities = root.Add<AbilityManager>(),
            CrashReports = root.Add<CrashlyticsInit>(),
        });
        Template.Named("GameUi").Instantiate(root);
        root.AddChild("ServerStatus", new ServerStatusChecker());

        // Combat
        root.AddChild("Pool", new PoolingSystem { MaxPoolSizePerTemplate = 1000 }); // a hail of arrows must not make and destroy copies
        Template.Named("BuffVisualPool").Instantiate(root);
        root.AddChild("Attacks", new AttackManager());
        root.AddChild("CombatFeel", new CombatFeelDirector());

        // The world
        Template.Named("GameCamera").Instantiate(root);
        root.AddChild("AimPoint", new CameraAimPoint());
        root.AddChild("PlayClock", new PlayClock());
        root.AddChild("Party", new PartyManager());
        Template.Named("LevelManager").Instantiate(root);
        Template.Named("GpsManager").Instantiate(root);

        // Items
        root.AddChild("Drops", new DropItemManager());
        root.AddChild("Trade", new AuctionHouseManager());

        Template.Named(AccountManagers).Instantiate(root);

        // The device
        root.AddChild("Audio", new AudioManager());
        root.AddChild("Music", new MusicManager());
        root.Add<DynamicRenderScale>();
    }

    /// <summary>The story, lessons and offers, which remember what they have begun and queued. They go when another device takes the account.</summary>
    [Template(AccountManagers)]
    private static void BuildAccountManagers(SceneObject root)
    {
        root.AddChild("Tutorial", new TutorialManager());
        root.AddChild("MainMissions", new MainMissionChain());
        root.AddChild("Rewards", new UnseenRewards());
        Template.Named(nameof(PopupBundleManager)).Instantiate(root);
        root.AddChild("Shows", new RewardVideoManager());
        root.AddChild("Turns", new Turns());
    }
}
