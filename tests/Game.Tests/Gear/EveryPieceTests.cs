/*
 * Puts the rows of the equipment table on a live hero and checks that look, stats, skills,
 * abilities and set bonuses come with a piece and go with it. The constructor opens an arena, adds
 * the hero and strips him, and xUnit builds a new instance for each case, so each begins bare.
 * Describe turns the hero's state into lines that are compared before and after, while LinesOf
 * lists what a piece promises and AssertGranted and StatGainsOf hold the hero to it. TakeOff steps
 * the game after each removal, since later checks rely on the scene having caught up.
 */
using System.Text.RegularExpressions;
using Velmoor.Engine.Drawing.Models;
using Velmoor.Game.Abilities.Rows;
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks;
using Velmoor.Game.Data;
using Velmoor.Game.DevTools;
using Velmoor.Game.Gear;
using Velmoor.Game.Gear.Details;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Gear.Rows;
using Velmoor.Game.Gear.Tables;
using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Heroes.Rows;

namespace Velmoor.Game.Tests.Gear;

/// <summary>All that can be worn, on a real hero. A new piece needs no test of its own for this.</summary>
public sealed class EveryPieceTests : IDisposable
{
    /// <summary>
    /// The match is as short as possible, so each tag goes by itself and the text between two tags
    /// stays.
    /// </summary>
    private static readonly Regex Markup = new("<.*?>");

    /// <summary>
    /// Made before the constructor's body runs, so the game is up when the arena opens.
    /// </summary>
    private readonly GameHost _game = new();
    private readonly HeroPlayer _hero;

    private static IReadOnlyList<EquipmentData> Rows => GameDataManager.Instance.GetAllGameData<EquipmentData>()!;

    public EveryPieceTests()
    {
        Arena.Open();
        _hero = Arena.AddHero("Aldren", isUnlocked: true);
        // Save 0 is that of the hero just added. His starting gear goes, or it would count in each
        // comparison.
        HeroSaveData.Find(0)!.GetEquippedUniques().ForEach(TakeOff);
    }

    public void Dispose() => _game.Dispose();

    [Theory]
    [InlineData(0)]
    [InlineData(GameValue.MaxUniqueEquipmentTier)]
    public void It_shows_gives_what_its_card_says_and_leaves_no_trace(int tier)
    {
        var bare = Describe(_hero);
        Assert.All(Rows, row =>
        {
            // Taken anew for each row, so gains are measured against the hero just before this
            // piece.
            var statsBefore = StatsOf(_hero);
            var piece = Wardrobe.Wear(row.Key, tier);
            _game.Step();

            var look = $"{row.Key}:{piece.GetItemRarity()}";
            // A piece may show as a model of its own or as something worn by another model; either
            // will do, even if inactive.
            Assert.Contains(Scene.FindAll<Model>(includeInactive: true), model => model.Recipe == look || model.Worn.Contains(look));
            foreach (var grant in LinesOf(piece))
                AssertGranted(grant, statsBefore);
            if (!_hero.ActiveBuffs.Any()) // a buff adds stats of its own
            {
                // Compares the exact gain for each stat, with 0 for one that was not there before.
                // AssertGranted asks only for a rise, so this is the stricter check.
                Assert.All(StatGainsOf(piece), gain => Assert.Equal(gain, new(gain.Key, StatsOf(_hero)[gain.Key] - statsBefore.GetValueOrDefault(gain.Key))));
                AssertForeseen();
            }

            TakeOff(piece);
            // Nothing may remain, or the next row would start from a changed hero.
            Assert.Equal(bare, Describe(_hero));
        });
    }

    /// <summary>Each promises a chance to burn, poison or freeze, and nothing else brings one.</summary>
    [Theory]
    [InlineData("WickRing", "Ignite")]
    [InlineData("SootBoots", "Ignite")]
    [InlineData("BeeVeil", "Poison")]
    [InlineData("QueensLocket", "Poison")]
    [InlineData("FrozenPuddle", "Freeze")]
    [InlineData("BrokenUmbrella", "Freeze")]
    public void A_piece_keeps_its_promise_without_help_from_others(string key, string status)
    {
        Wardrobe.Wear(key, GameValue.MaxUniqueEquipmentTier);
        var post = Posts.Add(new Vector3(0f, 0f, 20f));
        var attack = new SceneObject("Attack").Add(new Attack { SourceKey = "Default" });

        // Stops at the first hit that brings the status. With a chance of 5 in 100, say, all 300
        // hits would fail about twice in ten million runs.
        Assert.Contains(Enumerable.Range(0, 300), _ =>
        {
            attack.AttackHit(_hero, post, default);
            return post.HasStatus(status);
        });
    }

    [Theory]
    [InlineData(0)]
    [InlineData(GameValue.MaxUniqueEquipmentTier)]
    public void A_weapon_in_the_bag_promises_what_it_does_in_the_hand(int tier)
    {
        Wardrobe.Wear("LooseScrew", tier); // counts for all of them
        Assert.All(Rows.Where(row => row.GetEquipmentGroup() == EquipmentGroup.Weapon), row =>
        {
            var piece = Wardrobe.Give(row.Key, tier);
            // Read while the weapon is still in the bag, so the line has to foresee what the hero
            // adds to it.
            var promised = EquipmentTexts.GetPrimaryStatLine(piece, row);
            piece.SetToEquip(EquipmentPosition.MainHand, 0);
            var weapon = _hero.uniqueWeapon!;
            // The damage now comes from the live weapon and hero, independently of the text.
            var (min, max) = GameValue.GetMinMaxDamage(row, piece.Level, weapon.CombatUnit!, _hero);
            Assert.Contains($"{min} - {max}", Markup.Replace(promised, ""));
        });
    }

    [Theory]
    [InlineData("Beekeeper")]
    [InlineData("Lamplighter")]
    [InlineData("Postrider")]
    [InlineData("Tinpot")]
    [InlineData("Magpie")]
    [InlineData("Choir")]
    public void A_set_switches_on_and_off_by_count(string set)
    {
        var bare = Describe(_hero);
        var bonuses = EquipmentSetAffixTable.Select(set);
        // Pieces come off in the reverse order, so the count passes each threshold on the way up
        // and on the way down.
        var worn = new Stack<UniqueEquipmentSaveData>();
        foreach (var row in Rows.Where(row => row.SetKey == set))
        {
            worn.Push(Wardrobe.Wear(row.Key));
            AssertBonuses();
        }

        // The last bonus must need just as many pieces as the set has; with fewer pieces it could
        // not be reached.
        Assert.Equal(bonuses[^1].RequiredCount, worn.Count);
        while (worn.TryPop(out var piece))
        {
            TakeOff(piece);
            AssertBonuses();
        }

        Assert.Equal(bare, Describe(_hero));

        void AssertBonuses()
        {
            // A lookup gives an empty group for a type that is not due, so below the first
            // threshold no stat modifier is expected.
            var due = bonuses.Where(bonus => bonus.RequiredCount <= worn.Count).ToLookup(bonus => bonus.GetAffixType());
            Assert.Equal(due[QV.Affixes.AffixType.StatGrant].Select(bonus => bonus.Key), _hero.Equipped_StatModifiers.Select(stat => stat.DebugName));
            // Checks just that due abilities are there. One that lingers too long is caught by the
            // comparison with the bare hero at the end.
            Assert.All(due[QV.Affixes.AffixType.AbilityGrant], bonus => Assert.True(_hero.HasAbility(bonus.Value), bonus.Key));
            AssertForeseen();
        }
    }

    private static IEnumerable<EquipmentAffixData> LinesOf(UniqueEquipmentSaveData piece)
    {
        var row = piece.Row!;
        // Rarity 0 gives no ranks and leaves the implicit keys; rarity 3 adds the lists of ranks
        // 1, 2 and 3.
        var ranks = Enumerable.Range(1, piece.GetItemRarity()).SelectMany(row.GetAffixListByRank);
        var affixes = row.GetImplicitKeys().Concat(ranks).Select(key => AffixData.GetAffixDataWithFallback(key, log: true)!);
        return affixes.SelectMany(EquipmentAffixData.Project).Concat(EquipmentAffixTable.Select(row, piece.Tier));
    }

    /// <summary>By stat, the sum of all that its card promises.</summary>
    private static IEnumerable<KeyValuePair<string, float>> StatGainsOf(UniqueEquipmentSaveData piece)
    {
        // The lines cover the affixes alone; what a piece gives by its group is added below:
        // nothing for a weapon, MinValue as Attack for an amulet, 10 MaxHealth for the others.
        var gains = LinesOf(piece).Where(line => line.GetAffixType() == QV.Affixes.AffixType.StatGrant).Select(line => (line.ValueKey, AmountOf(line)));
        (string Tag, int Amount) plain = piece.Row!.GetEquipmentGroup() switch
        {
            EquipmentGroup.Weapon => ("Attack", 0),
            EquipmentGroup.Amulets => ("Attack", piece.Row.MinValue),
            _ => ("MaxHealth", 10),
        };
        // Several lines may raise one stat, so they are summed: an affix of 6 MaxHealth on a coat
        // makes 10 + 6 = 16.
        return gains.Prepend<(string Tag, int Amount)>(plain).AggregateBy(gain => gain.Tag, 0f, (sum, gain) => sum + gain.Amount);

        // A line with a fixed amount gives that; otherwise the amount is worked out from the
        // piece's own roll, or from an empty save if it has none.
        int AmountOf(EquipmentAffixData line) => line.TryGetStatGrant(out _, out var amount)
            ? amount
            : AffixData.GetAffixDataWithFallback(line.Key, log: true)!.GetRolledMinMaxValue(piece.GetAffixSave(line.Key) ?? new AffixSave());
    }

    private static Dictionary<string, float> StatsOf(GameActor actor) =>
        actor.CombatUnit!.GetAllStatsFields().ToDictionary(stat => stat.Tag, stat => stat.GetFinalValueFloat());

    /// <summary>
    /// Stats at 0 are left out, so one that has returned to 0 leaves no trace. Counting the
    /// Equipment objects, inactive ones too, finds pieces left behind in the scene.
    /// </summary>
    private static List<string> Describe(HeroPlayer hero) =>
    [
        .. StatsOf(hero).Where(stat => stat.Value != 0f).Select(stat => $"{stat.Key} {stat.Value}").Order(),
        .. GameDataManager.Instance.GetAllGameData<KivAbilityData>()!.Select(ability => ability.Key).Where(hero.HasAbility),
        .. GameDataManager.Instance.GetAllGameData<SkillData>()!.Select(skill => skill.Key).Where(key => hero.GetSkill(key) is not null),
        .. hero.ActiveBuffs.Select(buff => buff.RootBuffData!.Key),
        .. hero.View.Get<Model>().Worn,
        $"{Scene.FindAll<Equipment>(includeInactive: true).Count} pieces",
    ];

    private void TakeOff(UniqueEquipmentSaveData piece)
    {
        // Takes the piece off whoever wears it, then steps once so that scene and hero follow
        // before they are described.
        piece.SetToUnEquip(UniqueEquipmentSaveData.AnyHero, invoke: true);
        _game.Step();
    }

    /// <summary>Screens show the figures of heroes who stand nowhere, and what a next level will bring.</summary>
    private void AssertForeseen() =>
        Assert.Equal(StatsSnapshot.Of(_hero), StatsSnapshot.Of(_hero.CharacterData!, HeroSaveData.Find(0)!.GetWornUniques()));

    private void AssertGranted(EquipmentAffixData grant, Dictionary<string, float> statsBefore)
    {
        switch (grant.GetAffixType())
        {
            case QV.Affixes.AffixType.StatGrant:
                Assert.True(StatsOf(_hero)[grant.ValueKey] > statsBefore.GetValueOrDefault(grant.ValueKey), grant.Key);
                break;
            case QV.Affixes.AffixType.SkillGrant:
                Assert.IsAssignableFrom<SkillControllerBase>(_hero.GetSkill(grant.GetGrantKey()));
                break;
            default:
                // The grant key can hold several entries, and each may be either an ability or a
                // status.
                Assert.All(DelimitedStringParser.SplitEntries(grant.GetGrantKey()), key => Assert.True(_hero.HasAbility(key) || _hero.HasStatus(key), key));
                break;
        }
    }
}
