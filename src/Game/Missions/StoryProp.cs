using Velmoor.Engine.Assets;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.Props;

namespace Velmoor.Game.Missions;

/// <summary>
/// Something of an area that comes and goes with the story: it stands in some difficulties only, or between two main missions.
/// <c>"template": "StoryProp", "set": { "StoryProp.Shows": "Prop/Barrel", "StoryProp.Difficulties": ["Hell"], "EnableAfterMainMission.RequiredMissionId": 303 }</c>
/// </summary>
public sealed class StoryProp : Component
{
    public required SceneObject Stage { get; init; }

    /// <summary>A template.</summary>
    public string Shows { get; set; } = "Prop/Crate";

    public List<ChapterDifficulty> Difficulties { get; set; } = [.. Enum.GetValues<ChapterDifficulty>()];

    protected override void OnCreated()
    {
        var thing = Template.Named(Shows).Instantiate(Stage, active: false);
        Object.Add(new AreaDifficultyContent { Groups = [new([thing], Difficulties)] });
    }

    [Template(nameof(StoryProp))]
    private static void Build(SceneObject root)
    {
        var stage = root.AddChild("Stage");
        root.Add(new StoryProp { Stage = stage });
        root.Add(new EnableAfterMainMission { TargetObject = stage, DisableTargetByDefault = false });
    }

    [ContentCheck]
    private static IEnumerable<string> FindMistakes() => ContentCheck.TryEach(Assets.WithLabel("Area"), static area =>
    {
        if (area.Sample.FindAllInChildren<StoryProp>(includeInactive: true).Find(static prop => Template.Find(prop.Shows) is null) is { } lost)
            throw new InvalidDataException($"areas/{area.Name}.json, StoryProp.Shows: found \"{lost.Shows}\", expected a template");
    });
}
