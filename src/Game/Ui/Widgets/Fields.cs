using Velmoor.Engine.Ui;

namespace Velmoor.Game.Ui.Widgets;

/// <summary>Dresses the engine's sliders and inputs.</summary>
internal static class Fields
{
    public static Slider AddSlider(SceneObject parent, string name, string text)
    {
        const float handle = 78f;
        if (text.Length > 0)
        {
            var row = new Pane(parent).Row(name + "Row");
            row.Text(text).Flexible(width: 1f);
            parent = row.Object;
        }

        var slider = parent.AddChild(name, new Image { Color = Color.Clear }).Sized(height: handle).Flexible(width: 2f).Object;
        var track = slider.AddChild("Track", new Panel { Look = Palette.Track, CatchesPointer = false })
            .Between(0f, 0.5f, 1f, 0.5f, new Margins(0f, -18f));
        var filling = track.Object.AddChild("Filling", new Panel { Look = Palette.TrackOn, CatchesPointer = false });
        var way = slider.AddChild("Way", new Box()).Filling(new Margins(handle / 2f, 0f));
        var knob = way.Object.AddChild("Handle", new Panel { Look = Palette.Knob, CatchesPointer = false }).Sized(handle, handle).At(Spot.Center);
        return slider.Add(new Slider { Filling = filling.Box, Handle = knob.Box, Way = way });
    }

    public static TextInput AddInput(SceneObject parent, string name, string placeholder, int maxLength)
    {
        var field = parent.AddChild(name, new Panel { Look = Palette.Panel }).Sized(height: 90f).Object;
        var window = field.AddChild("Window", new Mask()).Filling(new Margins(24f, 9f)).Object;
        var hint = Kit.Label(window, "Placeholder", placeholder, Letters.Text, Palette.FadedInk);
        var text = Kit.Label(window, "Text", "", Letters.Text with { MinSize = 0f });
        return field.Add(new TextInput { Label = text, Placeholder = hint, MaxLength = maxLength });
    }
}
