using Velmoor.Engine.Drawing.Models;
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks.Deaths;
using Velmoor.Game.Attacks.Numbers;

namespace Velmoor.Game.Attacks.Responses;

/// <summary>Gives the templates of heroes and foes what answers a hit, a heal and a death.</summary>
internal static class CombatResponses
{
    public static void AddToHero(HeroPlayer hero)
    {
        var root = hero.Object;
        var number = Template.Named("DamageNumber_Hero"); // of burns, too: a field may hurt more than any blow
        var numbers = root.Add(new CombatMessageHandler { GameActor = hero, DamageNumberTemplate = number, DotDamageNumberTemplate = number });
        hero.OnManaGenerated.Wire(numbers.ShowManaGeneration);
        root.Add(new HealResponse { Actor = hero, HealFX = Template.Named("HealFX") });
        root.Add(new HurtResponse { Character = hero, Sound = "hits/Hurt", OnlyGlows = true });
    }

    /// <summary>A training dummy pays nothing and never falls; a boss has a long death of its own.</summary>
    public static void AddToFoe(Enemy foe, Model body)
    {
        var root = foe.Object;
        root.Add(new DamageResponse { GameActor = foe });
        root.Add(new HealResponse { Actor = foe, HealFX = Template.Named("HealFX") });
        root.Add(new HurtResponse { Character = foe });
        if (foe is Dummy)
            return;

        root.Add(new DeathResponse_ProjectBase { CharacterActor = foe });
        if (foe is Boss)
        {
            root.Add(new BossFall { CharacterActor = foe, Height = body.Plan.Height });
            root.Add(new BurstingBody { CharacterActor = foe, Model = body, Seconds = Boss.FallSeconds + 0.6f });
            return;
        }

        root.Add(new DeathResonse_Common { CharacterActor = foe });
        root.Add(new BurstingBody { CharacterActor = foe, Model = body });
    }
}
