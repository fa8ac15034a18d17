using Velmoor.Game.Actors;
using Velmoor.Game.DevTools;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Ui.Steering;

namespace Velmoor.Game.Tests.Heroes;

public class PartyManagerTests
{
    [Fact]
    public void A_new_leader_takes_over_the_place_the_wounds_the_lamp_and_the_stick()
    {
        using var game = new GameHost();
        Arena.Open();
        var place = new Vector3(3f, 0f, 4f);
        var pim = Arena.AddHero("Pim", place, isUnlocked: true);
        pim.SetHealthByRatio(50);
        pim.SetLightRadiusActive(true);
        HeroSaveData.UnlockHero(1);

        PartyManager.Instance!.ChangeHero(1);

        var ysolde = PartyManager.Instance.LeaderHeroPlayer!;
        Assert.False(pim.Exists());
        Assert.Equal((place, "DuskBow"), (ysolde.Transform.Position, ysolde.uniqueWeapon!.EquipmentData!.Key));
        Assert.Equal(0.5f, ysolde.GetHealthRatio(), tolerance: 0.02f);
        Assert.True(ysolde.LightRadius.Active);
        Assert.Same(ysolde, InputManager.Instance!.Controllable);
    }

    [Fact]
    public void No_change_of_leader_cures_or_lengthens_what_he_suffers_from()
    {
        using var game = new GameHost();
        Arena.Open();
        var pim = Arena.AddHero("Pim", isUnlocked: true);
        HeroSaveData.UnlockHero(1);
        var wolf = Arena.AddFoe("Wolf", Vector3.UnitZ * 50f);
        foreach (var status in (string[])["Poison", "Ignite", "Ignite", "Frost", "Frost", "Freeze", "Poison"])
        {
            pim.ApplyStatusEffect(status, wolf, pim);
            game.Run(0.1f);
        }

        var before = Suffering();
        PartyManager.Instance!.ChangeHero(1);
        PartyManager.Instance.ChangeHero(pim.CharacterData!.ID);

        Assert.Equal(before, Suffering());
        Assert.True(PartyManager.Instance.LeaderHeroPlayer!.IsHeld);

        static List<(string, int, float)> Suffering() => [.. PartyManager.Instance!.LeaderHeroPlayer!.ActiveBuffs
            .Where(buff => GameActor.IsStandardStatusKey(buff.BuffKey))
            .Select(buff => (buff.BuffKey, buff.CurrentStacks, buff.RemainingDuration))];
    }

    [Fact]
    public void A_newcomer_has_skills_for_her_weapon_and_whoever_was_given_some_keeps_them()
    {
        using var game = MissionScene.Play(59);
        var first = PartySaveData.LeaderID;
        HeroSaveData.UnlockHero(1);
        PartyManager.Instance!.ChangeHero(1);
        Assert.False(SkillSlots.HasSkillForFreeSlot());

        HeroSaveData.Find(1)!.GetEquippedSkills()[0].SetToUnEquip(1);
        var chosen = (Skills(first), Skills(1));
        PartyManager.Instance.ChangeHero(first);
        PartyManager.Instance.ChangeHero(1);
        Assert.Equal(chosen, (Skills(first), Skills(1)));

        static string Skills(int heroID) => string.Join(", ", HeroSaveData.Find(heroID)!.GetEquippedSkills().Select(static skill => skill.Row!.Key));
    }

    [Theory]
    [InlineData("Ignite")]
    [InlineData("Bleed")]
    [InlineData("Poison")]
    public void No_change_of_leader_brings_a_further_wound(string status)
    {
        Assert.Equal(CountWounds(changes: 0), CountWounds(changes: 5));

        int CountWounds(int changes)
        {
            using var game = new GameHost();
            Arena.Open();
            var pim = Arena.AddHero("Pim", isUnlocked: true);
            HeroSaveData.UnlockHero(1);
            var wounds = 0;
            pim.OnDamageTaken.Add(_ => wounds++);
            pim.ApplyStatusEffect(status, Arena.AddFoe("Wolf", Vector3.UnitZ * 50f), pim);
            for (var i = 0; i < changes; i++)
            {
                game.Run(0.3f);
                PartyManager.Instance!.ChangeHero(i % 2 == 0 ? 1 : pim.CharacterData!.ID);
                PartyManager.Instance.LeaderHeroPlayer!.OnDamageTaken.Add(_ => wounds++);
            }

            game.Run(8f);
            return wounds;
        }
    }
}
