using System.Globalization;
using Velmoor.Game.Actors.Rows;
using Velmoor.Game.Data;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Missions;
using Velmoor.Game.Missions.Npcs;
using Velmoor.Game.Missions.Rows;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Tests.Missions;

public class QuestTextTests
{
    [Fact]
    public void Every_quest_names_the_number_the_deed_the_foe_and_the_place_that_count()
    {
        using var game = new GameHost();
        var tables = new GameDataManager();
        tables.Initialize();
        tables.LoadAll();
        var areas = tables.GetAllGameData<AreaData>()!.ToDictionary(area => area.Key, area => AreaData.GetTranslatedAreaName(area.Key).Replace("The ", ""));
        var foes = tables.GetAllGameData<CharacterData>()!.ToDictionary(foe => foe.Key, foe => Terms.Find("CharacterNames/" + foe.Key)!);
        var talks = tables.GetAllGameData<TutorialDialogueData>()!.Select(line => (line.TriggerKey, line.SpeakerNameTerm)).ToHashSet();

        Assert.Equal("", string.Join('\n', tables.GetAllGameData<MissionData>()!.SelectMany(FindMistakes)));

        IEnumerable<string> FindMistakes(MissionData quest)
        {
            var text = Terms.Find(quest.ObjectiveTitleTermKey)!;
            var isNumberRight = text.Contains("{0}") == quest.TargetValue > 1 && !text.Replace("{0}", "").Any(char.IsDigit);
            if (!isNumberRight)
                yield return $"{quest.Key} \"{text}\" should take its number {quest.TargetValue} from the count";
            if (char.IsDigit(text[0]) || text[0] == '{')
                yield return $"{quest.Key} \"{text}\" should begin with the deed";

            var subject = SubjectOf(quest);
            if (!subject.Split(' ').Any(word => text.Contains(StemOf(word), StringComparison.OrdinalIgnoreCase)))
                yield return $"{quest.Key} \"{text}\" should name {subject}";
            var isErrand = quest.GetMissionObjective() == MissionObjective.FindNPC && MainMissionSequence.IsMainMission(quest);
            if (isErrand && !talks.Contains(($"MissionObjectiveReached:{quest.ID}", $"Dialogue/{quest.DataID}_Name")))
                yield return $"{quest.Key} \"{text}\" should be answered by {subject}";
            foreach (var other in areas.Where(area => area.Key != quest.DataID && text.Contains(area.Value)))
                yield return $"{quest.Key} \"{text}\" counts elsewhere than in {other.Value} too";
            foreach (var other in foes.Values.Where(name => text.Contains(name) && !subject.Contains(name)))
                yield return $"{quest.Key} \"{text}\" doesn't count {other}";
        }

        string SubjectOf(MissionData quest) => quest.GetMissionObjective() switch
        {
            MissionObjective.DefeatEnemy => "foes",
            MissionObjective.DefeatSpecificEnemy => foes[quest.DataID],
            MissionObjective.FindNPC => quest.GetDisplayNpcName(),
            MissionObjective.ReachArea or MissionObjective.ReachWaystone => areas[quest.DataID],
            MissionObjective.CollectGold => "gold",
            MissionObjective.CollectRaw => "materials",
            MissionObjective.UpgradeSpecificStat => Terms.Find($"Upgrades/UpgradeView_{quest.DataID}_Name")!,
            MissionObjective.UnlockGate => "gate",
            MissionObjective.OpenAnyChest => "chest",
            MissionObjective.CraftAnyItem => "craft",
            _ => "", // a rest asks for nothing
        };
    }

    [Fact]
    public void Whoever_speaks_of_a_mission_lives_where_the_hero_is_or_writes_a_letter()
    {
        using var game = new GameHost();
        var tables = new GameDataManager();
        tables.Initialize();
        tables.LoadAll();
        var missions = tables.GetAllGameData<MissionData>()!.ToDictionary(mission => mission.ID);
        var people = tables.GetAllGameData<AreaData>()!.ToDictionary(
            area => area.Key, area => Template.Named(area.PrefabPath).Sample.FindAllInChildren<NPC>(includeInactive: true).ConvertAll(person => $"Dialogue/{person.NpcName}_Name"));
        var everybody = people.SelectMany(area => area.Value).ToHashSet();

        var fromAfar = tables.GetAllGameData<TutorialDialogueData>()!
            .Where(line => everybody.Contains(line.SpeakerNameTerm) && HeardIn(line.TriggerKey.Split(':')) is { Length: > 0 } area && !people[area].Contains(line.SpeakerNameTerm))
            .Select(line => $"{line.Key}: {line.SpeakerNameTerm} isn't in {HeardIn(line.TriggerKey.Split(':'))}");
        Assert.Equal("", string.Join('\n', fromAfar));

        string HeardIn(string[] trigger) => trigger switch
        {
            ["MissionStarted", "0"] => "CampSelection",
            ["MissionStarted", var id] when MissionOf(id).AreaKey.Length == 0 => EndOf(MissionOf(id, before: 1)),
            ["MissionStarted" or "PlayerRespawn", _] => "EndlessDungeon", // it can be anywhere
            ["MissionAreaReached", var id] => MissionOf(id).AreaKey,
            ["MissionObjectiveReached" or "MissionCompleted", var id] => EndOf(MissionOf(id)),
            _ => "",
        };

        MissionData MissionOf(string id, int before = 0) => missions[int.Parse(id, CultureInfo.InvariantCulture) - before];

        static string EndOf(MissionData mission) => mission.GetMissionObjective() == MissionObjective.ReachArea ? mission.DataID : mission.AreaKey;
    }

    /// <summary>So much of a word stays the same in the plural: wol-f and wol-ves, doorm-an and doorm-en.</summary>
    private static string StemOf(string word) => word is "The" or "Of" or "Orc" ? "?" : word[..Math.Max(Math.Min(word.Length, 3), word.Length - 2)];
}
