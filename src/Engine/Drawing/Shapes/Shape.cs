namespace Velmoor.Engine.Drawing.Shapes;

/// <summary>The kit that everything in the world is built of. Each fills a cube of one metre around its origin.</summary>
public enum Shape
{
    Ball,
    Soft,
    Box,
    Drum,
    Cone,
    Torso,
    Skirt,
    Spike,
    Dome,
    Ring,
    Horn,
    Drop,
    Cape,
    Egg,
    Rock,
    Stone,
    Leaf,
    Bush,
    Pine,
    Crystal,
    Blade,
    Gable,
    Beam,
}
