/*
 * Turns trigger overlaps with hurt boxes into enter and exit calls on SpikedFloorManager, which
 * holds the list of walkers. The template lays one trigger over a grid of boards that are only for
 * show.
 */
using Velmoor.Engine.Collisions;
using Velmoor.Engine.Drawing.Models;
using Velmoor.Game.Actors;
using Velmoor.Game.Actors.Rows;

namespace Velmoor.Game.Levels.Props.Spikes;

/// <summary>A patch of spikes. It reports who steps on and off; <see cref="SpikedFloorManager"/> does the harm.</summary>
public sealed class SpikedFloor : Component
{
    protected override void OnOverlapBegin(Collider other)
    {
        var actor = other.Find<HurtBox>()?.GetGameActor();
        var isSpared = actor is CharacterActor { IsDead: true } or CharacterActor { CharacterData.IsFlying: true };
        if (actor is not null && !isSpared)
            SpikedFloorManager.OnEnter(actor);
    }

    /// <summary>
    /// Does not filter as the entry does: an actor who died or took off on the spikes must still be
    /// signed off. OnExit ignores one who was never listed.
    /// </summary>
    protected override void OnOverlapEnd(Collider other)
    {
        if (other.Find<HurtBox>()?.GameActor is { } actor)
            SpikedFloorManager.OnExit(actor);
    }

    /// <summary>Four metres across and fourteen along its z.</summary>
    [Template("NailAlley")]
    private static void Build(SceneObject root)
    {
        const float BoardSide = 2f;
        const int Across = 2, Along = 7;
        root.Add(new BoxCollider { Size = new Vector3(Across * BoardSide - 0.6f, 2f, Along * BoardSide - 0.6f), IsTrigger = true });
        root.Add<SpikedFloor>();
        for (var i = 0; i < Across * Along; i++)
        {
            var board = root.AddChild("Board", new Model { Recipe = "NailBoard" }).Transform;
            // Centres the grid on the root: board 0 lies at x -1, z -6, and board 13 at x 1, z 6.
            board.LocalPosition = new Vector3(i % Across - (Across - 1) / 2f, 0f, i / Across - (Along - 1) / 2f) * BoardSide;
            board.LocalRotation = Angle.AroundUp(i % 3 * 90f);
        }
    }
}
