using QV.Affixes;
using Velmoor.Game.Abilities.Tables;
using Velmoor.Game.Actors;
using Velmoor.Game.Data;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Gear.Rows;

namespace Velmoor.Game.Gear.Grants;

/// <summary>The abilities that a piece's rolls name themselves, with no affix row in between.</summary>
internal sealed class DirectAbilities(Equipment piece)
{
    private AffixHandle? _scope;
    private GameActor? _recipient;
    private Dictionary<string, AffixSave> _granted = [];

    /// <summary>By key; of two rolls with one key the first.</summary>
    public static Dictionary<string, AffixSave> Select(EquipmentSaveData save) => save.SavedAffixes
        .Where(roll => AffixData.GetAffixDataWithFallback(roll.Key, log: false) is null)
        .Where(roll => AbilityTable.HasDefinition(GameDataManager.Instance, roll.Key))
        .DistinctBy(roll => roll.Key)
        .ToDictionary(roll => roll.Key!);

    /// <summary>The new ones come before the old ones go, so an ability that is in both never ends. A failure leaves the old ones.</summary>
    public void Apply(Dictionary<string, AffixSave> selected, GameActor recipient)
    {
        if (_scope is null ? selected.Count == 0 : IsGranted(selected, recipient))
            return;

        var scope = new AffixHandle();
        piece.Equipped_AffixHandles.Add(scope);
        try
        {
            foreach (var (key, roll) in selected)
            {
                if (recipient.GrantAbility(key, piece, recipient, roll) is { } grant)
                    scope.Track(grant.Dispose);
                if (scope.IsDisposed)
                    throw new OperationCanceledException("Equipment was released during its ability grants.");
            }
        }
        catch
        {
            Release(scope);
            throw;
        }

        var previous = _scope;
        (_scope, _recipient, _granted) = (scope, recipient, selected);
        if (previous is not null)
            Release(previous);
    }

    private bool IsGranted(Dictionary<string, AffixSave> selected, GameActor recipient) =>
        _scope is { IsDisposed: false } && recipient == _recipient && selected.Count == _granted.Count && selected.All(_granted.Contains);

    private void Release(AffixHandle scope)
    {
        scope.Dispose();
        piece.Equipped_AffixHandles.Remove(scope);
    }
}
