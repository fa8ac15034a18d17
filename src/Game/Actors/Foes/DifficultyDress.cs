using Velmoor.Engine.Drawing.Models;
using Velmoor.Game.Levels;

namespace Velmoor.Game.Actors.Foes;

/// <summary>Dresses a foe for the difficulty in which it comes: some have got on in life since the hero last met them.</summary>
public sealed class DifficultyDress : Component, IOwnerSettable
{
    public required Model Body { get; init; }
    public required IReadOnlyDictionary<ChapterDifficulty, string> Wears { get; init; }

    public void SetOwner(GameActor? actor) =>
        Body.Worn = Wears.TryGetValue((ChapterDifficulty)DifficultySystem.CurrentTier, out var dress) ? [dress] : [];
}
