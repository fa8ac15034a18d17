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

    /// <summary>The worn pieces of each set. Two of a kind count twice.</summary>
    public static IEnumerable<List<EquipmentData>> Group(IEnumerable<UniqueEquipmentSaveData> records)
    {
        var pieces =
            from record in records
            where record.EquipmentPosition != EquipmentPosition.Bag && record.Row is { Available: true }
            where !string.IsNullOrWhiteSpace(record.Row!.SetKey)
            select record.Row!;
        return pieces.GroupBy(piece => piece.SetKey.Trim(), StringComparer.OrdinalIgnoreCase).Select(set => set.ToList());
    }

    /// <summary>What so many pieces of one set give.</summary>
    public static IEnumerable<AffixDefinition> GrantsOf(List<EquipmentData> worn)
    {
        var rows = EquipmentSetAffixTable.Select(worn[0].SetKey);
        foreach (var row in rows)
            AffixGrantData.Validate(row, GameDataManager.Instance);
        return rows.Length > 0 ? rows.Where(row => worn.Count >= row.RequiredCount)
            : worn.Count >= PiecesForAffix ? ReadAffixOfPieces(worn)
            : [];
    }

    /// <summary>A set with a bad row grants nothing and is logged; the others count.</summary>
    public void Apply(IEnumerable<UniqueEquipmentSaveData> records)
    {
        foreach (var worn in Group(records))
        {
            var handle = new AffixHandle();
            try
            {
                foreach (var grant in GrantsOf(worn))
                    handle.Track(KivEquipmentAffixBindings.CreateHandle(grant, hero, hero, hero));
                _handles.Add(handle);
            }
            catch (Exception failure)
            {
                handle.Dispose();
                Log.Error($"The bonus of the set '{worn[0].SetKey.Trim()}' was left out: {failure.Message}");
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

    /// <summary>A set without rows names one affix on its pieces.</summary>
    private static IEnumerable<AffixDefinition> ReadAffixOfPieces(List<EquipmentData> worn)
    {
        if (worn.Select(piece => piece.SetBonusAffixAt3.Trim()).FirstOrDefault(key => key.Length > 0) is not { } key)
            return [];
        if (AffixData.GetAffixDataWithFallback(key, log: false) is { } affix)
            return EquipmentAffixData.Project(affix);

        Log.Warning($"Set bonus affix '{key}' for set '{worn[0].SetKey.Trim()}' was not found.");
        return [];
    }
}
