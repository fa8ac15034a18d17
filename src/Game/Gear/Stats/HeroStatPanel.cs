using Velmoor.Engine.Ui;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Gear.Stats;

/// <summary>A line such as "Critical Chance +5%", which is seen only while the leader has any of that stat.</summary>
public sealed class HeroStatPanel : HeroValueViewBase
{
    public required string StatTag { get; set; }
    public required Image Icon { get; init; }
    public required SceneObject Line { get; init; }
    public string Suffix { get; init; } = "";

    public void Bind(string stat)
    {
        (StatTag, Icon.Sprite) = (stat, stat);
        RefreshView();
    }

    /// <summary>It changes at once, without counting.</summary>
    public void RefreshView() => Show(CalculateValue());

    protected override float CalculateValue() => GetLeaderStat(StatTag);

    protected override void SetValueText()
    {
        var term = "StatTag/" + StatTag;
        var value = StringConst.GetDisplayStatTag(StatTag, MathF.Round(CurrentValue, 1)).SizeChange(30);
        ValueText.Text = $"{Terms.Find(term) ?? term.ColorChange(TextColors.Missing)} +{value}{Suffix}";
        Line.Active = CurrentValue > 0f;
    }

    internal static HeroStatPanel Add(Pane parent, string statTag)
    {
        var line = parent.Row(statTag, alignment: Spot.Left).Object.AddChild("Line", new Panel { Look = Palette.Mark }).Sized(height: 48f).Object;
        line.Add(new RowLayout { Padding = new Margins(12f, 0f, 18f, 0f), Spacing = 6f, Alignment = Spot.Left });
        var icon = Kit.Icon(line, "Icon", statTag, 33f);
        var text = Kit.Label(line, "Text", "", Letters.Small with { Size = 26f, Wrap = false }, Palette.Cream);
        return line.Parent!.Add(new HeroStatPanel { StatTag = statTag, Icon = icon, Line = line, ValueText = text });
    }
}
