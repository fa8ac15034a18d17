using Velmoor.Engine.Drawing.Cameras;
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Text;
using Velmoor.Engine.Ui;
using Velmoor.Game.Actors;
using Velmoor.Game.Items;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.DevTools.Galleries;

/// <summary>Shows the parts of the interface, with texts as long and foreign as players may read: <c>kit</c>, and as a full screen <c>kit:equipment</c>.</summary>
public static class KitGallery
{
    [Template("kit", Labels = "Scene")]
    private static void BuildParts(SceneObject root)
    {
        root.Add(new Canvas());
        var window = Kit.Window(root, "Ausrüstungsverbesserungen", isFull: true);
        var chips = window.Row();
        (chips.Chip("Gold", "Gold").Amount, chips.Chip("Gems", "Gems").Amount, chips.Chip("Stamina", "Stamina").Amount) = (12_450, 380, 25);
        window.Tabs("Tabs", "All", "Fernkampfwaffen", "الأسلحة", "防具");

        var buttons = window.Row();
        buttons.Button("Spend", "Upgrade", Meaning.Spend, note: "1,250 <sprite name=\"Gold\">");
        buttons.Button("Go", "Equip", Meaning.Go);
        buttons.Button("Magic", "Verschmelzen", Meaning.Magic, icon: "Merge");
        var more = window.Row();
        more.Button("Danger", "Delete", Meaning.Danger);
        more.Button("Plain", "Benachrichtigungseinstellungen öffnen", Meaning.Plain);
        more.Button("Unusable", "升級", Meaning.Spend).Interactable = false;

        var list = window.Scroll("List");
        list.ListRow("Wish", "Gift", "Grant a wish", "Takes gold for a wish, and gives back what it can").Button("Make", "Make", Meaning.Spend).Sized(210f, 96f);
        list.ListRow("Arabic", "Mail", "مرحبا بك في المدينة", "لديك ثلاث رسائل جديدة من الأصدقاء").Countdown().Until = Time.UtcNow.AddHours(30);
        list.ListRow("Chinese", "Trophy", "排行榜獎勵", "完成今天的任務，領取豐厚的獎勵。").Icon("ArrowRight", 60f);
        list.ListRow("German", "Settings", "Geschwindigkeitsbegrenzung", "Höchstens so schnell wie ein ausgeschlafenes Pony").Stepper("Stepper", 1, 99);
        var bars = list.Panel("Bars");
        Show(bars.Bar("Health"), 0.72f, "Health 6,430 / 8,930");
        Show(bars.Bar("Experience", Color.Hex(0x5FB3F2)), 0.31f, "Lv 24");
        bars.Text("Some <b>bold</b>, <i>slanted</i>, <color=#C93B35>red</color> and <size=70%>small</size> words with <sprite name=\"Gems\"> 380 gems in them, which go on for more than one line.");
        Badge.Add(bars.Object);
        var settings = list.Panel("Settings");
        settings.Switch("Music", "Musik und Umgebungsgeräusche").IsOn = true;
        settings.Switch("Sound", "Sound");
        settings.Slider("Volume").Value = 0.7f;
        settings.Input("Name", placeholder: "Your name", maxLength: 32);

        static void Show(Bar bar, float value, string caption) => (bar.Value, bar.Caption.Text) = (value, caption);
    }

    /// <summary>A popup over the world, with a short message for who can't pay.</summary>
    [Template("kit:question", Labels = "Scene")]
    private static void BuildQuestion(SceneObject root)
    {
        AddWorld(root);
        root.Add<Asker>();
    }

    [Template("WishView")]
    private static void BuildWish(SceneObject root)
    {
        var window = Kit.Window(root, "Wishes");
        window.Text("The well grants one wish a day. It takes gold, and it never gives any back.", style: Letters.Centered);
        window.Stepper("Count", 1, 9);
        var buttons = window.Row();
        var popup = window.AsPopup(new PopUpView());
        buttons.Button("Later", "Later", Meaning.Plain).OnClick.Wire(popup.CloseView);
        buttons.Button("Wish", "Make a wish", Meaning.Spend, note: "250 <sprite name=\"Gold\">").OnClick.Add(Refuse);

        static void Refuse() => HintViewManager.PlayNotEnoughCurrency(CurrencyType.Gold);
    }

    /// <summary>A whole screen: what somebody wears, and what is in the bag.</summary>
    [Template("kit:equipment", Labels = "Scene")]
    private static void BuildEquipment(SceneObject root)
    {
        AddWorld(root);
        var hero = root.AddChild("Hero");
        People.AddBody(hero, "Aldren");
        hero.Transform.LocalAngles = new Vector3(0f, 200f, 0f);
        var portrait = new CameraPicture(1080, 600);
        var camera = root.AddChild("Camera", new Camera { Picture = portrait, FieldOfView = 20f }).Transform;
        (camera.LocalPosition, camera.LocalAngles) = (new Vector3(0f, 3.4f, -5f), new Vector3(28f, 0f, 0f));

        var window = Kit.Window(root.AddChild("Screen", new Canvas()).Object, "Equipment", isFull: true);
        var worn = window.Row("Worn", spacing: 30f);
        AddSlots(worn, ("PostCap", 2), ("BeeCoat", 3), ("OvenMitts", 1), ("PostBoots", 2), ("WoodenSword", 4));
        var frame = worn.Panel("Portrait", Palette.Frame);
        frame.Box.FlexibleWidth = 1f;
        frame.Object.AddChild("Window", new Mask { Shape = new PanelSprite(30f) }).Filling(15f)
            .Object.AddChild("Picture", new Image { Sprite = new CameraSprite(portrait), CoversBox = true });
        var health = frame.Bar("Health").Sized(420f, 60f).At(Spot.Top, 0f, -36f);
        (health.Value, health.Caption.Text) = (0.8f, "Aldren");
        frame.Object.AddChild("Power", new Panel { Look = Palette.Chip }).Sized(460f, 69f).At(Spot.Bottom, 0f, 36f);
        Kit.Label(frame.Object.FindChild("Power")!, "Text", "Power 4,280", Letters.Caption with { Size = 38f }, Palette.Gold, outline: 3f);
        AddSlots(worn, ("QueensLocket", 3), ("RivetRing", 0), ("WickRing", 5), ("Pocket", 2), (null, 0));

        var stats = window.Row("Stats", spacing: 12f);
        foreach (var (name, value) in new[] { ("Attack", "1,204"), ("Health", "8,930"), ("Armor", "312"), ("Crit", "12.5%") })
        {
            var stat = stats.Panel(name, padding: 12f);
            stat.Box.FlexibleWidth = 1f;
            stat.Text(name, style: Letters.Small with { Align = TextAlign.Center }, color: Palette.FadedInk);
            stat.Text(value, "Value", Letters.Heading with { Align = TextAlign.Center });
        }

        var tabs = window.Tabs("Kinds", "All", "Weapons", "Armor", "Jewels");
        var bag = window.Cards("Bag");
        string[] things =
        [
            "Hummingbow", "CandleStaff", "Weathercock", "SootHat", "FeatherCoat", "DancingShoes", "BoxingMitts", "Doughnut", "SongBook", "DoorKnocker",
            "FiddleBow", "BrokenUmbrella", "BreadKnife", "BorrowedOwl", "GrannysQuilt", "WetSocks", "KnittedMittens", "OnionRing", "Wishbone", "SoupLadle",
        ];
        tabs.OnChosen.Add(_ => FillBag());
        bag.OnTapped.Add(place => bag.Chosen = place);

        var buttons = window.Row("Buttons", spacing: 24f);
        buttons.Button("Merge", "Merge", Meaning.Magic);
        buttons.Button("LevelUp", "Level up", Meaning.Spend, note: "1,250 <sprite name=\"Gold\">");
        buttons.Button("Equip", "Equip", Meaning.Go);

        void FillBag() => bag.Fill(32 >> tabs.Chosen, (card, i) =>
            card.Show(things[i % things.Length], rarity: 5 - i * 6 / 32, foot: $"Lv {40 - i}", stars: Math.Max(0, 3 - i / 4), isNew: i is 1 or 5));
    }

    /// <summary>What is seen behind a screen.</summary>
    internal static void AddWorld(SceneObject root)
    {
        Template.Named("Meadow").Instantiate(root);
        root.AddChild("View", new Camera()).Transform.Place(new Vector3(2f, 9f, -7f), Angle.Rotation(new Vector3(50f, 0f, 0f)));
    }

    private static void AddSlots(Pane row, params ReadOnlySpan<(string? Icon, int Rarity)> slots)
    {
        var column = row.Column("Slots", spacing: 15f);
        foreach (var (icon, rarity) in slots)
        {
            var card = Card.Add(column.Object, icon ?? "Empty").Sized(105f, 105f);
            if (icon is null)
                card.ShowEmpty();
            else
                card.Show(icon, rarity);
        }
    }

    private sealed class Asker : Component
    {
        protected override void OnStarted()
        {
            Template.Named("GameUi").Instantiate();
            UIController.PopupUI(Template.Named("WishView"), UILayers.Details);
            HintViewManager.PlayNotEnoughCurrency(CurrencyType.Gold);
        }
    }
}
