using Velmoor.Engine.Assets;
using Velmoor.Game.Actors;
using Velmoor.Game.Actors.Cameras;
using Velmoor.Game.Actors.Rows;
using Velmoor.Game.Data;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Save;
using Velmoor.Game.Startup.Records;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Steering;

namespace Velmoor.Game.Heroes;

/// <summary>Owns the hero that the player leads. He is built anew for every area, so nobody keeps him for long.</summary>
public sealed class PartyManager : Singleton
{
    private const string FallbackTemplate = "Hero_Human";

    [field: ThreadStatic]
    public static event Action? OnHeroBuilt;

    /// <summary>The player has chosen another leader, who is not built yet.</summary>
    [field: ThreadStatic]
    public static event Action? OnHeroChanged;

    public static PartyManager? Instance => Newest<PartyManager>();

    /// <summary>Null until the game has started.</summary>
    public HeroPlayer? LeaderHeroPlayer { get => field.OrNull(); set; }

    /// <summary>Rounded up, so that a living hero never has 0. Null without a leader.</summary>
    public int? LeaderHealthPercent => LeaderHeroPlayer is { } hero ? (int)MathF.Ceiling(hero.GetHealthRemainRatio() * 100f) : null;

    public static string GetHeroTemplatePath(int heroID) => heroID switch
    {
        1 => "Hero_Duskkin",
        2 => "Hero_HumanYoung",
        3 => "Hero_Druid",
        _ => FallbackTemplate,
    };

    public static string GetHeroSourceKey(int heroID) =>
        GameDataManager.IsInitialized ? GameDataManager.Instance.GetGameDataWithID<CharacterData>(heroID)?.Key ?? "" : "";

    /// <summary>The hero with whom the game has begun is the player, and bears the name that the player chose, as in dialogues.</summary>
    public static string GetHeroName(int heroID) =>
        StarterHeroABTest.IsStarterHeroExperimentHero(heroID) && PlayerSaveData.FindShownName() is { } name
            ? name
            : Translate.T("CharacterNames/" + GetHeroSourceKey(heroID));

    /// <summary>Only the object: he is not set up yet.</summary>
    public static HeroPlayer BuildLeaderHero(int heroID)
    {
        var template = Template.Find(GetHeroTemplatePath(heroID));
        if (template is null)
            Log.Error($"[PartyManager] Hero {heroID} has no template, so {FallbackTemplate} stands in.");

        var hero = (template ?? Template.Named(FallbackTemplate)).Instantiate().Get<HeroPlayer>();
        hero.SetSourceKey(GetHeroSourceKey(heroID));
        return hero;
    }

    public void Initialize() => BuildHero(restorePreviousTransform: true, markControlReady: true);

    /// <summary>The new leader stands where the old one stood, is as wounded and suffers from the same.</summary>
    public void ChangeHero(int id)
    {
        StoreLeaderHealth();
        var former = HeroSaveData.Find(PartySaveData.LeaderID);
        PartySaveData.GetPartySaveData().ChangeHero(id);
        if (former is not null && HeroSaveData.Find(id) is { EquippedSkills: [] } newcomer)
            Outfits.CopySkills(newcomer, former);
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

    /// <summary>Replaces the leader by a fresh one. His skills are ready in another area, and go on recharging in the same.</summary>
    public void BuildHero(bool restorePreviousTransform, bool markControlReady)
    {
        InputManager.Instance?.SetIControllable(null);
        var previous = LeaderHeroPlayer;
        var (position, rotation) = (previous?.Transform.Position ?? Vector3.Zero, previous?.Transform.Rotation ?? Quaternion.Identity);
        var recharges = new Recharges();
        if (restorePreviousTransform && previous is not null)
        {
            recharges = previous.Recharges;
            recharges.Remember(previous);
        }

        previous?.Object.Destroy();

        var hero = LeaderHeroPlayer = BuildLeaderHero(PartySaveData.LeaderID);
        InputManager.Instance?.SetIControllable(hero.Object);
        hero.Recharges = recharges;
        hero.Initialize(0);
        CameraController.Instance?.SetTarget(hero.Transform);
        hero.RestoreSavedHealth();
        if (restorePreviousTransform && previous is not null)
        {
            WarpPartyToPosition(position);
            hero.Transform.Rotation = rotation;
            Ailments.PassOn(previous, hero); // he is whole until the end of this frame
            hero.SetLightRadiusActive(previous.LightRadius.Active);
        }

        if (markControlReady)
            InputManager.Instance?.SetControlReady(true);
        OnHeroBuilt?.Invoke();
    }

    public void WarpPartyToPosition(Vector3 position)
    {
        if (LeaderHeroPlayer is { } hero)
            hero.WarpTo(NavmeshUltility.GetClosestNavMeshPoint(hero.Agent, position));
    }
}
