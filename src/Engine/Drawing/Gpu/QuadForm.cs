namespace Velmoor.Engine.Drawing.Gpu;

/// <summary>What the card draws into a quad. The numbers stand in the shader, too.</summary>
internal enum QuadForm : byte
{
    Glow = 0,
    Puff = 1,
    Spark = 2,
    Ring = 3,
    Ribbon = 4,
    Petal = 5,
    Spot = 6,
    Circle = 7,
    Line = 8,
    Fan = 9,
}
