namespace Velmoor.Game.Levels.Props;

/// <summary>Shows objects of an area only in some tiers. The tier counts in which the area is built.</summary>
public sealed class AreaDifficultyContent : Component
{
    public List<ObjectGroup> Groups { get; init; } = [];

    /// <summary>Adds a child that is there from one tier on.</summary>
    public static SceneObject AddChildFrom(SceneObject parent, string name, ChapterDifficulty first)
    {
        var child = parent.AddChild(name);
        var content = parent.GetOrAdd<AreaDifficultyContent>();
        content.Groups.Add(new ObjectGroup([child], [.. Enum.GetValues<ChapterDifficulty>().Where(tier => tier >= first)]));
        child.Active = first == ChapterDifficulty.Normal; // it must not wake before the tier is known
        return child;
    }

    protected override void OnCreated() => Apply(DifficultySystem.CurrentTier);

    /// <summary>An object of several groups follows the last.</summary>
    public void Apply(int tier)
    {
        foreach (var group in Groups)
        {
            foreach (var thing in group.Objects)
                thing.OrNull()?.Active = group.Difficulties.Contains((ChapterDifficulty)tier);
        }
    }

    public sealed record ObjectGroup(List<SceneObject> Objects, List<ChapterDifficulty> Difficulties);
}
