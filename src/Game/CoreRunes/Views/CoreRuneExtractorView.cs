using Velmoor.Engine.Input;
using Velmoor.Engine.Scenes;
using Velmoor.Engine.Ui;
using Velmoor.Game.CoreRunes.Catalog;
using Velmoor.Game.CoreRunes.Records;
using Velmoor.Game.CoreRunes.Rolls;
using Velmoor.Game.CoreRunes.Transactions;
using Velmoor.Game.Gear.Cards;
using Velmoor.Game.Items;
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

    private static int MostEmbryos => Service.GetMaximumCraftableQuantity(CoreRuneFamily.None, Owned(Embryo));

    protected override void Refresh()
    {
        _newestRune = Service.GetAllRunes().Find(rune => rune.KEY == _newestRune?.KEY);
        RefreshMaterials();
        RefreshRecipe();
    }

    private static int Owned(string key) => Service.GetRawItemAmount(key);

    private static string KeyOf(CoreRuneFamily family) => CoreRuneTransactionService.GetFamilyEmbryoKey(family);

    private static string FormatCraftCost(int embryos)
    {
        var (needed, owned) = (embryos * CoreRuneTransactionService.CraftGoldCost, Service.GetGold());
        return owned < needed
            ? CoreRuneHandmadeUI.FormatMaterialCost("Gold", owned, needed)
            : $"{CurrencyItem.GoldTag} {needed:N0}/{$"{owned}".Abbreviate()}";
    }

    private static string FormatExchangeCost(int exchanges) => CoreRuneHandmadeUI.FormatMaterialCost(Memory, Owned(Memory), exchanges * MemoryPerEmbryo);

    private void RefreshMaterials()
    {
        List<(string Key, int Staged, int Least, bool IsBlocked, Action Select)> materials = [(Embryo, Recipe.Embryos, 1, false, SelectEmbryos)];
        var families = CoreRuneFeature.ShowFamilyEmbryosInExtractor ? CoreRuneContentCatalog.GetCraftableFamilies() : [];
        foreach (var family in families.Where(static family => Owned(KeyOf(family)) > 0))
            materials.Add((KeyOf(family), family == Recipe.Family ? Recipe.FamilyEmbryos : 0, 1, Recipe.Embryos == 0, () => SelectFamily(family)));
        if (Owned(Memory) > 0)
            materials.Add((Memory, Recipe.Exchanges * MemoryPerEmbryo, MemoryPerEmbryo, false, SelectCoreMemory));

        Materials.Fill(materials.Count, (card, index) =>
        {
            var (key, staged, least, isBlocked, select) = materials[index];
            var view = CoreRuneHandmadeCardView.On(card);
            view.BindMaterial(key, CoreRuneHandmadeUI.FormatRequiredAmount(Owned(key), Math.Max(staged, least)), select);
            view.SetState(staged > 0, isBlocked);
            card.Object.Name = key;
        });
    }

    private void RefreshRecipe()
    {
        AddIcon.Active = FamilyCard.Object.Active = Recipe.FamilyEmbryos > 0;
        CraftButton.Interactable = ResetButton.Interactable = Recipe != default;
        LocalizedText.Write(CraftButton.Caption!, Recipe.Exchanges > 0 ? "CoreRune/UI/Exchange" : "CoreRune/UI/Craft");
        if (Recipe.FamilyEmbryos > 0)
            Put(FamilyCard, KeyOf(Recipe.Family), Recipe.FamilyEmbryos);

        if (Recipe.Exchanges > 0)
        {
            Put(MaterialCard, Memory, Recipe.Exchanges * MemoryPerEmbryo);
            ResultCard.BindMaterial(Embryo, "x" + Recipe.Exchanges);
            CostText.Text = FormatExchangeCost(Recipe.Exchanges);
        }
        else if (Recipe.Embryos > 0)
        {
            Put(MaterialCard, Embryo, Recipe.Embryos);
            var family = Recipe.FamilyEmbryos == Recipe.Embryos ? Recipe.Family : CoreRuneFamily.None;
            ResultCard.Bind(CoreRuneHandmadeUI.GetFamilyIcon(family), "x" + Recipe.Embryos);
            ResultCard.ShowFamily(family);
            CostText.Text = FormatCraftCost(Recipe.Embryos);
        }
        else
        {
            MaterialCard.BindEmpty();
            ResultCard.BindRune(_newestRune, OpenNewestRune);
            CostText.Text = Translate.T("CoreRune/UI/Subtitle");
        }

        static void Put(CoreRuneHandmadeCardView card, string key, int amount) =>
            card.BindMaterial(key, CoreRuneHandmadeUI.FormatRequiredAmount(Owned(key), amount));
    }

    private void Stage(CoreRuneRecipe recipe)
    {
        (Recipe, _newestRune) = (recipe, null);
        CoreRuneUIFeedback.PlaySelection(MaterialCard);
        MarkStale();
    }

    private void ResetRecipe() => Stage(default);

    public void SelectEmbryos()
    {
        if (Recipe.Embryos > 0)
            ResetRecipe();
        else if (Owned(Embryo) == 0)
            TellShortage(Embryo, 1);
        else
            Ask(new("Items/" + Embryo, Embryo, MostEmbryos, amount => Stage(new(amount)), FormatCraftCost));
    }

    private void SelectFamily(CoreRuneFamily family)
    {
        if (family == Recipe.Family)
            Stage(new(Recipe.Embryos));
        else if (Recipe.Embryos == 0)
            Refuse("Select Core Embryo first.", MaterialCard);
        else
            Ask(new("Items/" + KeyOf(family), KeyOf(family), Math.Min(Recipe.Embryos, Owned(KeyOf(family))), amount => Stage(Recipe.WithFamily(family, amount))));
    }

    private void SelectCoreMemory()
    {
        if (Recipe.Exchanges > 0)
            ResetRecipe();
        else if (Owned(Memory) < MemoryPerEmbryo)
            TellShortage(Memory, MemoryPerEmbryo);
        else
            Ask(new("CoreRune/UI/ExchangeAmount", Memory, Owned(Memory) / MemoryPerEmbryo, amount => Stage(new(Exchanges: amount)), FormatExchangeCost, MemoryPerEmbryo));
    }

    private void Ask(CoreRuneHandmadeQuantityView.Question question) =>
        OpenAbove<CoreRuneHandmadeQuantityView>(CoreRuneHandmadeQuantityView.TemplateName)?.Show(question, initial: 1);

    private void TellShortage(string key, int needed) => Refuse(CoreRuneHandmadeUI.FormatResourceShortage(new(key, needed, Owned(key))), MaterialCard);

    private void CraftRune()
    {
        if (Recipe.Embryos > 0 && Service.GetCraftShortages(Recipe.Family, Recipe.Embryos, Recipe.FamilyEmbryos) is [_, ..] shortages)
            Refuse(CoreRuneHandmadeUI.FormatResourceShortages(shortages), CostText);
        else if (Execute(Recipe.Exchanges > 0 ? ExchangeCoreMemory : Identify, ResultCard))
            ResultCard.Celebrate(HapticType.Medium);
    }

    private void ExchangeCoreMemory()
    {
        var amount = Recipe.Exchanges;
        Service.ExchangeMemory(CoreRuneMemoryExchangeType.CoreEmbryo, CoreRuneFamily.None, amount);
        Recipe = default;
        CoreRuneHandmadeUI.ShowRawItemReward(Embryo, amount);
    }

    private void Identify()
    {
        var runes = Service.CraftMixed(Recipe.Family, Recipe.Embryos, Recipe.FamilyEmbryos);
        (Recipe, _newestRune) = (default, runes[^1]);
        OpenAbove<CoreRuneHandmadeResultView>(CoreRuneHandmadeResultView.TemplateName)?.Show(runes, SalvageResults);
    }

    private void SalvageResults(IReadOnlyList<CoreRuneSaveData> runes) =>
        Execute(() => CoreRuneHandmadeUI.ShowSalvageRewards(Service.SalvageMany(runes)), ResultCard);

    private void OpenNewestRune() => OpenAbove<CoreRuneHandmadeDetailView>(CoreRuneHandmadeDetailView.TemplateName)?.Show(_newestRune!);

    private void OpenMergeView() => OpenAbove<CoreRuneMergeView>(CoreRuneMergeView.TemplateName);

    [Template(TemplateName)]
    private static void Build(SceneObject root)
    {
        var window = Kit.Window(root, "CoreRune/UI/Identification");
        var altar = Altar.Add(window);
        var result = CoreRuneHandmadeCardView.AddSocket(altar.Row("Above"), "Result", 270f, sign: "Rune");
        Kit.Icon(altar.Row("Between").Object, "Arrow", "ArrowUp", 54f);
        var inputs = altar.Row("Below");
        var (cost, materials, buttons) = (window.Text("", "Cost", Letters.Caption), window.Cards("Materials"), window.Row("Buttons"));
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
