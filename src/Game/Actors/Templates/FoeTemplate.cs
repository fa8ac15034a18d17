using Velmoor.Engine.Assets;
using Velmoor.Engine.Drawing;
using Velmoor.Engine.Drawing.Models;
using Velmoor.Game.Actors.Behaviours;
using Velmoor.Game.Actors.Enemies;
using Velmoor.Game.Actors.Foes;
using Velmoor.Game.Actors.Rows;
using Velmoor.Game.Actors.Views;
using Velmoor.Game.Attacks.Responses;

namespace Velmoor.Game.Actors.Templates;

/// <summary>Builds a foe from its row: a boss by its kind, a training dummy when it attacks nobody.</summary>
internal static class FoeTemplate
{
    private const float LargeFrom = 2f; // metres

    public static void Build(SceneObject root, CharacterData row)
    {
        var figure = new Figure(root, row.Key);
        var view = figure.Body.Add(new CharacterView
        {
            Renderers = [figure.Model],
            StatusEffectHead = figure.Head,
            StatusEffectBody = figure.Middle,
            StatusEffectFeet = figure.Feet,
        });
        var ring = Figure.HiddenMark(root, "TargetRing", MarkForm.Ring, Color.Hex(0xFF5A4A), figure.Agent.Radius + Figure.RingMargin - 0.12f);
        var enemy = root.Add(CreateActor(row, figure, view, ring));
        figure.HurtBox.GameActor = enemy;
        enemy.SourceKey = row.Key;
        enemy.StatsBarOffset = Vector3.UnitY * (figure.Height + 0.35f);
        CombatResponses.AddToFoe(enemy, figure.Model);
        enemy.Get<HurtResponse>().OnlyGlows = enemy is Boss || figure.Height > LargeFrom;
        enemy.StatsBarPrefab = Template.Named(row.IsBoss switch
        {
            EnemyType.Boss => "StatsBarBoss",
            EnemyType.MidBoss => "StatsBar_Elite",
            _ => "StatsBar_Enemy",
        });
        figure.Agent.IsSolid = row.IsBoss != EnemyType.Normal; // or a hero who stands in it would hide its wind-ups
        enemy.AlertIndicator = enemy is Boss ? null : Template.Named("AlertIndicator");
        if (enemy is Dummy)
            return;

        AddMissionMarker(enemy, figure);
        AddBehaviour(enemy, figure, FoeDesign.Of(row.Key));
    }

    private static void AddBehaviour(Enemy enemy, Figure figure, FoeDesign design)
    {
        enemy.Get<HurtResponse>().Sound = design.HurtSound;
        figure.Model.Recipe = design.FirstLook ?? enemy.SourceKey;
        if (design.Wears.Count > 0)
            enemy.Object.Add(new DifficultyDress { Body = figure.Model, Wears = design.Wears });
        figure.Animator.Controller = design.AddStatesTo(figure.Animator.Controller!);
        foreach (var (name, action) in design.Actions)
            new FoeActionBuilder(figure, enemy, name, action).Build();
        enemy.Object.Add(new EnemyTreeBehavior { Script = Assets.Load<TextAsset>($"behaviours/{enemy.SourceKey}.txt") });
    }

    private static Enemy CreateActor(CharacterData row, Figure figure, CharacterView view, SceneObject ring)
    {
        var (agent, anim, box, root, actions) = (figure.Agent, figure.Animator, figure.HurtBox, figure.Root, figure.Actions);
        return row switch
        {
            { AttackTargets: "" } =>
                new Dummy { Agent = agent, animator = anim, View = view, HurtBox = box, Root = root, ActionContainer = actions, TargetRing = ring },
            { IsBoss: EnemyType.Boss } =>
                new Boss { Agent = agent, animator = anim, View = view, HurtBox = box, Root = root, ActionContainer = actions, TargetRing = ring },
            _ =>
                new Enemy { Agent = agent, animator = anim, View = view, HurtBox = box, Root = root, ActionContainer = actions, TargetRing = ring },
        };
    }

    private static void AddMissionMarker(Enemy enemy, Figure figure)
    {
        var pointer = enemy.Object.AddChild("MissionPointer");
        pointer.Active = false;
        pointer.Transform.LocalPosition = Vector3.UnitY * (figure.Height + 1.1f);
        pointer.AddChild("AnimRoot", new Model { Recipe = "MissionPointer" });
        var ring = Figure.HiddenMark(enemy.Object, "MissionRing", MarkForm.Ring, Color.Hex(0xFFD24A), figure.Agent.Radius + Figure.RingMargin);
        enemy.Object.Add(new MissionMarker { Enemy = enemy, Pointer = pointer, Ring = ring });
    }
}
