using Velmoor.Engine.Sprites;
using Velmoor.Engine.Text;
using Velmoor.Game.Data;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Save;

namespace Velmoor.Game.Items.Records;

/// <summary>What the player owns of one raw material. Its KEY is the ID of the material's row.</summary>
[SavedIn("RawItems")]
public sealed class RawItemSaveData : GameItem, ISaveDataInstance
{
    public int ID;

    [field: ThreadStatic]
    public static event Action? OnSaveDataChanged;

    public string KEY { get; set; } = "";

    private RawItemData? Row => GameDataManager.Instance.GetGameDataWithID<RawItemData>(ID);

    /// <summary>The record of a material by the key of its row; null while the player has never had any.</summary>
    public static RawItemSaveData? Find(string rawItemKey) =>
        RawItemData.Find(rawItemKey) is { } row ? SaveHandler.GetWithKey<RawItemSaveData>(ItemSystem.KeyOf(row.ID)) : null;

    public static int GetAmount(string rawItemKey) => (int)Math.Clamp(Find(rawItemKey)?.amount ?? 0, 0, int.MaxValue);

    /// <summary>For code that has changed several records at once, or replaced them.</summary>
    public static void NotifySaveDataChanged() => OnSaveDataChanged?.Invoke();

    /// <summary>Adds, or takes with a minus. Whoever takes asks first whether there is enough.</summary>
    /// <param name="invoke">False when the caller raises the event once for several changes.</param>
    public void ChangeAmount(int delta, bool invoke)
    {
        amount = long.CreateSaturating((Int128)amount + delta);
        SaveHandler.Set(this);
        if (invoke)
            OnSaveDataChanged?.Invoke();
    }

    public override int GetItemRarity() => Row?.Rarity ?? 0;

    public override string GetItemName() => "";

    public override Sprite? GetSpriteIcon() => Row?.GetIcon();
}
