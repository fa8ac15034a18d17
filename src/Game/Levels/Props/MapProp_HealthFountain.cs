/*
 * Restores a wounded hero's health and swaps the flowing basin for the dry one. Build puts both
 * under one root with the dry one hidden, and OnPlayerEnter reads that basin's Active flag as its
 * record of use. The flag lives only in the scene, so a newly built fountain flows again.
 */
using Velmoor.Engine.Areas;
using Velmoor.Engine.Collisions;
using Velmoor.Engine.Drawing;
using Velmoor.Engine.Drawing.Models;
using Velmoor.Engine.Pathfinding;
using Velmoor.Engine.Sound;
using Velmoor.Engine.Tweens;
using Velmoor.Game.Heroes;

namespace Velmoor.Game.Levels.Props;

/// <summary>Heals a wounded hero fully, and is dry for the rest of the visit.</summary>
public sealed class MapProp_HealthFountain : MapPropBase
{
    public required SceneObject Flowing { get; init; }
    public required SceneObject Drained { get; init; }

    public override void OnPlayerEnter()
    {
        // A hero at full health, a ratio of 1, leaves the fountain unspent for a later wound.
        if (Drained.Active || PartyManager.Instance?.LeaderHeroPlayer is not { } hero || hero.GetHealthRatio() >= 1f)
            return;

        hero.SetHealthByRatio(100);
        Flowing.Active = false;
        Drained.Active = true;
        Drained.Transform.PunchScale(new Vector3(0.15f, -0.2f, 0.15f), 0.5f, swings: 4);
        Audio.Play("places/Fountain", Transform.Position);
        Template.Named("HealFX").Instantiate(hero.Transform.Position + Vector3.UnitY * 0.75f).DestroyAfter(2f);
    }

    [Template("HealthFountain")]
    private static void Build(SceneObject root)
    {
        root.Add(new SphereCollider { Radius = 1.5f, IsTrigger = true });
        root.AddChild("Foot", new NavObstacle { Size = new Vector2(1.3f), IsRound = true });
        var flowing = root.AddChild("Flowing");
        PropTemplates.Furnish(flowing, "Fountain");
        flowing.AddChild("Glow", new GroundMark { Form = MarkForm.Spot, Radius = 1.9f, Color = Color.Hex(0x9BF07A, 150) });
        var drained = root.AddChild("Drained", new Model { Recipe = "DryFountain" }).Object;
        // Has to start inactive: OnPlayerEnter takes an active dry basin as used up and returns at
        // once.
        drained.Active = false;
        root.Add(new MapProp_HealthFountain { Flowing = flowing, Drained = drained });
    }
}
