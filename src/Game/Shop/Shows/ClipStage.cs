using Velmoor.Engine.Animation;
using Velmoor.Engine.Drawing.Models;
using Velmoor.Game.Actors;

namespace Velmoor.Game.Shop.Shows;

/// <summary>
/// A little play in three acts: Aldren chases a thief, meets the thief's friends, and is glad to be back. It goes on
/// while the game is paused.
/// </summary>
public sealed class ClipStage : Component
{
    public const float Seconds = 5f;

    private const float SecondAct = 1.5f;
    private const float ThirdAct = 3.2f;
    private const float Wing = 3.6f; // where they wait, out of sight
    private const float RunSpeed = 6f;
    private const float HeadStart = 0.3f; // seconds between the one who flees and the one who follows

    private static readonly Vector3 FarFromEverybody = new(0f, 0f, 4000f);

    private float _seconds;

    public required Animator Hero { get; init; }
    public required Animator Thief { get; init; }
    public required Animator[] Pack { get; init; }

    /// <summary>0 to 1.</summary>
    public float Progress => MathF.Min(_seconds / Seconds, 1f);

    protected override void OnFrameUpdate()
    {
        var before = _seconds;
        _seconds += Time.UnscaledDelta;

        Run(Thief, _seconds, direction: 1f);
        if (_seconds < SecondAct)
            Run(Hero, _seconds - HeadStart, direction: 1f);
        else if (_seconds < ThirdAct)
            Run(Hero, _seconds - SecondAct, direction: -1f);
        else
            ComeBack(before - ThirdAct, _seconds - ThirdAct);
        for (var i = 0; i < Pack.Length; i++)
            Run(Pack[i], _seconds - SecondAct - HeadStart - i * 0.18f, direction: -1f);
    }

    /// <summary>Runs in from one wing and out by the other.</summary>
    private static void Run(Animator runner, float seconds, float direction)
    {
        var way = Math.Clamp(seconds * RunSpeed, 0f, Wing * 2f) - Wing;
        runner.Transform.LocalPosition = runner.Transform.LocalPosition with { X = way * direction };
        runner.Transform.LocalAngles = new Vector3(0f, 90f * direction, 0f);
        runner.SetFloat("y", 1f);
    }

    private void ComeBack(float before, float now)
    {
        const float way = Wing / RunSpeed;
        if (now < way)
        {
            Run(Hero, now, direction: 1f);
            return;
        }

        Hero.Transform.LocalAngles = new Vector3(0f, 180f, 0f);
        Hero.SetFloat("y", 0f);
        if (before < way)
            Hero.Play("Cheer");
    }

    [Template("ClipStage")]
    private static void Build(SceneObject root)
    {
        root.Transform.Position = FarFromEverybody;
        Template.Named("Meadow").Instantiate(root);
        foreach (var (prop, x, z) in new[]
        {
            ("Oak", -3.6f, 4.5f), ("AppleTree", 3.4f, 5.5f), ("Cottage", 0.2f, 12f), ("Signpost", 2.1f, 1.8f),
            ("RailFence", -0.6f, 4.4f), ("Bush", 3.2f, 3.2f), ("Poppy", -2.1f, -1.6f), ("Daisy", 1.4f, -2.2f),
            ("Tuft", 0.2f, -3f), ("Boulder", -2.4f, -3.4f), ("Bluebell", 2.2f, -3.6f),
        })
            root.AddChild(prop, new Model { Recipe = prop }).Transform.LocalPosition = new Vector3(x, 0f, z);
        root.FindByName("Cottage")!.Transform.LocalAngles = new Vector3(0f, 195f, 0f); // its door to the audience

        root.Add(new ClipStage
        {
            Hero = AddActor(root, "Aldren", z: 0f),
            Thief = AddActor(root, "Cutpurse", z: 0.2f),
            Pack = [AddActor(root, "Wolf", z: -0.6f), AddActor(root, "Wolf", z: 0.5f), AddActor(root, "Wolf", z: -0.1f)],
        });
    }

    private static Animator AddActor(SceneObject root, string name, float z)
    {
        var body = root.AddChild(name);
        body.Transform.LocalPosition = new Vector3(-Wing, 0f, z);
        var actor = People.AddBody(body, name);
        actor.IsUnscaled = true;
        return actor;
    }
}
