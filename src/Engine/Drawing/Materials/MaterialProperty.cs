namespace Velmoor.Engine.Drawing.Materials;

/// <summary>A property of materials by its name. Work it out once: <c>static readonly MaterialProperty Tint = new("_Color")</c>.</summary>
public readonly record struct MaterialProperty
{
    // What the renderer understands. Others may be kept on a material, but nobody sees them.
    public static readonly MaterialProperty Color = new("_Color");
    public static readonly MaterialProperty BaseColor = new("_BaseColor");
    public static readonly MaterialProperty EmissionColor = new("_EmissionColor");
    public static readonly MaterialProperty Emissive = new("_Emissive");
    public static readonly MaterialProperty StatusColor = new("_StatusEffectColor");
    public static readonly MaterialProperty StatusEmission = new("_StatusEmissive");
    public static readonly MaterialProperty MatCapColor = new("_MatCapColor");

    /// <summary>0 whole, 1 gone.</summary>
    public static readonly MaterialProperty Dither = new("_DitherTransparency");

    /// <summary>The red warning before a blow, 0 to 25.</summary>
    public static readonly MaterialProperty Warning = new("_Layer3Brightness");

    /// <summary>0 none, 1 gold for what can be used, 2 red for what is aimed at.</summary>
    public static readonly MaterialProperty Outline = new("_Outline");

    private readonly int _id;

    public MaterialProperty(string name) => _id = StableHash.Of(name);
}
