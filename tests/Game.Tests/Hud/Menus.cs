using Velmoor.Engine.Ui;
using Velmoor.Game.Data;
using Velmoor.Game.Heroes.Rows;
using Velmoor.Game.Hud;
using Velmoor.Game.Items;
using Velmoor.Game.Missions.Tutorial.Highlight;
using Velmoor.Game.Tests.Missions;

namespace Velmoor.Game.Tests.Hud;

/// <summary>What a player sees of the menus, and does with them.</summary>
internal static class Menus
{
    public static MenuButtonsManager Menu => MenuButtonsManager.Instance!;

    public static long Gold => Wallet.Amount(CurrencyType.Gold);

    /// <summary>What the hand of a lesson asks for.</summary>
    public static SceneObject? PointedAt => Scene.FindAll<SharedButtonTutorialOverlay>().Select(overlay => overlay.PointedAt?.Object).SingleOrDefault(thing => thing is not null);

    public static SkillData Skill(string key) => GameDataManager.Instance.GetGameDataWithKey<SkillData>(key)!;

    /// <summary>Until windows have slid in or out.</summary>
    public static void Settle(this GameHost game)
    {
        for (var i = 0; i < 5; i++)
            game.Step(0.1f);
    }

    /// <summary>Waits for the hand to point at something whose path ends so, and taps there.</summary>
    public static void FollowHand(this GameHost game, string path)
    {
        game.SkipUntil(() => PointedAt?.Path.EndsWith(path, StringComparison.Ordinal) == true);
        game.Settle();
        game.TapAt(Taps.MiddleOf(PointedAt!));
    }
}
