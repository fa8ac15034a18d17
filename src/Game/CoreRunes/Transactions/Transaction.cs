using Velmoor.Game.CoreRunes.Records;

namespace Velmoor.Game.CoreRunes.Transactions;

/// <summary>Changes to the account that happen all or not at all.</summary>
/// <remarks>
/// Each step notes its undo first, and the undo puts back what was there. A step raises events, so it can fail in a listener
/// after it has made its change.
/// </remarks>
internal sealed class Transaction(ICoreRuneInventoryGateway inventory)
{
    private readonly Stack<Action> _undo = new();

    /// <summary>When a step fails, all are undone, the last first, and the caller gets that failure.</summary>
    public void Run(Action<Transaction> steps)
    {
        try
        {
            steps(this);
        }
        catch (Exception failure)
        {
            var undoFailures = RollBack();
            if (undoFailures.Count == 0)
                throw;
            throw new InvalidOperationException(
                "Core rune transaction failed and rollback was incomplete.", new AggregateException([failure, .. undoFailures]));
        }
    }

    public void Pay(Price price)
    {
        var materials = price.Materials;
        foreach (var key in materials.Keys)
            RememberMaterial(key);
        inventory.SpendRawItems(materials);
        RememberGold();
        inventory.SpendGold(price.Gold);
    }

    public void GiveMaterial(string key, int amount)
    {
        RememberMaterial(key);
        inventory.AddRawItem(key, amount);
    }

    public void GiveGold(long amount)
    {
        RememberGold();
        inventory.AddGold(amount);
    }

    public void Add(CoreRuneSaveData rune)
    {
        _undo.Push(() => inventory.RemoveRune(rune));
        inventory.SaveRune(rune);
    }

    public void Remove(CoreRuneSaveData rune)
    {
        var snapshot = inventory.CaptureRemovalSnapshot(rune);
        _undo.Push(() => inventory.RestoreRemovedRune(rune, snapshot));
        inventory.RemoveRune(rune);
    }

    /// <summary>Before a rune's rarity or affixes are changed in memory. Storing it must be the last step.</summary>
    public void Remember(CoreRuneSaveData rune)
    {
        var before = (rune.Rarity, rune.Tier, rune.Affixes.Select(static affix => affix.Copy()).ToList());
        _undo.Push(() => (rune.Rarity, rune.Tier, rune.SavedAffixes) = before);
    }

    private void RememberGold()
    {
        var before = inventory.GetGold();
        _undo.Push(() =>
        {
            var lost = before - inventory.GetGold();
            if (lost > 0)
                inventory.AddGold(lost);
            else if (lost < 0)
                inventory.SpendGold(-lost);
        });
    }

    private void RememberMaterial(string key)
    {
        var before = inventory.GetRawItemAmount(key);
        _undo.Push(() =>
        {
            var lost = before - inventory.GetRawItemAmount(key);
            if (lost > 0)
                inventory.AddRawItem(key, lost);
            else if (lost < 0)
                inventory.SpendRawItems(new Dictionary<string, int> { [key] = -lost });
        });
    }

    private List<Exception> RollBack()
    {
        var failures = new List<Exception>();
        while (_undo.TryPop(out var undo))
        {
            try
            {
                undo();
            }
            catch (Exception failure)
            {
                failures.Add(failure);
            }
        }

        return failures;
    }
}
