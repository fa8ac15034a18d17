/*
 * Picks grid cells by chance and lays a tile on each. GenerateLevel starts over with a new main
 * path; GenerateBranches then grows side cells from it, and does nothing while there is no path.
 * Both end in PlaceTiles, which rebuilds the tiles from _taken, the set of main and branch cells,
 * while _mainPath holds the main ones only.
 */
using Velmoor.Game.DevTools.Buttons;

namespace Velmoor.Game.Levels;

/// <summary>Lays tiles along a random path through a grid, from its first row to its last.</summary>
public sealed class LevelGenerator : Component
{
    private readonly List<(int X, int Z)> _mainPath = [];
    private readonly HashSet<(int X, int Z)> _taken = [];

    public int GridX { get; set; } = 5;
    public int GridZ { get; set; } = 30;

    /// <summary>How much the path winds, and how many and how long its branches are.</summary>
    public float Complexity { get; set; } = 0.5f;

    public float BlockSize { get; set; } = 1f;
    public required Template TileTemplate { get; init; }
    public required SceneObject BlockContainer { get; init; }
    public IReadOnlyList<(int X, int Z)> MainPath => _mainPath;

    [Button]
    public void GenerateLevel()
    {
        _mainPath.Clear();
        _taken.Clear();
        GenerateMainPath();
        PlaceTiles();
    }

    [Button]
    public void GenerateBranches()
    {
        if (_mainPath.Count == 0)
            return;

        for (var branches = (int)MathF.Round(Complexity * 10f); branches > 0; branches--)
            GrowBranch(Dice.Pick(_mainPath), steps: Dice.Range(1, (int)MathF.Round(Complexity * GridZ)));
        PlaceTiles();
    }

    private void GenerateMainPath()
    {
        var x = Dice.Range(0, GridX);
        var z = 0;
        var sidewaysSteps = 0;
        AddToPath((x, z));
        while (z < GridZ - 1)
        {
            var roll = Dice.Value;
            var mayTurn = Complexity < 1f || sidewaysSteps++ < GridX; // from 1 on, no roll leads forward
            // With Complexity 0.2, a roll below 0.2 goes left, one below 0.4 right, any other
            // forward. In column 0 a roll of 0.1 fails the first test and goes right.
            if (mayTurn && roll < Complexity && x > 0)
                x--;
            else if (mayTurn && roll < 2f * Complexity && x < GridX - 1)
                x++;
            else
                (z, sidewaysSteps) = (z + 1, 0);
            AddToPath((x, z));
        }
    }

    private void AddToPath((int X, int Z) cell)
    {
        // Turning back revisits a cell, which is kept once: columns 2, 1, 2, 3 are stored as 2, 1,
        // 3, so neighbours in the list need not touch.
        if (_taken.Add(cell))
            _mainPath.Add(cell);
    }

    private void GrowBranch((int X, int Z) cell, int steps)
    {
        for (; steps > 0; steps--)
        {
            cell = Dice.Range(0, 3) switch { 0 => (cell.X - 1, cell.Z), 1 => (cell.X + 1, cell.Z), _ => (cell.X, cell.Z + 1) };
            // Bounds are tested before Add, so no cell outside the grid is recorded. Meeting a
            // taken cell ends the branch early.
            if (cell.X < 0 || cell.X >= GridX || cell.Z >= GridZ || !_taken.Add(cell))
                return;
        }
    }

    private void PlaceTiles()
    {
        BlockContainer.DestroyChildren();
        foreach (var (x, z) in _taken.Order())
            TileTemplate.Instantiate(new Vector3(x, -0.5f, z) * BlockSize, Quaternion.Identity, BlockContainer);
    }
}
