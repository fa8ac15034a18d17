using Velmoor.Engine.Drawing.Models;
using Velmoor.Game.Heroes;
using Velmoor.Game.Startup.Records;

namespace Velmoor.Game.Missions.Tutorial.Dialogue;

/// <summary>Finds who says a line. A person within sight of the hero speaks; one who is elsewhere writes.</summary>
internal static class Speaker
{
    private const float Sight = 16f;
    private const string Person = "_Name", Letter = "_Letter";

    /// <summary>The body of the one whom a term names, such as "CharacterNames/Registrar" or "Dialogue/Hetty_Name".</summary>
    public static Model? FindBody(string term)
    {
        if (PartyManager.Instance?.LeaderHeroPlayer is not { } hero)
            return null;

        var name = term[(term.IndexOf('/') + 1)..].Replace(Person, "");
        return Scene.InPlay<Model>()
            .Where(body => body.Recipe.TrimEnd('1', '2', '3') == name) // a boss's phases have bodies of their own
            .Where(body => Vector3.Distance(body.Transform.Position, hero.Transform.Position) < Sight)
            .MinBy(body => Vector3.Distance(body.Transform.Position, hero.Transform.Position));
    }

    /// <summary>The term for a person who writes. Others keep their own.</summary>
    public static string LetterOf(string term) => term.Replace(Person, Letter);

    /// <summary>What stands over the line: "Hetty Larch", or "Hetty writes".</summary>
    public static string NameOf(string term)
    {
        if (term == TutorialPanel.HeroSpeakerTerm && PlayerSaveData.GetPlayerSaveData()?.playerName is { } name && !string.IsNullOrWhiteSpace(name))
            return name;
        return TutorialPanel.TextOf(FindBody(term) is null ? LetterOf(term) : term);
    }
}
