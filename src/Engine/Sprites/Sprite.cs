using Velmoor.Engine.Drawing.Cameras;

namespace Velmoor.Engine.Sprites;

/// <summary>
/// A picture for the interface. It only says what is to be seen, so it exists without a window too; the pixels are made
/// when it is drawn, for the size it has on the screen.
/// </summary>
public abstract record Sprite
{
    /// <summary>A white spot without an edge, for plain areas.</summary>
    public static Sprite White { get; } = new PlainSprite();

    /// <summary>Nothing to be seen, where a picture may come later.</summary>
    public static Sprite None { get; } = new EmptySprite();

    /// <summary>White in the middle, fading out towards a circle.</summary>
    public static Sprite Glow { get; } = new GlowSprite();

    /// <summary>How large it is when nothing else decides.</summary>
    public abstract Vector2 Size { get; }

    /// <summary>An icon by the name that code gives it. A name from data goes to <see cref="Icons.Find"/>, which may know none.</summary>
    public static implicit operator Sprite(string icon) =>
        Icons.Find(icon) ?? throw new ArgumentException($"There is no icon \"{icon}\"", nameof(icon));
}

/// <summary>An icon from content/icons, or the portrait of somebody in content/people.</summary>
public sealed record IconSprite(string Name) : Sprite
{
    public const float Side = 40f;

    public override Vector2 Size => new(Side);

    /// <summary>Whether it has colours of its own. The others are one light shape, made to be tinted.</summary>
    public bool IsColored => Icons.IsColored(Name);
}

/// <summary>
/// A white rectangle with round corners, to be tinted: the body of a panel; with a line its rim; with blur its shadow.
/// Those three, one upon the other, are a panel of any colour and size.
/// </summary>
public sealed record PanelSprite(float Radius, float Line = 0f, float Blur = 0f) : Sprite
{
    public override Vector2 Size => new(2f * Radius + 2f);
}

/// <summary>What a camera sees, such as the portrait of a hero.</summary>
public sealed record CameraSprite(CameraPicture Picture) : Sprite
{
    public override Vector2 Size => new(Picture.Width, Picture.Height);
}

/// <summary>A small PNG file of the content, stretched as it is.</summary>
public sealed record FileSprite(string Path, int Width, int Height) : Sprite
{
    public override Vector2 Size => new(Width, Height);
}

internal sealed record PlainSprite : Sprite
{
    public override Vector2 Size => Vector2.One;
}

internal sealed record EmptySprite : Sprite
{
    public override Vector2 Size => Vector2.Zero;
}

internal sealed record GlowSprite : Sprite
{
    public override Vector2 Size => new(IconSprite.Side);
}
