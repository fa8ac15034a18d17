using Velmoor.Engine.Input;
using Velmoor.Engine.Ui;
using Velmoor.Game.CoreRunes.Catalog;
using Velmoor.Game.CoreRunes.Records;
using Velmoor.Game.CoreRunes.Rolls;
using Velmoor.Game.CoreRunes.Transactions;
using Velmoor.Game.Gear.Cards;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.CoreRunes.Views;

/// <summary>The extractor: embryos and gold become runes, and memory becomes embryos.</summary>
public sealed class CoreRuneExtractorView : CoreRuneScreen
{
    public const string TemplateName = "CoreRuneSystemView";

    private const string Embryo = CoreRuneTransactionService.CoreEmbryoKey;
    private const string Memory = CoreRuneTransactionService.CoreMemoryKey;
    private const int MemoryPerEmbryo = CoreRunePrices.CoreEmbryoMemoryCost;

    private readonly HashSet<CoreRuneFamily> _reportedFamilies = [];
    private CoreRuneSaveData? _newestRune;

    public required CoreRuneHandmadeCardView MaterialCard { get; init; }
    public required SceneObject AddIcon { get; init; }
    public required CoreRuneHandmadeCardView FamilyCard { get; init; }
    public required CoreRuneHandmadeCardView ResultCard { get; init; }
    public required Label CostText { get; init; }
    public required CardGrid Materials { get; init; }
    public required KitButton CraftButton { get; init; }
    public required KitButton ResetButton { get; init; }

    public CoreRuneRecipe Recipe { get; private set; }

    private List<CoreRuneResourceShortage> Shortages => Service.GetCraftShortages(Recipe.Family, Recipe.Embryos, Recipe.FamilyEmbryos);

    protected override void OnStarted()
    {
        CoreRuneUITrace.Starting(this);
        base.OnStarted();
    }

    /// <summary>It lies over the rune's details if they are open, so closing it leads back to them.</summary>
    public void OpenReforge(CoreRuneSaveData rune) => OpenAbove<CoreRuneHandmadeReforgeView>(CoreRuneHandmadeReforgeView.TemplateName)?.Show(rune);

    protected override void Refresh()
    {
        CoreRuneUITrace.RefreshBegin(this);
        _newestRune = Service.GetAllRunes().Find(rune => rune.KEY == _newestRune?.KEY);
        RefreshMaterials();
        RefreshRecipe();
        CoreRuneUITrace.RefreshComplete(this);
    }

    private static string KeyOf(CoreRuneFamily family) =>
        family == CoreRuneFamily.None ? Embryo : CoreRuneTransactionService.GetFamilyEmbryoKey(family);

    private static string FormatCraftCost(int embryos) =>
        ExtractorTexts.FormatCompactOwnedGoldCost(embryos * CoreRuneTransactionService.CraftGoldCost, Service.GetGold());

    private static string FormatExchangeCost(int exchanges) => ExtractorTexts.FormatCoreMemoryExchangeCurrencyNeed(Owned(Memory), exchanges);

    private static void ShowStaged(CoreRuneHandmadeCardView card, string key, int amount) =>
        card.BindMaterial(key, CoreRuneHandmadeUI.FormatRequiredAmount(Owned(key), amount));

    /// <summary>Plain embryos are offered also when the player has none. A material without a row is hidden, and reported once.</summary>
    private bool IsOffered(CoreRuneFamily family)
    {
        if (family != CoreRuneFamily.None && !CoreRuneFeature.ShowFamilyEmbryosInExtractor)
            return false;
        if (Service.TryGetRawItemAmount(KeyOf(family), out var owned))
            return family == CoreRuneFamily.None || owned > 0;

        if (_reportedFamilies.Add(family))
            Log.Warning($"[CoreRuneUI] Hiding unavailable material family={family}; RawItemData key '{KeyOf(family)}' is missing.");
        return false;
    }

    private void RefreshMaterials()
    {
        var families = CoreRuneContentCatalog.GetCraftableFamilies().Prepend(CoreRuneFamily.None).Where(IsOffered).ToList();
        Materials.Fill(families.Count + (Owned(Memory) > 0 ? 1 : 0), (card, index) =>
        {
            if (index < families.Count)
                BindEmbryoCard(card, families[index]);
            else
                BindMaterialCard(card, Memory, Recipe.Memory, least: MemoryPerEmbryo, SelectCoreMemory);
        });
    }

    private void BindEmbryoCard(Card card, CoreRuneFamily family)
    {
        var isPlain = family == CoreRuneFamily.None;
        var staged = isPlain ? Recipe.Embryos : family == Recipe.Family ? Recipe.FamilyEmbryos : 0;
        BindMaterialCard(card, KeyOf(family), staged, least: 1, () => SelectCraftMaterial(family), isBlocked: !isPlain && Recipe.Embryos == 0);
    }

    private static void BindMaterialCard(Card card, string key, int staged, int least, Action select, bool isBlocked = false)
    {
        var view = CoreRuneHandmadeCardView.On(card);
        view.BindMaterial(key, CoreRuneHandmadeUI.FormatRequiredAmount(Owned(key), Math.Max(staged, least)), select);
        view.SetState(staged > 0, isBlocked);
        card.Item = card.Object.Name = key;
    }

    private void RefreshRecipe()
    {
        AddIcon.Active = FamilyCard.Object.Active = Recipe.FamilyEmbryos > 0;
        CraftButton.Interactable = ResetButton.Interactable = Recipe != default;
        CraftButton.Panel.Look = Shortages is [] ? Palette.Of(Meaning.Spend) : Palette.Unusable;
        LocalizedText.Write(CraftButton.Caption!, Recipe.Exchanges > 0 ? "CoreRune/UI/Exchange" : "CoreRune/UI/Craft");
        if (Recipe.Exchanges > 0)
            RefreshMemoryRecipe();
        else if (Recipe.Embryos > 0)
            RefreshEmbryoRecipe();
        else
            ClearCraftRecipeDisplay();
    }

    private void RefreshMemoryRecipe()
    {
        ShowStaged(MaterialCard, Memory, Recipe.Memory);
        ResultCard.BindMaterial(Embryo, "x" + Recipe.Exchanges);
        CostText.Text = FormatExchangeCost(Recipe.Exchanges);
        CoreRuneUITrace.MemoryRecipeRefreshed(this, Owned(Memory));
    }

    private void RefreshEmbryoRecipe()
    {
        ShowStaged(MaterialCard, Embryo, Recipe.Embryos);
        ShowStaged(FamilyCard, KeyOf(Recipe.Family), Recipe.FamilyEmbryos);
        ResultCard.BindDisplay(Recipe.FamilyEmbryos == Recipe.Embryos ? Recipe.Family : CoreRuneFamily.None, "x" + Recipe.Embryos);
        CostText.Text = FormatCraftCost(Recipe.Embryos);
        CoreRuneUITrace.RecipeRefreshed(this, Owned(Embryo), Recipe.FamilyEmbryos > 0 ? Owned(KeyOf(Recipe.Family)) : 0);
    }

    private void ClearCraftRecipeDisplay()
    {
        MaterialCard.BindEmpty();
        ResultCard.BindRuneByMainAffix(_newestRune, OpenNewestRune);
        CostText.Text = Translate.T("CoreRune/UI/Subtitle");
        CoreRuneUITrace.RecipeCleared(this);
    }

    private void Stage(CoreRuneRecipe recipe)
    {
        (Recipe, _newestRune) = (recipe, null);
        CoreRuneUIFeedback.PlaySelection(MaterialCard);
        MarkStale();
    }

    private void ResetRecipe()
    {
        CoreRuneUITrace.RecipeReset(this);
        Stage(default);
    }

    /// <summary>Asks how many of the embryos to use, or takes them back when they are staged.</summary>
    /// <param name="family">None for plain embryos.</param>
    public void SelectCraftMaterial(CoreRuneFamily family)
    {
        var isPlain = family == CoreRuneFamily.None;
        if (isPlain && Recipe.Embryos > 0)
            ResetRecipe();
        else if (!isPlain && family == Recipe.Family)
            Stage(new CoreRuneRecipe(Recipe.Embryos));
        else if (!isPlain && Recipe.Embryos == 0)
            Refuse("Select Core Embryo first.", MaterialCard);
        else
            RequestCraftQuantitySelection(family);
    }

    private void RequestCraftQuantitySelection(CoreRuneFamily family)
    {
        CoreRuneUITrace.MaterialSelected(this, family);
        var key = KeyOf(family);
        if (Owned(key) == 0)
            TellShortage(key, 1);
        else if (family == CoreRuneFamily.None)
            Ask(new("Items/" + key, key, Service.GetMaximumCraftableQuantity(family, Owned(key)), StageEmbryos, FormatCraftCost));
        else
            Ask(new("Items/" + key, key, Math.Min(Recipe.Embryos, Owned(key)), StageFamilyEmbryos));

        void StageEmbryos(int amount) => Stage(new CoreRuneRecipe(Embryos: amount));

        void StageFamilyEmbryos(int amount) => Stage(Recipe with { Family = family, FamilyEmbryos = amount });
    }

    private void SelectCoreMemory()
    {
        if (Recipe.Exchanges > 0)
            ResetRecipe();
        else if (Owned(Memory) < MemoryPerEmbryo)
            TellShortage(Memory, MemoryPerEmbryo);
        else
            Ask(new("CoreRune/UI/ExchangeAmount", Memory, Owned(Memory) / MemoryPerEmbryo, StageExchanges, FormatExchangeCost, MemoryPerEmbryo));

        void StageExchanges(int amount) => Stage(new CoreRuneRecipe(Exchanges: amount));
    }

    private void Ask(CoreRuneHandmadeQuantityView.Question question) =>
        OpenAbove<CoreRuneHandmadeQuantityView>(CoreRuneHandmadeQuantityView.TemplateName)?.Show(question);

    private void TellShortage(string key, int needed) =>
        Refuse(CoreRuneHandmadeUI.FormatResourceShortage(new(key, needed, Owned(key))), MaterialCard);

    private void CraftRune()
    {
        if (Shortages is [_, ..] shortages)
            Refuse(CoreRuneHandmadeUI.FormatResourceShortages(shortages), CostText);
        else if (Execute(Recipe.Exchanges > 0 ? CraftCoreMemory : Identify, ResultCard))
            ResultCard.Celebrate(HapticType.Medium);
    }

    private void CraftCoreMemory()
    {
        var amount = Recipe.Exchanges;
        Service.ExchangeMemory(CoreRuneMemoryExchangeType.CoreEmbryo, CoreRuneFamily.None, amount);
        ClearCraftStation();
        CoreRuneHandmadeUI.ShowRawItemReward(Embryo, amount);
    }

    private void Identify()
    {
        var runes = Service.CraftMixed(Recipe.Family, Recipe.Embryos, Recipe.FamilyEmbryos);
        ClearCraftStation();
        _newestRune = runes[^1];
        OpenAbove<CoreRuneHandmadeResultView>(CoreRuneHandmadeResultView.TemplateName)?.Show(runes, SalvageResults);
    }

    private void ClearCraftStation() => Recipe = default;

    private void SalvageResults(IReadOnlyList<CoreRuneSaveData> runes) =>
        Execute(() => CoreRuneHandmadeUI.ShowSalvageRewards(Service.SalvageMany(runes)), ResultCard);

    private void OpenNewestRune() => OpenAbove<CoreRuneHandmadeDetailView>(CoreRuneHandmadeDetailView.TemplateName)?.Show(_newestRune!);

    private void OpenMergeView() => OpenAbove<CoreRuneMergeView>(CoreRuneMergeView.TemplateName);

    [Template(TemplateName)]
    private static void Build(SceneObject root)
    {
        var window = Kit.Window(root, "CoreRune/UI/Identification");
        var (first, second) = window.Halves();
        var altar = Altar.Add(first);
        var result = CoreRuneHandmadeCardView.AddSocket(altar.Row("Above"), "Result", 270f, sign: "Rune");
        Kit.Icon(altar.Row("Between").Object, "Arrow", "ArrowUp", 54f);
        var inputs = altar.Row("Below");
        var (cost, materials, buttons) = (second.Text("", "Cost", Letters.Caption), second.Cards("Materials"), window.Row("Buttons"));
        materials.Get<Box>().PreferredHeight = 366f; // two rows hold every material
        var merge = buttons.Button("OpenMerge", "CoreRune/UI/Merge", Meaning.Magic, "Merge");
        var view = window.AsPopup(new CoreRuneExtractorView
        {
            MaterialCard = CoreRuneHandmadeCardView.AddSocket(inputs, "Material", 180f, sign: "Plus"),
            AddIcon = Kit.Icon(inputs.Object, "Plus", "Plus", 54f).Object,
            FamilyCard = CoreRuneHandmadeCardView.Add(inputs, "FamilyMaterial", 180f),
            ResultCard = result,
            CostText = cost,
            Materials = materials,
            ResetButton = Kit.Button(buttons.Object, "Reset", "", Meaning.Plain, "Refresh").Sized(120f, 108f),
            CraftButton = buttons.Button("Craft", "CoreRune/UI/Craft", Meaning.Spend),
        });
        merge.OnClick.Wire(view.OpenMergeView);
        materials.OnCardEmptied.Wire(view.EmptyCard);
        view.ResetButton.OnClick.Wire(view.ResetRecipe);
        view.CraftButton.OnClick.Wire(view.CraftRune);
    }
}
