/*
 * Checks the texts that players read: placeholders of the form {Data(Key:Property)}, descriptions
 * of affixes and skills, and mission objectives. Load starts a host and fills the tables, which
 * the tests and the descriptions then look up; its caller disposes of the host. Tests that depend
 * on saved progress also set up an in-memory save before they read or store a record.
 */
using System.Globalization;
using QV.GameActors;
using Velmoor.Game.Actors.Rows;
using Velmoor.Game.Data;
using Velmoor.Game.Gear.Rows;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Heroes.Rows;
using Velmoor.Game.Missions.Rows;
using Velmoor.Game.Save;

namespace Velmoor.Game.Tests.Data;

public class LiveTextTests
{
    /// <summary>
    /// The raw value keeps the decimal point for code, while the display follows the player's
    /// culture and adds markup. The display may also convert: a raw 12 is shown as 6,0m. An unknown
    /// table such as Weather yields an empty value and no error.
    /// </summary>
    [Theory]
    [InlineData("{CombatUnit(MaxHealth:Value)}", "250.5", "<size=40><color=#FFCD54>250,5</color></size>")]
    [InlineData("{CombatUnitOwner(MaxHealth:Other)}", "250.5", "250,5")]
    [InlineData("{BuffData(Grudge:DurationSeconds)}", "5", "5")]
    [InlineData("{SkillSaveData(Stomp:Damage)}", "211", "<color=#FFCD54><color=#352A21>211%</color></color>")]
    [InlineData("{SkillData(Stomp:CooldownSeconds)}", "6", "6")]
    [InlineData("{AbilityData(Grudge:Value)}", "3", "<color=#FFCD54><color=#FFCD54>3%</color></color>")]
    [InlineData("{AbilityData(Set_Express:ConditionValue)}", "12", "<size=40><color=#49BBFF>6,0m</color></size>")]
    [InlineData("{AbilityData(Express:Duration)}", "4", "<size=40><color=#49BBFF>4s</color></size>")]
    [InlineData("{AffixSaveData(Attack_0:Value)}", "[2-5]", "<size=40><color=#FFCD54>[2-5]</color></size>")]
    [InlineData("{Weather(Rain:Value)}", "", "<size=40><color=#FFCD54></color></size>")]
    public void A_placeholder_gives_code_a_number_and_players_their_own(string placeholder, string raw, string display)
    {
        using var game = Load();
        PlayerCulture.Current = new CultureInfo("de-DE");
        SaveHandler.InitializeInMemory();
        SaveHandler.Set(new SkillSaveData { KEY = "102", Level = 2 });
        var unit = new CombatUnit();
        unit.AddStat("MaxHealth", 250.5f);

        // The owner is null, yet the CombatUnitOwner case still expects 250.5, which only the unit
        // holds.
        var value = GameDataValue.GetAnyDataValue(placeholder, unit, owner: null);
        Assert.Equal((raw, display), (value.Raw, value.Display));
        // The placeholder stands twice in the text, so a replacement that stopped after the first
        // would fail here.
        Assert.Equal($"a {display} b {display}", GameDataValue.GetFullTranslatedGameDataValue($"a {placeholder} b {placeholder}", unit));
    }

    [Fact]
    public void A_senseless_placeholder_is_an_error_for_code_and_stays_on_cards()
    {
        using var game = Load();
        // Called directly, the translation throws, because {Name} has neither a key nor a
        // property.
        var error = Assert.Throws<ArgumentException>(() => GameDataValue.GetFullTranslatedGameDataValue("{Name}"));
        Assert.Equal("Input is:{Name}must be in the format of {Data(Key:Property)}", error.Message);

        // The card reports the same error with its row's key, Pim, in front and gives the text
        // back unchanged. The expectation has to be registered before the call that raises it.
        game.Expect("Pim: Input is:{Name}must be");
        Assert.Equal("Hello {Name}", new CharacterData { Key = "Pim", InnateDescriptionKey = "Hello {Name}" }.GetInnateDescription());
    }

    /// <summary>
    /// A blank key gives "---" instead of a failed lookup. Momentum has its numbers written out in
    /// the text, so nothing in it is coloured.
    /// </summary>
    [Theory]
    [InlineData("Attack_3", "+<color=#00C51F>9</color>% base attack")]
    [InlineData("CriticalChance_1", "+<color=#00C51F>0.8</color>% critical chance")]
    [InlineData("IncreaseAnimSpeed_5", "<color=#00C51F>12</color>% faster attacks")]
    [InlineData("Armor_5", "+<color=#00C51F>40</color> armour: that much less damage from every hit")]
    [InlineData("Momentum", "Every hit makes your attacks 2% faster, up to eight times, until you pause for 3 seconds.")]
    [InlineData(" ", "---")]
    public void An_affix_says_what_it_gives(string key, string expected)
    {
        using var game = Load();
        Assert.Equal(expected, AffixData.GetAffixDesc(key));
    }

    [Fact]
    public void A_lost_affix_is_described_by_its_family()
    {
        using var game = Load();
        // No row has the key FireDamage_03, so the family name before the number leads to
        // FireDamage_0. "123" has no such name: the derived key is empty and no row is found.
        Assert.Equal("FireDamage_0", AffixData.GetAffixDataWithFallback("FireDamage_03", log: true)!.Key);
        Assert.Null(AffixData.GetAffixDataWithFallback("123", log: true));
        Assert.Equal("", AffixData.DeriveAffixKeyFallback("123"));
    }

    [Fact]
    public void Cards_of_the_game_show_live_numbers()
    {
        using var game = Load();
        var tables = GameDataManager.Instance;
        Assert.Equal(
            "Telegram reaches <color=#00C51F>2</color> more foes",
            tables.GetGameDataWithKey<EquipmentAffixData>("Weathercock_4")!.GetDescription());
        Assert.Equal(
            "+<color=#00C51F>15</color>% poison damage",
            tables.GetGameDataWithKey<EquipmentSetAffixData>("Beekeeper_1")!.GetDescription());
        // Only the opening is compared, which leaves the number after the colour tag free to
        // change with the tables.
        Assert.StartsWith("Stamp once. Everyone around you takes <color=#FFCD54>", SkillData.GetSkillDescription(tables.GetGameDataWithKey<SkillData>("Stomp")!));
    }

    [Fact]
    public void A_skill_is_described_as_it_will_be_found()
    {
        using var game = Load();
        SaveHandler.InitializeInMemory();
        Assert.All(GameDataManager.Instance.GetAllGameData<SkillData>()!, skill =>
        {
            // The order matters: this text is made before the skill's own record is stored.
            // Storing a new record with no cards must then leave the wording and numbers as they
            // were.
            var before = SkillData.GetSkillDescription(skill);
            SaveHandler.Set(SkillSaveData.Create(skill, cards: 0, isNew: true));
            Assert.Equal(SkillData.GetSkillDescription(skill), before);
        });
    }

    /// <summary>
    /// The panel shows the progress of 3 out of 10, while the title leaves the count out. For a
    /// stat the 10 is the level to reach. Objectives match in any case, "_Completed" is dropped
    /// from a person's key, and an unknown person is named by the key with spaces for underscores.
    /// </summary>
    [Theory]
    [InlineData("DefeatEnemy", "", "Defeat foes: <size=40><color=#FFCD54>3</color></size><size=25>/10</size>", "Defeat foes")]
    [InlineData("DefeatSpecificEnemy", "Magpie", "Button Magpie: <size=40><color=#FFCD54>3</color></size><size=25>/10</size>", "Defeat Button Magpie")]
    [InlineData("UpgradeSpecificStat", "MATK", "Upgrade Magic to level 10", "Upgrade Magic")]
    [InlineData("openchest", "", "Open a chest", "Open a chest")]
    [InlineData("FindNPC", "Hetty_Completed", "Find Hetty Larch", "Find Hetty Larch")]
    [InlineData("FindNPC", "Old_Smith", "Find Old Smith", "Find Old Smith")]
    [InlineData("ReachArea", "MillHill", "Go here: Mill Hill", "Go here: Mill Hill")]
    [InlineData("PlayerDie", "", "", "")]
    public void A_mission_says_what_is_to_be_done(string objective, string about, string panel, string title)
    {
        using var game = Load();
        var mission = new MissionData { MissionObjective = objective, DataID = about };
        Assert.Equal((panel, title), (mission.GetMissionObjectiveDesc(3, 10), mission.GetMainMissionObjectiveDesc(3, 10)));
    }

    /// <summary>
    /// The host must exist before the tables are loaded, and it is handed over alive: each caller
    /// holds it in a using declaration.
    /// </summary>
    private static GameHost Load()
    {
        var game = new GameHost();
        var tables = new GameDataManager();
        tables.Initialize();
        tables.LoadAll();
        return game;
    }
}
