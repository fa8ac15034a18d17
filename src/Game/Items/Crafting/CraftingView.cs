using Velmoor.Engine.Ui;
using Velmoor.Game.Gear;
using Velmoor.Game.Items.Records;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Missions;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Items.Crafting;

/// <summary>The recipes that the player has discovered, the new ones first.</summary>
public sealed class CraftingView : PopUpView
{
    private const string CountColor = "#A84E10"; // an orange that is dark enough for paper

    private string _filter = RecipeFilterButton.All;
    private bool _isStale; // one find may unlock many recipes: the list is built once, so that all of them show as new
    private bool _hasJustOpened;

    public required SceneObject PanelContainer { get; set; }
    public required ScrollView Scroll { get; set; }
    public required Label EmptyNote { get; set; }
    public required Label RecipeCountText { get; set; }
    public required Chip UniversalMaterialAmount { get; set; }
    public List<RecipeFilterButton> FilterButtons { get; set; } = [];

    protected override void OnActivated()
    {
        base.OnActivated();
        RawItemSaveData.OnSaveDataChanged += MarkStale;
        KnownRecipes.OnRecipeUnlocked += ListUnlocked;
        _filter = RecipeFilterButton.All;
        _hasJustOpened = true;
        MarkStale();
    }

    protected override void OnLateFrameUpdate()
    {
        if (_isStale)
            RefreshView();
    }

    protected override void OnDeactivated()
    {
        RawItemSaveData.OnSaveDataChanged -= MarkStale;
        KnownRecipes.OnRecipeUnlocked -= ListUnlocked;
        base.OnDeactivated();
    }

    /// <summary>Choosing the present filter again clears it.</summary>
    public void ToggleFilter(string filterToken)
    {
        _filter = filterToken == _filter ? RecipeFilterButton.All : filterToken;
        Scroll.VerticalPosition = 1f;
        MarkStale();
    }

    private bool MatchesActiveFilter(CraftingData recipe) => RecipeFilterButton.Matches(_filter, recipe);

    private void MarkStale() => _isStale = true;

    private void ListUnlocked(string recipeKey) => MarkStale();

    private void RefreshView()
    {
        _isStale = false;
        UniversalMaterialAmount.Amount = RawItemSaveData.GetAmount(CraftingData.UniversalRawItemKey);
        FilterButtons.ForEach(button => button.Show(isSelected: button.Token == _filter));

        var listed = KnownRecipes.Available
            .Where(recipe => KnownRecipes.ShouldDisplayRecipe(recipe) && MatchesActiveFilter(recipe))
            .OrderBy(static recipe => KnownRecipes.HasSeenRecipeBefore(recipe.Key))
            .ThenByDescending(static recipe => recipe.ID)
            .ToList(); // before binding, which marks them as seen
        PanelContainer.DestroyChildren();
        foreach (var recipe in listed)
            CraftingPanel.Add(Kit.In(PanelContainer), recipe.Key).Bind(recipe);

        EmptyNote.Object.Active = listed.Count == 0;
        var count = $"{listed.Count}".SizeChange(42).ColorChange(CountColor);
        RecipeCountText.Text = Translate.T("EnchantView_OwnedRecipe", count, KnownRecipes.Available.Count());
        if (_hasJustOpened)
            RevealRecipeForMission(listed);
        _hasJustOpened = false;
    }

    /// <summary>The cheap recipes stand last. Who is sent here to craft would see only those that are out of reach.</summary>
    private void RevealRecipeForMission(List<CraftingData> listed)
    {
        if (MainMissionSaveData.GetSave()?.GetMissionData()?.GetMissionObjective() == MissionObjective.CraftAnyItem
            && listed.FindLast(static recipe => CraftOrder.GetMaximumCraftableQuantity(recipe) > 0) is { } possible)
        {
            Scroll.Reveal(Box.Of(PanelContainer.FindByName(possible.Key)!));
        }
    }

    [Template(nameof(CraftingView))]
    private static void Build(SceneObject root)
    {
        var window = Kit.Window(root, "Crafting/Title", isFull: true, isBroad: true);
        var head = window.Row("Head");
        var count = head.Text("", "RecipeCount").Flexible(width: 1f);
        var universal = head.Chip("Universal", "Whatsit").Sized(210f, 66f);

        var kinds = window.Row("Filters", spacing: 9f);
        List<RecipeFilterButton> filters =
        [
            RecipeFilterButton.Add(kinds, RecipeFilterButton.All, "Menu"),
            RecipeFilterButton.Add(kinds, "RawItem", "Crafting"),
        ];
        foreach (var group in Enum.GetValues<EquipmentGroup>().Where(static group => group is > EquipmentGroup.None and < EquipmentGroup.Pets))
            filters.Add(RecipeFilterButton.Add(kinds, group.ToString(), group.ToString()));

        var list = window.Scroll("Recipes");
        LocalizedText.Write(list.Note, "Crafting/NoRecipes");
        window.AsPopup(new CraftingView
        {
            PanelContainer = list.Grid("Cards", leastWidth: 850f).Object,
            Scroll = list.View,
            EmptyNote = list.Note,
            RecipeCountText = count,
            UniversalMaterialAmount = universal,
            FilterButtons = filters,
        });
    }
}
