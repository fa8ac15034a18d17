namespace Velmoor.Game.DevTools.Buttons;

/// <summary>Marks a public method without arguments that test scenes offer as a button.</summary>
/// <param name="label">Left empty, the button shows the method's name.</param>
/// <param name="order">Lower ones come first.</param>
[AttributeUsage(AttributeTargets.Method)]
public class ButtonAttribute(string label = "", int order = 100) : Attribute
{
    public string Label => label;
    public int Order => order;

    public ButtonAttribute(int order) : this("", order) { }
}
