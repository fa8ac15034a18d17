/*
 * Fills two gallery pages, one with effects and one with changed looks, ground marks and lines.
 * BuildEffects finds its content by the Effect label, so a newly labelled template turns up
 * without a change here, whereas BuildSigns takes its looks from a table. Both put figures on a
 * Stage and end with StepBack, which measures what went through Put. Things hung straight on the
 * root, such as the ground marks, don't widen the picture.
 */
using Velmoor.Engine.Animation;
using Velmoor.Engine.Drawing;
using Velmoor.Engine.Drawing.Effects;
using Velmoor.Engine.Drawing.Materials;
using Velmoor.Engine.Drawing.Models;

namespace Velmoor.Game.DevTools.Galleries;

/// <summary>Everything that tells the player what happens to somebody, and where a blow will land.</summary>
internal static class EffectSheet
{
    /// <summary>
    /// An entry with a colour is set as a colour and its number is ignored; an entry with null is
    /// set as a number.
    /// </summary>
    private static readonly (MaterialProperty Property, Color? Color, float Number)[] Looks =
    [
        (MaterialProperty.EmissionColor, Color.White, 0f), // the flash of a hit
        (MaterialProperty.Dither, null, 0.4f),
        (MaterialProperty.Dither, null, 0.75f),
        (MaterialProperty.StatusColor, Color.Hex(0x8FD8FF), 0f),
        (MaterialProperty.MatCapColor, Color.Hex(0x7FE05A), 0f),
        (MaterialProperty.Warning, null, 25f),
        (MaterialProperty.Outline, null, 1f),
        (MaterialProperty.Outline, null, 2f),
    ];

    public static void BuildEffects(SceneObject root)
    {
        const int Columns = 6;

        var stage = new Stage(root);
        foreach (var (i, effect) in Template.All.Where(template => template.Labels.Contains("Effect")).OrderBy(template => template.Name).Index())
        {
            // The eighth effect has index 7, so it stands in column 1 of row 1, at x 1.9 and z
            // 2.4.
            var stand = stage.Put("Pim", new Vector3(i % Columns * 1.9f, 0f, i / Columns * 2.4f));
            var height = effect.Name switch { "StunFX" => 1.45f, "DustFX" or "LandFX" or "LevelUpFX" => 0f, _ => 0.7f };
            stand.AddChild(effect.Name, new Encore { Effect = effect }).Transform.LocalPosition = Vector3.UnitY * height;
        }

        stage.StepBack();
    }

    public static void BuildSigns(SceneObject root)
    {
        var stage = new Stage(root);
        foreach (var (i, look) in Looks.Index())
        {
            var block = new PropertyBlock();
            if (look.Color is { } color)
                block.SetColor(look.Property, color);
            else
                block.SetFloat(look.Property, look.Number);
            stage.Put("OrcRecruit", new Vector3(i * 1.9f, 0f, 6f)).Get<Model>().SetPropertyBlock(block);
        }

        foreach (var (i, form) in Enum.GetValues<MarkForm>().Index())
        {
            var mark = root.AddChild(form.ToString(), new GroundMark { Form = form, Fill = 0.6f, Radius = 1.4f });
            mark.Transform.LocalPosition = new Vector3(i * 3.3f, 0f, 2.6f);
        }

        // The lines below take both anchors without a check, so the figure's rig must have
        // handLeft and chest.
        var (from, to) = (stage.Put("Pim", Vector3.Zero).Get<Rig>(), stage.Put("Pim", new Vector3(5f, 0f, 0f)).Get<Rig>());
        root.AddChild("Bolt", new Lightning { From = from.Anchor("handLeft")!.Transform, To = to.Anchor("chest")!.Transform });
        root.AddChild("Thread", new Line
        {
            Points = [new Vector3(6f, 1f, 0f), new Vector3(7.5f, 1.6f, 0f), new Vector3(9f, 1f, 0f)],
            StartWidth = 0.2f,
            EndColor = Color.Hex(0xF0608A),
        });
        var swordsman = stage.Put("Aldren", new Vector3(11.5f, 0f, 0f));
        swordsman.Add(new Performer());
        // The trail hangs from the sword hand, 0.8 above the grip, so the Performer's moves swing
        // it.
        swordsman.Get<Rig>().Anchor("gripRight")!.AddChild("Tip", new Trail { Width = 0.5f }).Transform.LocalPosition = Vector3.UnitY * 0.8f;
        stage.StepBack();
    }
}
