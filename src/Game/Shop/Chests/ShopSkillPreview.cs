using Velmoor.Game.Data;
using Velmoor.Game.Heroes.Rows;
using Velmoor.Game.Heroes.Views.Skills;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Cards;
using Velmoor.Game.Shop.Views;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Shop.Chests;

/// <summary>A skill that the books may hold. A tap shows what it does.</summary>
public sealed class ShopSkillPreview : Component
{
    public required string SkillKey { get; init; }

    private SkillData? Skill => GameDataManager.Instance.GetGameDataWithKey<SkillData>(SkillKey);

    protected override void OnActivated()
    {
        if (Skill is not { } skill)
            return;
        Get<ItemCardReference>().Show(ItemLook.Of(skill));
        Get<ItemCardReference>().SetClickAction(OpenPreview);
    }

    public void OpenPreview()
    {
        if (Skill is { } skill)
            SkillInventoryView.ShowPreview(skill, over: Object);
    }

    internal static void AddRow(Pane section, params string[] skillKeys)
    {
        var panel = section.Panel("Previews", padding: 18f);
        panel.Text("Shop/Peek", "Note", ShopKit.Note, Palette.FadedInk);
        var row = panel.Row("Skills");
        foreach (var key in skillKeys)
            row.ItemCard(key, 132f).Object.Add(new ShopSkillPreview { SkillKey = key });
    }
}
