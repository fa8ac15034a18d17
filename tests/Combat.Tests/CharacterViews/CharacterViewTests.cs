/*
 * Checks what a character's view does to its renderer and animator: damage flash, dither, fading
 * and animation speeds. Flash and dither write to the renderer's property block, while fading puts
 * copies in place of the materials. The effects run as the game steps, and switching the object
 * off ends them. View builds a body with one mesh for each test, and Controller gives the animator
 * just the parameters a test needs.
 */
using QV.CharacterViews;
using Velmoor.Engine.Animation;
using Velmoor.Engine.Drawing;
using Velmoor.Engine.Drawing.Materials;

namespace QV.Tests.CharacterViews;

public class CharacterViewTests
{
    private static readonly MaterialProperty Layer1Alpha = new("_Layer1Alpha");

    [Fact]
    public void A_hit_flashes_until_a_moment_after_the_last_one()
    {
        using var game = new GameHost(new GameOptions { FrameSeconds = 0.01f });
        var paint = new Material("Paint");
        paint.SetColor(MaterialProperty.Color, Color.Black);
        var body = new Material("Body");
        body.SetColor(MaterialProperty.BaseColor, Color.Hex(0x00FF00));
        body.SetColor(MaterialProperty.EmissionColor, default);
        var view = View(out var renderer, paint, body);

        // Three hits come 0.05 s apart: the flash still holds 0.05 s after the last one and is
        // over at 0.09 s.
        for (var hit = 0; hit < 3; hit++)
        {
            view.PlayDamageFlash();
            game.Run(0.05f);
        }

        var values = view.GetRendererPropertyBlock(renderer)!;
        Assert.Equal((Color.White, Color.White), (values.GetColor(MaterialProperty.BaseColor), values.GetColor(MaterialProperty.EmissionColor)));
        Assert.False(values.Has(MaterialProperty.Color)); // the body's material decides what flashes
        game.Run(0.04f);
        Assert.False(renderer.HasPropertyBlock);

        // Rebuilding the cache during a flash must not make the flash permanent.
        view.PlayDamageFlash();
        view.RefreshVisualCache();
        game.Run(0.1f);
        Assert.False(renderer.HasPropertyBlock);

        view.PlayDamageFlash();
        // No frame passes before the check: switching off clears the flash by itself.
        view.Object.Active = false;
        Assert.False(renderer.HasPropertyBlock);
    }

    [Fact]
    public void A_dissolved_character_comes_back_whole_and_keeps_its_other_values_meanwhile()
    {
        using var game = new GameHost();
        var view = View(out var renderer, Material.Standard);
        var values = view.GetRendererPropertyBlock(renderer)!;
        values.SetColor(MaterialProperty.StatusColor, Color.Hex(0x3366FF));
        view.ApplyRendererPropertyBlock(renderer, values);

        view.PlayDitherFadeOut(1f);
        game.Run(0.5f);
        Assert.Equal(0.5f, Dither(), 0.03f);
        game.Run(1f);
        // After 1.5 s a fade of 1 s rests at 1.
        Assert.Equal(1f, Dither());

        view.Object.Active = false;
        view.Object.Active = true;
        Assert.Equal((0f, Color.Hex(0x3366FF)), (Dither(), view.GetRendererPropertyBlock(renderer)!.GetColor(MaterialProperty.StatusColor)));
        // With the dither back at 0, the status colour is the last value that differs, so taking
        // it back removes the whole block.
        view.RestoreRendererColorProperty(renderer, MaterialProperty.StatusColor);
        Assert.False(renderer.HasPropertyBlock);

        float Dither() => view.GetRendererPropertyBlock(renderer)!.GetFloat(MaterialProperty.Dither);
    }

    [Fact]
    public void Fading_wears_copies_and_gives_the_materials_back()
    {
        using var game = new GameHost();
        var worn = new Material("Cloak") { Color = Color.Hex(0xFF0000, alpha: 200) };
        worn.SetFloat(Layer1Alpha, 0.4f);
        var view = View(out var renderer, worn, null);

        view.FadeOutRendererMaterials(1f);
        var copy = renderer.SharedMaterials[0]!;
        game.Run(0.5f);
        // Half the time leaves a quarter of the alpha, 200 / 4 = 50, where an even fade would
        // leave 100.
        Assert.Equal(200 / 4, copy.Color.A, 8f);
        view.FadeOutRendererMaterials(1f); // from where it is
        game.Run(1.1f);
        // The second fade goes on with the same copy, and the worn material keeps its 200.
        Assert.Equal((copy, Color.Hex(0xFF0000, alpha: 0)), (renderer.SharedMaterials[0], copy.Color));
        Assert.Equal(200, worn.Color.A);

        view.RestoreRendererMaterials();
        Assert.Equal([worn, null], renderer.SharedMaterials);
        Assert.False(copy.Exists());

        // This fills the empty slot too. A fade that is broken off returns to these materials,
        // whereas RestoreRendererMaterials goes back to the ones the renderer began with.
        view.SetAllRendererMaterials(Material.Standard);
        Assert.Equal([Material.Standard, Material.Standard], renderer.SharedMaterials);
        view.FadeOutRendererMaterials(1f);
        view.Object.Active = false;
        Assert.Equal([Material.Standard, Material.Standard], renderer.SharedMaterials);
        view.RestoreRendererMaterials();
        Assert.Equal([worn, null], renderer.SharedMaterials);
        Assert.True(view.TryGetOriginalLayer1Alpha(renderer, out var alpha));
        Assert.Equal(0.4f, alpha);
    }

    [Fact]
    public void Freezes_and_modifiers_multiply_into_the_animators_speeds()
    {
        using var game = new GameHost();
        var view = View(out _, Material.Standard);
        var animator = view.Animator!;
        // This controller has no AttackAnimSpeed, so the attack multiplier set below shows up only
        // when the next controller brings that parameter.
        animator.Controller = Controller("""{ "AnimSpeed": 1, "AnimCastSpeed": 1, "AnimMovementSpeed": 1 }""");
        view.SetAnimSpeedModifier(0.5f);
        view.SetMovementAnimSpeedMultiplier(1.2f);
        view.SetCastAnimSpeedMultiplier(3f);
        view.SetAttackAnimSpeedMultiplier(2f);
        // Movement is 0.5 × 1.2 = 0.6. The cast speed is touched neither by the general modifier
        // nor by the freeze that follows.
        AssertSpeeds(0.5f, cast: 3f, movement: 0.6f);

        view.SetAbsoluteAnimationSpeed(0f);
        AssertSpeeds(0f, cast: 3f, movement: 0f);
        view.SetAbsoluteAnimationSpeed(1f);

        animator.Controller = Controller("""{ "AnimSpeed": 1, "AttackAnimSpeed": 1 }""");
        view.RefreshAnimationSpeedParameters();
        // The multipliers set earlier reach the new controller: attack is 0.5 × 2 = 1.
        Assert.Equal((0.5f, 1f), (animator.GetFloat("AnimSpeed"), animator.GetFloat("AttackAnimSpeed")));

        view.Object.Active = false;
        view.Object.Active = true;
        Assert.Equal((1f, 1f), (animator.GetFloat("AnimSpeed"), view.AnimSpeedMultiplier));

        void AssertSpeeds(float general, float cast, float movement) => Assert.Equal(
            (general, cast, movement),
            (animator.GetFloat("AnimSpeed"), animator.GetFloat("AnimCastSpeed"), animator.GetFloat("AnimMovementSpeed")));
    }

    private static CharacterViewBase View(out Renderer renderer, params Material?[] materials)
    {
        var body = new Template("Body", root =>
        {
            root.Add(new Animator());
            root.Add(new CharacterViewBase());
            root.AddChild("Mesh", new Surface { SharedMaterials = materials });
        }).Instantiate();
        renderer = body.GetInChildren<Renderer>();
        return body.Get<CharacterViewBase>();
    }

    /// <summary>
    /// With two dollar signs a single brace is plain JSON text, and a double one inserts the
    /// parameters.
    /// </summary>
    private static AnimatorController Controller(string parameters) =>
        AnimatorController.Read($$"""{ "parameters": {{parameters}}, "layers": { "Base Layer": {} } }""", "{}");
}
