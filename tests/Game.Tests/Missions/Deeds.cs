/*
 * Lets mission tests act as a player would, through the game's own systems, so that missions count
 * what happens by their usual triggers. The first methods are deeds such as killing, upgrading,
 * paying or crafting; they need a mission scene that is already running. The others move time
 * along: SkipUntil hurries past popups to reach a condition, while Listen reads dialogue and
 * returns its lines, to be compared with those Talk looks up. PlayElsewhere replaces part of the
 * account as another device would.
 */
using System.Text.Json.Nodes;
using Velmoor.Engine.Ui;
using Velmoor.Game.CampCombat;
using Velmoor.Game.CampCombat.Views;
using Velmoor.Game.Data;
using Velmoor.Game.DevTools;
using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Heroes.Rows;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Records;
using Velmoor.Game.Items.RewardViews;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Levels.Props.Gates;
using Velmoor.Game.Levels.Records;
using Velmoor.Game.Missions.Npcs;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Missions.Tutorial.Dialogue;
using Velmoor.Game.Tests.Shop;
using Velmoor.Game.Tests.Startup;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Tests.Missions;

/// <summary>What a player does that a mission may count, each through the system that tells of it.</summary>
internal static class Deeds
{
    public static MainMissionSaveData Mission => MainMissionSaveData.GetSave()!;

    public static void Kill(string foe, int times = 1)
    {
        for (var i = 0; i < times; i++)
            Arena.AddFoe(foe, PartyManager.Instance!.LeaderHeroPlayer!.Transform.Position + Vector3.UnitZ * 20f).KillGameActor(null);
    }

    public static void Upgrade(string key, int times = 1)
    {
        var id = GameDataManager.Instance.GetGameDataWithKey<UpgradeData>(key)!.ID;
        // The first level needs a new record; later rounds find that one and raise it further.
        for (var i = 0; i < times; i++)
            (UpgradeSaveData.Find(id) ?? UpgradeSaveData.CreateNewSave(id)).LevelUp();
    }

    /// <summary>
    /// Tells of a complete visit in the order in which a player goes through it: open, buy, close
    /// the draw, leave.
    /// </summary>
    public static void VisitSkillShop()
    {
        TutorialSaveData.TryRecordSkillShopOpened();
        TutorialSaveData.TryRecordSkillShopChestPurchased();
        TutorialSaveData.TryRecordSkillShopLuckyDrawClosed();
        TutorialSaveData.TryRecordSkillShopClosed();
    }

    public static void PayGate(int gateID)
    {
        // Adds exactly the gate's price to whatever gold there is, so that the payment can't fail
        // for lack of it.
        CurrencySaveData.GetCurrencySave(CurrencyType.Gold).ChangeAmount(MapProp_Gate.GetUnlockCost(gateID));
        new GateSave { GateID = gateID }.ChangeAmount(int.MaxValue);
    }

    public static void Craft(GameHost game)
    {
        GetItemHandler.GetItemsFromCodeSilently(GetItemsData.FetchGetItemList("Gold(1000);GetRawItem(UniversalRawMaterial:12)"));
        UIController.PopupUI(Template.Named("CraftingView"), UILayers.Screens);
        game.Run(0.4f);
        game.Tap("Make_WetSocks/Row/Craft");
        // The condition is also what presses the button: it is asked once before each frame and
        // taps Confirm whenever that can be touched, until the mission is done.
        game.SkipUntil(() =>
        {
            if (Taps.FindTouchable("Confirm") is not null)
                game.Tap("Confirm");
            return Mission.ObjectiveReached;
        });
    }

    public static void Meet(this GameHost game, string name)
    {
        // Goes by the name a mission uses, which can differ from NpcName: Hetty is also found as
        // Hetty_Completed.
        var person = Scene.FindAll<NPC>().Single(npc => npc.MatchesMissionNpcName(name));
        PartyManager.Instance!.WarpPartyToPosition(person.Transform.Position - Vector3.UnitZ * 1.2f);
        game.Run(0.1f);
    }

    /// <summary>Waits in long frames, skips whatever is said or shown meanwhile, and joins a camp when a new week asks for one.</summary>
    public static void SkipUntil(this GameHost game, Func<bool> condition)
    {
        // Checks before it waits, so a condition that already holds costs no time. The limit of
        // 200 frames of 0.1 seconds is 20 seconds of game time, after which the test fails and
        // doesn't hang.
        for (var frames = 0; !condition(); frames++)
        {
            Assert.True(frames < 200, "It never came");
            Scene.Find<TutorialPanel>()?.Close();
            Scene.Find<GetItemView>()?.NextButton.Click();
            Scene.Find<CampCombatResultPopup>()?.Dismiss();
            // Chooses only while the popup isn't waiting for an answer, so a choice already sent
            // isn't made again in the next frame.
            if (Scene.Find<CampCombatSelectionPopup>() is { WaitingForResult: false })
                CampCombatFeature.Instance!.SelectFromProp(CampCombatSeason.Red);
            game.Step(0.1f);
        }
    }

    /// <summary>What the panel says from now on, read to its end.</summary>
    public static List<string> Listen(this GameHost game, float seconds)
    {
        var lines = new List<string>();
        // Counts only the 0.1 seconds of each pass. The 2.1 seconds spent on a line come on top,
        // so a long talk is heard to its end, and the argument says how long to wait in silence.
        for (var passed = 0f; passed < seconds; passed += 0.1f)
        {
            game.CloseRewards(); // nobody speaks across them
            if (Scene.Find<TutorialPanel>() is { IsPlaying: true } panel)
            {
                lines.Add(panel.Line);
                game.Run(2.1f);
                panel.Advance();
                panel.Advance();
            }

            game.Run(0.1f);
        }

        return lines;
    }

    /// <summary>The lines of a talk, such as "189_End".</summary>
    public static IEnumerable<string> Talk(string sequence) => Enumerable.Range(1, 9)
        .Select(line => Terms.Find($"Tutorial/MainMission_{sequence}_{line}")).OfType<string>();

    /// <summary>Another device takes the account, plays, and gives it back.</summary>
    public static void PlayElsewhere(this GameHost game, string path, string json)
    {
        // The JSON is put under the given path while the account is away, so the game meets it
        // only when it takes the account back.
        game.LoseAccount((path, JsonNode.Parse(json)));
        game.TakeAccountBack();
    }
}
