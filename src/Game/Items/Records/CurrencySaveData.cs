using Velmoor.Engine.Sprites;
using Velmoor.Engine.Text;
using Velmoor.Game.Save;

namespace Velmoor.Game.Items.Records;

/// <summary>What the player owns of one currency. Its KEY is the currency's name.</summary>
[SavedIn("Currency")]
public sealed class CurrencySaveData : GameItem, ISaveDataInstance
{
    /// <summary>What a new player has, and how far it refills by itself.</summary>
    public const int StaminaMaxAmount = 25;

    /// <summary>A currency of old saves, which no longer counts.</summary>
    private const string Retired = "Shard";

    [field: ThreadStatic]
    public static event Action? OnAmountChanged;

    public string KEY { get; set; } = "";

    /// <summary>A currency that was never changed has no record yet: this one is stored with its first change.</summary>
    public static CurrencySaveData GetCurrencySave(CurrencyType type) =>
        SaveHandler.GetWithKey<CurrencySaveData>(type.ToString())
        ?? new CurrencySaveData { KEY = type.ToString(), amount = AmountOf(type) };

    /// <summary>Makes no record for a currency that the player has never had, so that cards can ask while they scroll.</summary>
    public static long AmountOf(CurrencyType type) =>
        SaveHandler.GetWithKey<CurrencySaveData>(Enum.GetName(type)!)?.amount ?? (type == CurrencyType.Stamina ? StaminaMaxAmount : 0);

    /// <summary>For code that has replaced records directly, such as a reload of the account.</summary>
    public static void NotifyAmountChanged() => OnAmountChanged?.Invoke();

    /// <summary>Adds, or takes with a minus. Whoever spends asks first whether there is enough.</summary>
    public void ChangeAmount(long delta)
    {
        // Until the first change each caller of GetCurrencySave holds a separate record, so the stored one counts.
        amount = long.CreateSaturating((Int128)(SaveHandler.GetWithKey<CurrencySaveData>(KEY) ?? this).amount + delta);
        if (KEY != Retired)
            Store(Math.Max(0, amount));
    }

    public void SetToZero() => Store(0);

    public CurrencyType GetCurrencyType() => Enum.Parse<CurrencyType>(KEY);

    public override int GetItemRarity() => 0;

    public override string GetItemName() => "";

    public override Sprite? GetSpriteIcon() => Icons.Find("CurrencyIcons/" + KEY);

    private void Store(long newAmount)
    {
        amount = newAmount;
        SaveHandler.Set(this);
        OnAmountChanged?.Invoke();
    }
}
