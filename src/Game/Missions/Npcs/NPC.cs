using Velmoor.Engine.Collisions;
using Velmoor.Game.Heroes;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.Props;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Following;

namespace Velmoor.Game.Missions.Npcs;

/// <summary>Somebody who talks, in a bubble over their head, and whom a mission may send the hero to find.</summary>
public sealed class NPC : Component
{
    private const string CompletedSuffix = "_Completed";
    private const float SecondsBetweenLines = 10f;
    private const float Earshot = 14f;
    private const float MeetingRadius = 2f; // well beyond the room that a person takes

    private readonly HashSet<Collider> _heroParts = []; // those within the circle
    private readonly HashSet<string> _toldHero = []; // nobody says a thing twice to a hero who stays
    private NPCDialogueBox? _box;
    private float _lastTalkedTime;

    [field: ThreadStatic]
    public static event Action<NPC>? OnNpcMissionTriggered;

    /// <summary>Names their lines among the terms, and them in missions.</summary>
    public string NpcName { get; set; } = "";

    /// <summary>From their feet to the bubble.</summary>
    public Vector3 Offset { get; set; } = new(0f, 2.3f, 0f);

    /// <summary>The main mission after which they speak their completed lines; -1 for none.</summary>
    public int DoneAfterMission { get; set; } = -1;

    /// <summary>The hero stands in the circle.</summary>
    public bool IsWithHero => _heroParts.Count > 0;

    public string MissionNpcName => NormalizeMissionNpcName(NpcName);
    public string CompletedDialogueKey => MissionNpcName.Length == 0 ? "" : MissionNpcName + CompletedSuffix;

    private bool IsCompleted => NpcName.EndsWith(CompletedSuffix, StringComparison.Ordinal);

    protected override void OnActivated()
    {
        MainMissionSaveData.OnMainMissionProgressChanged += RefreshCompletedState;
        RefreshCompletedState();
        Talk();
    }

    protected override void OnFrameUpdate()
    {
        if (QuietMoment.IsHunted())
            _lastTalkedTime = Time.Now; // a fight hides their words, which come again after it
        else if (Time.Now > _lastTalkedTime + SecondsBetweenLines)
            Talk();
    }

    protected override void OnOverlapBegin(Collider other)
    {
        if (!MapPropBase.IsPlayerCollider(other))
            return;

        _heroParts.Add(other);
        OnNpcMissionTriggered?.Invoke(this);
    }

    protected override void OnOverlapEnd(Collider other) => _heroParts.Remove(other);

    protected override void OnDeactivated()
    {
        MainMissionSaveData.OnMainMissionProgressChanged -= RefreshCompletedState;
        _box.OrNull()?.Object.Destroy();
        _heroParts.Clear();
    }

    /// <summary>Gives a person a voice, and a circle in which the hero meets them.</summary>
    public static void AddTo(SceneObject person, string name)
    {
        person.Add(new SphereCollider { Radius = MeetingRadius, IsTrigger = true });
        person.Add(new NPC { NpcName = name });
    }

    public bool MatchesMissionNpcName(string? missionNpcName) => !string.IsNullOrWhiteSpace(missionNpcName)
        && MissionNpcName.Equals(NormalizeMissionNpcName(missionNpcName), StringComparison.OrdinalIgnoreCase);

    /// <summary>From now on they speak the lines for after their task.</summary>
    public void ShowCompletedDialogue()
    {
        NpcName = CompletedDialogueKey;
        Talk();
    }

    private static string NormalizeMissionNpcName(string name)
    {
        name = name.Trim();
        return name.EndsWith(CompletedSuffix, StringComparison.Ordinal) ? name[..^CompletedSuffix.Length] : name;
    }

    private void RefreshCompletedState()
    {
        if (DoneAfterMission >= 0 && !IsCompleted && MainMissionSaveData.GetSave()?.HasCompletedMissionObjective(DoneAfterMission) == true)
            ShowCompletedDialogue();
    }

    private void Talk()
    {
        _lastTalkedTime = Time.Now;
        if (!ActiveAndEnabled || ScreenSpaceUIReferences.Instance is null) // galleries show people without an interface
            return;

        if (!_box.Exists())
        {
            _box = Template.Named(nameof(NPCDialogueBox)).Instantiate().Get<NPCDialogueBox>();
            _box.SetTarget(Transform);
            _box.SetOffset(Offset);
        }

        if (PartyManager.Instance?.LeaderHeroPlayer is not { } hero || Vector3.Distance(hero.Transform.Position, Transform.Position) > Earshot)
            _toldHero.Clear();
        var line = ResolveDialogueMessage();
        _box.BindMessage(_toldHero.Add(line) ? line : "");
    }

    private string ResolveDialogueMessage()
    {
        var term = "Dialogue/" + NpcName;
        return (IsCompleted ? Terms.Find(term) : null) ?? Terms.Find(term + Dice.Range(1, 3)) ?? Terms.Find(term) ?? "";
    }
}
