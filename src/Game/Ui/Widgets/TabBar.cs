using Velmoor.Engine.Ui;

namespace Velmoor.Game.Ui.Widgets;

/// <summary>Chooses one of a few pages or filters, the first to begin with.</summary>
public sealed class TabBar : Component
{
    private readonly List<Tab> _tabs = [];
    private bool _hasTold;

    /// <summary>Hears the first choice, too, before the screen is seen.</summary>
    public EventList<int> OnChosen { get; } = new();

    /// <summary>One for each tab: only that of the chosen one is seen. None where a listener shows something else.</summary>
    public List<SceneObject> Pages { get; set; } = [];

    public int Chosen { get; private set; }

    public void Choose(int index)
    {
        if (index == Chosen && _hasTold)
            return;
        _hasTold = true;
        Show(index);
        OnChosen.Invoke(index);
    }

    /// <summary>Puts the red dot on a tab, or takes it off.</summary>
    public void MarkNew(int index, bool isNew) => _tabs[index].New.Active = isNew;

    protected override void OnCreated()
    {
        _tabs.AddRange(Object.FindAllInChildren<Tab>(includeInactive: true));
        Show(0);
    }

    protected override void OnStarted()
    {
        if (!_hasTold) // whoever opens the screen may have chosen already
            Choose(Chosen);
    }

    internal static TabBar Add(SceneObject parent, string name, ReadOnlySpan<string> texts)
    {
        var row = parent.AddChild(name, new RowLayout { Spacing = 12f }).Object;
        foreach (var text in texts)
        {
            var panel = row.AddChild(text[(text.LastIndexOf('/') + 1)..], new Panel { Look = Palette.Tab }).Sized(height: 78f).Flexible(width: 1f);
            panel.Object.Add(new RowLayout { Padding = new Margins(18f, 4f), ExpandsWidth = true });
            var caption = Kit.Label(panel.Object, "Caption", text, Letters.Caption with { Size = 36f });
            var dot = Badge.Add(panel.Object, "New");
            dot.Active = false;
            var tab = panel.Object.Add(new Tab { Panel = panel, TargetGraphic = panel, Caption = caption, New = dot, Sound = "interface/Tab" });
            tab.OnClick.Wire(tab.Choose);
        }

        return row.Add(new TabBar());
    }

    private void Show(int index)
    {
        Chosen = index;
        for (var i = 0; i < _tabs.Count; i++)
            _tabs[i].Show(i == index);
        for (var i = 0; i < Pages.Count; i++)
            Pages[i].Active = i == index;
    }

    private sealed class Tab : TapButton
    {
        public required Panel Panel { get; set; }
        public required Label Caption { get; set; }
        public required SceneObject New { get; set; }

        public void Show(bool isChosen)
        {
            Panel.Look = isChosen ? Palette.ChosenTab : Palette.Tab;
            (Caption.Color, Caption.Outline) = isChosen ? (Palette.Cream, 3.5f) : (Palette.Ink, 0f);
        }

        public void Choose()
        {
            var bar = Object.Parent!.Get<TabBar>();
            bar.Choose(bar._tabs.IndexOf(this));
        }
    }
}
