using Velmoor.Engine.Animation;
using Velmoor.Engine.Assets;
using Velmoor.Engine.Drawing.Models;

namespace Velmoor.Game.Gear;

/// <summary>
/// What is seen of a piece. Weapons, pets and mounts have a body of their own; everything else dresses whoever it hangs
/// on, for as long as it does.
/// </summary>
public sealed class GearLook : Component
{
    private Model? _wearer;
    private string _worn = "";

    /// <summary>Its recipe.</summary>
    public required string Piece
    {
        get;
        set
        {
            field = value;
            if (ActiveAndEnabled)
                Show();
        }
    }

    /// <summary>0 is common, 5 mythic.</summary>
    public int Rarity
    {
        get;
        set
        {
            field = value;
            Show();
        }
    }

    protected override void OnActivated() => Show();
    protected override void OnDeactivated() => TakeOff();
    protected override void OnParentChanged() => Show();

    private void Show()
    {
        TakeOff();
        var look = $"{Piece}:{Rarity}";
        if (Find<Model>() is { } own)
        {
            own.Recipe = look;
        }
        else if (ActiveAndEnabled && FindWearer() is { } wearer)
        {
            (_wearer, _worn) = (wearer, look);
            wearer.Wear(look);
        }
    }

    private void TakeOff()
    {
        _wearer.OrNull()?.TakeOff(_worn);
        _wearer = null;
    }

    /// <summary>The nearest body around it.</summary>
    private Model? FindWearer()
    {
        for (var around = Object.Parent; around is not null; around = around.Parent)
        {
            if (around.FindInChildren<Rig>() is { } body)
                return body.Get<Model>();
        }

        return null;
    }

    /// <summary>Every piece has to fit every hero, with all that it gains on the way to mythic.</summary>
    [ContentCheck]
    private static IEnumerable<string> FindMistakes() =>
        from hero in RecipeBook.NamesIn("people/heroes")
        from mistake in ContentCheck.TryEach(RecipeBook.NamesIn("gear"), piece => RecipeBook.Plan(hero, [$"{piece}:{RarityPaint.Count - 1}"]))
        select mistake;
}
