using System.Diagnostics;
using System.Text.RegularExpressions;
using Velmoor.Engine.Assets;
using Velmoor.Tests;

namespace Velmoor.Desktop.Tests;

public sealed partial class ContentCheckTests : IDisposable
{
    /// <summary>Where something right becomes wrong, and what its author is told. A row that is named there is the one that becomes wrong.</summary>
    private static readonly (string File, string Right, string Wrong, string Told)[] Mistakes =
    [
        ("tables/RandomAuctionData.json", "},", "}", "tables/RandomAuctionData.json, line {next}: '{' is invalid after a value. Expected either ',', '}', or ']'."),
        ("tables/AttackData.json", "},", "}", "tables/AttackData.json, line {next}: '{' is invalid after a value."),
        ("tables/CharacterData.json", "\"Wolf\", \"Health\": 34", "\"Wolf\", \"Health\": \"strong\"", "tables/CharacterData.json, row \"Wolf\", Health: found \"strong\", expected a whole number"),
        ("tables/GateData.json", "\"UnlockCost\"", "\"UnlockCosts\"", "tables/GateData.json, row \"Area0_1\", UnlockCosts: found 120, expected a column of this table"),
        ("tables/AreaData.json", "\"BossKey\": \"Gulp\"", "\"BossKey\": \"Gulpp\"", "tables/AreaData.json, row \"Cave_BossRoom\", BossKey: found \"Gulpp\", expected a key of CharacterData"),
        ("tables/AreaData.json", "\"ClearWaves\"", "\"Picnic\"", "tables/AreaData.json, row \"TutorialMap\", GameMode: found \"Picnic\", expected one of None, ClearWaves, TimedBoss, EndlessDungeon"),
        ("tables/UpgradeData.json", "\"ID\": 1,", "\"ID\": 0,", "tables/UpgradeData.json, row \"Health\", ID: found 0, expected a number that no other row has"),
        ("tables/GetItemsData.json", "GetSkill(102)", "GetSkill(Stompp)", "tables/GetItemsData.json, row \"TutorialCommonSkillBook\", GetItems: found \"GetSkill(Stompp)\", expected a row of SkillData"),
        ("tables/AuctionHouseData.json", "\"Gems\"", "\"Gem\"", "tables/AuctionHouseData.json, row \"Offer-Common-GemsForWhatsits\", Cost_ItemType: found \"Gem\", expected "),
        ("tables/SkillData.json", "\"Sword;Hammer\"", "\"Sword|Hamer\"", "tables/SkillData.json, row \"Gatecrash\", EquipmentTypeRequired: found \"Hamer\", expected one of "),
        ("tables/EnemyGroupData.json", "Grubbin(1)", "Grubbin(one)", "tables/EnemyGroupData.json, row \"yard1\", EnemyGroup: found \"Grubbin(one)\", expected a foe and its weight such as Wolf(2)"),
        ("tables/MissionData.json", "\"GPSPoint\": 14", "\"GPSPoint\": 140", "tables/MissionData.json, row \"Main_1\", GPSPoint: found 140, expected one of the "),
        ("areas/TutorialMap.json", "\"places\"", "\"plaices\"", "areas/TutorialMap.json, "),
        ("areas/Area_ClankMarket.json", "\"HealthFountain\"", "\"HealthFountian\"", "areas/Area_ClankMarket.json, \"fountain of nuts and bolts\": there is no template \"HealthFountian\""),
        ("areas/Area_Capstead.json", "\"spring\", \"at\": [", "\"spring\", \"at\": [9", "areas/Area_Capstead.json, \"spring\" at 920, 34: no way leads there"),
        ("areas/Area0.json", "\"rescue\", \"at\": [", "\"rescue\", \"at\": [9", "areas/Area0.json, \"rescue\" at 923, 55: no way leads there"),
        ("areas/Area_EarlyWinter.json", "\"EnemySpawnPoint_Elite.KEY\": \"Elite_Knitwick\"", "\"EnemySpawnPoint_Elite.KEY\": \"\"", "areas/Area_EarlyWinter.json, EnemySpawnPoint_Elite.KEY of Knitwick: found \"\""),
        ("areas/Area_MillHill.json", "\"NPC.DoneAfterMission\"", "\"NPC.DoneAfterMision\"", "areas/Area_MillHill.json, \"miller\": NPC.DoneAfterMision: NPC has no value"),
        ("areas/Area0.json", "\"Shout\"", "\"Yodel\"", "areas/Area0.json, Bystander.Pastime: found \"Yodel\""),
        ("areas/Area_MillHill.json", "SealedChest_Lucky", "Lucky", "areas/Area_MillHill.json, SourceKey: found \"Lucky\", expected a key of GetItemsData"),
        ("areas/Area_NorthernForest.json", "\"Wood_Caps\"", "\"Nobody\"", "areas/Area_NorthernForest.json, EnemySpawnPoint_ProjectBase.EnemyGroupSourceKey: found \"Nobody\""),
        ("areas/Area0.json", "\"RecipeCounter\"", "\"RecipeCounter\", \"set\": { \"MapProp_PopUpUI.UIName\": \"Craftmen\" }", "areas/Area0.json, MapProp_PopUpUI.UIName: found \"Craftmen\""),
        ("tables/AbilityData.json", "\"WerebearBoost\"", "\"WearbearBoost\"", "Werebear.WearbearBoost in the code: found \"WerebearBoost\", expected a key of KivAbilityData"),
        ("lands/Den.json", "\"DenRock\"", "\"DenRok\"", "areas/Area_NorthernCave_Boss.json, lands/Den.json, \"DenRok\": there is no such prop"),
        ("clips/Townsfolk.json", ": \"Sounds\"", ": \"Soundz\"", "clips/Townsfolk.json, calls: found \"Soundz\""),
        ("props/mossgate/Anvil.json", "\"blocks\": [0.8]", "\"blocks\": []", "areas/Area0.json, \"Anvil\" at 9, 25.1: people walk through it"),
        ("tables/BuffData.json", "\"Additive\", \"Value\": -12", "\"Additively\", \"Value\": -12", "tables/BuffData.json: BuffData 'Frost': Invalid stat calculation"),
        ("tables/AbilityData.json", "GrantBuff(Grudge)", "GrantBuff(Grumble)", "tables/AbilityData.json line {line}, row \"Innate_Grudge\": Innate_Grudge references missing BuffData: Grumble"),
        ("tables/AbilityData.json", "Revive(35)", "Revive(135)", "tables/AbilityData.json line {line}, row \"NotToday\": Invalid arguments for Revive"),
        ("tables/AbilityData.json", "ApplyStatus(Bleed", "ApplyStatus(Bled", "tables/AbilityData.json line {line}, row \"Nick\": Invalid arguments for ApplyStatus: found \"Bled;Target\", expected one of "),
        ("tables/AbilityData.json", "OwnerHasBuff(Express)", "OwnerHasBuff(Expres)", "tables/AbilityData.json line {line}, row \"Set_SpecialDelivery\": found \"Expres\", expected a key of BuffData"),
        ("tables/AbilityData.json", "Status(Poison)", "Status(Poisn)", "tables/AbilityData.json line {line}, row \"Set_Swarm\": found \"Poisn\", expected a status, a buff or an ability"),
        ("tables/AbilityData.json", "HasTag(Snowball)", "HasTag(Snowbal)", "tables/AbilityData.json line {line}, row \"SnowballFreeze\": found \"Snowbal\", expected a tag that some attack has"),
        ("tables/AbilityData.json", "(KindleChance", "(KindelChance", "tables/AbilityData.json line {line}, row \"Kindle\": found \"KindelChance\", expected a stat that something gives"),
        ("tables/AbilityData.json", "{CombatUnit(", "{CombatUnt(", "tables/AbilityData.json line {line}, row \"ElbowRoom\": found \"{CombatUnt(ElbowRoomDamage:Value)}\", expected a value that abilities know"),
        ("tables/BuffData.json", "\"StatTag\": \"CriticalChance\"", "\"StatTag\": \"CritcalChance\"", "tables/BuffData.json, row \"MissedMeCrit\", StatTag: found \"CritcalChance\", expected a stat that a rule or an ability asks for"),
        ("tables/EquipmentData.json", "\"Weapon;Bow\"", "\"Weapon;Bwo\"", "tables/EquipmentData.json, row \"DuskBow\", EquipmentTags: found \"Bwo\", expected a group or type of pieces"),
        ("terms/en/Skills.json", "{SkillSaveData(Stomp:Damage)}", "{Stomp}", "terms/en/Skills.json, \"Skills/Stomp_Desc\": found {Stomp}, expected {0} or {Data(Key:Property)} with a key that exists"),
        ("terms/en/Skills.json", "\"Skills/Boo_Desc\"", "\"Skills/Bu_Desc\"", "tables/SkillData.json, row \"Boo\", Key: found \"Boo\", expected a text for Skills/Boo_Desc"),
        ("terms/en/Items.json", "{", "{ \"Items/A\": \"\", \"Items/A\": \"\",", "terms/en/Items.json, line 1: found \"Items/A\" twice"),
        ("tables/TutorialDialogueData.json", "\"MissionStarted", "\"MisionStarted", "tables/TutorialDialogueData.json, row \"MainMission_0_Start_1\", TriggerKey: found \"MisionStarted:0\", expected something that happens"),
        ("tables/GetItemsData.json", "DailyChest_75", "DailyChest_57", "tables/GetItemsData.json: found no row \"DailyChest_75\""),
        ("icons/items/Sword.svg", "</svg>", "", "icons/items/Sword.svg: Unexpected end of file has occurred. The following elements are not closed: svg. Line"),
        ("people/heroes/Pim.json", "\"height\"", "\"hight\"", "people/heroes/Pim.json, line {line}, $.hight: "),
        ("settings/database-nodes.json", "\"useFirebase\"", "\"useFire\"", "settings/database-nodes.json, Announcement, useFire: expected one of enabled, useFirebase, id, "),
        ("settings/database-nodes.json", "\"RewardKey\"", "\"RewardItems\": \"Gems(x)\", \"RewardKey\"", "settings/database-nodes.json, gift \"welcome\", RewardItems: found \"Gems(x)\", expected an amount"),
        ("sounds/effects/hits.json", "\"loudness\": ", "\"loudness\": \"high\", \"was\": ", "sounds/effects/hits.json, line {line}, $.loudness: "),
    ];

    /// <summary>What the game reads as well, so nobody is told of it.</summary>
    private static readonly (string File, string Right, string Wrong, string Told)[] OtherWays =
    [
        ("tables/UpgradeData.json", "\"MaxLevel\": 100", "\"MaxLevel\": 0", ""),
        ("tables/AuctionHouseData.json", "\"RawItem\", \"Cost_ItemKey\": \"BlankScroll\"", "\"BlankScroll\"", ""),
        ("tables/MissionData.json", "\"MissionObjective\": \"OpenAnyChest\"", "\"MissionObjective\": \"OpenChest\"", ""),
        ("tables/SkillData.json", "\"Sword;Staff\"", "\"Sword|Staff\"", ""),
        ("tables/RawItemData.json", "\"Area0;MillHill", "\"Area0|MillHill", ""),
        ("tables/RawItemData.json", "\"AuctionAvailableRegion\": \"", "\"AuctionAvailableRegion\": \"Rustmaw|", ""),
    ];

    /// <summary>Each names something that is not there. They are looked for once all cells and sounds can be read.</summary>
    private static readonly (string File, string Right, string Wrong, string Told)[] WrongReferences =
    [
        ("tables/MissionData.json", "\"Wolf\"", "\"Capling\"", "tables/MissionData.json, row \"Main_1\", DataID: found DefeatSpecificEnemy"),
        ("tables/MissionData.json", "\"TargetValue\": 1, \"DataID\": \"1\"", "\"TargetValue\": 3, \"DataID\": \"1\"", "tables/MissionData.json, row \"Main_3\", TargetValue: found 3"),
        ("tables/MissionData.json", "\"DataID\": \"1\"", "\"DataID\": \"2\"", "tables/MissionData.json, row \"Main_3\", DataID: found UnlockGate"),
        ("tables/MissionData.json", "\"MillHill\"", "\"Capstead\"", "tables/MissionData.json, row \"Main_5\", DataID: found ReachArea"),
        ("tables/MissionData.json", "\"Gulp\"", "\"Tollmaster\"", "tables/MissionData.json, row \"Main_7\", DataID: found DefeatSpecificEnemy"),
        ("tables/MissionData.json", "\"Wenna\"", "\"Hetty\"", "tables/MissionData.json, row \"Main_9\", DataID: found FindNPC"),
        ("areas/Area_ClankMarket.json", "\"hits/Wood\"", "\"hits/Wool\"", "areas/Area_ClankMarket.json, Bystander.Sound: found \"hits/Wool\""),
        ("behaviours/Wolf.txt", "PlayAction(\"", "PlayAction(\"No", "Wolf: Wolf.txt line {line}: Unknown AI Action ID: NoPounce"),
        ("tables/CharacterData.json", "\"Wanted_02\"", "\"\"", "tables/CharacterData.json, row \"Gulp\", MainObjectiveRewardGetItemsDataKey"),
    ];

    private readonly DirectoryInfo _copy = Directory.CreateTempSubdirectory("velmoor-content");

    public void Dispose() => _copy.Delete(recursive: true);

    [Fact]
    public void The_game_ships_without_mistakes_and_a_check_that_throws_ends_no_run()
    {
        using var game = new GameHost();
        Assert.Equal(["found before", "thrown"], ContentCheck.FindMistakes());
    }

    [Fact]
    public void One_run_tells_all_mistakes() => AssertTold(Mistakes);

    [Fact]
    public void Missions_and_people_must_point_at_what_exists() => AssertTold([.. OtherWays, .. WrongReferences]);

    [Fact]
    public void A_scene_that_is_made_from_a_damaged_table_says_so_in_one_line()
    {
        CopyWith([("tables/MissionData.json", "},", "}", "")]);
        var (exitCode, errors) = CommandLineTests.Run("--headless", "--scene", "mission:1", "--frames", "5", "--content", _copy.FullName);
        Assert.Equal(2, exitCode);
        Assert.StartsWith("The game's content is damaged; --check says where.", Assert.Single(errors.Split('\n')));
    }

    [ContentCheck]
    private static IEnumerable<string> BrokenCheck()
    {
        yield return "found before";
        throw new InvalidOperationException("thrown");
    }

    /// <returns>What is told of each, with the numbers of the lines.</returns>
    private List<string> CopyWith((string File, string Right, string Wrong, string Told)[] mistakes)
    {
        ContentCopy.Make(_copy);
        var told = new List<string>();
        foreach (var (file, right, wrong, expected) in mistakes)
        {
            var path = Path.Combine(_copy.FullName, file);
            var text = File.ReadAllText(path);
            var row = expected.StartsWith(file, StringComparison.Ordinal) && NamedRow.Match(expected) is { Success: true } found
                ? text.Split(found.Groups[1].Value)[0].LastIndexOf('\n')
                : 0;
            var at = text.IndexOf(right, row, StringComparison.Ordinal);
            Assert.True(at >= 0, $"{file} has no {right}");
            File.WriteAllText(path, text[..at] + wrong + text[(at + right.Length)..]);
            var line = text[..at].Count(letter => letter == '\n') + 1;
            if (expected.Length > 0)
                told.Add(expected.Replace("{line}", $"{line}").Replace("{next}", $"{line + 1}"));
        }

        return told;
    }

    private void AssertTold((string File, string Right, string Wrong, string Told)[] mistakes)
    {
        var told = CopyWith(mistakes);
        using var check = Process.Start(new ProcessStartInfo("dotnet", [CommandLineTests.Program, "--check", "--content", _copy.FullName]) { RedirectStandardOutput = true })!;
        var lines = check.StandardOutput.ReadToEnd().Split('\n', StringSplitOptions.RemoveEmptyEntries);
        check.WaitForExit();

        Assert.Equal(1, check.ExitCode);
        Assert.All(told, mistake => Assert.Single(lines, line => line.StartsWith(mistake, StringComparison.Ordinal)));
        Assert.DoesNotContain(lines[..^1], line => !told.Exists(mistake => line.StartsWith(mistake, StringComparison.Ordinal)));
        Assert.Equal($"{told.Count} to mend", lines[^1]);
    }

    [GeneratedRegex("""row ("\w+")""")]
    private static partial Regex NamedRow { get; }
}
