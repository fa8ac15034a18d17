using Velmoor.Engine.Sound;
using Velmoor.Game.Data;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Items.Purchases;
using Velmoor.Game.Items.Records;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Items.Crafting;

/// <summary>Makes the price button of its object sell a recipe for recipe notes.</summary>
public sealed class CraftingRecipeUnlockPurchase : Component
{
    private const CurrencyType UnlockCurrencyType = CurrencyType.CraftingRecipe;

    public EventList OnPurchaseSuccess { get; } = new();
    public string CraftingRecipeKey { get; set; } = "";
    public int Cost { get; set; } = 1;
    public bool HideWhenUnlocked { get; set; }

    protected override void OnCreated() => Get<PurchaseButton>().OnClick.Add(PurchaseRecipe);

    protected override void OnActivated()
    {
        CurrencySaveData.OnAmountChanged += RefreshView;
        KnownRecipes.OnRecipeUnlocked += NoteUnlocked;
        RefreshView();
    }

    protected override void OnDeactivated()
    {
        CurrencySaveData.OnAmountChanged -= RefreshView;
        KnownRecipes.OnRecipeUnlocked -= NoteUnlocked;
    }

    public void SetRecipe(string recipeKey, int tokenCost)
    {
        (CraftingRecipeKey, Cost) = (recipeKey, tokenCost);
        RefreshView();
    }

    public void PurchaseRecipe()
    {
        if (GameDataManager.Instance.GetGameDataWithKey<CraftingData>(CraftingRecipeKey) is not { } recipe)
        {
            Log.Warning($"[CraftingRecipeUnlockPurchase] Missing CraftingData for key '{CraftingRecipeKey}'.");
        }
        else if (KnownRecipes.IsRecipeUnlocked(recipe.Key))
        {
            HintViewManager.PlayMessage("RewardClaimed");
        }
        else if (Wallet.TryPay(UnlockCurrencyType, Cost) && KnownRecipes.TryMarkRecipeUnlocked(recipe.Key))
        {
            PartySaveData.GetPartySaveData().KeepRecipes([recipe.Key]);
            Audio.Play("interface/Buy");
            HintViewManager.PlayMessage("UnlockedNewCraftingRecipe");
            OnPurchaseSuccess.Invoke();
        }
    }

    private void NoteUnlocked(string recipeKey) => RefreshView();

    private void RefreshView()
    {
        var button = Get<PurchaseButton>();
        button.SetCost(UnlockCurrencyType, Math.Max(0, Cost), showCost: true, highlightCurrentWhenInsufficient: true);
        if (HideWhenUnlocked)
            Object.Active = !KnownRecipes.IsRecipeUnlocked(CraftingRecipeKey);
    }
}
