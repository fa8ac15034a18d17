using Velmoor.Game.Gear;
using Velmoor.Game.Gear.Details;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Save;

namespace Velmoor.Game.Heroes.Records;

/// <summary>An outfit that the player has saved under a name.</summary>
public sealed class HeroEquipmentPreset
{
    public string Id = "";
    public string Name = "";

    /// <summary>By position, at most one for each.</summary>
    public List<HeroEquipmentPresetEntry> EquippedItems = [];

    public string CreatedAtUtc = "";
    public string UpdatedAtUtc = "";
}

public sealed class HeroEquipmentPresetEntry
{
    public EquipmentPosition EquipmentPosition;
    public string EquipmentKey = "";
}

/// <summary>Saves what a hero wears under a name, and dresses him in it again.</summary>
public static class EquipmentPresets
{
    private const string NoSuchPreset = "The selected preset no longer exists.";

    extension(HeroSaveData hero)
    {
        /// <summary>A blank name becomes the first "Preset n" that is free.</summary>
        public string ResolvePresetName(string? rawPresetName) => string.IsNullOrWhiteSpace(rawPresetName)
            ? Enumerable.Range(1, int.MaxValue).Select(number => $"Preset {number}").First(name => FindByName(hero, name) is null)
            : rawPresetName.Trim();

        /// <summary>Overwrites a preset of the same name.</summary>
        public HeroEquipmentPreset SaveCurrentEquipmentAsPreset(string? presetName)
        {
            var name = hero.ResolvePresetName(presetName);
            if (FindByName(hero, name) is not { } preset)
                hero.EquippedUniquePresets.Add(preset = new HeroEquipmentPreset { Id = Guid.NewGuid().ToString() });

            preset.Name = name;
            preset.EquippedItems = CreateEquipmentPresetEntries(hero.GetEquippedUniques());
            preset.UpdatedAtUtc = Time.UtcNow.ToString("O");
            if (string.IsNullOrWhiteSpace(preset.CreatedAtUtc))
                preset.CreatedAtUtc = preset.UpdatedAtUtc;
            SaveHandler.Set(hero);
            return preset;
        }

        public bool ApplyEquipmentPreset(string presetId, out string resultMessage) =>
            hero.ApplyEquipmentPreset(hero.EquippedUniquePresets.Find(preset => preset.Id == presetId), out resultMessage);

        /// <summary>
        /// Takes its items from whoever wears them. Where one is gone he keeps on what he wears, and the answer is false.
        /// </summary>
        public bool ApplyEquipmentPreset(HeroEquipmentPreset? preset, out string resultMessage)
        {
            if (preset is null)
            {
                resultMessage = NoSuchPreset;
                return false;
            }

            var wanted = OnePerPosition(preset.EquippedItems);
            var outfit = wanted.DistinctBy(entry => entry.EquipmentKey).Where(entry => FindItem(entry.EquipmentKey) is not null).ToList();
            var missing = wanted.Except(outfit).Select(entry => entry.EquipmentPosition).ToList();
            var kept = hero.GetWornUniques()
                .FindAll(item => missing.Contains(item.EquipmentPosition) && !outfit.Exists(entry => entry.EquipmentKey == item.KEY));
            Dress(hero, OnePerPosition([.. outfit, .. CreateEquipmentPresetEntries(kept)]));

            resultMessage = missing.Count > 0 ? $"Preset equipped. {missing.Count} item(s) are no longer available."
                : outfit.Count > 0 ? $"Preset equipped with {outfit.Count} item(s)."
                : "Empty preset equipped. All equipment was removed.";
            return missing.Count == 0;
        }

        public bool DeleteEquipmentPreset(string presetId, out string resultMessage)
        {
            if (hero.EquippedUniquePresets.Count == 0)
            {
                resultMessage = "There are no presets to delete.";
                return false;
            }

            var isDeleted = hero.EquippedUniquePresets.RemoveAll(preset => preset.Id == presetId) > 0;
            if (isDeleted)
                SaveHandler.Set(hero);
            resultMessage = isDeleted ? "Preset deleted." : NoSuchPreset;
            return isDeleted;
        }
    }

    public static List<HeroEquipmentPresetEntry> CreateEquipmentPresetEntries(IEnumerable<UniqueEquipmentSaveData> items) =>
        OnePerPosition(items.Select(item => new HeroEquipmentPresetEntry { EquipmentPosition = item.EquipmentPosition, EquipmentKey = item.KEY }));

    /// <summary>Puts what has come of an item into its place, unless the hero can't wear that or has it in the same preset already.</summary>
    /// <param name="heroID">Whose presets; left out, everybody's.</param>
    public static void Replace(UniqueEquipmentSaveData item, UniqueEquipmentSaveData result, int heroID = UniqueEquipmentSaveData.AnyHero)
    {
        foreach (var hero in SaveHandler.GetAll<HeroSaveData>().Where(hero => heroID < 0 || hero.ID == heroID))
        {
            var entries = hero.EquippedUniquePresets.Where(preset => !preset.EquippedItems.Exists(entry => entry.EquipmentKey == result.KEY))
                .SelectMany(preset => preset.EquippedItems).Where(entry => entry.EquipmentKey == item.KEY).ToList();
            if (entries.Count == 0 || !EquipmentActions.CanWear(result, hero.ID))
                continue;

            entries.ForEach(entry => entry.EquipmentKey = result.KEY);
            SaveHandler.Set(hero);
        }
    }

    private static void Dress(HeroSaveData hero, List<HeroEquipmentPresetEntry> outfit)
    {
        var taken = outfit.ConvertAll(entry => entry.EquipmentKey);
        var released = hero.EquippedUniqueKeys.Concat(taken).ToHashSet();
        var others = SaveHandler.GetAll<HeroSaveData>().FindAll(other => other.ID != hero.ID);
        var disarmed = others.Find(other => taken.Contains(other.FindWeapon()?.KEY ?? ""));
        foreach (var other in others)
        {
            if (other.EquippedUniqueKeys.RemoveAll(released.Contains) > 0)
                SaveHandler.Set(other);
        }

        foreach (var key in released.Except(taken))
            Move(key, EquipmentPosition.Bag);
        foreach (var entry in outfit)
            Move(entry.EquipmentKey, entry.EquipmentPosition);
        hero.EquippedUniqueKeys = taken;
        SaveHandler.Set(hero);
        if (disarmed is not null)
            FindSpareWeapon(disarmed)?.SetToEquip(EquipmentPosition.MainHand, disarmed.ID);
        UniqueEquipmentSaveData.NotifyEquipPositionChanged();
    }

    /// <summary>The one with which he does the most damage a second: whether that is a sword or a staff depends on his upgrades, too.</summary>
    private static UniqueEquipmentSaveData? FindSpareWeapon(HeroSaveData hero) => EquipmentActions
        .GetWeapons(piece => !piece.IsWorn && EquipmentActions.CanWear(piece, hero.ID)).MaxBy(weapon =>
        {
            var figures = LevelGain.GetFiguresIn(weapon, hero.ID);
            return ((figures.AttackMin + figures.AttackMax) / weapon.Row!.GetEquipmentCooldown(), weapon.Tier);
        });

    private static void Move(string key, EquipmentPosition position)
    {
        if (FindItem(key) is not { } item)
            return;
        item.EquipmentPosition = position;
        SaveHandler.Set(item);
    }

    /// <summary>Of two entries for one position the later counts.</summary>
    private static List<HeroEquipmentPresetEntry> OnePerPosition(IEnumerable<HeroEquipmentPresetEntry> entries) =>
    [
        .. entries
            .Where(entry => entry.EquipmentPosition is >= EquipmentPosition.MainHand and <= EquipmentPosition.Mount)
            .Where(entry => !string.IsNullOrWhiteSpace(entry.EquipmentKey))
            .GroupBy(entry => entry.EquipmentPosition, (_, samePosition) => samePosition.Last())
            .OrderBy(entry => entry.EquipmentPosition),
    ];

    private static UniqueEquipmentSaveData? FindItem(string key) => SaveHandler.GetWithKey<UniqueEquipmentSaveData>(key);

    private static HeroEquipmentPreset? FindByName(HeroSaveData hero, string name) =>
        hero.EquippedUniquePresets.Find(preset => name.Equals(preset.Name, StringComparison.OrdinalIgnoreCase));
}
