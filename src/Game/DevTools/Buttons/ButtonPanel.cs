using Velmoor.Engine.Ui;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.DevTools.Buttons;

/// <summary>A plain panel in a corner of a test scene, with a button for each method of some things that is marked as one.</summary>
public static class ButtonPanel
{
    public static void Show(params SceneObject[] things)
    {
        var corners = new SceneObject("ButtonPanel").Add(new Canvas { Order = 20, IsWide = true }).Object;
        var panel = Kit.In(corners).Panel("Buttons");
        panel.Box.Sized(480f).At(Spot.TopLeft, 24f, -24f);
        var buttons =
            from component in things.SelectMany(thing => thing.FindAllInChildren<Component>())
            from method in AttributeReader.ReadMethods<ButtonAttribute>(component.GetType())
            let marker = AttributeReader.GetMethodAttribute<ButtonAttribute>(method) ?? new ButtonAttribute()
            orderby marker.Order
            select (component, method, Text: marker.Label.Length > 0 ? marker.Label : method.Name);
        foreach (var (component, method, text) in buttons)
        {
            panel.Button(method.Name, text, Meaning.Plain).OnClick.Add(() =>
            {
                if (component.Exists())
                    method.Invoke(component, null);
            });
        }
    }
}
