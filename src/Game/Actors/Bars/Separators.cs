using Velmoor.Engine.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Actors.Bars;

/// <summary>Cuts a bar into equal segments.</summary>
internal static class Separators
{
    /// <param name="container">Covers the bar and holds nothing else. Its lines are used again.</param>
    public static void Show(SceneObject container, int count)
    {
        while (container.Children.Count < count)
            container.AddChild("Separator", new Image { Color = Palette.Dark, CatchesPointer = false });

        for (var i = 0; i < container.Children.Count; i++)
        {
            var (line, at) = (container.Children[i], (i + 1f) / (count + 1f));
            line.Active = i < count;
            if (line.Active)
                line.Get<Image>().Between(at, 0f, at, 1f, new Margins(-1.5f, 0f, -1.5f, 0f));
        }
    }
}
