using Velmoor.Engine.Input;
using Velmoor.Engine.Sound;
using Velmoor.Engine.Ui;

namespace Velmoor.Game.Ui.Widgets;

/// <summary>Chooses one of a few pages or filters.</summary>
public sealed class TabBar : Component
{
    private readonly List<Tab> _tabs = [];

    public EventList<int> OnChosen { get; } = new();

    public int Chosen { get; private set; } = -1;

    public void Choose(int index)
    {
        if (index == Chosen)
            return;
        Chosen = index;
        for (var i = 0; i < _tabs.Count; i++)
            _tabs[i].Show(i == index);
        OnChosen.Invoke(index);
    }

    protected override void OnCreated()
    {
        _tabs.AddRange(Object.FindAllInChildren<Tab>(includeInactive: true));
        Choose(0);
    }

    internal static TabBar Add(SceneObject parent, string name, ReadOnlySpan<string> texts)
    {
        var row = parent.AddChild(name, new RowLayout { Spacing = 12f }).Object;
        foreach (var text in texts)
        {
            var panel = row.AddChild(text[(text.LastIndexOf('/') + 1)..], new Panel { Look = Palette.Tab }).Sized(height: 78f).Flexible(width: 1f);
            panel.Object.Add(new RowLayout { Padding = new Margins(18f, 4f), ExpandsWidth = true });
            var caption = Kit.Label(panel.Object, "Caption", text, Letters.Caption with { Size = 36f });
            panel.Object.Add(new Tab { Panel = panel, Caption = caption });
        }

        return row.Add(new TabBar());
    }

    private sealed class Tab : Component
    {
        public required Panel Panel { get; set; }
        public required Label Caption { get; set; }

        public void Show(bool isChosen)
        {
            Panel.Look = isChosen ? Palette.ChosenTab : Palette.Tab;
            (Caption.Color, Caption.Outline) = isChosen ? (Palette.Cream, 3.5f) : (Palette.Ink, 0f);
        }

        protected override void OnPointerClick(PointerEvent pointer)
        {
            Audio.Play("interface/Tab");
            var bar = Object.Parent!.Get<TabBar>();
            bar.Choose(bar._tabs.IndexOf(this));
        }
    }
}
