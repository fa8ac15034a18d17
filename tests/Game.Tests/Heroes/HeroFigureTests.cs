using Velmoor.Engine.Ui;
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks;
using Velmoor.Game.Attacks.Rows;
using Velmoor.Game.Data;
using Velmoor.Game.DevTools;
using Velmoor.Game.Gear.Inventory;
using Velmoor.Game.Gear.Stats;
using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Heroes.Views.Party;
using Velmoor.Game.Heroes.Views.Upgrades;
using Velmoor.Game.Save;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Tests.Heroes;

/// <summary>What the game says of a hero is what he has, on every screen.</summary>
public sealed class HeroFigureTests : IDisposable
{
    private readonly GameHost _game = new();

    public HeroFigureTests()
    {
        Arena.Open();
        SaveHandler.Set(new UpgradeSaveData { KEY = "0", ID = 0, Level = 20 });
        SaveHandler.Set(new UpgradeSaveData { KEY = "1", ID = 1, Level = 7 });
        SaveHandler.Set(new UpgradeSaveData { KEY = "2", ID = 2, Level = 5 });
    }

    public void Dispose() => _game.Dispose();

    [Theory]
    [InlineData("Aldren", "WoodenSword")]
    [InlineData("Oru", "SoupLadle")]
    [InlineData("Ysolde", "Clothesline")]
    [InlineData("Pim", "HazelStaff")] // magic
    public void Every_screen_says_what_his_blows_deal(string name, string weapon)
    {
        var hero = Arena.AddHero(name, isUnlocked: true);
        hero.RefreshSkills([]);
        var attack = hero.HeroBar!.Body.Attack.Text;
        Wardrobe.Wear(weapon, tier: 4).SetLevel(9, invoke: true);
        Wardrobe.Wear("FeatherCoat");
        hero.GetStat("CriticalChance").SetBaseValue(-1000f);
        Assert.NotEqual(attack, hero.HeroBar!.Body.Attack.Text);

        var hits = new HashSet<int>();
        var foe = Arena.AddFoe("OrcRecruit", Vector3.UnitZ * 1.5f, PartySaveData.PlayerLevel);
        SkillBook.MakeTarget(foe, 1_000_000);
        foe.OnDamageTaken.Add(hit => hits.Add(hit.damage));
        for (var i = 0; i < 60 * 60; i++, foe.ClearAllExternalForces())
            _game.Step();

        var figures = ReadScreens();
        Assert.All(figures, figure => Assert.Single(figure.Distinct()));
        Assert.Equal(($"{hits.Min()}-{hits.Max()}", $"{hero.GetMaxHealth()}"), (figures["Attack"].First(), figures["Health"].First()));
    }

    [Theory]
    [InlineData(1)]
    [InlineData(3)] // his weapon brings health
    public void A_newcomer_brings_what_was_shown_before_he_joined(int heroID)
    {
        Arena.AddHero("Pim", isUnlocked: true);
        Wardrobe.Wear("WoodenSword", tier: 3).SetLevel(20, invoke: true); // the newcomer's is as good
        var view = PartyView.Open()!;
        view.ConfigureInitialPreviewHero(heroID);
        _game.Step();
        var shown = view.Figures.ConvertAll(figure => figure.Text.Text);

        HeroSaveData.UnlockHero(heroID);
        PartyManager.Instance!.ChangeHero(heroID);

        Assert.Equal(shown, view.Figures.ConvertAll(figure => figure.Text.Text));
    }

    [Theory]
    [InlineData("Aldren", "WoodenSword", "Attack", "MATK")]
    [InlineData("Pim", "HazelStaff", "MATK", "Attack")]
    public void What_he_sets_alight_burns_by_the_stat_of_his_weapon(string name, string weapon, string stat, string other)
    {
        var hero = Arena.AddHero(name, isUnlocked: true);
        Wardrobe.Wear(weapon);
        var burn = Burn();
        hero.GetStat(other).SetBaseValue(1000f);
        Assert.InRange(Burn(), burn - 2, burn + 2);
        hero.GetStat(stat).SetBaseValue(1000f);
        Assert.InRange(Burn(), 4 * burn, 12 * burn);

        int Burn() => Attack.CreateAttackMessage(hero, Arena.AddFoe(), GameDataManager.Instance.GetGameDataWithKey<AttackData>("Ignite"), default)!.damage;
    }

    [Fact]
    public void Changing_heroes_back_and_forth_readies_no_skill()
    {
        HeroSaveData.UnlockHero(1);
        var hero = Arena.AddHero("Pim", isUnlocked: true);
        var stomp = SkillSaveData.Create(SkillBook.RowOf("Stomp"), cards: 0, isNew: false);
        stomp.SetToEquip(2, targetIndex: 0);
        hero.InvokeRefreshSkills();
        hero.GetSkillControllerBySkillID(102)!.ConsumeCharge();

        PartyManager.Instance!.ChangeHero(1);
        _game.Run(2f);
        PartyManager.Instance.ChangeHero(2);
        PartyView.Open()!.CloseView();

        Assert.InRange(PartyManager.Instance.LeaderHeroPlayer!.GetSkillControllerBySkillID(102)!.GetCooldownRemaining(), 3.8f, 4.1f);
    }

    /// <summary>By the name of each figure, all that the screens say.</summary>
    private ILookup<string, string> ReadScreens()
    {
        var read = new List<(string Name, string Value)> { ("Attack", PartyManager.Instance!.LeaderHeroPlayer!.HeroBar!.Body.Attack.Text) };
        PartyView.Open();
        _game.Step();
        read.AddRange(Scene.Get<PartyView>().Figures.Select(figure => (figure.Figure.Name, figure.Text.Text)));
        UIController.PopupUI(Template.Named(nameof(UpgradeView)), UILayers.Overlays);
        _game.Step();
        read.AddRange(Scene.Get<StatsView>().Texts.Select(text => text.Text.Split(": ")).Select(line => (line[0], line[1])));
        InventoryController_Unique.Open();
        _game.Step();
        read.AddRange(Scene.FindAll<HeroValueViewBase>().Select(tile => (tile.Figure.Name, tile.ValueText.Layout.Text.Replace(tile.Figure.Name, "").Trim())));
        return read.ToLookup(line => line.Name, line => line.Value);
    }
}
