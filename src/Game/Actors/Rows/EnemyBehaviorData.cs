using Velmoor.Game.Data;

namespace Velmoor.Game.Actors.Rows;

/// <summary>Where the script of an enemy behaviour lies.</summary>
[Table("EnemyBehaviorData", Kind = TableKind.Local)]
public sealed class EnemyBehaviorData : IGameData
{
    public int ID { get; init; }
    public string Key { get; init; } = "";
    public string TreePath { get; init; } = "";
}
