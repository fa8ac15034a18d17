using Velmoor.Engine.Drawing.Shapes;

namespace Velmoor.Engine.Drawing.Gpu;

/// <summary>All parts that are drawn together, a batch for each shape and level of detail.</summary>
/// <param name="isFine">False has simpler shapes for the sun to see.</param>
internal sealed class PartKit(bool isFine) : IDisposable
{
    private readonly PartBatch?[] _bodies = new PartBatch[Enum.GetValues<Shape>().Length * ShapeKit.Levels];
    private readonly PartBatch?[] _hulls = new PartBatch[Enum.GetValues<Shape>().Length * ShapeKit.Levels];

    public ReadOnlySpan<PartBatch?> Bodies => _bodies;

    /// <summary>Of the parts that have an outline.</summary>
    public ReadOnlySpan<PartBatch?> Hulls => _hulls;

    public ref PartInstance Add(Shape shape, int level) => ref (_bodies[IndexOf(shape, level)] ??= MakeBatch(shape, level)).Add();

    /// <summary>A part once more, to be drawn a little larger behind itself.</summary>
    public ref PartInstance AddHull(Shape shape, int level) =>
        ref (_hulls[IndexOf(shape, level)] ??= new PartBatch(ShapeKit.Build(shape, level), capacity: 256)).Add();

    public void Clear()
    {
        foreach (var batch in _bodies)
            batch?.Clear();
        foreach (var batch in _hulls)
            batch?.Clear();
    }

    public void Upload()
    {
        foreach (var batch in _bodies)
            batch?.Upload();
        foreach (var batch in _hulls)
            batch?.Upload();
    }

    public void Dispose()
    {
        foreach (var batch in _bodies)
            batch?.Dispose();
        foreach (var batch in _hulls)
            batch?.Dispose();
    }

    private static int IndexOf(Shape shape, int level) => (int)shape * ShapeKit.Levels + level;

    private PartBatch MakeBatch(Shape shape, int level)
    {
        var shadow = isFine ? null : ShapeKit.Build(shape, Math.Clamp(level + 1, 2, ShapeKit.Speck)).Welded();
        return new PartBatch(ShapeKit.Build(shape, level), capacity: 256, shadow);
    }
}
