using Velmoor.Engine.Drawing;
using Velmoor.Game.Data;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.Props;
using Velmoor.Game.Levels.Props.Gates;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Startup;

namespace Velmoor.Game.DevTools.Outings;

/// <summary>
/// <c>area:KEY</c> lets a hero walk through an area with all its gates open, to look at it; <c>area:KEY/Nightmare</c> and
/// <c>area:KEY/Hell</c> show it as it is there.
/// </summary>
public static class AreaScene
{
    [TemplateFamily]
    private static IEnumerable<Template> All() =>
        from area in ShippedTables.RowsOf<AreaData>("AreaData")
        from tier in Enum.GetValues<ChapterDifficulty>()
        let name = tier == ChapterDifficulty.Normal ? area.Key : $"{area.Key}/{tier}"
        select new Template($"area:{name}", root => Build(root, area, tier), "Scene");

    private static void Build(SceneObject root, AreaData area, ChapterDifficulty tier) => Arena.Stage(root, () =>
    {
        Template.Named("Music/Default").Instantiate(root);
        var places = Arena.Open(area.PrefabAddress).FindChild("Places")!;
        MainMissionSaveData.GetSave()!.Edit(static story => story.ID = int.MaxValue); // all is told, so no boss is still to come
        GameManager.HasCompletedSaveLoad = true;
        MainMissionSaveData.NotifyMainMissionProgressChanged();
        places.Parent!.Get<Daylight>().Hour = (Hour)tier;
        places.Parent!.FindAllInChildren<AreaDifficultyContent>().ForEach(content => content.Apply((int)tier));
        GuestProp.ShowAll(places.Parent!, area.Key);
        foreach (var roadblock in places.FindAllInChildren<Roadblock>()) // there is neither gold nor a mission to open a gate with
            roadblock.Object.Parent!.Active = false;
        Arena.AddHero("Aldren", places.Children[0].Transform.Position, isUnlocked: true).SetLightRadiusActive(area.UseLightRadius);
    });
}
