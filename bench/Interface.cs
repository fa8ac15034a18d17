using Velmoor.Engine.Drawing.Cameras;
using Velmoor.Engine.Hosting;
using Velmoor.Engine.Input;
using Velmoor.Engine.Scenes;
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Text;
using Velmoor.Engine.Ui;
using Velmoor.Engine.Windows;
using Velmoor.Game.Gear.Inventory;

namespace Velmoor.Bench;

public static class Interface
{
    [Measurement("ui")]
    private static void Run()
    {
        OpenScreen();
        foreach (var count in new[] { 200, 2_000 })
            PlaceOneByOne(count);
        foreach (var count in new[] { 200, 2_000, 20_000 })
            Scroll(count);
    }

    /// <summary>Needs a screen: run it under xvfb-run on a machine without.</summary>
    [Measurement("ui-drawing", NeedsScreen = true)]
    private static void Draw()
    {
        using var window = new GameWindow("Measurement", (108, 192));
        using var game = new GameHost(new GameOptions { Begin = window.Equip });
        Scene.Load("screen:equipment");
        game.RunUntil(() => Scene.FindAll<InventoryController_Unique>().Count > 0);
        foreach (var camera in Scene.FindAll<Camera>())
            camera.Enabled = false;
        game.Run(1f);
        var level = Scene.FindAll<Label>().Find(label => label.Text == "Merge")!;
        Console.WriteLine($"  {Scene.FindAll<Graphic>().Count} pictures and texts");
        Meter.Print("a full screen that stays as it is", () => game.Step());
        Meter.Print("a full screen of which something changes", () =>
        {
            level.Outline = 3.4f - level.Outline;
            game.Step();
        });
        var (bag, phase) = (game.Get<InventoryController_Unique>().Bag.Get<ScrollView>(), 0f);
        Meter.Print("a full screen whose bag scrolls to and fro", () =>
        {
            bag.VerticalPosition = MathF.Abs(MathF.Sin(phase += 0.12f));
            game.Step();
        });
        var portrait = NewScreen().AddChild("Portrait", new Image { Sprite = Icons.Find("Portraits/Hetty") });
        var side = 300f;
        Meter.Print("a full screen and a portrait that nobody has seen at this size", () =>
        {
            portrait.Sized(side, side);
            side += 10f;
            game.Step();
        }, rounds: 50);

        foreach (var root in Scene.Roots.ToArray())
            root.DestroyNow();
        var canvas = NewScreen();
        var bars = Enumerable.Range(0, 150).Select(i => AddBar(canvas, i)).ToList();
        var way = 3f;
        Meter.Print("150 bars with names that follow their characters", () =>
        {
            way = -way;
            foreach (var bar in bars)
                bar.Transform.Position += new Vector3(way, way, 0f);
            game.Step();
        });
    }

    private static SceneObject AddBar(SceneObject canvas, int i)
    {
        var bar = canvas.AddChild("Bar", new Image { Sprite = new PanelSprite(8f), Color = Color.Black, CatchesPointer = false })
            .Sized(90f, 16f).At(Spot.BottomLeft, 20f + i % 10 * 100f, 60f + i / 10 * 110f).Object;
        bar.AddChild("Filling", new Image { Sprite = new PanelSprite(6f), CatchesPointer = false }).Between(0f, 0f, 0.7f, 1f, 2f);
        bar.AddChild("Name", new Label { Text = $"Lv {i}", Outline = 2f, Style = new TextStyle { Size = 22f } }).Sized(90f, 30f).At(Spot.Top, 0f, 30f);
        return bar;
    }

    /// <summary>100 rows of 5 things each.</summary>
    private static void OpenScreen()
    {
        using var game = new GameHost();
        var list = NewScreen().AddChild("List", new ColumnLayout { Spacing = 4f }).Sized(width: 900f).At(Spot.Top);
        for (var i = 0; i < 100; i++)
        {
            var row = list.Object.AddChild("Row", new RowLayout { Spacing = 8f }).Object;
            row.Add(new Button());
            row.AddChild("Icon", new Image()).Sized(40f, 40f);
            row.AddChild("Name", new Label { Text = $"Somebody {i}" }).Flexible(width: 1f);
            row.AddChild("Level", new Label { Text = $"Lv {i}" });
            row.AddChild("Arrow", new Image()).Sized(40f, 40f);
        }

        var last = list.Object.Children[^1].Children[^1].Transform;
        Controls.Move(new Vector2(540f, 960f));
        Meter.Print("a frame over an open screen of 500 elements", () => game.Step());
        var width = 900f;
        Meter.Print("all 500 elements get other places and sizes", () =>
        {
            list.Box.Resize(width: width = width == 900f ? 901f : 900f);
            foreach (var row in list.Object.Children)
            {
                foreach (var part in row.Children)
                    _ = part.Transform.Position;
            }
        });
        Meter.Print("one text of 500 elements changes, the last place is read", () =>
        {
            list.Object.Children[50].Children[1].Get<Label>().Text = width++ % 2f == 0f ? "Aldren" : "Wyla";
            _ = last.Position;
        });
    }

    private static void PlaceOneByOne(int count)
    {
        using var game = new GameHost();
        var grid = NewScreen().AddChild("Cards", new GridLayout { Columns = 5 }).Sized(width: 900f).At(Spot.Top).Object;
        var column = NewScreen().AddChild("Rows", new ColumnLayout()).Sized(width: 900f).At(Spot.Top).Object;
        Meter.Print($"{count:N0} cards placed one by one in a grid, each read back", () => Place(grid, count), rounds: 20);
        Meter.Print($"{count:N0} rows placed one by one in a column, each read back", () => Place(column, count), rounds: 20);

        static void Place(SceneObject group, int count)
        {
            for (var i = 0; i < count; i++)
                _ = group.AddChild("Card", new Image()).Sized(100f, 100f).Transform.Position;
            group.DestroyChildren();
            GameHost.Current.Step();
        }
    }

    private static void Scroll(int count)
    {
        using var game = new GameHost();
        var view = NewScreen().AddChild("List", new Image()).Sized(1000f, 1500f).Object;
        var content = view.AddChild("Content", new Box()).Sized(width: 1000f).At(Spot.Top).Object;
        var scroll = view.Add(new ScrollView { Content = content.Get<Box>() });
        var grid = content.Add(new VirtualGrid { Grid = content.Add(new GridLayout { CellSize = new Vector2(190f), Columns = 5 }) });
        grid.Fill(count, () => content.AddChild("Card", new Label()), (card, index) => card.Text = "Card");
        var speed = 0f;
        Meter.Print($"a frame in which a grid of {count:N0} cards scrolls by half a row", () =>
        {
            speed = scroll.VerticalPosition < 0.1f ? -6000f : scroll.VerticalPosition > 0.9f ? 6000f : speed;
            scroll.Velocity = new Vector2(0f, speed);
            game.Step();
        });
    }

    private static SceneObject NewScreen() => new SceneObject("Screen").Add(new Canvas()).Object;
}
