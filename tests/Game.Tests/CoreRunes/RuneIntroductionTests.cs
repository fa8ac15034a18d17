/*
 * Walks one player through the introduction of core runes. Arriving at a waystone on tier 1 brings
 * the announcement, then guidance to the extractor, and a slain wolf drops an embryo. Entering the
 * station completes the introduction and moves the guidance on; a rune given afterwards shows in
 * the equipment slot. The stages run in this order on one LevelSaveData, whose flags tell the test
 * when to go on.
 */
using Velmoor.Game.CoreRunes;
using Velmoor.Game.CoreRunes.Catalog;
using Velmoor.Game.CoreRunes.Stations;
using Velmoor.Game.CoreRunes.Views;
using Velmoor.Game.DevTools;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.Guidance;
using Velmoor.Game.Levels.Records;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Tests.Gear;

namespace Velmoor.Game.Tests.CoreRunes;

public class RuneIntroductionTests
{
    [Fact]
    public void The_second_tier_leads_to_the_extractor_drops_an_embryo_and_opens_the_slot()
    {
        // Tiers count from zero, so OfTier(1) is the second one. The switches, the waystone and
        // the difficulty popup's flag are all set before the teleport, because arriving starts the
        // announcement.
        using var game = MissionScene.Play(5);
        CoreRuneFeature.IsEnabled = CoreEmbryoFirstKillReward.IsEnabled = true;
        DifficultySystem.RecordWaystone(0, 3, "Velmoor_Inside");
        var save = LevelSaveData.OfTier(1)!;
        save.DifficultyUnlockPopupShown = true;

        LevelManager.Instance!.TeleportToWaystone(AreaData.Find("Velmoor_Inside"), tier: 1);
        game.RunUntil(() => save.CoreRuneIntroductionPopupShown, what: "The announcement");
        var station = game.Get<MapProp_CoreRuneExtractor>();
        game.RunUntil(() => GpsManager.Instance!.GuidancePoint == station.Transform, what: "The guidance");

        // Damage equal to the wolf's full health kills it in one hit.
        var wolf = Arena.AddFoe("Wolf", station.Transform.Position);
        wolf.TakeDamage(new() { defender = wolf, damage = wolf.GetMaxHealth() });
        game.RunUntil(() => save.FirstNightmareWolfCoreEmbryoDropped, what: "The embryo");

        station.OnPlayerEnter();
        game.Step();
        Assert.True(save.CoreRuneIntroductionCompleted);
        Assert.NotEqual(station.Transform, GpsManager.Instance!.GuidancePoint);

        station.OnPlayerExit();
        RuneChest.Give(CoreKeys.FireCombustion).SetToEquip(GearGame.Leader.ID);
        game.OpenEquipment();
        game.TapThrough("EquipmentSlot (CoreRune)");
        var detail = game.Get<CoreRuneHandmadeDetailView>();
        Assert.Equal(("Combustion", false), (detail.Sheet.NameText.Text, detail.Actions.Active));
    }
}
