namespace Velmoor.Game.Levels;

/// <summary>The tiers in which the whole world can be played.</summary>
public enum ChapterDifficulty
{
    Normal = 0,
    Nightmare = 1,
    Hell = 2,
}
