using Velmoor.Engine.Drawing.Effects;
using Velmoor.Engine.Drawing.Models;

namespace Velmoor.Game.Actors.Foes;

/// <summary>Gives a boss the body of its next phase. Every spawn begins with the first one again.</summary>
public sealed class ChangeOfLook : Component, IOwnerSettable
{
    public required Model Body { get; init; }
    public required string FirstRecipe { get; init; }
    public required string Recipe { get; init; }

    public void SetOwner(GameActor? actor) => Body.Recipe = FirstRecipe;

    public void Change()
    {
        if (Body.Recipe == Recipe)
            return;

        Shards.Shed(Body, Recipe);
        Body.Recipe = Recipe;
    }
}
