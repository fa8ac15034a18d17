using Velmoor.Game.DevTools;
using Velmoor.Game.Gear;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Grants;
using Velmoor.Game.Save;
using Velmoor.Game.Tests.Missions;

namespace Velmoor.Game.Tests.Gear;

public sealed class EquipmentRecordTests : IDisposable
{
    private readonly GameHost _game = new();

    public EquipmentRecordTests() => Arena.Open();

    public void Dispose() => _game.Dispose();

    [Fact]
    public void A_third_ring_takes_the_place_of_the_first()
    {
        var (first, second) = (Wardrobe.Wear("OnionRing"), Wardrobe.Wear("Doughnut"));
        var events = 0;
        UniqueEquipmentSaveData.OnEquipPositionChanged += () => events++;

        var third = Wardrobe.Wear("OtherRing");

        Assert.Equal([EquipmentPosition.Bag, EquipmentPosition.Ring2, EquipmentPosition.Ring1], new[] { first, second, third }.Select(ring => ring.EquipmentPosition));
        Assert.DoesNotContain(first, HeroSaveData.Find(0)!.GetEquippedUniques());
        Assert.Equal(2, events); // one for each that has moved
    }

    [Fact]
    public void No_piece_is_worn_by_two_heroes()
    {
        var hat = Wardrobe.Wear("PartyHat", heroID: 0);
        var (aldren, ysolde) = (HeroSaveData.Find(0)!, HeroSaveData.UnlockHero(1));
        var preset = aldren.SaveCurrentEquipmentAsPreset("Party");

        hat.SetToEquip(EquipmentPosition.Head, ysolde.ID);
        Assert.DoesNotContain(hat, aldren.GetEquippedUniques());

        Assert.True(aldren.ApplyEquipmentPreset(preset.Id, out var message));
        Assert.Equal("Preset equipped with 2 item(s).", message);
        Assert.DoesNotContain(hat, ysolde.GetEquippedUniques());
        Assert.Contains(hat, aldren.GetEquippedUniques());
    }

    [Fact]
    public void A_preset_whose_piece_is_gone_puts_on_the_rest_and_leaves_on_what_is_worn_in_its_place()
    {
        var hat = Wardrobe.Wear("PartyHat");
        var hero = HeroSaveData.Find(0)!;
        var preset = hero.SaveCurrentEquipmentAsPreset(" preset 1 ");
        Assert.Same(preset, hero.SaveCurrentEquipmentAsPreset("PRESET 1"));
        Assert.Equal("Preset 2", hero.ResolvePresetName(" "));
        hat.Salvage();
        var socks = Wardrobe.Wear("WetSocks");
        Wardrobe.Wear("Bucket");

        Assert.False(hero.ApplyEquipmentPreset(preset.Id, out var message));

        Assert.Equal("Preset equipped. 1 item(s) are no longer available.", message);
        Assert.Equal(EquipmentPosition.Bag, socks.EquipmentPosition);
        Assert.Equal(["WoodenSword", "Bucket"], hero.GetEquippedUniques().Select(piece => piece.Row!.Key));
    }

    [Fact]
    public void Who_loses_his_weapon_to_an_outfit_takes_the_best_that_is_free()
    {
        var sword = Wardrobe.Wear("WoodenSword", tier: 3);
        var aldren = HeroSaveData.Find(0)!;
        var outfit = aldren.SaveCurrentEquipmentAsPreset("Sunday");
        sword.SetToEquip(EquipmentPosition.MainHand, HeroSaveData.UnlockHero(2).ID);
        Wardrobe.Wear("HazelStaff", tier: 6, heroID: 3).SetLevel(40, invoke: true); // held by another
        Wardrobe.Give("DuskBow", tier: 6).SetLevel(40, invoke: true); // not for him
        Wardrobe.Give("HotPoker", tier: 8); // rarer, but without levels
        Wardrobe.Give("HazelStaff", tier: 4).SetLevel(14, invoke: true); // hits harder, but not as often; it wins only without upgrades
        Deeds.Upgrade("Attack", 20);
        var knife = Wardrobe.Give("BreadKnife", tier: 4);
        knife.SetLevel(9, invoke: true);

        aldren.ApplyEquipmentPreset(outfit, out _);

        Assert.Equal((sword, knife), (aldren.FindWeapon(), HeroSaveData.Find(2)!.FindWeapon()));
    }

    [Theory]
    [InlineData("", 0, "WoodenSword", 3)]
    [InlineData("BreadKnife", 0, "BreadKnife", 3)] // he only tries it on
    [InlineData("BreadKnife", 10, "BreadKnife", 10)] // rarer, but with fewer levels
    public void Who_has_laid_down_his_best_weapon_gets_rewards_and_heroes_as_before(string held, int heldTier, string copied, int broughtTier)
    {
        var sword = Wardrobe.Wear("WoodenSword", tier: 3);
        sword.SetLevel(26, invoke: true);
        sword.SetToUnEquip(UniqueEquipmentSaveData.AnyHero, invoke: true);
        if (held.Length > 0)
            Wardrobe.Wear(held, heldTier).SetLevel(9, invoke: true);

        var brought = HeroSaveData.UnlockHero(1).FindWeapon()!;

        Assert.Equal((broughtTier, 26), (brought.Tier, brought.Level));
        Assert.Equal(copied, RewardRows.Equipment(new GetItem { itemKey = RewardRows.WeaponInHand })?.Key);
    }

    [Theory]
    [InlineData(false, 0)]
    [InlineData(true, 1)]
    public void Salvage_takes_a_piece_off_the_hero_in_play_unless_it_is_a_favourite(bool isFavourite, int hatsLeft)
    {
        var hero = Arena.AddHero(isUnlocked: true);
        var bareHealth = hero.GetMaxHealth();
        var hat = Wardrobe.Wear("PartyHat");
        hat.SetFavourited(isFavourite);

        hat.Salvage();

        Assert.Equal(hatsLeft, SaveHandler.GetAll<UniqueEquipmentSaveData>().Count(piece => piece == hat));
        Assert.Equal(isFavourite, hero.GetMaxHealth() > bareHealth);
    }

    [Fact]
    public void A_piece_that_nobody_lists_goes_back_to_the_bag()
    {
        var (hat, socks) = (Wardrobe.Wear("PartyHat"), Wardrobe.Wear("WetSocks"));
        HeroSaveData.Find(0)!.Edit(hero => hero.EquippedUniqueKeys.Remove(hat.KEY));

        UniqueEquipmentSaveData.ReturnStrayPiecesToBag();

        Assert.Equal((EquipmentPosition.Bag, EquipmentPosition.Feet), (hat.EquipmentPosition, socks.EquipmentPosition));
    }

    [Theory]
    [InlineData(11, "ExpGain_0", AffixSaveType.Implicit, "")]
    [InlineData(11, "Attack_0", AffixSaveType.Implicit, "Implicit Affix Data Mismatch.")]
    [InlineData(11, "Gone", AffixSaveType.Explicit, "Affix 'Gone' no longer exists.")]
    [InlineData(9999, "ExpGain_0", AffixSaveType.Implicit, "( 9999 )Unique Equipment Data Not Longer Exists.")]
    public void A_piece_that_the_tables_have_left_behind_says_why(int id, string affix, AffixSaveType kind, string reason)
    {
        var piece = new UniqueEquipmentSaveData { ID = id, SavedAffixes = [UniqueEquipmentSaveData.GetNewAffixSave(affix, kind)] };
        Assert.Equal((reason.Length > 0, reason), piece.EquipmentBalancedUpdated());
    }
}
