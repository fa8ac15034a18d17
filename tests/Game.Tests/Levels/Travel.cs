using Velmoor.Game.Actors;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Heroes;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.Rows;

namespace Velmoor.Game.Tests.Levels;

/// <summary>Moves the hero of a running game between areas and places.</summary>
internal static class Travel
{
    public static LevelManager Level => LevelManager.Instance!;
    public static HeroPlayer Hero => PartyManager.Instance!.LeaderHeroPlayer!;
    public static string? AreaKey => Level.CurrentAreaData?.Key;

    public static SceneObject Place(string id) => Level.ClonedArea!.Object.FindChild("Places/" + id)!;

    /// <summary>Nothing can hurt the hero who arrives.</summary>
    public static void GoTo(this GameHost game, string areaKey)
    {
        Level.BuildArea(AreaData.Find(areaKey));
        game.Arrive();
        Assert.Equal(areaKey, AreaKey);
        Hero.SetDamageImmunity(1000f);
    }

    public static void Arrive(this GameHost game) => game.RunUntil(() => MissionScene.IsPlaying, what: "The area change");

    public static void StandAt(this GameHost game, Vector3 position, float seconds = 0.1f)
    {
        PartyManager.Instance!.WarpPartyToPosition(position);
        var missedBy = (Hero.Transform.Position - position) with { Y = 0f };
        Assert.True(missedBy.Length() < 1.5f, $"No way leads to {position}: the hero stands at {Hero.Transform.Position}");
        game.Run(seconds);
    }
}
