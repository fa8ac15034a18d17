using Velmoor.Engine.Animation;
using Velmoor.Engine.Collisions;
using Velmoor.Engine.Drawing;
using Velmoor.Engine.Drawing.Effects;
using Velmoor.Game.Actors.Control;
using Velmoor.Game.Actors.Views;
using Velmoor.Game.Attacks.Responses;
using Velmoor.Game.Items.Drops;

namespace Velmoor.Game.Actors.Templates;

/// <summary>Builds a hero with the body and the row of one key.</summary>
internal static class HeroTemplate
{
    public const string Tag = "Player";

    private const float Radius = 0.4f;

    private static readonly Color Cream = Color.Hex(0xFFF6E0);

    public static void Build(SceneObject root, string key)
    {
        var figure = new Figure(root, key, Radius);
        figure.Agent.AvoidancePriority = 0; // he gives way to nobody
        root.Tag = Tag;
        root.Add(new CapsuleCollider { Radius = Radius, Height = figure.Height, Center = figure.Middle.LocalPosition, IsTrigger = true });

        var hero = root.Add(new HeroPlayer
        {
            SourceKey = key,
            Agent = figure.Agent,
            animator = figure.Animator,
            View = AddView(root, figure),
            HurtBox = figure.HurtBox,
            Root = figure.Root,
            ActionContainer = figure.Actions,
            EquipmentContainer = root.AddChild("Equipment"),
            SkillsContainer = root.AddChild("Skills"),
            PickUpRadius = root.AddChild("PickUpRadius").Transform,
            MiniMapRing = root.AddChild("MiniMapRing").Transform,
            WalkSmoke = Template.Named("DustFX").Instantiate(root).Get<ParticleSystem>(),
            Marks = AddTouchMarks(root),
            AttackRangeRing = Figure.HiddenMark(root, "AttackRange", MarkForm.Ring, Cream.WithAlpha(0.16f), 0.5f),
            LightRadius = AddLight(root),
            StatsBarPrefab = Template.Named("StatsBarHero"),
            StatsBarOffset = Vector3.UnitY * (figure.Height + 0.45f),
        });
        hero.AttackRangeRing.Add(new ReachRing { Hero = hero, Mark = hero.AttackRangeRing.Get<GroundMark>() });
        figure.HurtBox.GameActor = hero;
        PickUpTrigger.Add(hero.PickUpRadius.Object, hero);
        CombatResponses.AddToHero(hero);
        hero.ReviveVFX.Wire(((CharacterView_KIV)hero.View).ShowRevival);
    }

    private static CharacterView_KIV AddView(SceneObject root, Figure figure)
    {
        var rig = figure.Body.Get<Rig>();
        var holster = rig.Anchor("chest")!.AddChild("Holster").Transform;
        holster.LocalPosition = new Vector3(0.2f, 0.55f, -0.28f);
        holster.LocalAngles = new Vector3(0f, 0f, 150f);
        figure.Head.LocalPosition -= Vector3.UnitY * 0.4f; // his bar would cover what shows above his head
        return figure.Body.Add(new CharacterView_KIV
        {
            UpgradeFX = AddUpgradeEffect(root),
            Renderers = [figure.Model],
            StatusEffectHead = figure.Head,
            StatusEffectBody = figure.Middle,
            StatusEffectFeet = figure.Feet,
            MainHand = rig.Anchor("gripRight")!.Transform,
            OffHand = rig.Anchor("gripLeft")!.Transform,
            WeaponHoldPoint = holster,
            Shadow = root.AddChild("Shadow", new GroundMark { Form = MarkForm.Spot, Color = Color.Hex(0x1A1428, 70), Radius = 0.65f }).Object,
        });
    }

    private static ParticleSystem AddUpgradeEffect(SceneObject root)
    {
        var effect = Template.Named("LevelUpFX").Instantiate(root);
        foreach (var particles in effect.FindAll<ParticleSystem>())
            particles.Settings = particles.Settings with { PlaysByItself = false };
        return effect.Get<ParticleSystem>();
    }

    private static TouchMarks AddTouchMarks(SceneObject root) => root.Add(new TouchMarks
    {
        MouseDownRing = Figure.HiddenMark(root, "MouseDownRing", MarkForm.Ring, Cream.WithAlpha(0.7f), 0.7f),
        MouseHoldRing = Figure.HiddenMark(root, "MouseHoldRing", MarkForm.Ring, Color.Hex(0xFFE7A0, 150), 0.95f),
        DragDirectionDot = Figure.HiddenMark(root, "DragDirectionDot", MarkForm.Spot, Cream, 0.22f),
    });

    private static SceneObject AddLight(SceneObject root)
    {
        var light = root.AddChild("Light", new Lamp { Color = Color.Hex(0xFFD9A0), Range = 8f, Strength = 0.9f }).Object;
        light.Transform.LocalPosition = new Vector3(0f, 2.4f, 0f);
        light.Active = false;
        return light;
    }
}
