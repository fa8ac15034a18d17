/*
 * Swaps a piece's affix grants in one step. Apply has Stage create handles for the rows still
 * missing, and only then disposes those that no longer belong, so a failure in Stage leaves the
 * earlier grants standing. Each handle also sits in the piece's Equipped_AffixHandles, through
 * which unequipping disposes it without telling this class; hence the IsDisposed test.
 */
using QV.Affixes;
using Velmoor.Game.Actors;
using Velmoor.Game.Gear.Rows;

namespace Velmoor.Game.Gear.Grants;

/// <summary>The affix rows that one piece has granted. A change happens whole or not at all, and grants no row twice.</summary>
internal sealed class AffixRowGrants(Equipment piece)
{
    private readonly Dictionary<EquipmentAffixData, AffixHandle> _handles = [];
    private GameActor? _recipient;

    /// <param name="rows">All that may stay granted.</param>
    /// <param name="isDue">Which of them to grant now.</param>
    public void Apply(List<EquipmentAffixData> rows, GameActor recipient, Predicate<EquipmentAffixData> isDue)
    {
        var staged = Stage(rows.FindAll(row => isDue(row) && !IsGranted(row, recipient)), recipient);

        // With A and B granted and rows now B and C, C is already staged, A goes and B stays, even
        // if isDue now refuses B. For another recipient every old handle goes.
        foreach (var (row, handle) in _handles.Where(entry => !rows.Contains(entry.Key) || !IsGranted(entry.Key, recipient)).ToList())
        {
            handle.Dispose();
            piece.Equipped_AffixHandles.Remove(handle);
            _handles.Remove(row);
        }

        foreach (var (row, handle) in staged)
        {
            _handles[row] = handle;
            piece.Equipped_AffixHandles.Add(handle);
        }

        // Set last, since the loop above still compares with the former recipient.
        _recipient = recipient;
    }

    private bool IsGranted(EquipmentAffixData row, GameActor recipient) =>
        recipient == _recipient && _handles.GetValueOrDefault(row) is { IsDisposed: false };

    private List<(EquipmentAffixData, AffixHandle)> Stage(List<EquipmentAffixData> rows, GameActor recipient)
    {
        var staged = new List<(EquipmentAffixData, AffixHandle)>();
        var batch = new AffixHandle();
        try
        {
            foreach (var row in rows)
            {
                // A row without a handle stays ungranted, so a later Apply tries it again.
                if (KivEquipmentAffixBindings.CreateHandle(row, piece, recipient, piece) is not { } handle)
                    continue;
                staged.Add((row, handle));
                // The batch is disposed only on failure; after success it is dropped and the
                // handles live on.
                batch.Track(handle);
            }
        }
        catch (Exception failure)
        {
            RollBack(batch, failure);
            throw;
        }

        return staged;
    }

    private static void RollBack(AffixHandle batch, Exception failure)
    {
        try
        {
            batch.Dispose();
        }
        catch (AggregateException second)
        {
            throw new AggregateException(failure, second);
        }
    }
}
