using Velmoor.Engine.Animation;
using Velmoor.Engine;
using Velmoor.Engine.Drawing;
using Velmoor.Engine.Drawing.Effects;
using Velmoor.Engine.Drawing.Materials;
using Velmoor.Engine.Drawing.Models;
using Velmoor.Game.Actors;
using Velmoor.Game.Levels;

namespace Velmoor.Game.DevTools.Galleries;

/// <summary>
/// Shows what the game is made of, for judging its look: <c>gallery</c> turns one page after the other,
/// <c>gallery:people/heroes</c> is one page, <c>gallery:Wolf</c> one thing from near, and <c>gallery:Wolf/moves</c> all
/// it can do, five moments of each; <c>gallery:Wolf/attack</c> has ten of its blow.
/// </summary>
public static class Gallery
{
    private const float Gap = 0.2f;

    [TemplateFamily]
    private static IEnumerable<Template> All()
    {
        string[] pages = [.. RecipeBook.FoldersIn("people"), .. RecipeBook.FoldersIn("gear"), .. RecipeBook.FoldersIn("props")];
        yield return new Template("gallery", root => root.Add(new Slides { Pages = [.. pages.Select(page => $"gallery:{page}"), "gallery:effects", "gallery:signs"] }), "Scene");
        foreach (var page in pages)
        {
            yield return new Template($"gallery:{page}", root => BuildPage(root, RecipeBook.NamesIn(page).ToArray()), "Scene");
            foreach (var name in RecipeBook.NamesIn(page))
            {
                yield return new Template($"gallery:{name}", root => BuildPage(root, [name]));
                yield return new Template($"gallery:{name}/moves", root => BuildMoves(root, name));
                yield return new Template($"gallery:{name}/attack", root => BuildMoves(root, name, "Attack"));
            }
        }

        yield return new Template("gallery:effects", BuildEffects, "Scene");
        yield return new Template("gallery:signs", BuildSigns, "Scene");
    }

    private static void BuildPage(SceneObject root, string[] names)
    {
        var view = AddMeadow(root);
        var columns = Columns(names, view.Aspect);
        var z = 0f;
        foreach (var row in names.OrderBy(name => PlanOf(name).Height).Chunk(columns))
        {
            var plans = row.Select(PlanOf).ToArray();
            var widths = plans.Select(plan => WidthOf(plan)).ToArray();
            var x = -widths.Sum() * 0.5f;
            for (var i = 0; i < row.Length; i++)
            {
                var stand = AddStand(root, row[i], new Vector3(x + widths[i] * 0.5f, 0f, z));
                stand.Add(new Turntable());
                if (stand.Find<Animator>() is not null)
                    stand.Add(new Performer());
                view.Show(stand.Transform.LocalPosition, plans[i]);
                x += widths[i];
            }

            z += plans.Max(plan => plan.Height) * 1.5f;
        }

        view.StepBack();
    }

    /// <summary>As many as make the things largest in the picture.</summary>
    private static int Columns(string[] names, float aspect)
    {
        var plans = names.Select(PlanOf).ToArray();
        var (width, height) = (plans.Average(plan => WidthOf(plan)), plans.Average(plan => plan.Height) * 1.3f);
        return Enumerable.Range(1, names.Length)
            .MinBy(columns => MathF.Max(columns * width / aspect, MathF.Ceiling((float)names.Length / columns) * height));
    }

    private static float WidthOf(ModelPlan plan) => MathF.Min(plan.Reach * 1.6f, plan.Height * 1.3f) + Gap;

    private static void BuildMoves(SceneObject root, string name, string? only = null)
    {
        var view = AddMeadow(root);
        var plan = PlanOf(name);
        var gap = MathF.Max(plan.Reach * 1.7f, plan.Height * 0.8f);
        var states = AnimatorController.Named(plan.Moves ?? "Person").StatesOf(0).Skip(1).Select(state => (State: state, X: 0f, Y: 0f));
        (string State, float X, float Y)[] moves = [("Default", 0f, 0f), ("Default", 0f, 0.4f), ("Default", 0f, 1f), ("Default", 0f, -1f), ("Default", 1f, 0f), .. states];
        if (only is not null)
            moves = [(only, 0f, 0f)];
        var (moments, columns) = only is null ? (5, 10) : (10, 5);
        for (var i = 0; i < moves.Length * moments; i++)
        {
            var (move, moment) = (i / moments, i % moments);
            var (row, column) = (i / columns, i % columns);
            var stand = AddStand(root, name, new Vector3((column + column / 5 * 0.5f) * gap, 0f, (moves.Length * moments / columns - row) * plan.Height * 1.8f));
            stand.Transform.LocalAngles = new Vector3(0f, 130f, 0f);
            var animator = stand.Get<Animator>();
            animator.Speed = 0f;
            animator.SetFloat("x", moves[move].X);
            animator.SetFloat("y", moves[move].Y);
            animator.Play(moves[move].State, at: (moment + 0.5f) / moments);
            view.Show(stand.Transform.LocalPosition, plan);
        }

        view.StepBack();
    }

    private static void BuildEffects(SceneObject root)
    {
        const int Columns = 6;

        var view = AddMeadow(root);
        var size = PlanOf("Pim");
        foreach (var (i, effect) in Template.All.Where(template => template.Labels.Contains("Effect")).OrderBy(template => template.Name).Index())
        {
            var stand = AddStand(root, "Pim", new Vector3(i % Columns * 1.9f, 0f, i / Columns * 2.4f));
            var height = effect.Name switch { "StunFX" => 1.45f, "DustFX" or "LandFX" => 0f, _ => 0.7f };
            stand.AddChild(effect.Name, new Encore { Effect = effect }).Transform.LocalPosition = Vector3.UnitY * height;
            view.Show(stand.Transform.LocalPosition, size);
        }

        view.StepBack();
    }

    /// <summary>What tells the player what happens to somebody, and where a blow will land.</summary>
    private static void BuildSigns(SceneObject root)
    {
        var view = AddMeadow(root);
        Action<PropertyBlock>[] looks =
        [
            block => block.SetColor(MaterialProperty.EmissionColor, Color.White), // the flash of a hit
            block => block.SetFloat(MaterialProperty.Dither, 0.4f),
            block => block.SetFloat(MaterialProperty.Dither, 0.75f),
            block => block.SetColor(MaterialProperty.StatusColor, Color.Hex(0x8FD8FF)),
            block => block.SetColor(MaterialProperty.MatCapColor, Color.Hex(0x7FE05A)),
            block => block.SetFloat(MaterialProperty.Warning, 25f),
            block => block.SetFloat(MaterialProperty.Outline, 1f),
            block => block.SetFloat(MaterialProperty.Outline, 2f),
        ];
        foreach (var (i, look) in looks.Index())
        {
            var stand = AddStand(root, "OrcRecruit", new Vector3(i * 1.9f, 0f, 6f));
            var block = new PropertyBlock();
            look(block);
            stand.Get<Model>().SetPropertyBlock(block);
            view.Show(stand.Transform.LocalPosition, PlanOf("OrcRecruit"));
        }

        foreach (var (i, form) in Enum.GetValues<MarkForm>().Index())
        {
            var mark = root.AddChild(form.ToString(), new GroundMark { Form = form, Fill = 0.6f, Radius = 1.4f });
            mark.Transform.LocalPosition = new Vector3(i * 3.3f, 0f, 2.6f);
        }

        var (from, to) = (AddStand(root, "Pim", Vector3.Zero), AddStand(root, "Pim", new Vector3(5f, 0f, 0f)));
        var bolt = root.AddChild("Bolt", new Lightning { From = from.Get<Rig>().Anchor("handLeft")!.Transform, To = to.Get<Rig>().Anchor("chest")!.Transform });
        bolt.CastsShadow = false;
        var thread = root.AddChild("Thread", new Line { EndColor = Color.Hex(0xF0608A), StartWidth = 0.2f });
        thread.Points = [new Vector3(6f, 1f, 0f), new Vector3(7.5f, 1.6f, 0f), new Vector3(9f, 1f, 0f)];
        var swing = AddStand(root, "Aldren", new Vector3(11.5f, 0f, 0f));
        swing.Add(new Performer());
        swing.Get<Rig>().Anchor("gripRight")!.AddChild("Tip", new Trail { Width = 0.5f }).Transform.LocalPosition = Vector3.UnitY * 0.8f;
        view.Show(Vector3.Zero, PlanOf("Pim"));
        view.StepBack();
    }

    private static (string Controller, string[] Arms)? ArmsOf(string name) => name switch
    {
        "Aldren" => ("Human_Sword_AnimController", ["WoodenSword", "Shield"]),
        "Ysolde" => ("Human_Bow_AnimController", ["DuskBow"]),
        "Pim" => ("Human_Staff_AnimController", ["HazelStaff"]),
        "Oru" => ("Hammer_AnimController", ["OldRoot"]),
        _ => null,
    };

    private static SceneObject AddStand(SceneObject root, string name, Vector3 place)
    {
        var stand = root.AddChild(name);
        stand.Transform.LocalPosition = place;
        stand.Transform.LocalAngles = new Vector3(0f, 180f, 0f);
        if (WearerOf(name) is { } wearer)
            People.AddBody(stand, wearer).Get<Model>().Wear(name);
        else if (PlanOf(name).Moves is null)
            stand.Add(new Model { Recipe = name });
        else
            AddArmed(stand, name);
        return stand;
    }

    private static void AddArmed(SceneObject stand, string name)
    {
        var animator = People.AddBody(stand, name);
        if (ArmsOf(name) is not { } armed)
            return;
        animator.Controller = AnimatorController.Named(armed.Controller);
        stand.Get<Model>().Worn = armed.Arms;
    }

    private static ModelPlan PlanOf(string name) =>
        WearerOf(name) is { } wearer ? RecipeBook.Plan(wearer, [name]) : RecipeBook.Plan(name, []);

    /// <summary>Clothes are shown on heroes, who take turns.</summary>
    private static string? WearerOf(string name)
    {
        var place = RecipeBook.NamesIn("gear/worn").ToList().IndexOf(name);
        return place < 0 ? null : RecipeBook.NamesIn("people/heroes").ElementAt(place % 4);
    }

    private static Framing AddMeadow(SceneObject root)
    {
        root.AddChild("Meadow", new Surface { Mesh = Meadow.Build(halfWidth: 30f, length: 60f) });
        return new Framing(root.AddChild("Camera"));
    }
}
