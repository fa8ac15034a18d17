/*
 * Flood-fills the triangles whose area bits match the mask, once, in the constructor, and numbers
 * each connected group from 1 up. The queries afterwards only read that table.
 */
namespace Velmoor.Engine.Pathfinding;

/// <summary>The part of a mesh that is open to some areas, split into islands between which no way leads.</summary>
internal sealed class Region
{
    public const int AnyIsland = 0;

    private readonly NavMesh _mesh;
    private readonly int[] _islands; // 0 where the ground is not open

    public Region(NavMesh mesh, int areas)
    {
        _mesh = mesh;
        _islands = new int[mesh.TriangleCount];
        var count = 0;
        var toVisit = new Stack<int>();
        for (var first = 0; first < _islands.Length; first++)
        {
            if (!IsNew(first))
                continue;

            // Numbered before it is pushed, as its neighbours are below, so that IsNew turns it
            // away from then on and no triangle is pushed twice.
            _islands[first] = ++count;
            toVisit.Push(first);
            while (toVisit.TryPop(out var triangle))
            {
                for (var side = triangle * 3; side < triangle * 3 + 3; side++)
                {
                    var neighbour = mesh.Neighbour(side);
                    if (neighbour == NavMesh.None || !IsNew(neighbour))
                        continue;
                    _islands[neighbour] = count;
                    toVisit.Push(neighbour);
                }
            }
        }

        bool IsNew(int triangle) => _islands[triangle] == 0 && (mesh.Area(triangle) & areas) != 0;
    }

    /// <summary>
    /// Made on first use and then shared. It reuses its buffers from search to search, so two
    /// searches must not overlap.
    /// </summary>
    public PathFinder Paths => field ??= new PathFinder(_mesh, this);

    public int IslandOf(int triangle) => _islands[triangle];
    public bool IsOpen(int triangle) => triangle != NavMesh.None && _islands[triangle] != 0;

    /// <summary>
    /// IsOpen has to be asked too: with AnyIsland alone, closed ground would pass.
    /// </summary>
    public bool IsOn(int triangle, int island) => IsOpen(triangle) && (island == AnyIsland || _islands[triangle] == island);
}
