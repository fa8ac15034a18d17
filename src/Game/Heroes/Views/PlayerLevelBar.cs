using Velmoor.Engine.Ui;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Heroes.Views;

/// <summary>The player level, and how far it is to the next.</summary>
public sealed class PlayerLevelBar : Component
{
    private static readonly PanelLook Medal = new(0xFFD662, 0xE08F22, 0x2A1C24) { Radius = 27f, EdgeWidth = 3.5f, HasShine = false };

    public required Label LevelText { get; init; }
    public required Bar FillBar { get; init; }

    protected override void OnActivated()
    {
        PartySaveData.OnPartySaveChanged += RefreshView;
        RefreshView();
    }

    protected override void OnDeactivated() => PartySaveData.OnPartySaveChanged -= RefreshView;

    public void RefreshView()
    {
        var party = PartySaveData.GetPartySaveData();
        LevelText.Text = $"{party.currentLevel}";
        FillBar.Caption.Text = $"{party.currentExperience} / {party.GetExperienceNeed()}";
        FillBar.Value = (float)party.currentExperience / party.GetExperienceNeed();
    }

    public static PlayerLevelBar Add(SceneObject parent, float width)
    {
        var root = parent.AddChild("Level", new Box()).Sized(width, 54f).Object;
        var bar = Bar.Add(root, "Experience", Color.Hex(0x3FA9F0)).Filling(new Margins(57f, 6f, 0f, 6f));
        Box.Of(bar.Object).FitsWidth = false;
        bar.Caption.Filling(new Margins(21f, 0f, 6f, 0f)).Style = bar.Caption.Style with { Size = 26f, MinSize = 22f, Wrap = false };
        var medal = root.AddChild("Medal", new Panel { Look = Medal }).Sized(81f, 54f).At(Spot.Left).Object;
        var level = Kit.Label(medal, "Number", "", Letters.Caption with { Size = 36f, Wrap = false }, Color.White, outline: 3.5f).Filling(4f);
        return root.Add(new PlayerLevelBar { LevelText = level, FillBar = bar });
    }
}
