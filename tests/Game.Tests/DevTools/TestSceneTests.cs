/*
 * Checks the scenes that developers open by name: combat scenes with a test loadout, the text
 * scene and the caption scene. Each game test loads its scene, lets a few frames pass so that the
 * scene can set itself up, and then looks at objects, saves or the database. The loadout's rules
 * for free places are tested without a game.
 */
using Velmoor.Engine.Ui;
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks;
using Velmoor.Game.DevTools.CombatTest;
using Velmoor.Game.DevTools.Texts;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Gear;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Save;
using Velmoor.Game.Startup;

namespace Velmoor.Game.Tests.DevTools;

public class TestSceneTests
{
    [Fact]
    public void The_combat_scene_wears_its_loadout_and_offers_its_buttons()
    {
        using var game = new GameHost();
        var loadout = Scene.Load("combat").Get<CharacterCombatTestBootstrap>().Loadout;
        // Entries go in between loading and the first frames, as the scene dresses the hero from
        // the loadout when it starts running. The levels and the slot are out of range on purpose.
        loadout.Items.Add(new(11, "", EquipmentPosition.MainHand, Rank: 4, Level: 99));
        loadout.Skills.Add(new(102, "", SlotIndex: -3, Level: 12));
        game.Run(0.1f);

        var weapon = Assert.Single(HeroSaveData.Find(0)!.GetEquippedUniques());
        // The weapon's level 99 comes out as 69 and the skill's 12 as 10, so the values are
        // limited on the way into the saves; rank 4 is stored as tier 6.
        Assert.Equal((6, 69, 10), (weapon.Tier, weapon.Level, SkillSaveData.Find(102)!.Level));
        Assert.False(game.Get<Enemy>().CanDropGold);
        game.Tap("SpawnEnemy");
        // One foe is there from the start, which the Get above relies on; the button adds the
        // second.
        Assert.Equal(["Foe_Wolf_TestEnemy", "Foe_Wolf_TestEnemy"], Scene.FindAll<Enemy>().Select(foe => foe.Object.Name));
    }

    [Theory]
    [InlineData("combat")]
    [InlineData("skill:Stomp")]
    [InlineData("fight:Gulp")]
    public void The_hero_of_a_combat_scene_casts_his_skills(string scene)
    {
        using var game = new GameHost();
        Assert.NotNull(Scene.Load(scene).Find<CharacterCombatTestBootstrap>());
        game.Step();
        game.RunUntil(() => PartyManager.Instance!.LeaderHeroPlayer!.isCastingSkill, what: "A cast");
    }

    [Fact]
    public void The_combat_scene_gives_a_real_account_nothing()
    {
        using var game = MissionScene.Play(20);
        // Writes still waiting from the real game would otherwise arrive after the first reading
        // and look like a change made by the combat scene.
        game.Await(SaveHandler.FlushPendingWritesAsync());
        var account = HostedServices.Database.Root().Child($"users/{SaveHandler.UserGuid}");
        var before = game.Await(account.ReadAsync()).RawJson;

        Scene.Load("combat");
        game.Run(0.1f);
        // Kills count as the hero's own, the case in which a reward could reach the account. The
        // two seconds that follow leave time for drops and writes.
        foreach (var foe in Scene.FindAll<Enemy>())
            foe.KillGameActor(new AttackMessage { attacker = PartyManager.Instance!.LeaderHeroPlayer, defender = foe });
        game.Run(2f);

        Assert.Equal(before, game.Await(account.ReadAsync()).RawJson);
    }

    [Fact]
    public void A_loadout_takes_the_free_places()
    {
        // Slots 0, 1 and 3 are taken, so 2 is the one to suggest.
        var loadout = new TestLoadout { Skills = [new(1, "", 0), new(2, "", 1), new(3, "", 3)] };
        foreach (var id in (int[])[5, 6, 7])
            loadout.TryConfigureTestEquipmentFromEditor(id, "", "rings", out _);

        // Three rings for two places: 5 takes Ring1, 6 takes Ring2, and 7 pushes 5 out of Ring1.
        // The new entry goes to the end, hence 6 before 7.
        Assert.Equal([(6, EquipmentPosition.Ring2), (7, EquipmentPosition.Ring1)], loadout.Items.Select(entry => (entry.EquipmentId, entry.Position)));
        Assert.Equal(2, loadout.GetSuggestedSkillSlotIndex());
    }

    [Fact]
    public void The_text_scene_goes_round_its_languages_and_modes()
    {
        using var game = new GameHost();
        var scene = Scene.Load("texts").Get<UITextScene>();
        game.Step();
        var shown = new List<string>();
        for (var i = 0; i < 4; i++)
        {
            game.Tap("CycleLanguage");
            shown.Add(scene.DisplayText.Text);
        }

        Assert.Equal(["即時生成文字", "tự động tạo", "重試", "Retry"], shown);
    }

    [Fact]
    public void A_caption_stays_when_one_is_asked_for_that_does_not_exist()
    {
        using var game = new GameHost();
        var banner = Scene.Load("captions").GetInChildren<ScreenshotBanner>();
        game.Step();
        banner.SetCaptureIndex(1);
        banner.SetCaptureIndex(9);
        // Index 9 doesn't exist, so the caption of index 1 has to stay; Single also makes sure
        // that no second message was put up.
        Assert.Equal(banner.Messages[1].Title, Assert.Single(Scene.FindAll<ScreenShotMessage>()).TitleText.Text);
    }
}
