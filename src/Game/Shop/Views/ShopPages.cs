/*
 * Builds the shop's pages into the window it is given. Each public Add method makes one page,
 * fills its list from top to bottom in the order of the calls, and returns the page's object.
 * AddPage joins the stall-like header to the ShopHeaderScrollRect that rolls it up. ScrollTargets
 * and TutorialChests fill up along the way, so they are complete only after AddChests and AddPurse
 * have run, and a second run would add their entries again.
 */
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Ui;
using Velmoor.Game.Missions.Tutorial;
using Velmoor.Game.Shop.Chests;
using Velmoor.Game.Shop.Sections;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Motion;
using Velmoor.Game.Ui.Widgets;
using static Velmoor.Game.Shop.Views.ShopView;

namespace Velmoor.Game.Shop.Views;

/// <summary>What stands on the shop's three pages.</summary>
internal sealed class ShopPages(Pane window)
{
    private const float HeaderHeight = 264f;
    /// <summary>
    /// Also the collapsed height that AddPage gives the list, so the awning is just what stays in
    /// view.
    /// </summary>
    private const float AwningHeight = 72f;

    public const string PresentTimer = "ShopFreeShards";

    public List<ScrollTarget> ScrollTargets { get; } = [];
    /// <summary>
    /// ShopLesson takes the first entry whose kind belongs to the current mission, so one for each
    /// kind is enough.
    /// </summary>
    public List<TutorialChestReplacement> TutorialChests { get; } = [];

    public SceneObject AddSpecials()
    {
        var (page, list) = AddPage(ShopPageId.SpecialBundle, "WelcomeBasket", 0xE0604E);
        var regulars = list.Section("Regulars", "Shop/Regulars");
        AddPresent(regulars);
        WeeklyBundle.Add(regulars, "WeeklyHamper");

        // Gets the list itself and not a section's body, so no ShopMenuController made here
        // decides whether it shows.
        ChapterBundleController.Add(list);

        var friends = list.Section("SpecialBundle", "Shop/Company");
        SpecialBundleController.Add(friends, "Hero_Ysolde", "Hero_Oru", "GoldenTicket");

        var rounds = list.Section("Rounds", "Shop/Rounds");
        OfferCard.AddWide(rounds, "KeyRound", rarity: 3);
        OfferCard.AddWide(rounds, "LanternRound", rarity: 2);
        return page;
    }

    public SceneObject AddChests()
    {
        var (page, list) = AddPage(ShopPageId.Chest, "LuckyChestOpen", 0x4596E6);
        // The target is the section's body, which holds the ribbon too, so a jump brings the
        // heading into view with the cards.
        var chests = AddTarget(list.Section("Chests", "Shop/EquipmentChests"), ChestsTarget, ShopPageId.Chest).Grid("Cards", columns: 2);
        TutorialChests.Add(ChestCard.CommonChest.AddWithLesson(chests, TutorialChestKind.Equipment));
        ChestCard.EpicChest.Add(chests);

        // Kept apart from its grid, because the preview row below goes under the cards and not
        // into a cell.
        var skills = AddTarget(list.Section("Skills", "Shop/SkillBooks"), SkillsTarget, ShopPageId.Chest);
        var books = skills.Grid("Cards", columns: 2);
        TutorialChests.Add(ChestCard.CommonSkillBook.AddWithLesson(books, TutorialChestKind.Skill));
        ChestCard.MagicSkillBook.Add(books);
        ShopSkillPreview.AddRow(skills, "LastPage", "BladeTempest", "IceBreaker", "DeadeyeShot", "Aftershock");

        var keys = list.Section("Keys", "Shop/Keys").Grid("Cards", columns: 2);
        OfferCard.AddTile(keys, "SilverKeys", rarity: 2);
        OfferCard.AddTile(keys, "PurpleKeys", rarity: 3);
        OfferCard.AddTile(keys, "SilverBookmarks", rarity: 1);
        OfferCard.AddTile(keys, "PurpleBookmarks", rarity: 3);

        // The cards are built and the target is registered in any case; the section's
        // ShopMenuController hides the body until the player has entered the area.
        var backRoom = AddTarget(list.Section("BackRoom", "Shop/BackRoom", requiredArea: "Capstead"), BackRoomTarget, ShopPageId.Chest)
            .Grid("Cards", columns: 2);
        BackRoomKey.Silver.Add(backRoom);
        BackRoomKey.Purple.Add(backRoom);
        return page;
    }

    public SceneObject AddPurse()
    {
        var (page, list) = AddPage(ShopPageId.Currency, "GoldPot", 0x4FA93A);
        DailyAdsGemBundleController.Add(AddTarget(list.Section("Gems", "Shop/DailyGems"), GemsTarget, ShopPageId.Currency));

        var gold = AddTarget(list.Section("Gold", "Shop/Gold"), GoldTarget, ShopPageId.Currency).Grid("Cards", columns: 3);
        OfferCard.AddTile(gold, "GoldPurse", rarity: 1);
        OfferCard.AddTile(gold, "GoldPot", rarity: 2);
        OfferCard.AddTile(gold, "GoldCart", rarity: 3);

        var supplies = list.Section("Supplies", "Shop/Supplies").Grid("Cards", columns: 2);
        OfferCard.AddTile(supplies, "Tea", rarity: 1);
        OfferCard.AddTile(supplies, "DungeonKeys", rarity: 3);
        OfferCard.AddTile(supplies, "ScrollCrate", rarity: 2);
        OfferCard.AddTile(supplies, "WhatsitBox", rarity: 4);
        return page;
    }

    private static void AddPresent(Pane section)
    {
        var lines = OfferCard.AddFrame(section, "DailyPresent", icon: "WarmSoup", rarity: 1).Lines;
        lines.Heading("Shop/Present", "ShopItem_Title");
        var foot = lines.Row("Foot");
        var reward = RewardStrip.Add(foot, "DailyPresent");
        // Needs no show, which gives the button its gift icon, yet the payout hangs on
        // OnVideoCompleted like that of a show. The strip has to exist before its method can be
        // wired.
        OfferCard.AddButtonPlace(foot).FreeButton(PresentTimer, needsShow: false).OnVideoCompleted.Wire(reward.GetItemsWithRewardBurst);
    }

    /// <summary>A market stall. Rolled up, only its awning is left.</summary>
    private static Box AddHeader(Pane page, ShopPageId id, string icon, Color color)
    {
        var header = page.Object.AddChild("Header", new Panel { Look = Palette.Chip with { Radius = 30f } })
            .Sized(height: HeaderHeight).Flexible(width: 1f);
        // Cuts off what sticks out when the header shrinks. The awning is added to the header
        // itself, later and outside this mask, so it stays whole and lies on top.
        var inside = header.Object.AddChild("Inside", new Mask()).Filling(6f).Object;
        // Hangs from the upper edge with fixed distances, so it keeps its size while the header
        // shrinks. It reaches from 60 to 252 below the mask's top, which is 192 high and just
        // holds the picture of 190. At the collapsed height of 72 the mask is 60 high, and nothing
        // of the stall is left.
        var stall = inside.AddChild("Stall", new RowLayout { Spacing = 24f, Padding = new Margins(36f, 0f), Alignment = Spot.Left })
            .Between(0f, 1f, 1f, 1f, new Margins(0f, AwningHeight - 12f, 0f, 12f - HeaderHeight)).Object;
        var picture = stall.AddChild("Picture", new Box()).Sized(200f, 190f).Object;
        // Larger than the picture's box, so the rays spill over it by 90 at each side until the
        // mask ends them.
        picture.AddChild("Rays", new Image { Sprite = "Sunburst", Color = Palette.Gold.WithAlpha(0.3f) }).Sized(380f, 380f).At(Spot.Center)
            .Object.Add(new UIRotator { RotationSpeed = -12f });
        Kit.Icon(picture, "Icon", icon, 168f);
        Kit.Label(stall, "Greeting", $"Shop/Greeting_{id}", Letters.Text with { Size = 36f }, Palette.Cream).Flexible(width: 1f);

        // Odd, so the first and the last stripe both have the page's colour.
        const int stripes = 11;
        for (var i = 0; i < stripes; i++)
        {
            var cloth = i % 2 == 0 ? color : Palette.Cream;
            var shade = Shade.Down(cloth, Color.Lerp(cloth, Palette.Dark, 0.12f));
            var look = new PanelLook(shade, Palette.Dark) { Radius = 30f, EdgeWidth = 3f, HasShine = false };
            // Each stripe is an eleventh of the width and 1.5 wider on both sides. Neighbours thus
            // overlap by 3, the width of an edge, and their edges fall together as one line.
            header.Object.AddChild("Awning", new Panel { Look = look, CatchesPointer = false })
                .Between((float)i / stripes, 1f, (i + 1f) / stripes, 1f, new Margins(-1.5f, 0f, -1.5f, -AwningHeight));
        }

        return header.Box;
    }

    private (SceneObject Page, Pane List) AddPage(ShopPageId id, string icon, uint awningColor)
    {
        var page = window.Column(id.ToString()).Fill();
        // AddHeader runs before the list is made, which puts the header above it in the column and
        // gives it its full height before the scroll view reads that.
        var view = new ShopHeaderScrollRect { Decoration = AddHeader(page, id, icon, Color.Hex(awningColor)), CollapsedHeight = AwningHeight };
        var list = new ScrollPane(page.Object, "List", view);
        list.Object.Get<ColumnLayout>().Spacing = 30f;
        return (page.Object, list);
    }

    /// <summary>
    /// Hands the section back unchanged, so the call can be wrapped around it. ShopLesson jumps to
    /// ChestsTarget and SkillsTarget by these ids.
    /// </summary>
    private Pane AddTarget(Pane section, string id, ShopPageId page)
    {
        ScrollTargets.Add(new ScrollTarget(id, page, section.Box));
        return section;
    }
}
