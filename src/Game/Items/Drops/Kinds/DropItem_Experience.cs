using Velmoor.Game.Heroes.Records;

namespace Velmoor.Game.Items.Drops.Kinds;

/// <summary>An orb of experience.</summary>
public sealed class DropItem_Experience : DropItem
{
    public int Amount { get; set; }

    public override void Initialize(string prefix, int amount) => base.Initialize(prefix, Amount = amount);

    protected override void Give() => PartySaveData.GetPartySaveData().AddExperience(Amount);
}
