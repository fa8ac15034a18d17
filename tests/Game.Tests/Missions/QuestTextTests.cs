/*
 * Checks quest texts and mission talks against the game's data tables, so that a row changed in
 * one table can't contradict another. The first test builds lookups of areas, foes and talks, then
 * sends each quest through FindMistakes, which gets from SubjectOf what the quest counts and from
 * StemOf how much of that word the text must hold. The second looks into the area prefabs for the
 * people who speak of errands.
 */
using Velmoor.Game.Actors.Rows;
using Velmoor.Game.Data;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Missions;
using Velmoor.Game.Missions.Npcs;
using Velmoor.Game.Missions.Rows;
using Velmoor.Game.Missions.Tutorial.Dialogue;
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
        // The search for these names heeds case, so "The " is cut out to let a name match after a
        // small "the" in mid-sentence.
        var areas = tables.GetAllGameData<AreaData>()!.ToDictionary(area => area.Key, area => AreaData.GetTranslatedAreaName(area.Key).Replace("The ", ""));
        var foes = tables.GetAllGameData<CharacterData>()!.ToDictionary(foe => foe.Key, foe => Terms.Find("CharacterNames/" + foe.Key)!);
        var talks = tables.GetAllGameData<TutorialDialogueData>()!.Select(line => (line.TriggerKey, line.SpeakerNameTerm)).ToHashSet();

        // FindMistakes runs only as its lines are joined; comparing with "" shows the mistakes of
        // all quests in one failure.
        Assert.Equal("", string.Join('\n', tables.GetAllGameData<MissionData>()!.SelectMany(FindMistakes)));

        IEnumerable<string> FindMistakes(MissionData quest)
        {
            var text = Terms.Find(quest.ObjectiveTitleTermKey)!;
            // The comparison with 1 binds tighter than ==: a target of 5 needs {0}, a target of 1
            // must not have it, and neither may have a written digit.
            var isNumberRight = text.Contains("{0}") == quest.TargetValue > 1 && !text.Replace("{0}", "").Any(char.IsDigit);
            if (!isNumberRight)
                yield return $"{quest.Key} \"{text}\" should take its number {quest.TargetValue} from the count";
            if (char.IsDigit(text[0]) || text[0] == '{')
                yield return $"{quest.Key} \"{text}\" should begin with the deed";

            var subject = SubjectOf(quest);
            // One word is enough: "materials" is sought as "materia", "gold" as "gol". The "?"
            // that stands for "The", "Of" and "Orc" keeps such words from matching by themselves.
            // An empty subject passes, for its empty stem is in any text.
            if (!subject.Split(' ').Any(word => text.Contains(StemOf(word), StringComparison.OrdinalIgnoreCase)))
                yield return $"{quest.Key} \"{text}\" should name {subject}";
            var isErrand = quest.GetMissionObjective() == MissionObjective.FindNPC && MainMissionSequence.IsMainMission(quest);
            if (isErrand && !talks.Contains(($"MissionObjectiveReached:{quest.ID}", $"Dialogue/{quest.DataID}_Name")))
                yield return $"{quest.Key} \"{text}\" should be answered by {subject}";
            foreach (var other in areas.Where(area => area.Key != quest.DataID && text.Contains(area.Value)))
                yield return $"{quest.Key} \"{text}\" counts elsewhere than in {other.Value} too";
            // A foe whose name is part of the subject's own name is let through.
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
    public void Whoever_waits_for_the_hero_to_speak_of_a_mission_lives_where_it_leads()
    {
        using var game = new GameHost();
        var tables = new GameDataManager();
        tables.Initialize();
        tables.LoadAll();
        // People who are inactive in the prefab count too, and are listed by the same term that a
        // talk names its speaker with.
        var people = tables.GetAllGameData<AreaData>()!.ToDictionary(
            area => area.Key, area => Template.Named(area.PrefabPath).Sample.FindAllInChildren<NPC>(includeInactive: true).ConvertAll(person => $"Dialogue/{person.NpcName}_Name"));

        Assert.All(tables.GetAllGameData<TutorialDialogueData>()!.Where(line => line.Errand is not null && line.SpeakerNameTerm != TutorialPanel.HeroSpeakerTerm), line =>
            Assert.Contains(line.SpeakerNameTerm, people[tables.GetGameDataWithID<MissionData>(line.Errand!.Value)!.AreaKey]));
    }

    /// <summary>So much of a word stays the same in the plural: wol-f and wol-ves, doorm-an and doorm-en.</summary>
    private static string StemOf(string word) => word is "The" or "Of" or "Orc" ? "?" : word[..Math.Max(Math.Min(word.Length, 3), word.Length - 2)];
}
