using Velmoor.Engine.Drawing.Models;
using Velmoor.Engine.Sound;
using Velmoor.Game.Levels.Props.Labels;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Startup;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Levels.Props.Gates;

/// <summary>Takes something out of an area once the story has opened a place: usually the barrier before it. It stores nothing.</summary>
public sealed class MapProp_MainMissionGate : Component
{
    private const string RequirementTextTerm = "MenuButtonTitle_UnlockAtQuest";
    private const float NearSideDistance = 2f;

    private MapPropLabel? _requirement;
    private bool _hasWarned;

    /// <summary>What lies behind it, as <see cref="ClosedPlaces"/> knows it.</summary>
    public string Place { get; set; } = "";

    /// <summary>What goes; its own object when null.</summary>
    public SceneObject? GateRoot { get; set; }

    /// <summary>The label that names the mission, if any.</summary>
    public Template? RequirementLabel { get; set; }

    private int? QuestBefore => ClosedPlaces.FindQuestBefore(Place, DifficultySystem.CurrentTier);

    protected override void OnActivated()
    {
        // A claim is told as progress too, with the record on the next mission.
        MainMissionSaveData.OnMainMissionProgressChanged += OpenWithEffect;
        GameManager.OnAllSaveLoadedCompleted += RefreshGateState;
        Terms.OnLanguageChanged += RefreshRequirementText;
        RefreshGateState();
    }

    protected override void OnStarted()
    {
        if (RequirementLabel is not null)
            _requirement = MapPropLabel.Show(RequirementLabel, Transform);
        RefreshRequirementText();
    }

    protected override void OnDeactivated()
    {
        MainMissionSaveData.OnMainMissionProgressChanged -= OpenWithEffect;
        GameManager.OnAllSaveLoadedCompleted -= RefreshGateState;
        Terms.OnLanguageChanged -= RefreshRequirementText;
        _requirement.OrNull()?.Object.Destroy();
    }

    public void RefreshGateState()
    {
        if (GameManager.HasCompletedSaveLoad && HasStoryCome())
            UnlockGate();
    }

    public SceneObject GetGateRoot() => GateRoot ?? Object;

    public void UnlockGate() => GetGateRoot().Active = false;

    private void OpenWithEffect()
    {
        if (!GetGateRoot().Active || !HasStoryCome())
            return;

        Template.Named("GateOpenFX").Instantiate(Transform.Position).DestroyAfter(2f);
        Audio.Play("places/Gate", Transform.Position);
        UnlockGate();
    }

    /// <summary>A place that stands in no row is a mistake, and never opens.</summary>
    private bool HasStoryCome()
    {
        if (ClosedPlaces.IsListed(Place))
            return QuestBefore is null;

        var mistake = $"requires a valid main MissionData ID, but '{Place}' could not be resolved.";
        if (!_hasWarned)
            Log.Warning($"MapProp_MainMissionGate on '{Object.Name}' {mistake}", this);
        _hasWarned = true;
        return false;
    }

    private void RefreshRequirementText()
    {
        if (QuestBefore is { } quest)
            _requirement.OrNull()?.SetLabelText(Translate.T(RequirementTextTerm, quest));
    }

    /// <summary>
    /// It is turned toward those who come to it. A passage behind it names "NearSide" as its return point, so that nobody is shut in.
    /// </summary>
    [Template("MissionBarrier")]
    private static void BuildBarrier(SceneObject root)
    {
        root.AddChild("NearSide").Transform.LocalPosition = Vector3.UnitZ * NearSideDistance;
        var gate = root.AddChild("Gate", new MapProp_MainMissionGate { RequirementLabel = Template.Named("BarrierLabel") }).Object;
        gate.AddChild("Padlock", new Model { Recipe = "Padlock" });
        Roadblock.Add(gate);
    }

    /// <summary>Higher than the name of a passage, which may stand right behind it.</summary>
    [Template("BarrierLabel")]
    private static void BuildLabel(SceneObject root) =>
        root.Add(new MapPropLabel { LabelText = MapPropLabel.AddText(MapPropLabel.AsColumn(root)), Offset = Vector3.UnitY * 3.6f });

    /// <summary>Blocks nothing: it takes away the thing that is set as its <see cref="GateRoot"/>.</summary>
    [Template("UntilMission")]
    private static void BuildRemover(SceneObject root) => root.Add<MapProp_MainMissionGate>();
}
