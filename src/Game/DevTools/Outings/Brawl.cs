using Velmoor.Engine.Drawing.Models;
using Velmoor.Game.Actors;

namespace Velmoor.Game.DevTools.Outings;

/// <summary>A hero amid a crowd of foes in which nobody falls: <c>brawl</c> is what the figures under "How fast" speak of.</summary>
public static class Brawl
{
    private const float Gap = 0.7f;
    private const float GoldenAngle = 137.5f;

    /// <summary>After <see cref="Arena.Open"/>. Every foe is alert, wounded, so that its bar shows, and carries three buffs.</summary>
    public static HeroPlayer Begin(Vector3 middle, int count, bool isArmed = true)
    {
        var hero = Arena.AddHero("Aldren", middle, isArmed);
        hero.SetDamageImmunity(float.MaxValue);
        string[] cast = [.. RecipeBook.NamesIn("people/foes").Where(key => key != "TrainingScarecrow")];
        for (var i = 0; i < count; i++)
        {
            var place = Vector3.Transform(Vector3.UnitZ * Gap * MathF.Sqrt(i + 6f), Angle.AroundUp(i * GoldenAngle));
            var foe = Arena.AddFoe(cast[i % cast.Length], middle + place, level: 500);
            foe.ApplyEffectDamage(foe.GetMaxHealth() / 4, hero, effect: hero);
            foreach (var buff in (string[])["Grudge", "Barkskin", "Glint"])
                foe.GrantBuff(buff, foe);
        }

        return hero;
    }

    [Template("brawl", Labels = "Scene")]
    private static void Build(SceneObject root) =>
        Arena.Stage(root, () => Begin(Arena.Open("Area0").FindChild("Places/fountain")?.Transform.Position ?? new Vector3(0f, 0f, 30f), count: 150));
}
