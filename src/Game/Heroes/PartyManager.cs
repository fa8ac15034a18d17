using QV.GameActors;
using Velmoor.Engine.Assets;
using Velmoor.Game.Actors.Rows;
using Velmoor.Game.Data;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Save;
using Velmoor.Game.Ui.Steering;

namespace Velmoor.Game.Heroes;

/// <summary>Owns the hero that the player leads. He is built anew for every area, so nobody keeps him for long.</summary>
public sealed class PartyManager : Component
{
    private const string FallbackTemplate = "Hero_Human";

    [ThreadStatic] private static PartyManager? _instance;

    private SceneObject? _leader;

    [field: ThreadStatic]
    public static event Action? OnHeroBuilt;

    /// <summary>The player has chosen another leader, who is not built yet.</summary>
    [field: ThreadStatic]
    public static event Action? OnHeroChanged;

    public static PartyManager? Instance => _instance.OrNull();

    /// <summary>Null until the game has started.</summary>
    // TODO(HeroPlayer): make this a HeroPlayer, and drop _leader
    public GameActorBase? LeaderHeroPlayer { get => field.OrNull(); set; }

    /// <summary>Rounded up, so that a living hero never has 0. Null without a leader.</summary>
    // TODO(HeroPlayer): the ceiling of the leader's GetHealthRemainRatio() * 100
    public int? LeaderHealthPercent => null;

    protected override void OnCreated() => _instance = this;

    public static string GetHeroTemplatePath(int heroID) => heroID switch
    {
        1 => "Hero_Duskkin",
        2 => "Hero_HumanYoung",
        3 => "Hero_Druid",
        _ => FallbackTemplate,
    };

    public static string GetHeroSourceKey(int heroID) =>
        GameDataManager.IsInitialized ? GameDataManager.Instance.GetGameDataWithID<CharacterData>(heroID)?.Key ?? "" : "";

    public void Initialize() => BuildHero(restorePreviousTransform: true, markControlReady: true);

    /// <summary>The new leader stands where the old one stood, and is as wounded.</summary>
    public void ChangeHero(int id)
    {
        StoreLeaderHealth();
        PartySaveData.GetPartySaveData().ChangeHero(id);
        OnHeroChanged?.Invoke();
        BuildHero(restorePreviousTransform: true, markControlReady: true);
    }

    /// <summary>For a rebuild inside an area: without it the hero would get the health that he entered the area with.</summary>
    public void StoreLeaderHealth()
    {
        if (LeaderHeroPlayer is not { IsDead: false } || LeaderHealthPercent is not { } percent)
            return;
        var party = PartySaveData.GetPartySaveData();
        party.HeroHealth = percent;
        SaveHandler.Set(party);
    }

    /// <summary>Replaces the leader by a fresh one.</summary>
    public void BuildHero(bool restorePreviousTransform, bool markControlReady)
    {
        InputManager.Instance?.SetIControllable(null);
        var previous = _leader.OrNull()?.Transform;
        var (position, rotation) = (previous?.Position ?? Vector3.Zero, previous?.Rotation ?? Quaternion.Identity);
        _leader?.Destroy();

        _leader = Template.Named(GetHeroTemplatePath(PartySaveData.GetPartySaveData().LeaderHeroID)).Instantiate();
        LeaderHeroPlayer = _leader.Find<GameActorBase>();
        InputManager.Instance?.SetIControllable(_leader);
        // TODO(HeroPlayer): SetSourceKey(GetHeroSourceKey(id)) unless blank; Initialize(0); CameraController.SetTarget(hero); RestoreSavedHealth()
        if (restorePreviousTransform && previous is not null)
        {
            WarpPartyToPosition(position);
            _leader.Transform.Rotation = rotation;
        }

        if (markControlReady)
            InputManager.Instance?.SetControlReady(true);
        OnHeroBuilt?.Invoke();
    }

    public void WarpPartyToPosition(Vector3 position)
    {
        // TODO(HeroPlayer): WarpTo the closest point of the navigation mesh
        _leader?.Transform.Position = position;
    }
}
