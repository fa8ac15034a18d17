using Velmoor.Game.Items;

namespace Velmoor.Game.Levels.Rows;

/// <summary>How often a kind of item drops, compared with the other kinds of its list.</summary>
public readonly record struct DropItemWeight(ItemType ItemType, int Weight);
