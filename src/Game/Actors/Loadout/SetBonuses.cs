using QV.Affixes;
using Velmoor.Game.Data;
using Velmoor.Game.Gear;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Gear.Rows;
using Velmoor.Game.Gear.Tables;

namespace Velmoor.Game.Actors.Loadout;

/// <summary>What a hero gets for wearing several pieces of one set.</summary>
internal sealed class SetBonuses(HeroBase hero)
{
    private const int PiecesForAffix = 3;

    private readonly List<AffixHandle> _handles = [];

    /// <summary>A set with a bad row grants nothing and is logged; the others count.</summary>
    public void Apply(IEnumerable<UniqueEquipmentSaveData> records)
    {
        var pieces =
            from record in records
            where record.EquipmentPosition != EquipmentPosition.Bag && record.Row is { Available: true }
            where !string.IsNullOrWhiteSpace(record.Row!.SetKey)
            select record.Row!;
        foreach (var set in pieces.GroupBy(piece => piece.SetKey.Trim(), StringComparer.OrdinalIgnoreCase))
        {
            var handle = new AffixHandle();
            try
            {
                Grant(set.Key, [.. set], handle);
                _handles.Add(handle);
            }
            catch (Exception failure)
            {
                handle.Dispose();
                Log.Error($"The bonus of the set '{set.Key}' was left out: {failure.Message}");
            }
        }
    }

    public void Clear()
    {
        while (_handles is [.., var last])
        {
            _handles.RemoveAt(_handles.Count - 1);
            last.Dispose();
        }
    }

    private void Grant(string set, List<EquipmentData> worn, AffixHandle handle)
    {
        var rows = EquipmentSetAffixTable.Select(set);
        foreach (var row in rows)
            AffixGrantData.Validate(row, GameDataManager.Instance);
        foreach (var row in rows.Where(row => worn.Count >= row.RequiredCount))
            handle.Track(KivEquipmentAffixBindings.CreateHandle(row, hero, hero, hero, null));

        if (rows.Length == 0 && worn.Count >= PiecesForAffix)
            GrantAffixOfPieces(set, worn, handle);
    }

    /// <summary>A set without rows names one affix on its pieces.</summary>
    private void GrantAffixOfPieces(string set, List<EquipmentData> worn, AffixHandle handle)
    {
        if (worn.Select(piece => piece.SetBonusAffixAt3.Trim()).FirstOrDefault(key => key.Length > 0) is not { } key)
            return;

        if (AffixData.GetAffixDataWithFallback(key, log: false) is { } affix)
            handle.Track(KivEquipmentAffixBindings.CreateHandle(affix, hero, hero, hero, null));
        else
            Log.Warning($"Set bonus affix '{key}' for set '{set}' was not found.");
    }
}
