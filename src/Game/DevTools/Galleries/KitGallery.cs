/*
 * Builds one window that holds the interface's widgets side by side, filled with fixed sample
 * values. Chips, tabs and two rows of buttons come first and stay outside the scrolling list; list
 * rows, bars and settings go into it, so they may grow taller than the window. Nothing here reads
 * or changes a player's data.
 */
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Text;
using Velmoor.Engine.Ui;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.DevTools.Galleries;

/// <summary>Shows the parts of the interface, with texts as long and foreign as players may read: <c>kit</c>.</summary>
public static class KitGallery
{
    [Template("kit", Labels = "Scene")]
    private static void BuildParts(SceneObject root)
    {
        root.Add(new Canvas());
        var window = Kit.Window(root, "Ausrüstungsverbesserungen", isFull: true);
        // The tuple below creates the three chips from left to right and then gives them their
        // amounts, so the creation order is also the order in the row.
        var chips = window.Row();
        (chips.Chip("Gold", "Gold").Amount, chips.Chip("Gems", "Gems").Amount, chips.Chip("Stamina", "Stamina").Amount) = (12_450, 380, 25);
        // Long German, Arabic and Chinese labels stand next to a short one, which shows how tabs
        // share their width and whether the font has the glyphs.
        window.Tabs("Tabs", "All", "Fernkampfwaffen", "الأسلحة", "防具");

        var buttons = window.Row();
        buttons.Button("Spend", "Upgrade", Meaning.Spend, note: "1,250 <sprite name=\"Gold\">");
        buttons.Button("Go", "Equip", Meaning.Go);
        buttons.Button("Magic", "Verschmelzen", Meaning.Magic, icon: "Merge");
        var more = window.Row();
        more.Button("Danger", "Delete", Meaning.Danger);
        more.Button("Plain", "Benachrichtigungseinstellungen öffnen", Meaning.Plain);
        // Switched off after it is made, to show the look of a button that can't be pressed.
        more.Button("Unusable", "升級", Meaning.Spend).Interactable = false;

        var list = window.Scroll("List");
        list.ListRow("Wish", "Gift", "Grant a wish", "Takes gold for a wish, and gives back what it can")
            .Button("Make", "Make", Meaning.Spend).Sized(210f, 96f);
        // Arabic runs from right to left, so this row shows how title and text are aligned and
        // joined.
        list.ListRow("Arabic", "Mail", "مرحبا بك في المدينة", "لديك ثلاث رسائل جديدة من الأصدقاء");
        list.ListRow("Chinese", "Trophy", "排行榜獎勵", "完成今天的任務，領取豐厚的獎勵。").Icon("ArrowRight", 60f);
        list.ListRow("German", "Settings", "Geschwindigkeitsbegrenzung", "Höchstens so schnell wie ein ausgeschlafenes Pony")
            .Stepper("Stepper", 1, 99);
        var bars = list.Panel("Bars");
        Show(bars.Bar("Health"), 0.72f, "Health 6,430 / 8,930");
        Show(bars.Bar("Experience", Color.Hex(0x5FB3F2)), 0.31f, "Lv 24");
        // Mixes markup, an inline sprite and enough words to wrap, so that line height and breaks
        // can be judged together.
        bars.Text("Some <b>bold</b>, <i>slanted</i>, <color=#C93B35>red</color> and <size=70%>small</size> words with "
            + "<sprite name=\"Gems\"> 380 gems in them, which go on for more than one line.");
        Badge.Add(bars.Object);
        var settings = list.Panel("Settings");
        settings.Switch("Music", "Musik und Umgebungsgeräusche").IsOn = true;
        settings.Switch("Sound", "Sound");
        settings.Slider("Volume").Value = 0.7f;
        settings.Input("Name", placeholder: "Your name", maxLength: 32);

        // Sets fill and caption together; the fill is a share, so 0.72 stands for 6,430 of 8,930.
        static void Show(Bar bar, float value, string caption) => (bar.Value, bar.Caption.Text) = (value, caption);
    }
}
