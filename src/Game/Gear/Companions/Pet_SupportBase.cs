namespace Velmoor.Game.Gear.Companions;

/// <summary>A pet that only follows. It helps by its affixes.</summary>
public sealed class Pet_SupportBase : Pet;
