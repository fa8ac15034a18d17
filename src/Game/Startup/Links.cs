using Velmoor.Engine.Assets;

namespace Velmoor.Game.Startup;

/// <summary>The game's pages on the web, from <c>content/settings/Links.json</c>. What would lead to an empty one is not offered.</summary>
public sealed record Links
{
    public static Links Current => Assets.Load<Links>(nameof(Links)) ?? new Links();

    /// <summary>Where the game is rated and updated.</summary>
    public string Store { get; init; } = "";

    public string Community { get; init; } = "";
}
