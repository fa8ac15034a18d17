using System.Runtime.InteropServices;

namespace Velmoor.Engine.Drawing.Gpu;

/// <summary>
/// Has ground and scenery made on other threads and sent to the card before a camera sees them: the nearest first, and few at a
/// time, so that no frame takes long.
/// </summary>
internal sealed class Preloader(Painter painter)
{
    private readonly List<(float Distance, IPreparesItself Piece)> _missing = [];

    /// <param name="around">Metres outside the picture.</param>
    /// <param name="most">Pieces that are worked on at a time.</param>
    /// <returns>Whether everything is there.</returns>
    public bool Prepare(in View view, Vector3 middle, float around, int most)
    {
        _missing.Clear();
        foreach (var renderer in Renderer.InPlay)
        {
            if (renderer is IPreparesItself piece && view.Sees(renderer.Transform.Position, piece.Reach + around) && !IsReady(piece))
                _missing.Add((Vector3.DistanceSquared(renderer.Transform.Position, middle), piece));
        }

        _missing.Sort(static (one, other) => one.Distance.CompareTo(other.Distance));
        foreach (var (_, piece) in CollectionsMarshal.AsSpan(_missing)[..Math.Min(most, _missing.Count)])
        {
            if (piece.Prepare() && piece is Surface { Mesh: { } mesh })
                painter.Load(mesh);
        }

        return _missing.Count == 0;
    }

    private bool IsReady(IPreparesItself piece) => piece.IsMade && (piece is not Surface { Mesh: { } mesh } || painter.Keeps(mesh));
}
